// Lays drawn pictures side by side, to judge a family as a whole.
#include <algorithm>
#include <fstream>
#include <iostream>
#include <regex>
#include <vector>

#include "tool/Surface.h"

namespace {

struct Entry {
  std::string path, file;
  int width, height, x, y;
};

std::vector<Entry> find(const std::string& build, const std::vector<std::regex>& patterns) {
  std::ifstream in(build + "/Resources/pictures.txt");
  std::string word;
  in >> word >> word;  // the scale
  std::vector<Entry> found;
  for (Entry e; in >> e.path >> e.width >> e.height >> e.file >> e.x >> e.y;)
    for (const auto& pattern : patterns)
      if (std::regex_search(e.path, pattern)) {
        found.push_back(e);
        break;
      }
  return found;
}

}  // namespace

int main(int count, char** arguments) try {
  if (count < 4) {
    std::cerr << "usage: sheet BUILD_FOLDER FILE PATTERN...\n";
    return 2;
  }
  const std::string build = arguments[1];
  const auto entries = find(build, {arguments + 3, arguments + count});
  constexpr int width = 1560, gap = 8;
  std::vector<std::pair<int, int>> places;
  int x = gap, y = gap, row = 0;
  for (const Entry& entry : entries) {
    if (x + entry.width + gap > width && x > gap) {
      x = gap;
      y += row + gap;
      row = 0;
    }
    places.emplace_back(x, y);
    x += entry.width + gap;
    row = std::max(row, entry.height);
  }
  const Surface sheet = emptySurface(width, y + row + gap);
  cairo_t* context = cairo_create(sheet.get());
  cairo_set_source_rgb(context, 0.36, 0.38, 0.36);
  cairo_paint(context);
  for (size_t i = 0; i < entries.size(); ++i) {
    const Entry& entry = entries[i];
    const std::string file = build + "/" + entry.file;
    const bool isPhoto = file.compare(file.size() - 4, 4, ".jpg") == 0;
    const Surface picture = isPhoto ? readJpeg(file) : readPng(file);
    cairo_set_source_surface(context, picture.get(), places[i].first - entry.x,
                             places[i].second - entry.y);
    cairo_rectangle(context, places[i].first, places[i].second, entry.width, entry.height);
    cairo_fill(context);
  }
  cairo_destroy(context);
  writePng(sheet, arguments[2]);
  std::cout << entries.size() << " pictures\n";
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
