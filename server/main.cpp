#include <csignal>
#include <ctime>
#include <filesystem>
#include <iostream>
#include <map>
#include <random>

#include "rules/Tables.h"
#include "server/GameServer.h"
#include "server/NetworkDoor.h"

namespace {

constexpr const char* usage =
    "Usage: ferrovant-server --storage FILE --certificate FILE --key FILE [--port NUMBER]\n"
    "Serves the game over WebSocket with TLS. Certificate and key are PEM files.\n";

void serve(const std::map<std::string, std::string>& options) {
  const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
  const Tables tables({home / "res/data", home / "data"});
  GameServer server(tables, {.storage = options.at("--storage"),
                             .clock = [] { return Time(std::time(nullptr)); },
                             .seed = std::random_device()()});
  const int port = options.count("--port") ? std::stoi(options.at("--port")) : 8443;
  NetworkDoor door(server, {.port = static_cast<uint16_t>(port),
                            .certificate = options.at("--certificate"),
                            .key = options.at("--key")});
  std::cout << "Serving on port " << door.port() << std::endl;
  door.run();
}

}  // namespace

int main(int count, char** words) {
  std::map<std::string, std::string> options;
  for (int i = 1; i + 1 < count; i += 2) options[words[i]] = words[i + 1];
  if (count % 2 == 0 || !options.count("--storage") || !options.count("--certificate") ||
      !options.count("--key")) {
    std::cerr << usage;
    return 2;
  }
  try {
    serve(options);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
