#include "tool/Family.h"

#include <algorithm>
#include <fstream>
#include <map>

namespace {

struct Entry {
  DrawFamily draw;
  MarkFamily mark;
};
std::map<std::string, Entry>& families() {
  static std::map<std::string, Entry> all;
  return all;
}
std::string sourceFolder;

}  // namespace

Family::Family(const std::string& name, DrawFamily draw, MarkFamily mark) {
  families().emplace(name, Entry{draw, mark});
}

void setSourceFolder(const std::string& folder) {
  sourceFolder = folder;
}

std::string source(const std::string& path) {
  std::ifstream in(sourceFolder + "/" + path);
  if (!in) throw std::runtime_error("there is no art/" + path);
  return {std::istreambuf_iterator<char>(in), {}};
}

std::string sourceIn(const std::string& name, Box box, double width, double height) {
  const double scale = std::min(box.width / width, box.height / height);
  return svg("<g transform='translate($ $) scale($)'>", box.x + (box.width - width * scale) / 2,
             box.y + (box.height - height * scale) / 2, scale) +
         source("svg/" + name + ".svg") + "</g>";
}

std::string drawn(const Picture& picture) {
  const auto family = families().find(picture.family);
  if (family == families().end()) throw std::runtime_error("unknown family " + picture.family);
  return family->second.draw(picture);
}

std::string drawing(const Picture& picture) {
  static const std::string style = source("style.svg");
  return svg("<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink'"
             " width='$' height='$' viewBox='0 0 $ $'>",
             picture.width, picture.height, picture.width, picture.height) +
         style + drawn(picture) + "</svg>";
}

std::string markOf(const Picture& picture) {
  const auto family = families().find(picture.family);
  return family != families().end() && family->second.mark ? family->second.mark(picture) : "";
}
