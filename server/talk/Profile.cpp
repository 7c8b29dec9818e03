#include "server/talk/Profile.h"

#include <map>

#include "rules/garage/TankStrength.h"
#include "server/talk/Chat.h"

namespace {

auto& parts() {
  static std::multimap<std::string_view, ProfilePart::Fill> all;  // by file
  return all;
}

Outcome view(Request& request) {
  const auto id = request.arg<PlayerId>("player");
  if (!request.exists(id)) return unknownPlayer;
  Profile profile{.player = cardOf(request, id)};
  for (const auto& [file, fill] : parts()) fill(request, id, profile);
  request.answer("profile", profile);
  return done;
}

void fillTanks(Request& request, PlayerId id, Profile& profile) {
  const Player& player = request.player(id);
  const auto& garage = player.get<Garage>();
  for (size_t place = 0; place < garage.formation.size(); ++place) {
    const TankId tank = garage.formation[place];
    if (tank == TankId{}) continue;
    const OwnedTank& owned = garage.tanks.at(tank);
    Profile::Tank shown{.tank = tank,
                        .place = static_cast<int>(place) + 1,
                        .level = owned.level,
                        .star = starOf(request.tables(), tank, owned),
                        .power = fightPower(attributesOf(request.tables(), player, tank))};
    for (const auto& [piece, equip] : player.get<Armoury>().pieces) {
      if (equip.tank == tank) shown.equips.push_back(equip);
    }
    profile.tanks.push_back(std::move(shown));
  }
}

void fillResearch(Request& request, PlayerId id, Profile& profile) {
  const Player& player = request.player(id);
  profile.technologies = player.get<Laboratory>().technologies;
  for (int kind = 1; kind <= armamentKinds; ++kind) {
    const bool open =
        player.get<Commander>().level >= openLevel(request.tables(), ArmamentKind{kind});
    profile.armaments.push_back(open ? armamentOf(player, ArmamentKind{kind}).level : 0);
  }
}

const ProfilePart tanks{fillTanks};
const ProfilePart research{fillResearch};

const Feature profiles{{"profile.view", view}};

}  // namespace

ProfilePart::ProfilePart(Fill fill, std::source_location from) {
  parts().emplace(fileNameOf(from), fill);
}
