#include "tool/Picture.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <map>
#include <sstream>

namespace {

// Words are parted by blanks; quotes keep the blanks of a text.
std::vector<std::string> words(const std::string& line) {
  std::vector<std::string> result;
  std::istringstream in(line);
  for (std::string word; in >> std::quoted(word);) result.push_back(word);
  return result;
}

Picture parse(const std::string& line) {
  const auto parts = words(line);
  Picture picture;
  char end;
  if (parts.size() < 3) throw std::runtime_error("expected: path WIDTHxHEIGHT family arguments");
  if (std::sscanf(parts[1].c_str(), "%dx%d%c", &picture.width, &picture.height, &end) != 2 ||
      picture.width < 1 || picture.height < 1 || picture.width > 2044 || picture.height > 2044)
    throw std::runtime_error("bad size " + parts[1]);
  picture.path = parts[0];
  if (picture.path.find("..") != std::string::npos || picture.path.front() == '/')
    throw std::runtime_error("bad path " + picture.path);
  picture.family = parts[2];
  picture.arguments.assign(parts.begin() + 3, parts.end());
  return picture;
}

}  // namespace

std::vector<Picture> readPictures(const std::string& folder) {
  std::vector<std::filesystem::path> lists;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".txt") lists.push_back(entry.path());
  std::sort(lists.begin(), lists.end());

  std::vector<Picture> pictures;
  std::map<std::string, std::string> seen;
  for (const auto& list : lists) {
    std::ifstream in(list);
    std::string atlas = "?";
    int number = 0;
    for (std::string line; std::getline(in, line);) {
      const std::string source = list.string() + ":" + std::to_string(++number);
      if (line.empty() || line[0] == '#') continue;
      try {
        if (line[0] == '[') {
          atlas = line.substr(1, line.find(']') - 1);
          if (atlas == "files") atlas.clear();
          continue;
        }
        if (atlas == "?") throw std::runtime_error("no [atlas] or [files] above");
        Picture picture = parse(line);
        picture.atlas = atlas;
        picture.source = source;
        const auto [first, isNew] = seen.emplace(picture.path, source);
        if (!isNew)
          throw std::runtime_error(picture.path + " is already listed at " + first->second);
        pictures.push_back(std::move(picture));
      } catch (const std::exception& error) {
        throw std::runtime_error(source + ": error: " + error.what());
      }
    }
  }
  return pictures;
}
