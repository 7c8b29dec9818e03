# Two coins that touch.
$n one.wav synth 0.3 sine 2489 sine 4186 sine 5920 remix - fade l 0.001 0.3 0.295 gain -n -8
$n two.wav synth 0.4 sine 2960 sine 4978 sine 7040 remix - fade l 0.001 0.4 0.395 gain -n -8
sox two.wav late.wav pad 0.07
sox -m one.wav late.wav out.wav pad 0 0.05 lowpass 9000
loudness=-25
