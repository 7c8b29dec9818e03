#pragma once

#include <atomic>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

// Resource packs: pictures and tables newer than the shipped ones. A source (a folder or the URL of
// one) holds `packs.json`, which names the packs that belong to the game now, and a tar archive for
// each:
//
//   {"packs": [{"file": "winter-3.tar.gz", "size": 81920, "sha256": "9f86d081..."}]}
//
// On the device each pack lies unpacked in a folder named by its hash, beside the `packs.json` that
// is in use. That file is replaced last, so the device holds either the old packs or the new ones.
class ModuleUtil {
 public:
  // The authority is a certificate to trust, beside the device's own (PEM file).
  explicit ModuleUtil(std::filesystem::path folder, std::filesystem::path authority = {})
      : folder_(std::move(folder)), authority_(std::move(authority)) {}

  // The packs in use, later ones going before earlier ones.
  std::vector<std::filesystem::path> packs() const;

  // Brings the packs up to date; if it fails, nothing is left of what was on its way. Downloads
  // take long: call it from a thread of its own.
  struct Progress {
    std::atomic<int> total = 0, pack = 0;  // percent of everything, and of the pack at hand
    std::atomic<bool> cancelled = false;
  };
  void update(const std::string& source, Progress& progress) const;

  // Forgets all packs; the next update fetches them anew.
  void clear() const;

 private:
  void bring(const std::string& source, Progress& progress) const;

  std::filesystem::path folder_, authority_;
};

// Where the game's tables lie, the newest first: in the packs, then among the shipped files.
inline std::vector<std::filesystem::path> dataFolders(
    const std::filesystem::path& home, const std::vector<std::filesystem::path>& packs) {
  std::vector<std::filesystem::path> folders;
  for (const auto& pack : packs) {
    if (exists(pack / "res/data")) folders.push_back(pack / "res/data");
  }
  folders.push_back(home / "res/data");
  folders.push_back(home / "data");
  return folders;
}

struct DownloadError : std::runtime_error {
  using runtime_error::runtime_error;
};
struct UnpackError : std::runtime_error {
  using runtime_error::runtime_error;
};
