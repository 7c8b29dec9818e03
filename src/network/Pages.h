#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

// The files of a folder, for browsers. All are read at the start: no request can reach any other
// file, and none waits for the disk.
class Pages {
 public:
  struct File {
    std::string content, type;
    bool packed = false;  // with brotli, which every browser supports
    bool lasts = false;   // named by its hash: browsers may cache it forever
  };
  Pages() = default;
  explicit Pages(const std::filesystem::path& folder);

  // `target` is that of an HTTP request. Null if there is no such file.
  const File* find(std::string_view target) const;

 private:
  std::map<std::string, File, std::less<>> files_;
};
