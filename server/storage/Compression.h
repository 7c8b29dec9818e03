#pragma once

#include <string>
#include <string_view>

// Stored JSON is compressed with zstd.
std::string compress(std::string_view json);
std::string decompress(std::string stored);
