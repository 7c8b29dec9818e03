#pragma once

#include <string>
#include <string_view>

// Makes stored JSON small. What was stored before anything was packed is read as it is.
std::string pack(std::string_view json);
std::string unpack(std::string stored);
