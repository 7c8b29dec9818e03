#include <sys/stat.h>

#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <map>
#include <optional>
#include <regex>
#include <set>
#include <sstream>

#include "rules/data/Tables.h"
#include "server/DistrictRow.h"
#include "server/GameServer.h"
#include "server/Log.h"
#include "server/Store.h"
#include "server/network/NetworkDoor.h"
#include "server/storage/Backups.h"
#include "utils/ModuleUtil.h"

namespace {

using std::chrono::milliseconds;

constexpr const char* usage =
    "Usage: ferrovant-server --storage FILE --certificate FILE --key FILE [--port NUMBER]\n"
    "                        [--backups FOLDER] [--proxies ADDRESS,ADDRESS...] [--store test]\n"
    "                        [--pages FOLDER] [--packs FOLDER_OR_URL] [--slow MILLISECONDS]\n"
    "                        [--districts 1-4,7 --address HOST:PORT]\n"
    "Serves the game over WebSocket with TLS. Certificate and key are PEM files.\n"
    "The storage may be a database of PostgreSQL, postgresql://USER@HOST/NAME, which several "
    "servers\n"
    "share: each has its own districts, and tells at which address players reach them.\n"
    "A copy of the storage is put into the folder for backups each day, and at the signal USR1.\n"
    "Proxies are those in front of the server that use the PROXY protocol.\n"
    "Browsers load the game from the folder for pages, at https://HOST:PORT/.\n"
    "Resource packs are fetched from that place when the server starts: the one of its clients.\n"
    "The test store sells diamonds and charges nothing: for development only. Without a store\n"
    "nothing is sold for money.\n";

uint16_t portOf(const std::map<std::string, std::string>& options) {
  const auto option = options.find("--port");
  if (option == options.end()) return 8443;
  uint16_t port = 0;
  const char* end = option->second.data() + option->second.size();
  const auto read = std::from_chars(option->second.data(), end, port);
  if (read.ec != std::errc{} || read.ptr != end) {
    throw std::runtime_error("no port has the number " + option->second);
  }
  return port;
}

// Whatever keeps all players waiting for so long is logged.
milliseconds slowOf(const std::map<std::string, std::string>& options) {
  const auto option = options.find("--slow");
  if (option == options.end()) return milliseconds(50);
  int slow = 0;
  const char* end = option->second.data() + option->second.size();
  const auto read = std::from_chars(option->second.data(), end, slow);
  if (read.ec != std::errc{} || read.ptr != end || slow < 1) {
    throw std::runtime_error("--slow takes milliseconds, not " + option->second);
  }
  return milliseconds(slow);
}

std::vector<std::string> listOf(const std::string& text) {
  std::vector<std::string> list;
  std::istringstream stream(text);
  for (std::string entry; std::getline(stream, entry, ',');) list.push_back(entry);
  return list;
}

std::set<int> districtsOf(const std::string& text, const Tables& tables) {
  std::set<int> districts;
  const auto& rows = tables.of<DistrictRow>();
  for (const std::string& part : listOf(text)) {
    int first = 0, last = 0, read = 0;
    const int count = std::sscanf(part.c_str(), "%d%n-%d%n", &first, &read, &last, &read);
    if (count == 1) last = first;
    if (size_t(read) != part.size() || first < 1 || last < first || last > 9999) {
      throw std::runtime_error("no districts are called " + part);
    }
    const auto isIn = [&](const DistrictRow& row) { return row.id >= first && row.id <= last; };
    if (std::ranges::none_of(rows, isIn)) {
      throw std::runtime_error("no district has the number " + part);
    }
    for (; first <= last; ++first) districts.insert(first);
  }
  return districts;
}

std::shared_ptr<const Store> storeOf(const std::map<std::string, std::string>& options) {
  const auto option = options.find("--store");
  if (option == options.end()) return nullptr;
  if (option->second != "test") throw std::runtime_error("no store is called " + option->second);
  return std::make_shared<TestStore>();
}

// The packs of the game's clients: what they bring must be the same here. They lie beside the
// storage, in a folder of their own: `packs` may be what a web server hands out, and processes that
// share a database read theirs for as long as they run.
std::vector<std::filesystem::path> packsOf(const std::map<std::string, std::string>& options) {
  const auto option = options.find("--packs");
  if (option == options.end()) return {};
  const std::string& storage = options.at("--storage");
  const std::string own =
      isPostgres(storage) ? "ferrovant-" + std::to_string(portOf(options)) : storage;
  const ModuleUtil modules(own + "-packs");
  try {
    ModuleUtil::Progress progress;
    modules.update(option->second, progress);
  } catch (const std::exception& error) {
    serverLog().write(std::string("The resource packs stay as they were: ") + error.what());
  }
  return modules.packs();
}

void serve(std::map<std::string, std::string> options) {
  if (isPostgres(options.at("--storage")) && options.count("--backups")) {
    throw std::runtime_error("--backups copies a file; PostgreSQL is backed up by pg_dump");
  }
  if (options.count("--districts") != options.count("--address")) {
    throw std::runtime_error("--districts and --address belong together");
  }
  if (options.count("--address") &&
      !std::regex_match(options["--address"], std::regex("[^\\s/[]+:[0-9]+"))) {
    throw std::runtime_error("--address takes HOST:PORT, not " + options["--address"]);
  }
  std::optional<const Backups> backups;
  if (options.count("--backups")) backups.emplace(options["--backups"], options["--storage"]);
  const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
  const Tables tables(dataFolders(home, packsOf(options)));
  tables.loadAll();
  tables.edition();  // of what was loaded: the files may change before the first client comes
  GameServer server(tables, {.storage = options.at("--storage"),
                             .store = storeOf(options),
                             .districts = districtsOf(options["--districts"], tables),
                             .address = options["--address"],
                             .forMany = true,
                             .took = [slow = slowOf(options)](auto what, auto time) {
                               const auto taken = std::chrono::round<milliseconds>(time);
                               if (taken < slow) return;
                               serverLog().write("slow: " + std::string(what) + " took " +
                                                 std::to_string(taken.count()) + " ms");
                             }});
  NetworkDoor door(server, {.port = portOf(options),
                            .certificate = options.at("--certificate"),
                            .key = options.at("--key"),
                            .proxies = listOf(options["--proxies"]),
                            .backups = backups ? &*backups : nullptr,
                            .pages = options["--pages"]});
  std::cout << "Serving on port " << door.port() << std::endl;
  door.run();
}

}  // namespace

int main(int count, char** words) {
  const std::set<std::string> known{"--storage", "--certificate", "--key",   "--port",
                                    "--backups", "--proxies",     "--store", "--districts",
                                    "--address", "--pages",       "--packs", "--slow"};
  std::map<std::string, std::string> options;
  bool understood = count % 2 == 1;
  for (int i = 1; i + 1 < count; i += 2) {
    understood = understood && known.contains(words[i]);
    options[words[i]] = words[i + 1];
  }
  if (!understood || !options.count("--storage") || !options.count("--certificate") ||
      !options.count("--key")) {
    std::cerr << usage;
    return 2;
  }
  umask(077);                     // storage, logs and backups are the owner's alone
  std::signal(SIGPIPE, SIG_IGN);  // who reads the log may have gone
  try {
    serve(options);
    return 0;
  } catch (const std::exception& error) {
    Log(std::cerr).write(std::string("The server ends: ") + error.what());
    return 1;
  }
}
