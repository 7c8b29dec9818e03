#pragma once

// A phone shows its keyboard only for an input of the page: one stands in for the text field that
// has the focus. Called after each frame.
void followFocus();
