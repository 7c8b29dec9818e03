/*
 * Splits source files into words per line and turns words into numbers. Each line carries its file
 * and number, so that faults found in it later, here or by a caller, can name their place.
 */
#include "tools/campaign/Source.h"

#include <fstream>
#include <sstream>

const std::string& Line::word(size_t column) const {
  if (column >= words.size()) fail("column " + std::to_string(column + 1) + " is missing");
  return words[column];
}

int Line::toNumber(const std::string& text) const {
  try {
    size_t end = 0;
    const int value = std::stoi(text, &end);
    // stoi stops quietly at the first odd character; "12a" has to reach fail() below.
    if (end == text.size()) return value;
  } catch (const std::logic_error&) {
  }
  fail("\"" + text + "\" is no whole number");
}

// A missing column throws runtime_error, which passes the catch and keeps its own message.
double Line::real(size_t column) const {
  try {
    return std::stod(word(column));
  } catch (const std::logic_error&) {
    fail("\"" + word(column) + "\" is no number");
  }
}

std::vector<std::string> Line::parts(size_t column, char separator) const {
  std::vector<std::string> parts;
  std::istringstream stream(word(column));
  for (std::string part; std::getline(stream, part, separator);) parts.push_back(part);
  return parts;
}

std::vector<int> Line::numbers(size_t column, char separator) const {
  std::vector<int> numbers;
  for (const auto& part : parts(column, separator)) numbers.push_back(toNumber(part));
  return numbers;
}

std::vector<Line> readColumns(const std::filesystem::path& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error(file.string() + " can't be read");
  std::vector<Line> lines;
  int number = 0;
  for (std::string text; std::getline(stream, text);) {
    // Counts skipped lines too, so that the place matches the file.
    ++number;
    if (text.empty() || text.starts_with('#')) continue;
    Line line{file.string() + ":" + std::to_string(number), {}};
    std::istringstream words(text);
    for (std::string word; words >> word;) line.words.push_back(word);
    // Lines of nothing but spaces aren't empty above and end here.
    if (!line.words.empty()) lines.push_back(std::move(line));
  }
  return lines;
}
