#include <SDL.h>

#include <cstdio>
#include <filesystem>
#include <string>

#include "App.h"

namespace {

constexpr const char* usage =
    "Usage: ferrovant [--profile FOLDER] [--script FILE] [--server HOST:PORT] [--authority FILE] "
    "[--packs FOLDER_OR_URL]\n"
    "Without a server the game brings its own. The authority is a certificate to trust (PEM).\n"
    "Resource packs, newer pictures and data, are fetched from that place when the game starts.";

struct Options : App::Settings {
  std::string script, folder;
};

// The folder that keeps what this device remembers.
std::filesystem::path profileFolder(const std::string& wanted) {
  std::filesystem::path folder = wanted;
  if (wanted.empty()) {
    char* preferred = SDL_GetPrefPath("Ferrovant", "Ferrovant");
    folder = preferred ? preferred : "/dev/null";  // the game tells that it can't write there
    SDL_free(preferred);
  }
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  return folder;
}

Options read(int count, char** words) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    std::string* value = word == "--script"      ? &options.script
                         : word == "--profile"   ? &options.folder
                         : word == "--server"    ? &options.server
                         : word == "--authority" ? &options.authority
                         : word == "--packs"     ? &options.packs
#ifndef NDEBUG
                         : word == "--branches" ? &options.branches
#endif
                                                : nullptr;
    if (!value || i + 1 == count) throw std::runtime_error(usage);
    *value = words[++i];
  }
  return options;
}

void play(Options options) {
  char* base = SDL_GetBasePath();
  options.home = base ? base : ".";
  SDL_free(base);
  options.profile = profileFolder(options.folder);
  if (options.script.empty()) {
    while (!App(options).run()) {
    }
    return;
  }
  ScriptedPlay scripted{Script(options.script)};
  while (!App(options, &scripted).runScript()) {
  }
}

}  // namespace

int main(int count, char** words) {
  bool hasPlayer = false;
  try {
    const Options options = read(count, words);
    hasPlayer = options.script.empty();
    play(options);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    if (hasPlayer) {
      const std::string text = std::string("游戏无法启动，请重新安装。\n") + error.what();
      SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "钢铁先锋", text.c_str(), nullptr);
    }
    return 1;
  }
}
