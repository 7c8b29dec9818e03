#include <cstdio>
#include <fstream>
#include <stdexcept>

#include "debug/ScriptsBegin.h"
#include "rules/Account.h"
#include "rules/data/Fields.h"
#include "server/Store.h"
#include "tools/balance/Lives.h"

namespace {

// As the game keeps it (model/LoginModel.h).
struct Remembered {
  AccountInfo account;
  std::string token;
  void fields(auto& f) { f("account", account), f("token", token); }
};

}  // namespace

void leaveProfile(const Tables& tables, const Style& style, int days, uint64_t seed,
                  const std::filesystem::path& folder) {
  if (std::filesystem::exists(folder / "game.sqlite")) {
    throw std::runtime_error(folder.string() + " is taken: somebody has played there already");
  }
  std::filesystem::create_directories(folder);
  const int64_t today = dayOf(scriptsBegin);
  Time now = startOfDay(today - days) + hours(7);
  GameServer server(tables, {.storage = folder / "game.sqlite",
                             .clock = [&now] { return now; },
                             .seed = seed,
                             .store = std::make_shared<TestStore>()});
  Life life(server, tables, now, style);
  for (int64_t day = today - days; day <= today; ++day) {
    for (const int hour : style.hours) {
      const Time visit = startOfDay(day) + hours(hour);
      if (visit + minutes(style.minutes) >= scriptsBegin) break;
      now = visit;
      life.visit();
    }
  }
  std::string text;
  const std::map<std::string, std::vector<Remembered>> accounts{
      {"", {{{.guest = 1, .district = 1}, life.key()}}}};
  Fields::append(text, accounts);
  std::ofstream(folder / "accounts.json") << text;
  std::ofstream(folder / "settings.json") << R"({"seenAnnouncement":1000000})";
  std::printf("level %d, power %lld\n", life.level(), static_cast<long long>(life.power()));
}
