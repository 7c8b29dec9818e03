#include "service/EmbeddedDoor.h"

#include <utility>
#include <vector>

#include "engine/Display.h"
#include "server/GameServer.h"
#include "server/Store.h"

namespace {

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
      failure_ = error.what();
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
  return std::make_unique<EmbeddedDoor>(tables, std::move(settings));
}
