#include "service/EmbeddedDoor.h"

#include <sqlite3.h>

#include <cstdio>
#include <ctime>
#include <utility>
#include <vector>

#include "engine/Display.h"
#include "server/GameServer.h"
#include "server/Store.h"
#include "server/storage/SqliteStorage.h"

namespace {

bool isDamaged(const StorageError& error) {
  const auto* fault = dynamic_cast<const SqliteError*>(&error);
  return fault && (fault->code == SQLITE_CORRUPT || fault->code == SQLITE_NOTADB);
}

std::string forPlayer(const StorageError& error) {
  std::fprintf(stderr, "%s\n", error.what());
  if (isDamaged(error)) return "存档已损坏，无法读取。";
  if (dynamic_cast<const NewerStorage*>(&error)) {
    return "存档来自较新版本的游戏，这个版本无法读取。\n请先更新游戏。";
  }
  const auto* fault = dynamic_cast<const SqliteError*>(&error);
  switch (fault ? fault->code : SQLITE_ERROR) {
    case SQLITE_BUSY:
      return "游戏已经打开了，请回到那个窗口继续。";
    case SQLITE_FULL:
      return "磁盘已满，进度无法继续保存。\n请清理出一些空间，再点重试。";
    default:
      return "存档无法写入。\n请检查磁盘空间和存档文件夹的权限，再点重试。";
  }
}

void setAside(const std::filesystem::path& storage) {
  const std::string aside = storage.string() + ".damaged" + std::to_string(std::time(nullptr));
  for (const char* part : {"-wal", "-shm", ""}) {
    std::error_code none;
    std::filesystem::rename(storage.string() + part, aside + part, none);
  }
}

class EmbeddedClient : public GameServer::Client {
 public:
  EmbeddedClient(GameServer& server, std::vector<std::string>& received)
      : GameServer::Client(server, {"embedded"}), received_(received) {}

 private:
  void send(const std::string& text) override { received_.push_back(text); }
  std::vector<std::string>& received_;
};

class EmbeddedDoor : public Door {
 public:
  EmbeddedDoor(const Tables& tables, EmbeddedSettings settings)
      : server_(tables, {.storage = settings.storage,
                         .clock = std::move(settings.clock),
                         .seed = settings.seed,
                         .store = std::make_shared<TestStore>()}) {}

  void send(const std::string& text) override {
    sent_.push_back(text);
    Display::wake();
  }

  State poll(const std::function<void(const std::string&)>& receive) override {
    if (!failure_.empty()) return State::Failed;
    try {
      for (const auto& text : std::exchange(sent_, {})) client_.receive(text);
    } catch (const StorageError& error) {
      failure_ = forPlayer(error);
      return State::Failed;
    }
    for (const auto& text : std::exchange(received_, {})) receive(text);
    return State::Open;
  }

  std::string failure() const override { return failure_; }

 private:
  GameServer server_;
  std::vector<std::string> sent_, received_;
  std::string failure_;
  EmbeddedClient client_{server_, received_};
};

}  // namespace

std::unique_ptr<Door> openEmbeddedDoor(const Tables& tables, EmbeddedSettings settings) {
  const std::filesystem::path storage = settings.storage;
  try {
    return std::make_unique<EmbeddedDoor>(tables, std::move(settings));
  } catch (const StorageError& error) {
    if (!isDamaged(error)) throw UnusableStorage(forPlayer(error));
    throw UnusableStorage{forPlayer(error) + "\n点“重试”从头开始，损坏的存档会另外保留。",
                          [storage] { setAside(storage); }};
  }
}
