#include "model/Scene.h"

#include <glib.h>

#include <cmath>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

namespace {

struct Kind {
  BuildScene build;
  std::string file;
};
std::map<std::string, Kind>& kinds() {
  static std::map<std::string, Kind> all;
  return all;
}

constexpr std::string_view kCall = "model:";

std::string drawn(const std::string& call, double scale) {
  std::istringstream in(call);
  double width, height;
  std::string kind;
  in >> width >> height >> kind;
  Words arguments;
  for (std::string word; in >> word;) arguments.push_back(word);
  const auto found = kinds().find(kind);
  if (found == kinds().end()) throw std::runtime_error("there is no model " + kind);
  Scene scene = found->second.build(arguments);
  const int w = int(std::lround(width * scale)), h = int(std::lround(height * scale));
  if (scene.isFitted) {
    scene.camera = fitted(scene.model, scene.camera, w, h);
    scene.camera.span = std::max(scene.camera.span, scene.leastSpan);
  }
  const std::string png = quickPng(renderModel(scene.model, scene.camera, scene.setting, w, h));
  gchar* text = g_base64_encode(reinterpret_cast<const guchar*>(png.data()), png.size());
  const std::string result = std::string("data:image/png;base64,") + text;
  g_free(text);
  return result;
}

}  // namespace

SceneKind::SceneKind(const std::string& name, BuildScene build, const char* file) {
  const std::string path = file;
  kinds().emplace(name, Kind{build, "families" + path.substr(path.rfind('/'))});
}

std::string modelled(const std::string& call, Box box) {
  return svg(
      "<image x='$' y='$' width='$' height='$' preserveAspectRatio='none' xlink:href='$$ $ $'/>",
      box.x, box.y, box.width, box.height, kCall, box.width, box.height, call);
}

namespace {
// Adds a source and, from its includes, those of model/ that it stands on.
void gather(const std::string& path, std::set<std::string>& seen, std::string& text) {
  if (!seen.insert(path).second) return;
  const std::string code = source(path);
  text += code;
  constexpr std::string_view include = "#include \"";
  for (size_t at = 0; (at = code.find(include, at)) != code.npos;) {
    at += include.size();
    const std::string header = code.substr(at, code.find('"', at) - at);
    if (header.compare(0, 6, "model/") != 0 || header == "model/Vector.h") continue;
    gather(header, seen, text);
    gather(header.substr(0, header.size() - 1) + "cpp", seen, text);
  }
}

}  // namespace

std::string makersOf(const std::string& document) {
  std::set<std::string> seen;
  std::string text;
  for (const auto& [name, kind] : kinds())
    if (document.find(" " + name + " ") != document.npos ||
        document.find(" " + name + "'") != document.npos)
      gather(kind.file, seen, text);
  return document.find(kCall) == document.npos ? "" : text;
}

std::string withModels(const std::string& document, double scale) {
  std::string result;
  size_t from = 0;
  for (size_t at; (at = document.find(kCall, from)) != document.npos;) {
    const size_t end = document.find('\'', at);
    result += document.substr(from, at - from) +
              drawn(document.substr(at + kCall.size(), end - at - kCall.size()), scale);
    from = end;
  }
  return result + document.substr(from);
}
