#pragma once

#include <string>

// For the player to paste into other apps. False if the device has nowhere to keep it.
bool copyText(const std::string& text);
