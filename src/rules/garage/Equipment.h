#pragma once

#include <array>
#include <optional>

#include "rules/Attributes.h"
#include "rules/EquipKind.h"
#include "rules/Holdings.h"
#include "rules/Refusal.h"

class Player;
class Tables;

constexpr Refusal pieceNotOwned{1312};
constexpr Refusal strengthenedToTheCap{2501};

// What a piece adds to the tank that carries it.
Attributes attributesOf(const Tables& tables, const OwnedEquip& piece);

// What all the equipment that a tank carries adds to it, with suits and without its alloys.
Attributes equipmentOf(const Tables& tables, const Player& player, TankId tank);
Attributes alloysOf(const Tables& tables, const Player& player, TankId tank);

// The piece on each part of a tank, 0 for none.
using Outfit = std::array<PieceId, 4>;
Outfit outfitOf(const Tables& tables, const Player& player, TankId tank);

// The strongest that the tank could carry without taking from others in the formation.
Outfit bestOutfit(const Tables& tables, const Player& player, TankId tank);

// A piece that no tank of the formation carries and that would do more than one of this tank's,
// each with its own alloys, once it has the same level; 0 for none. The best outfit leaves it out
// as long as it isn't strengthened.
PieceId promisingPiece(const Tables& tables, const Player& player, TankId tank);

// Whether a tank of the formation would gain by this piece, at least once it is as strengthened as
// the one that it replaces.
bool isWanted(const Tables& tables, const Player& player, PieceId piece);

// Puts a piece on a tank. The tank that carried it gets the one that it replaces.
void mount(const Tables& tables, Armoury& armoury, PieceId piece, TankId tank);

// The next level, or null if there is none.
const EquipLevel* nextLevel(const Tables& tables, const OwnedEquip& piece);
std::optional<Refusal> whyNotStrengthen(const Tables& tables, const Player& player, PieceId piece,
                                        Time now);
// What a piece should have reached by then.
int fairEquipLevel(int commanderLevel);
// Whether a piece is below that although it could be strengthened now.
bool lagsBehind(const Tables& tables, const Player& player, PieceId piece, Time now);

// How many fragments make a piece.
constexpr int64_t fragmentsFor(QualityType quality) {
  return static_cast<int64_t>(quality);
}
constexpr int64_t mostMerged = 99;  // at once
std::optional<Refusal> whyNotMerge(const Tables& tables, const Player& player, EquipId kind,
                                   int64_t count = 1);
