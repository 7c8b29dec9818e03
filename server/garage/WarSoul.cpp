#include "rules/garage/WarSoul.h"

#include "rules/garage/TankStrength.h"
#include "server/talk/Profile.h"

namespace {

// Moves the soul from a slot into the store. The player gets its fragments back.
void release(Request& request, TankId tank, size_t slot) {
  const MountedSoul soul = soulsOf(request.player(), tank).at(slot);
  if (soul.kind == 0) return;
  request.player().edit<WarSouls>().mounted[tank][slot] = {};
  request.credit(request.playerId(), {{1, AwardType::WarSoul, soul.kind}});
  request.grant({{fragmentsIn(request.tables(), soul), AwardType::SoulFragment, 0}});
}

Outcome mountSoul(Request& request, TankId tank, int kind) {
  if (const Outcome no = whyNotMountSoul(request.tables(), request.player(), tank, kind)) return no;
  const size_t slot = slotOf(request.tables().of<SoulKind>().at(kind));
  release(request, tank, slot);
  auto& souls = request.player().edit<WarSouls>();
  if (--souls.souls[kind] == 0) souls.souls.erase(kind);
  souls.mounted[tank][slot] = {kind, 1};
  return done;
}

Outcome mount(Request& request) {
  return mountSoul(request, request.arg<TankId>("tank"), request.arg<int>("soul"));
}

Outcome mountBestSouls(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  for (size_t slot = 0; slot < SoulSlots{}.size(); ++slot) {
    const int soul = betterSoul(request.tables(), request.player(), tank, slot);
    if (soul == 0 || request.player().get<Commander>().level < openLevelOfSlot(slot)) continue;
    if (const Outcome no = mountSoul(request, tank, soul)) return no;
  }
  return done;
}

Outcome raiseSoul(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  const auto slot = request.arg<size_t>("slot");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotRaiseSoul(tables, request.player(), tank, slot, request.now())) {
    return no;
  }
  const MountedSoul soul = soulsOf(request.player(), tank)[slot];
  if (const Outcome no = request.pay(AwardType::SoulFragment, fragmentsToRaise(tables, soul))) {
    return no;
  }
  const MountedSoul next = nextSoul(tables, slot, soul);
  request.player().edit<WarSouls>().mounted[tank][slot] = next;
  request.announce(Act::RaisedSoul, 1, next.kind);
  return done;
}

Outcome dissolve(Request& request) {
  const auto chosen = request.arg<SoulCounts>("souls");
  if (const Outcome no = whyNotDissolveSouls(request.player(), chosen)) return no;
  int64_t fragments = 0;
  for (const auto& [kind, count] : chosen) {
    auto& souls = request.player().edit<WarSouls>().souls;
    if ((souls.at(kind) -= count) == 0) souls.erase(kind);
    fragments += count * fragmentsFor(request.tables(), request.tables().of<SoulKind>().at(kind));
  }
  request.grant({{fragments, AwardType::SoulFragment, 0}});
  return done;
}

const Feature souls{{"soul.mount", mount},
                    {"soul.mount_best", mountBestSouls},
                    {"soul.raise", raiseSoul},
                    {"soul.dissolve", dissolve}};

// The player keeps the souls of a decomposed tank.
const ActListener outlive{[](Request& request, const Deed& deed) {
  const TankId tank{deed.what};
  const Player& player = request.player(deed.player);
  if (deed.act != Act::DecomposedTank || player.get<Garage>().tanks.contains(tank) ||
      !player.get<WarSouls>().mounted.contains(tank)) {
    return;
  }
  for (size_t slot = 0; slot < SoulSlots{}.size(); ++slot) release(request, tank, slot);
  request.player().edit<WarSouls>().mounted.erase(tank);
}};

// The souls of the strongest tank in the formation.
const ProfilePart shownSouls{[](Request& request, PlayerId id, Profile& profile) {
  const Player& player = request.player(id);
  int64_t most = 0;
  for (const TankId tank : player.get<Garage>().formation) {
    if (tank == TankId{}) continue;
    const int64_t power = fightPower(attributesOf(request.tables(), player, tank));
    if (power <= most) continue;
    most = power;
    profile.souls.clear();
    for (const MountedSoul& soul : soulsOf(player, tank)) {
      if (soul.kind != 0) profile.souls[soul.kind] = soul.level;
    }
  }
}};

}  // namespace
