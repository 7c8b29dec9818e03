# A tank that ends: the blast, fire that rolls off, and its iron.
burst blast 0.7 300 3200
burst fire 1.8 180 1200
$n kick.wav synth 0.35 sine 210-55 overdrive 18 fade l 0.001 0.35 0.33 gain -n -8
$n iron.wav synth 0.6 sine 613 sine 1187 sine 1741 sine 2663 remix - fade l 0.001 0.6 0.58 gain -n -18
sox -m -v 0.6 blast.wav -v 0.7 fire.wav -v 0.4 kick.wav -v 0.5 iron.wav out.wav \
  pad 0 0.5 reverb 30 50 80 fade l 0 2.2 1
loudness=-16
