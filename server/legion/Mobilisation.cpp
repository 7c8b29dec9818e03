#include <algorithm>

#include "rules/Commander.h"
#include "server/legion/Legion.h"

// Mobilisations: one of each quality at a time. What any member does counts. All who joined one are
// paid when it is fulfilled, even if they have changed legions since.

namespace {

constexpr size_t mostComputerCalls = 2;  // running at once
constexpr double deedsAnHour = .2;       // by each computer commander

struct Calls {
  static constexpr const char* section = "mobilisations";
  std::map<QualityType, RunningMobilisation> running;
  void fields(auto& f) { f("running", running); }
};

const Mobilisation& rowOf(Request& request, int id) {
  return request.tables().of<Mobilisation>().at(id);
}

// The mobilisations that the player may start today.
const std::vector<int>& offersOf(Request& request) {
  auto& member = request.player().edit<Membership>();
  if (!isToday(member.offerDay, request.now())) {
    member.offerDay = dayOf(request.now());
    member.offers.clear();
    while (member.offers.size() < mobilisationOffers) {
      const int id = request.random()
                         .pick(request.tables().of<Mobilisation>().rows(), &Mobilisation::weight)
                         .id;
      if (std::find(member.offers.begin(), member.offers.end(), id) == member.offers.end()) {
        member.offers.push_back(id);
      }
    }
  }
  return member.offers;
}

void fulfil(Request& request, LegionId id, const RunningMobilisation& call) {
  const Mobilisation& row = rowOf(request, call.id);
  editLegion<Calls>(request, id).running.erase(row.quality);
  for (const auto& [player, deeds] : call.members) {
    AwardList awards{{row.contribution(), AwardType::Contribution, 0},
                     {row.silver, AwardType::Silver, 1}};
    int64_t exp = row.exp;
    if (player == call.caller) {
      add(awards, {{row.contribution(), AwardType::Contribution, 0},
                   {row.callerSilver, AwardType::Silver, 1}});
      exp += row.callerExp;
    }
    addLegionExp(request, id, exp, player);
    earn(request, player, "军团动员：" + row.title, std::move(awards));
  }
  tellLegion(request, id, LegionPart::Mobilisation, "动员“" + row.title + "”圆满完成！");
}

void count(Request& request, LegionId id, PlayerId player, int kind, int64_t deeds) {
  const auto running = legionState<Calls>(request, id).running;
  for (const auto& [quality, seen] : running) {
    const Mobilisation& row = rowOf(request, seen.id);
    if (row.kind != kind) continue;
    RunningMobilisation& call = editLegion<Calls>(request, id).running.at(quality);
    if (const auto own = call.members.find(player); own != call.members.end()) own->second += deeds;
    call.done += deeds;
    if (call.done >= row.count) fulfil(request, id, RunningMobilisation(call));
  }
}

const ActListener deeds{[](Request& request, const Deed& deed) {
  const int kind = mobilisedKind(deed.act);
  if (!kind || !inLegion(request.player(deed.player))) return;
  count(request, request.player(deed.player).get<Membership>().legion, deed.player, kind,
        deed.count);
}};

Outcome offer(Request& request) {
  ownLegion(request, LegionPart::Mobilisation);
  offersOf(request);
  answerLegion(request);
  return done;
}

void begin(Request& request, LegionId id, int mobilisation, PlayerId caller) {
  const Mobilisation& row = rowOf(request, mobilisation);
  const std::string& name = legionState(request, id).members.at(caller).name;
  editLegion<Calls>(request, id).running[row.quality] = {
      .id = row.id, .caller = caller, .callerName = name, .members = {{caller, 0}}};
  tellLegion(request, id, LegionPart::Mobilisation, name + "发布动员“" + row.title + "”");
}

Outcome create(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Mobilisation);
  const int mobilisation = request.arg<int>("mobilisation");
  const auto& offers = offersOf(request);
  if (std::find(offers.begin(), offers.end(), mobilisation) == offers.end()) {
    return mobilisationNotOffered;
  }
  const Mobilisation& row = rowOf(request, mobilisation);
  if (legionState<Calls>(request, id).running.contains(row.quality)) return sameMobilisation;
  if (const Outcome no = request.pay(AwardType::Diamond, row.price)) return no;
  std::erase(request.player().edit<Membership>().offers, mobilisation);
  begin(request, id, mobilisation, request.playerId());
  request.announce(Act::JoinedMobilisation);
  answerLegion(request);
  return done;
}

Outcome join(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Mobilisation);
  const int mobilisation = request.arg<int>("mobilisation");
  const Mobilisation* row = request.tables().of<Mobilisation>().find(mobilisation);
  if (!row) return notUnderstood;
  const auto& running = legionState<Calls>(request, id).running;
  const auto call = running.find(row->quality);
  if (call == running.end() || call->second.id != mobilisation) return mobilisationGone;
  if (const Outcome no = whyNotAnswer(request.player(), call->second, request.now())) return no;
  request.player().edit<Membership>().responses.add(request.now());
  editLegion<Calls>(request, id).running.at(row->quality).members[request.playerId()] = 0;
  request.announce(Act::JoinedMobilisation);
  answerLegion(request);
  return done;
}

// Computer commanders start cheap mobilisations, join those of others, and contribute about as much
// as a casual player.
void rally(Request& request, LegionId id, Time time) {
  const Tables& tables = request.tables();
  if (!isOpen(tables, LegionPart::Mobilisation, legionState(request, id).exp)) return;
  const auto members = legionState(request, id).members;
  for (const auto& [player, member] : members) {
    if (!member.isComputer) continue;
    const auto running = legionState<Calls>(request, id).running;
    if (isHourOf(player, time, 5) && running.size() < mostComputerCalls) {
      const auto& row =
          request.random().pick(tables.of<Mobilisation>().rows(), &Mobilisation::weight);
      if (row.quality <= QualityType::Blue && !running.contains(row.quality)) {
        begin(request, id, row.id, player);
      }
    }
    for (const auto& [quality, call] : running) {
      if (!call.members.contains(player)) {
        if (isHourOf(player, time, 6)) {
          editLegion<Calls>(request, id).running.at(quality).members[player] = 0;
        }
      } else if (request.random().chance(deedsAnHour)) {
        count(request, id, player, rowOf(request, call.id).kind, 1);
        break;
      }
    }
  }
}

void show(Request& request, LegionId id, LegionState& state) {
  for (const auto& [quality, call] : legionState<Calls>(request, id).running) {
    state.mobilisations.push_back(call);
  }
}

void payBack(Request& request, LegionId id) {
  for (const auto& [quality, call] : std::exchange(editLegion<Calls>(request, id).running, {})) {
    earn(request, call.caller, "退还动员费用",
         {{rowOf(request, call.id).price, AwardType::Diamond, 0}});
  }
}

const LegionLife mobilisations{{.hour = rally, .show = show, .end = payBack}};

const Feature mobilise{
    {"mobilise.offer", offer}, {"mobilise.create", create}, {"mobilise.join", join}};

}  // namespace
