#include "utils/DeviceFile.h"

#include <emscripten.h>

#include <fstream>
#include <map>

// See DeviceFile.js.
EM_JS(void, changeFile, (int number, const char* path, bool atOnce),
      { device.change(number, UTF8ToString(path), atOnce); });

namespace {

struct Wish {
  DeviceFile::Change change;
  std::function<void(bool)> done;
};

std::map<int, Wish>& wishes() {
  static std::map<int, Wish> all;
  return all;
}

}  // namespace

extern "C" {

EMSCRIPTEN_KEEPALIVE const char* changed(int number, const char* text) {
  static std::string result;
  result = wishes().at(number).change(text);
  return result.c_str();
}

EMSCRIPTEN_KEEPALIVE void kept(int number, bool isKept) {
  wishes().extract(number).mapped().done(isKept);
}
}

std::vector<std::string> DeviceFile::read() const {
  std::ifstream in(path_, std::ios::binary);
  return {{std::istreambuf_iterator<char>(in), {}}};
}

void DeviceFile::change(Change change, std::function<void(bool)> done) const {
  static int last = 0;
  wishes()[++last] = {std::move(change), std::move(done)};
  changeFile(last, path_.c_str(), worth_ == Worth::All);
}
