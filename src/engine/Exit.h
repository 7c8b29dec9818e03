#pragma once

// For the player who leaves the game.
void exitGame();
