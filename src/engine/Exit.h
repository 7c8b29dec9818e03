#pragma once

// Ends the game because the player wants to leave it.
void exitGame();

// Begins the game anew, with what has been updated since it began.
void restartGame();
