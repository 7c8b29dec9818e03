# A steel key that clicks.
$n key.wav synth 0.05 sine 1900 sine 3100 remix - fade l 0.0005 0.05 0.048 gain -n -10
$n knock.wav synth 0.07 sine 260-140 fade l 0.001 0.07 0.065 gain -n -8
sox -m key.wav knock.wav out.wav pad 0 0.02
loudness=-24
