# A reward: three bells that rise, and a shimmer.
bell() { $n "$1.wav" synth 0.9 sine "$2" sine "$3" sine "$4" remix - fade l 0.002 0.9 0.88 gain -n -9 pad "$5" 0.2; }
bell one 784 1568 2368 0
bell two 988 1976 2984 0.09
bell three 1319 2637 3983 0.18
sox -m one.wav two.wav three.wav out.wav pad 0 0.4 reverb 35 50 80 fade l 0 1.4 0.6
loudness=-21
