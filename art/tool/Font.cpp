#include "tool/Font.h"

#include <fontconfig/fontconfig.h>

#include <cstdint>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>

#ifdef __SANITIZE_ADDRESS__
// Fontconfig keeps what it has read until the program ends, and leaves it then.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig";
}
#endif

namespace {

uint32_t read32(const std::string& data, size_t at) {
  if (at + 4 > data.size()) throw std::runtime_error("the font is cut short");
  uint32_t value = 0;
  for (int i = 0; i < 4; ++i) value = value << 8 | uint8_t(data[at + i]);
  return value;
}

void write32(std::string& data, size_t at, uint32_t value) {
  for (int i = 3; i >= 0; --i, value >>= 8) data[at + i] = char(value);
}

}  // namespace

std::pair<std::string, int> findFont(const std::string& pattern) {
  const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> wanted(
      FcNameParse(reinterpret_cast<const FcChar8*>(pattern.c_str())), FcPatternDestroy);
  FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());
  FcResult result;
  const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> found(
      FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy);
  FcChar8* file = nullptr;
  int index = 0;
  if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch)
    throw std::runtime_error("there is no font " + pattern);
  FcPatternGetInteger(found.get(), FC_INDEX, 0, &index);
  return {reinterpret_cast<const char*>(file), index};
}

void extractFont(const std::string& collection, int index, const std::string& file) {
  std::ifstream in(collection, std::ios::binary);
  const std::string data{std::istreambuf_iterator<char>(in), {}};
  const bool isCollection = data.compare(0, 4, "ttcf") == 0;
  const size_t start = isCollection ? read32(data, 12 + 4 * size_t(index)) : 0;
  const size_t tables = read32(data, start + 4) >> 16;
  // The table directory, then each table at its new place, aligned to four bytes.
  std::string font = data.substr(start, 12 + 16 * tables);
  for (size_t table = 0; table < tables; ++table) {
    const size_t entry = 12 + 16 * table;
    const uint32_t from = read32(font, entry + 8), length = read32(font, entry + 12);
    if (size_t(from) + length > data.size()) throw std::runtime_error("the font is cut short");
    write32(font, entry + 8, uint32_t(font.size()));
    font.append(data, from, length);
    font.resize((font.size() + 3) & ~size_t(3));
  }
  std::ofstream out(file, std::ios::binary);
  if (!out.write(font.data(), std::streamsize(font.size())).flush())
    throw std::system_error(errno, std::generic_category(), file);
}
