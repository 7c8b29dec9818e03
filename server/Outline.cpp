#include "server/Outline.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

#include "rules/Mail.h"
#include "rules/Notice.h"
#include "rules/Tally.h"
#include "rules/garage/TankStrength.h"
#include "rules/mine/Mine.h"
#include "server/ComputerCommanders.h"

namespace {

Outline outlineOf(const Tables& tables, const Player& player) {
  const auto& commander = player.get<Commander>();
  return {.id = commander.id,
          .name = commander.name,
          .head = commander.head,
          .level = commander.level,
          .power = fightPower(formationOf(tables, player))};
}

// The tally and the like change with nearly every request, and strengthen no tank.
bool isShown(std::string_view section, std::string_view patch) {
  if (section == Commander::section) {
    return std::ranges::any_of(
        std::initializer_list<std::string_view>{"\"name\"", "\"head\"", "\"level\""},
        [&](std::string_view field) { return patch.find(field) != patch.npos; });
  }
  return section != Tally::section && section != Mailbox::section && section != Notices::section &&
         section != Mine::section && section != MineNews::section;
}

void write(Storage& storage, const Outline& outline) {
  std::string json;
  Fields::append(json, outline);
  storage.writeLater(
      "INSERT INTO outline VALUES (?, ?) ON CONFLICT (player) DO UPDATE SET json = excluded.json",
      {static_cast<int64_t>(outline.id), json}, Storage::Repeated::LastCounts);
}

}  // namespace

void dropOutline(Storage& storage, PlayerId player, std::string_view changes) {
  bool isChanged = false;
  eachField(changes, [&](std::string_view section, std::string_view patch) {
    isChanged = isChanged || isShown(section, patch);
  });
  // The power takes longer to compute than most requests.
  if (isChanged) {
    storage.writeLater("DELETE FROM outline WHERE player = ?", {static_cast<int64_t>(player)},
                       Storage::Repeated::LastCounts);
  }
}

std::vector<Outline> outlinesOf(Request& request, const std::vector<PlayerId>& players) {
  std::unordered_map<PlayerId, Outline> stored;
  std::vector<int64_t> people;
  for (const PlayerId id : players) {
    if (!isOwnComputer(request, id)) people.push_back(static_cast<int64_t>(id));
  }
  request.storage().readEach(
      "SELECT player, json FROM outline WHERE player = ?", people,
      [&](auto& row) { Fields::read(Json::parse(row.text(1)), stored[PlayerId{row.integer(0)}]); });
  std::vector<PlayerId> missing;  // computers, and who has changed since
  for (const PlayerId id : players) {
    if (!stored.contains(id)) missing.push_back(id);
  }
  std::ranges::sort(missing);  // other processes may write the same rows: all in one order
  request.prepare(missing);
  for (const PlayerId id : missing) {
    const Outline& outline = stored[id] = outlineOf(request.tables(), request.player(id));
    if (!isComputer(request, id)) write(request.storage(), outline);
  }
  std::vector<Outline> outlines;
  for (const PlayerId id : players) outlines.push_back(stored.at(id));
  return outlines;
}

namespace {

// For those who have left: after a restart, a list would have to load them.
void makeOutlines(Request& request, Portion& portion) {
  constexpr int64_t idsAtOnce = 100;
  const int64_t last = request.storage().find("SELECT max(id) FROM player", {}).value_or(0);
  if (portion.at.empty()) portion.at = {0};
  while (portion.at[0] < last && portion.goesOn()) {
    std::optional<PlayerId> next;
    // Asked for the district, SQLite would go through all its players for each of these few.
    request.storage().read(
        "SELECT id, district, account FROM player WHERE id > ? AND id <= ? AND "
        "NOT EXISTS (SELECT 1 FROM outline WHERE outline.player = player.id) ORDER BY id",
        {portion.at[0], portion.at[0] + idsAtOnce}, [&](auto& row) {
          const bool isHere = row.integer(1) == request.districtNumber() && row.integer(2) > 0;
          if (isHere && !next) next = PlayerId{row.integer(0)};
        });
    portion.at[0] = next ? static_cast<int64_t>(*next) : portion.at[0] + idsAtOnce;
    if (next) outlinesOf(request, {*next});
  }
}

const DailyJob nightly{"outlines", 4, makeOutlines};
const DailyJob noon{"outlines.12", 12, makeOutlines};
const DailyJob evening{"outlines.20", 20, makeOutlines};

}  // namespace
