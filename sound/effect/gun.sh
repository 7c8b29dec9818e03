# The crack of the muzzle, the blow of the air, the kick, and its echo.
burst crack 0.16 1800 9000
burst blow 0.9 260 2200
$n kick.wav synth 0.35 sine 210-55 overdrive 18 fade l 0.001 0.35 0.33 gain -n -8
sox -m -v 0.5 crack.wav -v 0.8 blow.wav -v 0.35 kick.wav out.wav \
  pad 0 0.7 reverb 30 60 90 fade l 0 1.5 0.6
loudness=-17
