#include "server/Outline.h"

#include <algorithm>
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
          .power = fightPower(formationOf(tables, player)),
          .seen = commander.lastLogin};
}

// The power takes longer to compute than most requests. These sections change with nearly every
// one, and strengthen no tank.
bool isShown(std::string_view section, std::string_view patch) {
  if (section == Commander::section) {
    return std::ranges::any_of(
        std::initializer_list<std::string_view>{"\"name\"", "\"head\"", "\"level\"",
                                                "\"lastLogin\""},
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

void keepOutline(Storage& storage, const Tables& tables, const Player& player,
                 std::string_view changes) {
  bool shown = false;
  eachField(changes, [&](std::string_view section, std::string_view patch) {
    shown = shown || isShown(section, patch);
  });
  if (shown) write(storage, outlineOf(tables, player));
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
  std::vector<PlayerId> missing;  // computers, and who hasn't played since an earlier version
  for (const PlayerId id : players) {
    if (!stored.contains(id)) missing.push_back(id);
  }
  request.prepare(missing);
  for (const PlayerId id : missing) {
    const Outline& outline = stored[id] = outlineOf(request.tables(), request.player(id));
    if (!isComputer(request, id)) write(request.storage(), outline);
  }
  std::vector<Outline> outlines;
  for (const PlayerId id : players) outlines.push_back(stored.at(id));
  return outlines;
}
