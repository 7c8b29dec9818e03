#include "debug/ScriptedPlayer.h"

#include <cstdio>
#include <sstream>

#include "manager/Game.h"
#include "rules/Account.h"
#include "rules/Holdings.h"
#include "rules/TimedEvent.h"
#include "rules/campaign/Campaign.h"
#include "rules/campaign/Guide.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/Missions.h"
#include "rules/mine/Mine.h"
#include "rules/modes/WorldBoss.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/Notice.h"
#include "server/legion/Legion.h"
#include "server/mine/Mine.h"
#include "server/talk/Chat.h"
#include "server/talk/Drill.h"

namespace {

Outcome give(Request& request) {
  request.credit(request.playerId(), {{request.arg<int64_t>("num"), request.arg<AwardType>("type"),
                                       request.arg<int>("which")}});
  return done;
}

Outcome spend(Request& request) {
  return request.pay(request.arg<AwardType>("type"), request.arg<int64_t>("num"));
}

Outcome setLevel(Request& request) {
  auto& commander = request.player().edit<Commander>();
  commander.level = request.arg<int>("level");
  commander.exp = 0;
  return done;
}

Outcome setTanks(Request& request) {
  for (auto& [id, tank] : request.player().edit<Garage>().tanks)
    tank.level = request.arg<int>("level");
  return done;
}

Outcome setCleared(Request& request) {
  request.player().edit<CampaignProgress>().cleared = request.arg<CheckpointId>("checkpoint");
  return done;
}

// Past the guide, and with all that the town shows by and by.
Outcome knowTown(Request& request) {
  auto& guide = request.player().edit<Guide>();
  guide.step = Guide::finished;
  guide.toldLevel = 1000;
  guide.knowsTown = true;
  request.player().edit<WorldBoss>().announced = dayOf(request.now()) + 1000;
  return done;
}

// The world boss has just woken.
Outcome wakeBoss(Request& request) {
  request.player().edit<WorldBoss>().announced = 0;
  return done;
}

Outcome giveExploits(Request& request) {
  request.player().edit<Exploits>().held += request.arg<int64_t>("num");
  return done;
}

Outcome passStudies(Request& request) {
  request.player().edit<Career>().passed = request.arg<int>("num");
  return done;
}

// A gift code of 100 diamonds for one account.
Outcome addCode(Request& request) {
  request.storage().write("INSERT INTO gift_code VALUES (?, ?, 1, 0)",
                          {request.arg<std::string>("code"), R"([{"num":100,"type":1}])"});
  return done;
}

// The arena's award of the night, and the notice of a drill that a neighbour has won.
Outcome addMail(Request& request) {
  post(request, request.playerId(), 6003, {"12"}, {{20, AwardType::Diamond, 0}});
  FightRecord drill = drillOf(request, computerCommanders(request).front(), request.playerId());
  fight(request.tables(), drill);
  notify(request, request.playerId(), NoticeKind::Fight, 6303, {"林雪"}, ModuleType::Formation,
         request.keepFight(drill));
  return done;
}

// The robber is the first player whose mine can be raided.
Outcome beRobbed(Request& request) {
  const PlayerId robber = request.player().get<Mine>().targets.at(0);
  FightRecord raid = drillOf(request, robber, request.playerId());
  fight(request.tables(), raid);
  tellOfRaid(request, {.raider = robber,
                       .victim = request.playerId(),
                       .time = request.now(),
                       .fight = request.keepFight(raid),
                       .succeeded = true,
                       .loot = 1000});
  return done;
}

// Adds experience to the player's legion.
Outcome growLegion(Request& request) {
  addLegionExp(request, ownLegion(request), request.arg<int64_t>("exp"), request.playerId());
  return done;
}

Outcome dismissPlayer(Request& request) {
  request.player().edit<Membership>().legion = {};
  return done;
}

// A neighbour speaks.
Outcome speak(Request& request) {
  const auto neighbours = computerCommanders(request);
  if (neighbours.empty()) return noRole;  // no neighbours yet
  const PlayerId neighbour = neighbours.front();
  request.pushToAll("chat.line", ChatLine{.id = request.now(),
                                          .time = request.now(),
                                          .channel = request.arg<Channel>("channel"),
                                          .from = cardOf(request, neighbour),
                                          .to = cardOf(request, request.playerId()),
                                          .text = request.arg<std::string>("text")});
  return done;
}

}  // namespace

bool changeScriptedPlayer(const std::string& verb, const std::string& rest) {
  static const Feature feature{{"script.give", give},
                               {"script.spend", spend},
                               {"script.level", setLevel},
                               {"script.tanks", setTanks},
                               {"script.guided", knowTown},
                               {"script.code", addCode},
                               {"script.mail", addMail},
                               {"script.speak", speak},
                               {"script.robbed", beRobbed},
                               {"script.cleared", setCleared},
                               {"script.boss", wakeBoss},
                               {"script.legion", growLegion},
                               {"script.dismissed", dismissPlayer},
                               {"script.exploits", giveExploits},
                               {"script.studied", passStudies}};
  std::istringstream words(rest);
  int type = 0, which = 0;
  int64_t num = 0;
  if (verb == "give") {
    words >> type >> num >> which;
    requests().tell("script.give", {{"type", type}, {"num", num}, {"which", which}});
  } else if (verb == "spend") {
    words >> type >> num;
    requests().tell("script.spend", {{"type", type}, {"num", num}});
  } else if (verb == "level" || verb == "tanks") {
    requests().tell("script." + verb, {{"level", std::stoi(rest)}});
  } else if (verb == "exploits" || verb == "studied") {
    requests().tell("script." + verb, {{"num", std::stoi(rest)}});
  } else if (verb == "code") {
    requests().tell("script.code", {{"code", rest}});
  } else if (verb == "speak" || verb == "whisper") {
    const Channel channel = verb == "speak" ? Channel::World : Channel::Private;
    requests().tell("script.speak", {{"text", rest}, {"channel", channel}});
  } else if (verb == "dismissed") {
    requests().tell("script.dismissed");
  } else if (verb == "boss") {
    requests().tell("script.boss");
  } else if (verb == "mail") {
    requests().tell("script.mail");
  } else if (verb == "robbed") {
    requests().tell("script.robbed");
  } else if (verb == "cleared") {
    requests().tell("script.cleared", {{"checkpoint", std::stoi(rest)}});
  } else if (verb == "legion") {
    requests().tell("script.legion", {{"exp", std::stoi(rest)}});
  } else if (verb == "guided") {
    requests().tell("script.guided");
  } else {
    return false;
  }
  return true;
}

Time nextTimeAt(const std::string& clock, Time now) {
  int hour = 0, minute = 0, second = 0;
  if (std::sscanf(clock.c_str(), "%d:%d:%d", &hour, &minute, &second) != 3)
    throw std::runtime_error("no time of the day: " + clock);
  const Time offset = hours(hour) + minutes(minute) + second;
  const Time today = startOfDay(dayOf(now)) + offset;
  return today > now ? today : today + days(1);
}

Time nextRunOf(const std::string& name, Time now) {
  for (const TimedEvent* event : TimedEvent::all()) {
    if (event->name() != name) continue;
    for (const Time last = now + days(400); now < last; now += days(1)) {
      if (event->run(tables(), user().player(), now)) return now;
    }
  }
  throw std::runtime_error("no event called " + name + " is to come");
}
