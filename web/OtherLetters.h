#pragma once

// The page's fonts hold the usual letters only: the browser draws the others with those that the
// phone has.
void useOtherLetters();
