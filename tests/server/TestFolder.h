#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>

// A folder that goes with the test.
class TestFolder {
 public:
  TestFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "ferrovant-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::runtime_error("no folder for the test");
    path_ = name;
  }
  ~TestFolder() { std::filesystem::remove_all(path_); }
  std::filesystem::path operator/(const char* name) const { return path_ / name; }

 private:
  std::filesystem::path path_;
};

// The program works in that folder for a while.
class Within {
 public:
  explicit Within(const TestFolder& folder) { std::filesystem::current_path(folder / ""); }
  ~Within() { std::filesystem::current_path(before_); }
  Within(const Within&) = delete;

 private:
  const std::filesystem::path before_ = std::filesystem::current_path();
};
