// Lays pictures side by side: those of the build, to judge a family as a whole, or the files of a
// folder.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <regex>
#include <sstream>
#include <vector>

#include "tool/Surface.h"

namespace {

constexpr int kScreenWidth = 500;

struct Entry {
  std::string path, file;
  int width, height, x, y;
  double scale = 1;
};

Surface read(const std::string& file) {
  return file.ends_with(".jpg") ? readJpeg(file) : readPng(file);
}

std::vector<Entry> find(const std::string& build, const std::vector<std::regex>& patterns) {
  std::ifstream in(build + "/Resources/pictures.txt");
  std::vector<Entry> found;
  double scale = 1;
  for (std::string line; std::getline(in, line);) {
    std::istringstream words(line);
    Entry e;
    words >> e.path;
    if (e.path == "scale") {
      words >> scale;
      continue;
    }
    words >> e.width >> e.height >> e.file >> e.x >> e.y;
    e.scale = 1 / scale;
    for (const auto& pattern : patterns)
      if (std::regex_search(e.path, pattern)) {
        e.file = build + "/" + e.file;
        found.push_back(e);
        break;
      }
  }
  return found;
}

// All pictures of a folder in the order in which they were made, small enough for five in a row.
std::vector<Entry> allOf(const std::string& folder) {
  std::vector<std::filesystem::directory_entry> files;
  for (const auto& file : std::filesystem::directory_iterator(folder))
    if (const auto kind = file.path().extension(); kind == ".jpg" || kind == ".png")
      files.push_back(file);
  std::ranges::sort(files, {}, [](const auto& file) { return file.last_write_time(); });
  std::vector<Entry> all;
  for (const auto& file : files) {
    const Surface picture = read(file.path());
    const int width = cairo_image_surface_get_width(picture.get());
    const double scale = double(kScreenWidth) / width;
    all.push_back({file.path().stem(), file.path(), kScreenWidth,
                   int(cairo_image_surface_get_height(picture.get()) * scale), 0, 0, scale});
  }
  return all;
}

}  // namespace

int main(int count, char** arguments) try {
  if (count < 3) {
    std::cerr << "usage: sheet BUILD_FOLDER FILE PATTERN...\n       sheet FOLDER FILE\n";
    return 2;
  }
  const bool isFolder = count == 3;
  const auto entries =
      isFolder ? allOf(arguments[1]) : find(arguments[1], {arguments + 3, arguments + count});
  constexpr int gap = 8;
  const int columns = std::min(5, int(entries.size()));
  const int width = isFolder ? columns * (kScreenWidth + gap) + gap : 1560;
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
    const Surface picture = read(entry.file);
    cairo_save(context);
    cairo_translate(context, places[i].first, places[i].second);
    cairo_rectangle(context, 0, 0, entry.width, entry.height);
    cairo_scale(context, entry.scale, entry.scale);
    cairo_set_source_surface(context, picture.get(), -entry.x, -entry.y);
    cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_GOOD);
    cairo_fill(context);
    cairo_restore(context);
  }
  cairo_destroy(context);
  const std::string file = arguments[2];
  file.ends_with(".jpg") ? writeJpeg(sheet, file) : writePng(sheet, file);
  std::cout << entries.size() << " pictures\n";
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
