#pragma once

#include <string>

// The player can paste it into other apps. False if the device has nowhere to keep it.
bool copyText(const std::string& text);
