#include "rules/Equipment.h"

#include "rules/Embattle.h"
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
  if (const Outcome no = whyNotMerge(request.tables(), request.player(), kind)) return no;
  const int64_t price = fragmentsFor(request.tables().of<EquipKind>().at(kind).quality);
  const int id = static_cast<int>(kind);
  if (const Outcome no = request.pay({{price, AwardType::EquipFragment, id}})) return no;
  request.grant({{1, AwardType::Equip, id}});
  return done;
}

const Feature equipment{{"equip.mount", mountPiece},
                        {"equip.mount_best", mountBest},
                        {"equip.strengthen", strengthen},
                        {"equip.merge", merge}};

}  // namespace
