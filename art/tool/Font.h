#pragma once
#include <string>

// Writes one font of a collection (.ttc) as a font file of its own.
void extractFont(const std::string& collection, int index, const std::string& file);
// The file of an installed font, as "Noto Sans CJK SC:bold", and its index there.
std::pair<std::string, int> findFont(const std::string& pattern);
