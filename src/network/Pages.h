#pragma once

#include <filesystem>
#include <map>
#include <string>

// The files of a folder, as browsers get them. What isn't there now is never served, whatever
// somebody asks for.
class Pages {
 public:
  struct File {
    std::filesystem::path path;
    std::string type, version;
    bool packed = false;  // with brotli, which every browser reads
  };
  Pages() = default;
  explicit Pages(const std::filesystem::path& folder);

  const File* find(const std::string& target) const;

 private:
  std::map<std::string, File> files_;
};
