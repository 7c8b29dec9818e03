# A shell on armour: a short blow, and iron that rings.
burst blow 0.3 500 4200
$n iron.wav synth 0.7 sine 613 sine 1187 sine 1741 sine 2663 remix - fade l 0.001 0.7 0.68 gain -n -12
sox -m -v 0.8 blow.wav -v 0.45 iron.wav out.wav pad 0 0.3 reverb 20 40 60 fade l 0 0.9 0.5
loudness=-19
