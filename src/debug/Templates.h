#pragma once

#include <functional>
#include <map>
#include <string>

// One screen on each of the shared layouts, for the gallery.
const std::map<std::string, std::function<void()>>& templateSamples();
