/*
 * Prints rows as one JSON object with a row per line, and runs a table writer from the command
 * line, with exit code 2 for wrong arguments and 1 for an exception.
 */
#include "tools/campaign/TableWriter.h"

#include <fstream>
#include <iostream>

void TableWriter::write(const std::filesystem::path& file) const {
  std::filesystem::create_directories(file.parent_path());
  std::ofstream stream(file);
  for (size_t row = 0; row < rows_.size(); ++row) {
    stream << (row ? ",\n " : "{") << '"' << rows_[row].first << "\": " << rows_[row].second;
  }
  stream << "}\n";
  // A stream that couldn't be opened stays failed, so this catches that too.
  if (!stream) throw std::runtime_error(file.string() + " can't be written");
}

int runWriter(int argc, char** argv, WriteTables write) {
  if (argc != 4) {
    std::cerr << "Usage: " << argv[0] << " SOURCES DATA OUTPUT\n";
    return 2;
  }
  try {
    write(argv[1], argv[2], argv[3]);
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
  return 0;
}
