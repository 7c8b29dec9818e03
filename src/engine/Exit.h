#pragma once

// For the player who leaves the game.
void exitGame();

// Begins the game anew, with what has been updated since it began.
void restartGame();
