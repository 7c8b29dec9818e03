#include "rules/garage/Decomposition.h"

#include "server/Request.h"

namespace {

Outcome decompose(Request& request) {
  const auto scrap = request.arg<Scrap>("scrap");
  if (const Outcome no = whyNotDecompose(request.tables(), request.player(), scrap)) return no;
  const AwardList yield = yieldOf(request.tables(), request.player(), scrap);

  for (const auto& [tank, copies] : scrap.spares) {
    request.player().edit<Garage>().tanks.at(tank).spare -= copies;
    request.announce(Act::DecomposedTank, copies, static_cast<int>(tank));
  }
  for (const TankId tank : scrap.tanks) {
    request.player().edit<Garage>().tanks.erase(tank);
    for (auto& [id, piece] : request.player().edit<Armoury>().pieces) {
      if (piece.tank == tank) piece.tank = {};
    }
    for (auto& [id, member] : request.player().edit<Barracks>().crew) {
      if (member.tank == tank) member.tank = {};
    }
    request.announce(Act::DecomposedTank, 1, static_cast<int>(tank));
  }
  for (const PieceId id : scrap.equipment) {
    auto& pieces = request.player().edit<Armoury>().pieces;
    const int kind = static_cast<int>(pieces.at(id).kind);
    pieces.erase(id);
    request.announce(Act::DecomposedEquip, 1, kind);
  }
  request.grant(yield);
  return done;
}

const Feature decomposition{{"decompose.run", decompose}};

}  // namespace
