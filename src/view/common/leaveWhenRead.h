#pragma once

class BaseView;

// Lets a screen on which nothing is left to choose go by itself after so many seconds on top, as
// the back key does. A touch on it means that the player stays, and so does the guide.
void leaveWhenRead(BaseView& screen, float seconds);
