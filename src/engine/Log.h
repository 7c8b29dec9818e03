#pragma once

#include <string>

// Something is wrong but the game goes on. Printed to the standard error output; scripts and tests
// take a warning for a failure.
void warn(const std::string& message);
int warnings();
std::string recentWarnings();  // one per line
