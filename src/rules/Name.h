#pragma once

#include <string>
#include <string_view>

// Players and legions are known to others by what they see: a name is made of letters that the
// game's fonts show, and no two names look alike.

// Chinese and Latin letters, digits and the signs between the parts of a name.
bool isNameLetter(char32_t letter);

// Names that are easily taken for each other have the same look.
std::string lookOf(std::string_view name);

// The look without what only joins the parts of a name, such as the dash in "客-服".
std::string soundOf(std::string_view name);

// Whether players would believe that the game itself, or who runs it, writes by this name.
bool soundsOfficial(std::string_view name);
