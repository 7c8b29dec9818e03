#include "rules/garage/Equipment.h"

#include <algorithm>
#include <set>

#include "rules/data/Tables.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/TankStrength.h"

namespace {

using Pieces = std::array<const OwnedEquip*, 4>;

size_t slotOf(const EquipKind& kind) {
  return static_cast<size_t>(kind.part) - 1;
}

const EquipKind& kindOf(const Tables& tables, const OwnedEquip& piece) {
  return tables.of<EquipKind>().at(piece.kind);
}

Attributes alloysIn(const Tables& tables, const OwnedEquip& piece) {
  Attributes sum;
  for (size_t slot = 0; slot < piece.alloys.size(); ++slot) {
    if (piece.alloys[slot] == 0) continue;
    const AwardType alloy = alloyOf(slot);
    sum[Alloy::attribute(alloy)] +=
        tables.of<Alloy>().at(Alloy::key(alloy, piece.alloys[slot])).amount;
  }
  return sum;
}

// Each number of worn pieces keeps the bonuses of the smaller ones.
Attributes suitBonus(const Tables& tables, const Pieces& pieces) {
  std::map<SuitId, size_t> worn;
  for (const OwnedEquip* piece : pieces) {
    if (piece) ++worn[kindOf(tables, *piece).suit];
  }
  Attributes sum;
  for (const auto& [id, count] : worn) {
    const EquipSuit* suit = tables.of<EquipSuit>().find(id);
    for (size_t level = 0; suit && level + 2 <= count; ++level) {
      for (const auto& bonus : suit->bonuses[level]) sum[bonus.type] += bonus.amount;
    }
  }
  return sum;
}

Attributes sumOf(const Tables& tables, const Pieces& pieces) {
  Attributes sum = suitBonus(tables, pieces);
  for (const OwnedEquip* piece : pieces) {
    if (piece) sum += attributesOf(tables, *piece);
  }
  return sum;
}

Pieces piecesOf(const Armoury& armoury, const Outfit& outfit) {
  Pieces pieces{};
  for (size_t slot = 0; slot < pieces.size(); ++slot) {
    if (outfit[slot] != PieceId{}) pieces[slot] = &armoury.pieces.at(outfit[slot]);
  }
  return pieces;
}

}  // namespace

Attributes attributesOf(const Tables& tables, const OwnedEquip& piece) {
  const EquipKind& kind = kindOf(tables, piece);
  return Attributes(attributeOf(kind.part), kind.amountAt(piece.level)) + alloysIn(tables, piece);
}

Attributes equipmentOf(const Tables& tables, const Player& player, TankId tank) {
  const Pieces pieces = piecesOf(player.get<Armoury>(), outfitOf(tables, player, tank));
  return sumOf(tables, pieces) - alloysOf(tables, player, tank);
}

Attributes alloysOf(const Tables& tables, const Player& player, TankId tank) {
  Attributes sum;
  for (const auto& [id, piece] : player.get<Armoury>().pieces) {
    if (piece.tank == tank && tank != TankId{}) sum += alloysIn(tables, piece);
  }
  return sum;
}

Outfit outfitOf(const Tables& tables, const Player& player, TankId tank) {
  Outfit outfit{};
  for (const auto& [id, piece] : player.get<Armoury>().pieces) {
    if (piece.tank == tank && tank != TankId{}) outfit[slotOf(kindOf(tables, piece))] = id;
  }
  return outfit;
}

Outfit bestOutfit(const Tables& tables, const Player& player, TankId tank) {
  const Armoury& armoury = player.get<Armoury>();
  const auto& formation = player.get<Garage>().formation;
  struct Choice {
    PieceId id;
    SuitId suit;
    int64_t power;
  };
  std::array<std::vector<Choice>, 4> choices;
  std::set<SuitId> suits{SuitId{}};
  for (const auto& [id, piece] : armoury.pieces) {
    const bool taken = piece.tank != TankId{} && piece.tank != tank &&
                       std::find(formation.begin(), formation.end(), piece.tank) != formation.end();
    if (taken) continue;
    const EquipKind& kind = kindOf(tables, piece);
    choices[slotOf(kind)].push_back({id, kind.suit, fightPower(attributesOf(tables, piece))});
    suits.insert(kind.suit);
  }

  // A whole suit may do more than stronger pieces that don't belong together.
  Outfit best = outfitOf(tables, player, tank);
  int64_t bestPower = fightPower(sumOf(tables, piecesOf(armoury, best)));
  for (const SuitId suit : suits) {
    const auto worse = [suit](const Choice& a, const Choice& b) {
      const bool fits = suit != SuitId{} && a.suit == suit,
                 otherFits = suit != SuitId{} && b.suit == suit;
      return std::pair(fits, a.power) < std::pair(otherFits, b.power);
    };
    Outfit outfit{};
    for (size_t slot = 0; slot < outfit.size(); ++slot) {
      if (choices[slot].empty()) continue;
      outfit[slot] = std::max_element(choices[slot].begin(), choices[slot].end(), worse)->id;
    }
    const int64_t power = fightPower(sumOf(tables, piecesOf(armoury, outfit)));
    if (power > bestPower) best = outfit, bestPower = power;
  }
  return best;
}

PieceId promisingPiece(const Tables& tables, const Player& player, TankId tank) {
  const Armoury& armoury = player.get<Armoury>();
  const auto& formation = player.get<Garage>().formation;
  const Pieces worn = piecesOf(armoury, outfitOf(tables, player, tank));
  PieceId best{};
  int64_t most = fightPower(sumOf(tables, worn));
  for (const auto& [id, piece] : armoury.pieces) {
    const size_t slot = slotOf(kindOf(tables, piece));
    const bool taken =
        piece.tank != TankId{} && std::ranges::find(formation, piece.tank) != formation.end();
    if (!worn[slot] || taken) continue;
    OwnedEquip strengthened = piece;
    strengthened.level = worn[slot]->level;
    Pieces instead = worn;
    instead[slot] = &strengthened;
    const int64_t power = fightPower(sumOf(tables, instead));
    if (power > most) most = power, best = id;
  }
  return best;
}

bool isWanted(const Tables& tables, const Player& player, PieceId id) {
  const Armoury& armoury = player.get<Armoury>();
  const OwnedEquip& piece = armoury.pieces.at(id);
  const size_t slot = slotOf(kindOf(tables, piece));
  return std::ranges::any_of(player.get<Garage>().formation, [&](TankId tank) {
    if (tank == TankId{}) return false;
    const Pieces worn = piecesOf(armoury, outfitOf(tables, player, tank));
    OwnedEquip strengthened = piece;
    if (worn[slot]) strengthened.level = std::max(piece.level, worn[slot]->level);
    Pieces instead = worn;
    instead[slot] = &strengthened;
    return fightPower(sumOf(tables, instead)) > fightPower(sumOf(tables, worn));
  });
}

void mount(const Tables& tables, Armoury& armoury, PieceId id, TankId tank) {
  OwnedEquip& piece = armoury.pieces.at(id);
  const EquipPartType part = kindOf(tables, piece).part;
  for (auto& [other, worn] : armoury.pieces) {
    if (worn.tank == tank && kindOf(tables, worn).part == part) worn.tank = piece.tank;
  }
  piece.tank = tank;
}

const EquipLevel* nextLevel(const Tables& tables, const OwnedEquip& piece) {
  return tables.of<EquipLevel>().find(piece.level + 1);
}

std::optional<Refusal> whyNotStrengthen(const Tables& tables, const Player& player, PieceId id,
                                        Time now) {
  const auto& pieces = player.get<Armoury>().pieces;
  const auto piece = pieces.find(id);
  if (piece == pieces.end()) return pieceNotOwned;
  const EquipLevel* next = nextLevel(tables, piece->second);
  if (!next || next->id > equipLevelCap(player.get<Commander>().level)) return strengthenedToTheCap;
  return whyNotPay(player, AwardType::Silver, next->base, now);
}

int fairEquipLevel(int commanderLevel) {
  return (commanderLevel * 8 + 9) / 10;
}

bool lagsBehind(const Tables& tables, const Player& player, PieceId id, Time now) {
  const OwnedEquip& piece = player.get<Armoury>().pieces.at(id);
  return piece.level < fairEquipLevel(player.get<Commander>().level) &&
         !whyNotStrengthen(tables, player, id, now);
}

std::optional<Refusal> whyNotMerge(const Tables& tables, const Player& player, EquipId id,
                                   int64_t count) {
  const EquipKind* kind = tables.of<EquipKind>().find(id);
  if (!kind) return pieceNotOwned;
  return whyNotPay(
      player,
      {{count * fragmentsFor(kind->quality), AwardType::EquipFragment, static_cast<int>(id)}}, 0);
}
