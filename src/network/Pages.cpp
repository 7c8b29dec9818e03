#include "network/Pages.h"

#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

namespace {

std::string typeOf(const fs::path& file) {
  static const std::map<std::string, std::string> types{
      {".html", "text/html; charset=utf-8"},
      {".txt", "text/plain; charset=utf-8"},
      {".css", "text/css"},
      {".js", "text/javascript"},
      {".wasm", "application/wasm"},
      {".webmanifest", "application/manifest+json"},
      {".png", "image/png"},
      {".webp", "image/webp"},
      {".mp3", "audio/mpeg"}};
  const auto type = types.find(file.extension());
  return type == types.end() ? "application/octet-stream" : type->second;
}

std::string read(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  std::string content(std::istreambuf_iterator<char>(file), {});
  if (!file) throw std::runtime_error("The page's file can't be read: " + path.string());
  return content;
}

}  // namespace

Pages::Pages(const fs::path& folder) {
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    // A link might lead out of the folder.
    if (entry.is_symlink() || !entry.is_regular_file()) continue;
    fs::path name = entry.path().lexically_relative(folder);
    const bool packed = name.extension() == ".br";
    if (packed) name.replace_extension();
    File& file = files_['/' + name.generic_string()];
    if (file.packed) continue;  // the compressed one is preferred
    file = {read(entry.path()), typeOf(name), packed, *name.begin() == "files"};
  }
}

const Pages::File* Pages::find(std::string_view target) const {
  target = target.substr(0, target.find('?'));  // chat apps add parameters to shared links
  const auto file = files_.find(target == "/" ? "/index.html" : target);
  return file == files_.end() ? nullptr : &file->second;
}
