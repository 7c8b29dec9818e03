#pragma once

#include <filesystem>
#include <map>
#include <string>

// The files of a folder, for browsers. They are listed once: no request can reach any other file.
class Pages {
 public:
  struct File {
    std::filesystem::path path;
    std::string type, version;
    bool packed = false;  // with brotli, which every browser supports
  };
  Pages() = default;
  explicit Pages(const std::filesystem::path& folder);

  const File* find(const std::string& target) const;

 private:
  std::map<std::string, File> files_;
};
