#pragma once

#include <string>
#include <string_view>

// For stored JSON (zstd).
std::string compress(std::string_view json);
std::string decompress(std::string stored);
