#include <algorithm>

#include "rules/Unlocks.h"
#include "rules/modes/WarPicture.h"
#include "server/Attempts.h"
#include "server/battle/Fights.h"

namespace {

Outcome open(Request& request) {
  const int picture = request.arg<int>("picture");
  if (const Outcome no =
          whyNotOpenPicture(request.tables(), request.player(), picture, request.now())) {
    return no;
  }
  auto& state = request.player().edit<WarPicture>();
  state.attempts.spend(pictureTerms, request.now());
  state.open = picture;
  state.held = {};
  state.troops = drawTroops(request.tables(), picture, {}, {}, request.random());
  return done;
}

Outcome hold(Request& request) {
  if (!request.player().get<WarPicture>().open) return noPicture;
  request.player().edit<WarPicture>().held = request.arg<decltype(WarPicture::held)>("held");
  return done;
}

// `price` is what the client showed: the player never pays another one.
Outcome refreshPicture(Request& request) {
  const Player& player = request.player();
  if (const Outcome no = whyNotRefresh(player, request.now())) return no;
  const int64_t price = priceOfRefresh(player, request.now());
  if (request.arg<int64_t>("price", 0) != price) return refreshPriceChanged;
  if (const Outcome no = request.pay(AwardType::Diamond, price)) return no;
  auto& state = request.player().edit<WarPicture>();
  state.refreshes.add(request.now());
  state.locks.add(request.now(), heldTroops(player));
  state.troops =
      drawTroops(request.tables(), state.open, state.troops, state.held, request.random());
  return done;
}

Outcome fightPicture(Request& request) {
  if (const Outcome no = whyNotFightPicture(request.player())) return no;
  auto& state = request.player().edit<WarPicture>();
  FightSide enemy = enemySide(request.tables(), state.troops);
  FightRecord record{.type = BattleType::WarPicture,
                     .place = enemy.name,
                     .background = state.open,
                     .attacker = sideOf(request, request.playerId()),
                     .defender = std::move(enemy)};
  request.announce(Act::FoughtWarPicture);
  if (fightOut(request, record).winner != Side::Attacker) return done;
  request.grant(awardOf(request.tables(), state.troops));
  state.completed = std::max(state.completed, state.open);
  state.open = 0;
  return done;
}

Outcome giveUp(Request& request) {
  if (!request.player().get<WarPicture>().open) return noPicture;
  request.player().edit<WarPicture>().open = 0;
  return done;
}

const Feature pictures{{"war_picture.open", open},
                       {"war_picture.hold", hold},
                       {"war_picture.refresh", refreshPicture},
                       {"war_picture.fight", fightPicture},
                       {"war_picture.give_up", giveUp},
                       {"war_picture.buy_attempt", buyAttempt<WarPicture, pictureTerms>}};

}  // namespace
