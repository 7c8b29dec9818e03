// Draws the pictures of art/pictures/ into Resources/ of the build folder, and lists them in
// Resources/pictures.txt. What is drawn is kept under a name made from its source, so a second run
// draws only what changed.
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <mutex>
#include <numeric>
#include <regex>
#include <set>
#include <thread>

#include "model/Scene.h"
#include "tool/Atlas.h"
#include "tool/Family.h"
#include "tool/Font.h"
#include "tool/Surface.h"

namespace fs = std::filesystem;

namespace {

// Ends at the first fault: a full disk has one for each picture.
void onAllCores(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::mutex mutex;
  std::string fault;
  std::vector<std::thread> threads;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
    threads.emplace_back([&] {
      for (size_t item; (item = next++) < count;) try {
          work(item);
        } catch (const std::exception& error) {
          next = count;
          const std::lock_guard lock(mutex);
          if (fault.empty()) fault = error.what();
        }
    });
  for (auto& thread : threads) thread.join();
  if (!fault.empty()) throw std::runtime_error(fault);
}

// FNV-1a over the text: names a drawing by its content.
std::string nameOf(const std::string& text) {
  uint64_t hash = 14695981039346656037u;
  for (const unsigned char c : text) hash = (hash ^ c) * 1099511628211u;
  char name[17];
  std::snprintf(name, sizeof name, "%016llx", static_cast<unsigned long long>(hash));
  return name;
}

bool isPhoto(const Picture& picture) {
  return picture.atlas.empty() && fs::path(picture.path).extension() == ".jpg";
}

// The first page bears the atlas's own name.
std::string pageName(size_t page) {
  return page == 0 ? "" : std::string("_").append(std::to_string(page));
}

class Studio {
 public:
  Studio(const fs::path& art, const fs::path& build, int scale)
      : art_(art), build_(build), drawn_(build / "art"), scale_(scale) {
    setSourceFolder(art.string());
    fs::create_directories(drawn_);
  }

  void draw(const std::regex& wanted) {
    for (Picture& picture : readPictures((art_ / "pictures").string()))
      if (std::regex_search(picture.path, wanted)) pictures_.push_back(std::move(picture));
    files_.resize(pictures_.size());
    // Large pictures first, so that none keeps a core busy at the end.
    std::vector<size_t> order(pictures_.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [this](size_t a, size_t b) {
      return pictures_[a].width * pictures_[a].height > pictures_[b].width * pictures_[b].height;
    });
    onAllCores(order.size(), [&](size_t i) {
      files_[order[i]] = drawPicture(pictures_[order[i]]);
      if (isatty(STDOUT_FILENO)) showProgress();
    });
    std::vector<std::string> marks(pictures_.size());
    onAllCores(marks.size(), [&](size_t i) { marks[i] = markOf(pictures_[i]); });
    std::map<std::string, std::vector<size_t>> atlases;
    for (size_t i = 0; i < pictures_.size(); ++i)
      if (pictures_[i].atlas.empty()) {
        publish(files_[i], pictures_[i].path);
        list(pictures_[i], pictures_[i].path, 0, 0);
        if (!marks[i].empty()) index_[{scaleOf(pictures_[i]), pictures_[i].path}] += ' ' + marks[i];
      } else {
        atlases[pictures_[i].atlas].push_back(i);
      }
    const std::vector<std::pair<std::string, std::vector<size_t>>> work(atlases.begin(),
                                                                        atlases.end());
    onAllCores(work.size(), [&](size_t i) { drawAtlas(work[i].first, work[i].second); });
    writeIndex();
    forgetOldDrawings();
  }

  void makeFont(const std::string& pattern, const std::string& path) {
    const auto [collection, index] = findFont(pattern);
    publish(drawOnce(nameOf(collection + std::to_string(index)) + ".ttf",
                     [&](const std::string& file) { extractFont(collection, index, file); }),
            path);
  }

 private:
  void showProgress() {
    const std::lock_guard lock(mutex_);
    std::cout << "\rDrawing pictures: " << 100 * ++finished_ / pictures_.size() << " % "
              << std::flush;
  }

  // Painted scenes are soft, and there are many of them: half the pixels serve most.
  int scaleOf(const Picture& picture) const {
    return isPhoto(picture) && !picture.has("sharp") ? std::max(1, scale_ / 2) : scale_;
  }

  template <class Draw>
  fs::path drawOnce(const std::string& name, const Draw& draw) {
    const fs::path file = drawn_ / name;
    {
      const std::lock_guard lock(mutex_);
      if (!used_.insert(file).second) return file;  // another picture looks the same
    }
    if (fs::exists(file)) {
      fs::last_write_time(file, fs::file_time_type::clock::now());  // still in use
    } else {
      const std::string unfinished = file.string() + "." + std::to_string(getpid());
      draw(unfinished);
      fs::rename(unfinished, file);
    }
    return file;
  }

  fs::path drawPicture(const Picture& picture) {
    try {
      const std::string document = drawing(picture);
      const int scale = scaleOf(picture);
      // Modelled pictures are many and grainy; small tanks hide more.
      const int calmed = isPhoto(picture) || document.find("model:") == document.npos ? 0
                         : picture.family != "tank" || picture.width > 200            ? 1
                                                                                      : 2;
      const std::string name = nameOf(document + std::to_string(scale) + makersOf(document) +
                                      (calmed > 1 ? "calm2"
                                       : calmed   ? "calm"
                                                  : ""));
      return drawOnce(name + (isPhoto(picture) ? ".jpg" : ".png"), [&](const std::string& file) {
        const Surface drawn =
            render(withModels(document, scale), picture.width * scale, picture.height * scale);
        if (calmed) calm(drawn, calmed);
        (isPhoto(picture) ? writeJpeg : writePng)(drawn, file);
      });
    } catch (const std::exception& error) {
      throw std::runtime_error(picture.source + ": error: " + error.what());
    }
  }

  void drawAtlas(const std::string& atlas, const std::vector<size_t>& members) {
    std::vector<Frame> frames;
    std::string content = atlas;
    for (const size_t i : members) {
      frames.push_back(
          {files_[i].string(), pictures_[i].width * scale_, pictures_[i].height * scale_});
      content += files_[i].filename().string() + '\n';
    }
    const std::vector<Page> pages = layOut(frames);
    for (size_t page = 0; page < pages.size(); ++page) {
      const std::string number = pageName(page);
      const fs::path file = drawOnce(
          nameOf(content + number) + ".png",
          [&](const std::string& target) { drawPage(frames, int(page), pages[page], target); });
      publish(file, atlas + number + ".png");
    }
    for (size_t i = 0; i < members.size(); ++i) {
      const std::string number = pageName(frames[i].page);
      list(pictures_[members[i]], atlas + number + ".png", frames[i].x, frames[i].y);
    }
  }

  void publish(const fs::path& drawn, const std::string& path) {
    const fs::path file = build_ / path;
    fs::create_directories(file.parent_path());
    fs::remove(file);
    fs::create_hard_link(drawn, file);
  }

  void list(const Picture& picture, const std::string& file, int x, int y) {
    std::ostringstream line;
    line << picture.width << ' ' << picture.height << ' ' << file << ' ' << x << ' ' << y;
    const std::lock_guard lock(mutex_);
    index_[{scaleOf(picture), picture.path}] = line.str();
  }

  void writeIndex() const {
    std::ofstream out(build_ / "Resources/pictures.txt");
    int scale = 0;
    for (const auto& [picture, line] : index_) {
      if (picture.first != scale) out << "scale " << (scale = picture.first) << '\n';
      out << picture.second << ' ' << line << '\n';
    }
    if (!out.flush()) throw std::runtime_error("cannot write the index");
  }

  // Those of yesterday: going back to an earlier state of the sources draws nothing again.
  void forgetOldDrawings() const {
    const auto yesterday = fs::file_time_type::clock::now() - std::chrono::hours(24);
    std::error_code gone;
    for (const auto& entry : fs::directory_iterator(drawn_))
      if (entry.last_write_time(gone) < yesterday && !gone) fs::remove(entry.path(), gone);
  }

  fs::path art_, build_, drawn_;
  int scale_;
  std::vector<Picture> pictures_;
  std::vector<fs::path> files_;  // the drawing of each picture
  size_t finished_ = 0;
  std::mutex mutex_;
  std::set<fs::path> used_;
  std::map<std::pair<int, std::string>, std::string> index_;  // by scale and path
};

}  // namespace

int main(int count, char** arguments) try {
  if (count != 4 && count != 5) {
    std::cerr << "usage: draw ART_FOLDER BUILD_FOLDER SCALE [PATTERN]\n";
    return 2;
  }
  // Each picture takes and frees hundreds of megabytes: what one leaves serves the next, which is
  // much quicker than new memory.
  mallopt(M_ARENA_MAX, 1);
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, -1);
  Studio studio(arguments[1], arguments[2], std::max(1, std::atoi(arguments[3])));
  studio.makeFont("Noto Sans CJK SC:bold", "Resources/font/ttf/black_body.TTF");
  studio.makeFont("Noto Sans CJK SC:regular", "Resources/font/ttf/black_body_2.TTF");
  studio.draw(std::regex(count == 5 ? arguments[4] : ""));
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
