#include "rules/garage/Equipment.h"

#include "rules/Items.h"
#include "rules/Unlocks.h"
#include "rules/garage/Alloy.h"
#include "server/Request.h"

namespace {

Outcome mountPiece(Request& request) {
  const auto piece = request.arg<PieceId>("piece");
  const auto tank = request.arg<TankId>("tank");
  if (!request.player().get<Garage>().tanks.contains(tank)) return tankNotOwned;
  if (!request.player().get<Armoury>().pieces.contains(piece)) return pieceNotOwned;
  mount(request.tables(), request.player().edit<Armoury>(), piece, tank);
  return done;
}

Outcome mountBest(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  if (!request.player().get<Garage>().tanks.contains(tank)) return tankNotOwned;
  for (const PieceId piece : bestOutfit(request.tables(), request.player(), tank)) {
    if (piece != PieceId{}) {
      mount(request.tables(), request.player().edit<Armoury>(), piece, tank);
    }
  }
  return done;
}

Outcome strengthen(Request& request) {
  const auto id = request.arg<PieceId>("piece");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotStrengthen(tables, request.player(), id, request.now())) return no;

  OwnedEquip& piece = request.player().edit<Armoury>().pieces.at(id);
  const EquipLevel& next = *nextLevel(tables, piece);
  if (const Outcome no = request.pay(AwardType::Silver, next.base)) return no;
  const bool more = next.id < equipLevelCap(request.player().get<Commander>().level) &&
                    tables.of<EquipLevel>().find(next.id + 1);
  const bool critical = more && request.random().between(1, 1000) <= next.criticalRate;
  piece.level = next.id + critical;
  request.answer("critical", critical);
  request.announce(Act::StrengthenedEquip, 1, static_cast<int>(piece.kind));
  return done;
}

Outcome merge(Request& request) {
  const auto kind = request.arg<EquipId>("equip");
  const int64_t count = request.arg<int64_t>("count", 1);
  if (count < 1 || count > mostMerged) return tooManyAtOnce;
  if (const Outcome no = whyNotMerge(request.tables(), request.player(), kind, count)) return no;
  const int64_t price = count * fragmentsFor(request.tables().of<EquipKind>().at(kind).quality);
  const int id = static_cast<int>(kind);
  if (const Outcome no = request.pay({{price, AwardType::EquipFragment, id}})) return no;
  request.grant({{count, AwardType::Equip, id}});
  return done;
}

// The slot that the request names, or null.
int* alloySlot(Request& request) {
  auto& pieces = request.player().edit<Armoury>().pieces;
  const auto piece = pieces.find(request.arg<PieceId>("piece"));
  const auto slot = request.arg<size_t>("slot");
  if (piece == pieces.end() || slot >= piece->second.alloys.size()) return nullptr;
  return &piece->second.alloys[slot];
}

// Puts an alloy of this level into a slot; 0 empties it. The former alloy returns to the store.
Outcome putAlloy(Request& request, int& slot, AwardType kind, int level) {
  const int before = slot;
  if (level != 0) {
    if (const Outcome no = request.pay({{1, kind, level}})) return no;
  }
  slot = level;
  if (before != 0) request.credit(request.playerId(), {{1, kind, before}});
  return done;
}

Outcome mountAlloy(Request& request) {
  if (!isOpen(request.tables(), "alloy", request.player().get<Commander>().level)) {
    return featureClosed;
  }
  int* slot = alloySlot(request);
  if (!slot) return pieceNotOwned;
  return putAlloy(request, *slot, alloyOf(request.arg<size_t>("slot")), request.arg<int>("level"));
}

Outcome mountBestAlloys(Request& request) {
  if (!isOpen(request.tables(), "alloy", request.player().get<Commander>().level)) {
    return featureClosed;
  }
  for (const auto& [piece, slot, level] : betterAlloys(request.player())) {
    int& place = request.player().edit<Armoury>().pieces.at(piece).alloys[slot];
    if (const Outcome no = putAlloy(request, place, alloyOf(slot), level)) return no;
  }
  return done;
}

Outcome raiseAlloy(Request& request) {
  const auto kind = request.arg<AwardType>("kind");
  const int level = request.arg<int>("level");
  if (!isAlloy(kind)) return notUnderstood;
  if (const Outcome no = whyNotRaise(request.tables(), request.player(), kind, level, false)) {
    return no;
  }
  if (const Outcome no = request.pay({{1 + othersToRise(request.tables(), level), kind, level}})) {
    return no;
  }
  request.credit(request.playerId(), {{1, kind, level + 1}});
  request.announce(Act::UpgradedAlloy);
  return done;
}

Outcome raiseMountedAlloy(Request& request) {
  int* slot = alloySlot(request);
  if (!slot || *slot == 0) return pieceNotOwned;
  const AwardType kind = alloyOf(request.arg<size_t>("slot"));
  if (const Outcome no = whyNotRaise(request.tables(), request.player(), kind, *slot, true)) {
    return no;
  }
  if (const Outcome no = request.pay({{othersToRise(request.tables(), *slot), kind, *slot}})) {
    return no;
  }
  ++*slot;
  request.announce(Act::UpgradedAlloy);
  return done;
}

const Feature equipment{
    {"equip.mount", mountPiece},      {"equip.mount_best", mountBest},
    {"equip.strengthen", strengthen}, {"equip.merge", merge},
    {"alloy.mount", mountAlloy},      {"alloy.mount_best", mountBestAlloys},
    {"alloy.raise", raiseAlloy},      {"alloy.raise_mounted", raiseMountedAlloy}};

}  // namespace
