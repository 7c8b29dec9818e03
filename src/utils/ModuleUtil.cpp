#include "utils/ModuleUtil.h"

#include <archive.h>
#include <archive_entry.h>
#include <curl/curl.h>
#include <fcntl.h>
#include <sodium.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <fstream>
#include <functional>
#include <memory>
#include <nlohmann/json.hpp>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr uint64_t largestPack = 1ull << 30;  // bytes
constexpr uint64_t timesAsLarge = 50;         // at most, unpacked: tables shrink well
constexpr uint64_t alwaysUnpacked = 16ull << 20;
constexpr uint64_t roomToPlay = 100ull << 20;

struct Pack {
  std::string file, sha256;
  uint64_t size = 0;
};

// Games that start together may share a folder: one after the other brings it up to date.
class Turn {
 public:
  Turn(const fs::path& folder, const std::atomic<bool>& cancelled)
      : folder_(open(folder.c_str(), O_RDONLY | O_CLOEXEC)) {
    while (flock(folder_, LOCK_EX | LOCK_NB) && errno == EWOULDBLOCK && !cancelled) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
  }
  ~Turn() { close(folder_); }
  Turn(const Turn&) = delete;

 private:
  const int folder_;
};

// What a source says is checked before any of it becomes a path.
std::vector<Pack> readList(const std::string& text) {
  const auto plainName = [](const std::string& name) {
    return !name.empty() && name.front() != '.' && std::ranges::all_of(name, [](unsigned char c) {
      return std::isalnum(c) || c == '.' || c == '-' || c == '_';
    });
  };
  const auto hash = [](const std::string& text) {
    return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == text.npos;
  };
  std::vector<Pack> packs;
  try {
    const auto list = nlohmann::json::parse(text);
    for (const auto& pack : list.at("packs")) {
      packs.push_back({pack.at("file"), pack.at("sha256"), pack.at("size")});
      if (!plainName(packs.back().file) || !hash(packs.back().sha256) || !packs.back().size ||
          packs.back().size > largestPack) {
        throw DownloadError("packs.json names an impossible pack");
      }
    }
  } catch (const nlohmann::json::exception& error) {
    throw DownloadError(std::string("packs.json: ") + error.what());
  }
  return packs;
}

std::string readFile(const fs::path& path) {
  std::ifstream in(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

// A folder as a URL; other sources are one already.
std::string urlOf(const std::string& source) {
  if (source.find("://") != source.npos) return source;
  std::string url = "file://";
  for (const unsigned char c : fs::absolute(source).string()) {
    const char code[] = {'%', "0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15], 0};
    url += std::isalnum(c) || std::strchr("/-_.~", c) ? std::string(1, char(c)) : code;
  }
  return url;
}

using Sink = std::function<bool(const char*, size_t)>;

void fetch(const std::string& url, const fs::path& authority, const std::atomic<bool>& cancelled,
           const Sink& sink) {
  const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(),
                                                                 curl_easy_cleanup);
  if (!curl) throw DownloadError("no download possible");
  const auto write = +[](char* data, size_t, size_t size, void* sink) -> size_t {
    return (*static_cast<const Sink*>(sink))(data, size) ? size : 0;
  };
  curl_easy_setopt(curl.get(), CURLOPT_URL, url.c_str());
  if (!authority.empty()) curl_easy_setopt(curl.get(), CURLOPT_CAINFO, authority.c_str());
  // The list names the packs' hashes: whoever could change it on its way could change the game.
  curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, "https,file");
  curl_easy_setopt(curl.get(), CURLOPT_REDIR_PROTOCOLS_STR, "https");
  curl_easy_setopt(curl.get(), CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_FAILONERROR, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_CONNECTTIMEOUT, 10L);
  // A connection that stands still for half a minute is lost.
  curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_LIMIT, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_TIME, 30L);
  curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, write);
  curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &sink);
  const auto stop = +[](void* cancelled, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return int(*static_cast<const std::atomic<bool>*>(cancelled));
  };
  curl_easy_setopt(curl.get(), CURLOPT_XFERINFOFUNCTION, stop);
  curl_easy_setopt(curl.get(), CURLOPT_XFERINFODATA, &cancelled);
  curl_easy_setopt(curl.get(), CURLOPT_NOPROGRESS, 0L);
  if (const CURLcode code = curl_easy_perform(curl.get())) {
    throw DownloadError(url + ": " + curl_easy_strerror(code));
  }
}

void download(const std::string& url, const fs::path& authority, const Pack& pack,
              const fs::path& file, const std::atomic<bool>& cancelled,
              const std::function<void(uint64_t)>& advanced) {
  std::ofstream out(file, std::ios::binary);
  crypto_hash_sha256_state state;
  crypto_hash_sha256_init(&state);
  uint64_t size = 0;
  fetch(url, authority, cancelled, [&](const char* data, size_t length) {
    size += length;
    crypto_hash_sha256_update(&state, reinterpret_cast<const unsigned char*>(data), length);
    advanced(std::min(size, pack.size));
    return size <= pack.size && out.write(data, std::streamsize(length));
  });
  out.close();
  if (!out) throw DownloadError("cannot write " + file.string());

  unsigned char hash[crypto_hash_sha256_BYTES];
  char text[2 * sizeof hash + 1];
  crypto_hash_sha256_final(&state, hash);
  sodium_bin2hex(text, sizeof text, hash, sizeof hash);
  if (size != pack.size || text != pack.sha256) throw DownloadError(pack.file + " is damaged");
}

void unpack(const fs::path& file, const fs::path& folder) {
  const std::unique_ptr<archive, decltype(&archive_read_free)> in(archive_read_new(),
                                                                  archive_read_free);
  const std::unique_ptr<archive, decltype(&archive_write_free)> out(archive_write_disk_new(),
                                                                    archive_write_free);
  const auto check = [&](archive* which, int code) {
    if (code < ARCHIVE_OK) {
      throw UnpackError(file.string() + ": " + archive_error_string(which));
    }
  };
  archive_read_support_filter_all(in.get());
  archive_read_support_format_tar(in.get());
  archive_write_disk_set_options(out.get(), ARCHIVE_EXTRACT_SECURE_NODOTDOT);
  check(in.get(), archive_read_open_filename(in.get(), file.c_str(), 1 << 16));
  const std::string place = fs::canonical(folder).string() + "/";  // ".." is refused
  uint64_t left = std::max(fs::file_size(file) * timesAsLarge, alwaysUnpacked);
  archive_entry* entry = nullptr;
  int code;
  while ((code = archive_read_next_header(in.get(), &entry)) != ARCHIVE_EOF) {
    check(in.get(), code);
    if (archive_entry_filetype(entry) == AE_IFDIR) continue;
    if (archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry)) {
      throw UnpackError(file.string() + " holds something else than files");
    }
    const char* name = archive_entry_pathname(entry);  // null if this device can't write it
    if (!name) throw UnpackError(file.string() + " holds a file with an unreadable name");
    archive_entry_copy_pathname(entry, (place + name).c_str());
    archive_entry_set_perm(entry, 0644);
    check(out.get(), archive_write_header(out.get(), entry));
    const void* data;
    size_t size;
    la_int64_t offset;
    while ((code = archive_read_data_block(in.get(), &data, &size, &offset)) != ARCHIVE_EOF) {
      check(in.get(), code);
      // A sparse file may leave out what is empty, and takes the room nowhere.
      if (size > left) throw UnpackError(file.string() + " holds far more than its size tells");
      left -= size;
      check(out.get(), int(archive_write_data_block(out.get(), data, size, offset)));
    }
    check(out.get(), archive_write_finish_entry(out.get()));
  }
  check(out.get(), archive_write_close(out.get()));
}

// Clears away the unpacked packs that the list doesn't name, and nothing else: a server may fetch
// from the same folder.
void keepOnly(const std::string& list, const fs::path& folder) {
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    const std::string name = entry.path().filename();
    const bool isPack = name.size() == 2 * crypto_hash_sha256_BYTES && entry.is_directory(none);
    if (isPack && list.find(name) == list.npos) fs::remove_all(entry.path(), none);
  }
}

}  // namespace

std::vector<fs::path> ModuleUtil::packs() const {
  const std::string list = readFile(folder_ / "packs.json");
  if (list.empty()) return {};
  std::vector<fs::path> folders;
  try {
    for (const Pack& pack : readList(list)) folders.insert(folders.begin(), folder_ / pack.sha256);
  } catch (const DownloadError&) {
    return {};
  }
  // If the device has damaged the list or cleared a pack, the shipped files do.
  const bool whole =
      std::ranges::all_of(folders, [](const fs::path& pack) { return fs::exists(pack); });
  return whole ? folders : std::vector<fs::path>();
}

void ModuleUtil::update(const std::string& source, Progress& progress) const {
  std::error_code none;
  fs::create_directory(folder_, none);
  const Turn turn(folder_, progress.cancelled);
  if (progress.cancelled) return;
  const auto clearBroken = [&] {
    for (const char* part : {"download", "aside"}) fs::remove_all(folder_ / part, none);
  };
  clearBroken();  // of a game that was ended meanwhile
  try {
    bring(source, progress);
  } catch (...) {
    clearBroken();
    // The next update goes on with the packs that have come, unless the game needs the room.
    if (fs::space(folder_, none).available < roomToPlay) {
      keepOnly(readFile(folder_ / "packs.json"), folder_);
    }
    throw;
  }
}

void ModuleUtil::bring(const std::string& source, Progress& progress) const {
  const std::string place = urlOf(source);
  std::string list;
  fetch(place + "/packs.json", authority_, progress.cancelled, [&](const char* data, size_t size) {
    list.append(data, size);
    return list.size() < 1 << 20;
  });
  const std::vector<Pack> packs = readList(list);
  const std::string inUse = readFile(folder_ / "packs.json");
  keepOnly(list + inUse, folder_);  // the screen may still show what is in use
  const auto unpacked = [&](const Pack& pack) { return fs::exists(folder_ / pack.sha256); };
  if (list == inUse && std::ranges::all_of(packs, unpacked)) {
    progress.total = progress.pack = 100;
    return;
  }

  uint64_t all = 0, before = 0;
  for (const Pack& pack : packs) all += pack.size;
  for (const Pack& pack : packs) {
    const fs::path archive = folder_ / "download", aside = folder_ / "aside";
    if (!unpacked(pack)) {
      progress.pack = 0;
      download(place + "/" + pack.file, authority_, pack, archive, progress.cancelled,
               [&](uint64_t size) {
                 progress.pack = int(size * 100 / pack.size);
                 progress.total = int((before + size) * 100 / all);
               });
      fs::remove_all(aside);
      fs::create_directory(aside);
      unpack(archive, aside);
      sync();  // else a power failure could leave it there with empty files
      fs::rename(aside, folder_ / pack.sha256);
      fs::remove(archive);
    }
    before += pack.size;
  }
  std::ofstream out(folder_ / "packs.new", std::ios::binary);
  out << list;
  out.close();
  if (!out) throw DownloadError("cannot write " + folder_.string());
  sync();  // else it could leave an empty list
  fs::rename(folder_ / "packs.new", folder_ / "packs.json");
  progress.total = progress.pack = 100;
}

void ModuleUtil::clear() const {
  std::error_code error;
  fs::remove_all(folder_, error);
}
