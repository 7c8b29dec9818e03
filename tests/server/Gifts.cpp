#include "rules/EquipKind.h"
#include "rules/Items.h"
#include "rules/TankModel.h"
#include "server/Request.h"

namespace {

constexpr int64_t most = 1'000'000;

bool exists(const Tables& tables, AwardType type, int what) {
  switch (type) {
    case AwardType::Item:
      return tables.of<ItemModel>().find(ItemId{what});
    case AwardType::Tank:
      return tables.of<TankModel>().find(TankId{what});
    case AwardType::Equip:
    case AwardType::EquipFragment:
      return tables.of<EquipKind>().find(EquipId{what});
    case AwardType::Crew:
      return what >= 1 && what <= 52;
    default:
      return what >= 1 && what <= 10;
  }
}

// Lets a test give a player anything.
Outcome give(Request& request) {
  const auto num = request.arg<int64_t>("num");
  const auto type = request.arg<AwardType>("type");
  const int what = request.arg<int>("what", 0);
  if (num < 1 || num > most) return notUnderstood;
  if (!isResource(type) && !exists(request.tables(), type, what)) return notUnderstood;
  request.grant({{num, type, what}});
  return done;
}

Outcome teach(Request& request) {
  request.gainExp(request.playerId(), request.count(1'000'000'000'000));
  return done;
}

const Feature gifts{{"test.gift", give}, {"test.exp", teach}};

}  // namespace
