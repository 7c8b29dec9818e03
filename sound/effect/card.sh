# A card that is turned: it cuts the air and lands on the table.
$n air.wav synth 0.16 pinknoise highpass 1500 lowpass 7000 fade q 0.1 0.16 0.05 gain -n -10
burst table 0.08 300 1800
sox table.wav late.wav pad 0.13
sox -m -v 0.8 air.wav -v 0.6 late.wav out.wav pad 0 0.05
loudness=-23
