#include "utils/DeviceFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <fstream>

namespace fs = std::filesystem;

namespace {

std::string contentOf(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

fs::path copyOf(const fs::path& file) {
  return file.string() + ".copy";
}

struct Handle {
  explicit Handle(const fs::path& path) : number(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {}
  ~Handle() {
    if (number >= 0) close(number);
  }
  Handle(const Handle&) = delete;
  const int number;
};

bool write(const fs::path& file, const std::string& text, DeviceFile::Worth worth) {
  const fs::path fresh = file.string() + ".new";
  std::error_code error;
  std::ofstream out(fresh, std::ios::binary);
  fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write, error);
  out << text;
  out.close();
  // Until it is synchronized a power cut may leave a file empty, even one that has been renamed
  // since.
  if (!out || (worth == DeviceFile::Worth::All && fsync(Handle(fresh).number) != 0)) return false;
  fs::rename(fresh, file, error);
  return !error;
}

}  // namespace

std::vector<std::string> DeviceFile::read() const {
  return {contentOf(path_), contentOf(copyOf(path_))};
}

void DeviceFile::change(Change change, std::function<void(bool)> done) const {
  const Handle folder(path_.parent_path());
  flock(folder.number, LOCK_EX);  // until it is closed
  const std::string text = change(contentOf(path_));
  const bool kept =
      write(path_, text, worth_) && (worth_ == Worth::Little || write(copyOf(path_), text, worth_));
  if (!kept) warn("The device can't remember anything in " + path_.string());
  done(kept);
}
