#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <string>

// The numbers of all enumerators in the headers there: {"Act": {"LoggedIn": 0, ...}, ...}. `End`
// only says how many there are.
inline std::map<std::string, std::map<std::string, int>> enumeratorsIn(
    const std::filesystem::path& folder) {
  const std::regex comment("//[^\n]*"), declared(R"(enum class (\w+) : int \{([^}]*)\})"),
      enumerator(R"((\w+)(?:\s*=\s*(-?\d+))?)");
  std::map<std::string, std::map<std::string, int>> all;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".h") continue;
    std::ifstream file(entry.path());
    const std::string text = std::regex_replace(
        std::string(std::istreambuf_iterator<char>(file), {}), comment, std::string());
    for (std::sregex_iterator type(text.begin(), text.end(), declared), end; type != end; ++type) {
      const std::string values = (*type)[2];
      int number = -1;
      for (std::sregex_iterator value(values.begin(), values.end(), enumerator); value != end;
           ++value) {
        number = value->length(2) > 0 ? std::stoi(value->str(2)) : number + 1;
        if (value->str(1) != "End") all[(*type)[1]][value->str(1)] = number;
      }
    }
  }
  return all;
}
