#include "network/Pages.h"

namespace fs = std::filesystem;

namespace {

std::string typeOf(const fs::path& file) {
  static const std::map<std::string, std::string> types{{".html", "text/html"},
                                                        {".js", "text/javascript"},
                                                        {".json", "application/json"},
                                                        {".wasm", "application/wasm"},
                                                        {".webp", "image/webp"}};
  const auto type = types.find(file.extension());
  return type == types.end() ? "application/octet-stream" : type->second;
}

}  // namespace

Pages::Pages(const fs::path& folder) {
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    fs::path name = entry.path().lexically_relative(folder);
    const bool packed = name.extension() == ".br";
    if (packed) name.replace_extension();
    File& file = files_['/' + name.generic_string()];
    if (file.packed) continue;  // the compressed one is preferred
    const auto changed = entry.last_write_time().time_since_epoch().count();
    file = {entry.path(), typeOf(name), '"' + std::to_string(changed) + '"', packed};
  }
}

const Pages::File* Pages::find(const std::string& target) const {
  const auto file = files_.find(target == "/" ? "/index.html" : target);
  return file == files_.end() ? nullptr : &file->second;
}
