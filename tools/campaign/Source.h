#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

// A line of a source file: its words, and where it stands.
struct Line {
  std::string place;
  std::vector<std::string> words;

  // Names the line as the place of a fault.
  [[noreturn]] void fail(const std::string& why) const {
    throw std::runtime_error(place + ": " + why);
  }

  const std::string& word(size_t column) const;
  int number(size_t column) const { return toNumber(word(column)); }
  double real(size_t column) const;
  // The parts of a word like "1,12,5".
  std::vector<std::string> parts(size_t column, char separator) const;
  std::vector<int> numbers(size_t column, char separator = ',') const;
  int toNumber(const std::string& text) const;
};

// The lines of a source in columns, without its comments (#) and blank lines.
std::vector<Line> readColumns(const std::filesystem::path& file);
