#include "server/Awards.h"

#include <algorithm>

#include "rules/EquipKind.h"
#include "rules/Expense.h"
#include "rules/Holdings.h"
#include "rules/Items.h"
#include "rules/Payment.h"
#include "rules/Shortage.h"
#include "rules/TankModel.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/CrewKind.h"
#include "rules/garage/SoulKind.h"
#include "server/Request.h"

namespace {

bool isLargeFor(const Player& payer, const AwardList& price, Time now) {
  return isLarge(price, payer.get<Commander>().level, amountOf(payer, AwardType::Diamond, now));
}

}  // namespace

void needKind(const Tables& tables, const AwardEntry& award) {
  if (award.type == AwardType::Item) {
    tables.of<ItemModel>().at(ItemId{award.id});
  } else if (award.type == AwardType::Tank) {
    tables.of<TankModel>().at(TankId{award.id});
  } else if (award.type == AwardType::Equip || award.type == AwardType::EquipFragment) {
    tables.of<EquipKind>().at(EquipId{award.id});
  } else if (award.type == AwardType::Crew) {
    tables.of<CrewKind>().at(CrewId{award.id});
  } else if (award.type == AwardType::WarSoul) {
    tables.of<SoulKind>().at(award.id);
  } else if (isAlloy(award.type)) {
    tables.of<Alloy>().at(Alloy::key(award.type, award.id));
  } else if (!isResource(award.type)) {
    throw DataError("no award is of the kind " + std::to_string(static_cast<int>(award.type)));
  }
}

Outcome Request::pay(const AwardList& price, int chance) {
  const bool isMuch = isLargeFor(player(), price, now());
  for (const auto& [num, type, id] : price) {
    if (num < 0) throw std::logic_error("a negative price");
    if (num == 0) continue;
    if (amountOf(player(), type, id, now()) < num) return shortOf(type, id);
    take(player(), {num, type, id}, now());
    if (type == AwardType::Energy) announce(Act::SpentEnergy, num);
    if (type == AwardType::Diamond) announce(Act::SpentDiamonds, num);
  }
  if ((isFreeNoMore(price) || isMuch) && isUnasked()) throw AsksFirst{price, chance};
  return done;
}

void Request::askIfLarge(const AwardList& most, int chance) {
  if (isUnasked() && isLargeFor(player(), most, now())) throw AsksFirst{most, chance};
}

bool Request::isFreeNoMore(const AwardList& price) {
  const auto money = std::ranges::find_if(price, [](const AwardEntry& part) {
    return part.type == AwardType::Diamond || part.type == AwardType::Silver;
  });
  if (money == price.end()) return false;
  static const Json withoutId = Json::parse(R"({"id":null})");
  const std::string wish = message_.merged(withoutId).dump();
  const std::string free = std::exchange(session_.lastFree, money->num == 0 ? wish : "");
  return money->num > 0 && free == wish;
}

void Request::grant(const AwardList& awards) {
  const AwardList came = credit(playerId(), awards);
  awards_.insert(awards_.end(), came.begin(), came.end());
}

AwardList Request::credit(PlayerId id, const AwardList& awards) {
  AwardList came;
  Player& receiver = player(id);
  for (AwardEntry award : awards) {
    if (award.num <= 0) continue;
    needKind(tables(), award);
    if (isResource(award.type)) {
      auto& commander = receiver.edit<Commander>();
      award.num *= growthOf(award.type, award.id, commander.level);
      award.id = 0;
      if (award.type == AwardType::Energy) {
        changeEnergy(commander, award.num, now());
      } else {
        commander.resources[award.type] += award.num;
      }
    } else if (award.type == AwardType::Item) {
      const auto& item = tables().of<ItemModel>().at(ItemId{award.id});
      if (item.opensByItself) {
        for (int64_t i = 0; i < award.num; ++i) {
          const AwardList gained = credit(id, openItem(tables(), item, random()));
          came.insert(came.end(), gained.begin(), gained.end());
        }
        continue;
      }
      receiver.edit<Depot>().items[item.id] += award.num;
    } else if (award.type == AwardType::Tank) {
      auto& tanks = receiver.edit<Garage>().tanks;
      const auto [tank, isNew] = tanks.try_emplace(TankId{award.id});
      tank->second.spare += static_cast<int>(award.num) - isNew;
      announce(Deed{id, Act::GainedTank, award.num, award.id});
    } else if (award.type == AwardType::Equip) {
      auto& armoury = receiver.edit<Armoury>();
      for (int64_t i = 0; i < award.num; ++i) {
        armoury.pieces[PieceId{++armoury.lastPiece}].kind = EquipId{award.id};
      }
      announce(Deed{id, Act::GainedEquip, award.num, award.id});
    } else if (award.type == AwardType::Crew) {
      auto& barracks = receiver.edit<Barracks>();
      barracks.known.insert(CrewId{award.id});
      for (int64_t i = 0; i < award.num; ++i) {
        barracks.crew[PieceId{++barracks.lastMember}].kind = CrewId{award.id};
      }
    } else if (award.type == AwardType::EquipFragment) {
      receiver.edit<Armoury>().fragments[EquipId{award.id}] += award.num;
    } else if (award.type == AwardType::WarSoul) {
      receiver.edit<WarSouls>().souls[award.id] += award.num;
    } else {
      receiver.edit<Armoury>().alloys[award.type][award.id] += award.num;
    }
    came.push_back(award);
  }
  return came;
}

int64_t Request::gainExp(PlayerId id, int64_t exp) {
  const auto& levels = tables().of<LevelRow>();
  auto& commander = player(id).edit<Commander>();
  commander.exp += exp;
  while (commander.exp >= levels.at(commander.level).exp) {
    const LevelRow* next = levels.find(commander.level + 1);
    if (!next) {  // the highest level: its bar stays full
      const int64_t full = levels.at(commander.level).exp;
      const int64_t lost = std::exchange(commander.exp, full) - full;
      return std::max<int64_t>(0, exp - lost);  // earlier tables may have let it hold more
    }
    commander.exp -= levels.at(commander.level).exp;
    changeEnergy(commander, energyPerLevel, now());
    ++commander.level;
    credit(id, next->award);
    announce(Deed{id, Act::LevelReached, commander.level});
  }
  return exp;
}
