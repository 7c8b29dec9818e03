#include "rules/legion/LegionWar.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>

#include "rules/Ranking.h"
#include "rules/battle/Losses.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/Ranking.h"
#include "server/battle/Fights.h"
#include "server/legion/Legion.h"

namespace {

constexpr int battlesPerEvening = 5;
constexpr size_t fightsKeptPerBattle = 3;  // for the players to watch
constexpr int warGround = 1;
constexpr double foreignLevels[] = {1.1, 1.8};  // relative to the district's average
// One week in four the best are busy elsewhere, so that a merely good legion reaches the final.
constexpr int64_t weeksToQuietOne = 4;
constexpr double levelsInQuietWeek = .8;
constexpr int64_t weeksKept = 4;

// The war's results in a district.
struct War {
  static constexpr const char* section = "_legionWar";
  int64_t week = 0;
  std::map<int64_t, WarRow> scores;  // of `week`, by legion
  std::map<int64_t, std::map<int64_t, WarRow>> earlier;
  std::vector<WarRow> last;
  WarRound lastRound{};
  void fields(auto& f) {
    f("week", week), f("scores", scores), f("earlier", earlier);
    f("last", last), f("lastRound", lastRound);
  }
};

// A legion's entries for the next battle, and the report of its last one.
struct WarCamp {
  static constexpr const char* section = "war";
  Period evening = 0;
  std::vector<PlayerId> entered;
  Period lastEvening = 0;
  std::vector<PlayerId> lastEntered;
  WarReport report;
  void fields(auto& f) {
    f("evening", evening), f("entered", entered), f("report", report);
    f("lastEvening", lastEvening), f("lastEntered", lastEntered);
  }
};

// The legion with which a player has entered last, and the one before it.
struct WarSide {
  static constexpr const char* section = "_warSide";
  LegionId legion{}, before{};
  void fields(auto& f) { f("legion", legion), f("before", before); }
};

struct Soldier {
  PlayerId id{};  // unset in foreign legions
  FightSide side;
  int64_t power = 0;
  bool isPerson = false;
  int beaten = 0, longestStreak = 0;
};
struct Army {
  WarRow row;
  std::vector<Soldier> soldiers;  // weakest first
  std::vector<WarBattle> battles;
  int64_t power = 0;
};

std::vector<WarRow> ranked(const std::map<int64_t, WarRow>& rows) {
  std::vector<WarRow> all;
  for (const auto& [id, row] : rows) all.push_back(row);
  std::stable_sort(all.begin(), all.end(), [](const WarRow& a, const WarRow& b) {
    return std::pair(a.score, a.people) > std::pair(b.score, b.people);
  });
  return all;
}

War& thisWeek(Request& request) {
  War& war = request.district().edit<War>();
  const int64_t week = weekOf(request.now());
  if (war.week == week) return war;
  // Earlier weeks are kept for a clock that was ahead: without this week's scores nobody would be
  // in the final.
  if (war.week < week) war.earlier[war.week] = war.scores;
  war.week = week;
  war.scores = war.earlier[week];
  war.earlier.erase(war.earlier.lower_bound(week), war.earlier.end());
  war.earlier.erase(war.earlier.begin(), war.earlier.lower_bound(week - weeksKept));
  return war;
}

std::set<int64_t> bestOfWeek(Request& request) {
  std::set<int64_t> best;
  for (const WarRow& row : ranked(thisWeek(request).scores)) {
    if (best.size() < finalists) best.insert(row.legion);
  }
  return best;
}

bool isFinalist(Request& request, int64_t legion) {
  return bestOfWeek(request).contains(legion);
}

Soldier soldierOf(Request& request, PlayerId id) {
  Soldier soldier{.id = id, .side = sideOf(request, id), .isPerson = !isOwnComputer(request, id)};
  soldier.power = fightPower(soldier.side.formation);
  return soldier;
}

// Computer commanders enter by day, on the evening's day or the one before.
Time entryOf(PlayerId computer, Time evening) {
  Random own(static_cast<uint64_t>(computer) + static_cast<uint64_t>(evening));
  return evening - days(own.between(0, 1)) - minutes(own.between(60, 720));
}

// Who has entered by now: all those players, and the computer commanders of the highest levels in
// the remaining places.
std::vector<PlayerId> enteredFor(Request& request, LegionId id, Time evening) {
  const auto& camp = legionState<WarCamp>(request, id);
  std::vector<PlayerId> entered;
  if (camp.evening == evening) {
    entered = camp.entered;
  } else if (camp.lastEvening == evening) {
    entered = camp.lastEntered;
  }
  std::vector<std::pair<int, PlayerId>> computers;
  for (const auto& [player, member] : legionState(request, id).members) {
    if (!member.isComputer || entryOf(player, evening) > request.now()) continue;
    computers.emplace_back(-levelOfComputer(request, player), player);
  }
  std::ranges::sort(computers);
  for (const auto& [level, computer] : computers) {
    if (entered.size() >= warTeam) break;
    entered.push_back(computer);
  }
  return entered;
}

Army armyOf(Request& request, LegionId id, std::vector<Soldier> soldiers) {
  const Legion& legion = legionState(request, id);
  Army army{
      .row = {.legion = static_cast<int64_t>(id), .name = legion.name, .emblem = legion.emblem},
      .soldiers = std::move(soldiers)};
  army.row.people = static_cast<int>(std::ranges::count_if(
      legion.members, [](const auto& member) { return !member.second.isComputer; }));
  std::ranges::stable_sort(army.soldiers, {}, &Soldier::power);
  return army;
}

// Legions of other fronts, most of them stronger than the district's own: the final
// for the best eight of forty has to be earned.
std::vector<Army> foreignArmies(Request& request, const std::vector<Army>& own) {
  double level = 0;
  size_t size = 0, soldiers = 0;
  for (const Army& army : own) {
    for (const Soldier& soldier : army.soldiers) level += soldier.side.level;
    soldiers += army.soldiers.size();
    size = std::max(size, army.soldiers.size());
  }
  level /= static_cast<double>(std::max<size_t>(1, soldiers));
  if (weekOf(request.now()) % weeksToQuietOne == 0) level *= levelsInQuietWeek;
  const int highest = highestLevel(request.tables());
  std::map<int, Soldier> models;  // by level
  std::vector<Army> armies;
  const auto& names = request.tables().of<LegionName>().rows();
  for (auto row = names.rbegin(); row != names.rend(); ++row) {
    if (own.size() + armies.size() >= warLegions) break;
    if (std::any_of(own.begin(), own.end(),
                    [&](const Army& army) { return army.row.name == row->name; })) {
      continue;
    }
    Army army{.row = {.legion = -row->id, .name = row->name, .emblem = row->emblem}};
    const double share = static_cast<double>(row->id) / static_cast<double>(names.size());
    const double base = level * std::lerp(foreignLevels[0], foreignLevels[1], 1 - share);
    for (size_t i = 0; i < size; ++i) {
      const int own =
          std::clamp(static_cast<int>(base) + static_cast<int>(i) - int(size) / 2, 20, 2 * highest);
      auto& model = models[own];
      if (model.power == 0) {
        model.side = {.level = std::min(own, highest),
                      .formation = modelFormation(request.tables(), own, Care::Steady,
                                                  Random(static_cast<uint64_t>(own)))};
        model.power = fightPower(model.side.formation);
      }
      army.soldiers.push_back(model);
      const RankRow person = strangerOf(request.tables(), seedFrom(row->name) + i);
      army.soldiers.back().side.name = person.name;
      army.soldiers.back().side.head = person.head;
    }
    armies.push_back(std::move(army));
  }
  return armies;
}

// A battle between two armies. Their soldiers fight one by one: the winner stays, with their
// losses, and the loser's successor attacks.
struct Meeting {
  struct Party {
    Army& army;
    size_t next = 0;
    int streak = 0;
    FightSide side{};
  };
  Meeting(Army& a, Army& b) : parties{{a}, {b}} {
    for (Party& party : parties) party.side = party.army.soldiers.front().side;
  }
  Party parties[2];
  int attacker = 0;
  std::vector<int64_t> fights;
};

// Gives whether one army has no more soldiers.
bool fightNext(Request& request, Meeting& meeting) {
  auto& [parties, attacker, fights] = meeting;
  Meeting::Party &comes = parties[attacker], &holds = parties[1 - attacker];
  Soldier &one = comes.army.soldiers[comes.next], &other = holds.army.soldiers[holds.next];
  FightRecord record{.type = BattleType::LegionWar,
                     .place = parties[0].army.row.name + "对" + parties[1].army.row.name,
                     .background = warGround,
                     .seed = request.random().next() >> 1,
                     .attacker = comes.side,
                     .defender = holds.side};
  const BattleReport report = fight(request.tables(), record);
  if ((one.isPerson || other.isPerson) && fights.size() < fightsKeptPerBattle) {
    fights.push_back(static_cast<int64_t>(request.keepFight(record)));
  }
  const bool won = report.winner == Side::Attacker;
  Meeting::Party &winner = won ? comes : holds, &loser = won ? holds : comes;
  Soldier& victor = won ? one : other;
  ++victor.beaten;
  victor.longestStreak = std::max(victor.longestStreak, ++winner.streak);
  takeLosses(winner.side.formation, report, report.winner);
  loser.streak = 0;
  if (++loser.next == loser.army.soldiers.size()) return true;
  loser.side = loser.army.soldiers[loser.next].side;
  attacker = won ? 1 - attacker : attacker;
  return false;
}

void noteResult(Meeting& meeting) {
  auto& parties = meeting.parties;
  const bool first = parties[1].next == parties[1].army.soldiers.size();
  for (int side = 0; side < 2; ++side) {
    Meeting::Party &own = parties[side], &enemy = parties[1 - side];
    const bool won = first == (side == 0);
    own.army.row.wins += won;
    own.army.row.beaten += static_cast<int64_t>(enemy.next);
    own.army.battles.push_back({.enemy = enemy.army.row.name,
                                .emblem = enemy.army.row.emblem,
                                .beaten = static_cast<int>(enemy.next),
                                .lost = static_cast<int>(own.next),
                                .fights = meeting.fights,
                                .won = won});
  }
}

void sortByPlace(std::vector<Army>& armies) {
  std::stable_sort(armies.begin(), armies.end(), [](const Army& a, const Army& b) {
    return std::pair(a.row.wins, a.row.beaten) > std::pair(b.row.wins, b.row.beaten);
  });
}

// An evening in the making, which nobody hears of before it is over.
struct Evening {
  std::vector<LegionId> legions;
  size_t gathered = 0;                           // of them
  std::optional<std::vector<PlayerId>> entered;  // for the next one, whose soldiers are gathered
  std::vector<Soldier> soldiers;
  bool hasPlayers = false;
  bool hasBegun = false;
  std::vector<Army> armies;
  int battle = 0;
  std::vector<Army*> waiting;  // for their next battle
  std::optional<Meeting> meeting;
  size_t reported = 0;  // of the armies
};

void begin(Request& request, Evening& evening, WarRound round) {
  auto& armies = evening.armies;
  for (Army& army : foreignArmies(request, armies)) armies.push_back(std::move(army));
  if (round == WarRound::Final) {
    const auto best = bestOfWeek(request);
    std::erase_if(armies, [&](const Army& army) { return !best.contains(army.row.legion); });
  }
  for (size_t i = armies.size(); i > 1; --i) {
    std::swap(armies[i - 1],
              armies[static_cast<size_t>(request.random().between(0, int64_t(i) - 1))]);
  }
}

bool haveMet(const Army& army, const Army& other) {
  return std::ranges::any_of(
      army.battles, [&](const WarBattle& battle) { return battle.enemy == other.row.name; });
}

// Arranges the armies from `first` on in pairs that haven't met, each with the nearest in the
// ranking that leaves such pairs for all others. Of an odd number the last one rests.
bool pairUp(std::vector<Army*>& armies, size_t first = 0) {
  if (first + 1 >= armies.size()) return true;
  const auto enemy = armies.begin() + static_cast<std::ptrdiff_t>(first) + 1;
  for (auto other = enemy; other != armies.end(); ++other) {
    if (haveMet(*armies[first], **other)) continue;
    std::rotate(enemy, other, other + 1);  // the others keep their order
    if (pairUp(armies, first + 2)) return true;
    std::rotate(enemy, enemy + 1, other + 1);
  }
  return false;
}

// The first two of those who wait.
Meeting nextMeeting(std::vector<Army*>& waiting) {
  Army &army = *waiting[0], &other = *waiting[1];
  waiting.erase(waiting.begin(), waiting.begin() + 2);
  return {army, other};
}

WarReport reportOf(Request& request, const Army& army, WarRound round, int64_t place) {
  WarReport report{
      .evening = request.now(), .round = round, .place = place, .battles = army.battles};
  for (const Soldier& soldier : army.soldiers) {
    if (soldier.beaten || soldier.isPerson) {
      report.fighters.push_back({soldier.id, soldier.side.name, soldier.side.head, soldier.beaten,
                                 soldier.longestStreak});
    }
  }
  std::stable_sort(report.fighters.begin(), report.fighters.end(),
                   [](auto& a, auto& b) { return a.beaten > b.beaten; });
  return report;
}

void score(Request& request, const std::vector<Army>& armies, WarRound round) {
  War& war = thisWeek(request);
  war.last.clear();
  war.lastRound = round;
  for (size_t i = 0; i < armies.size(); ++i) {
    WarRow row = armies[i].row;
    row.score = warScoreOf(request.tables(), round, static_cast<int64_t>(i) + 1);
    war.last.push_back(row);
    WarRow& sum = war.scores[row.legion];
    row.score += sum.score;
    sum = row;
  }
}

// Gives whether all is fought and reported. Until then a restarted server fights it anew.
bool fightItOut(Request& request, Portion& portion, WarRound round) {
  if (!portion.memory) {
    portion.memory = std::make_shared<Evening>(Evening{.legions = legionsOf(request)});
  }
  Evening& evening = *std::static_pointer_cast<Evening>(portion.memory);
  while (evening.gathered < evening.legions.size()) {
    const LegionId id = evening.legions[evening.gathered];
    if (!evening.entered) evening.entered = enteredFor(request, id, request.now());
    while (evening.soldiers.size() < evening.entered->size()) {
      if (!portion.goesOn()) return false;
      const PlayerId next = (*evening.entered)[evening.soldiers.size()];
      evening.soldiers.push_back(soldierOf(request, next));
    }
    if (!portion.goesOn()) return false;
    ++evening.gathered;
    evening.entered.reset();
    Army army = armyOf(request, id, std::exchange(evening.soldiers, {}));
    evening.hasPlayers = evening.hasPlayers || army.row.people > 0 ||
                         std::ranges::any_of(army.soldiers, &Soldier::isPerson);
    if (!army.soldiers.empty()) evening.armies.push_back(std::move(army));
  }
  if (!evening.hasPlayers) return false;  // nobody would see the results
  if (!evening.hasBegun) {
    if (!portion.goesOn()) return false;
    evening.hasBegun = true;
    begin(request, evening, round);
  }
  auto& armies = evening.armies;
  for (; evening.battle < battlesPerEvening; ++evening.battle) {
    auto& waiting = evening.waiting;
    if (waiting.empty() && !evening.meeting) {  // the last one may be under way
      for (Army& army : armies) waiting.push_back(&army);
      pairUp(waiting);
    }
    while (evening.meeting || waiting.size() > 1) {
      if (!portion.goesOn()) return false;
      if (!evening.meeting) evening.meeting.emplace(nextMeeting(waiting));
      if (!fightNext(request, *evening.meeting)) continue;
      noteResult(*evening.meeting);
      evening.meeting.reset();
    }
    waiting.clear();
    sortByPlace(armies);
  }
  for (; evening.reported < armies.size(); ++evening.reported) {
    const Army& army = armies[evening.reported];
    if (army.row.legion < 0) continue;
    if (!portion.goesOn()) return false;
    editLegion<WarCamp>(request, LegionId{army.row.legion}).report =
        reportOf(request, army, round, static_cast<int64_t>(evening.reported) + 1);
  }
  if (!portion.goesOn()) return false;
  score(request, armies, round);
  portion.memory.reset();
  portion.at = {0};
  return true;
}

void reward(Request& request, const WarReport& report, const WarFighter& fighter) {
  if (isComputer(request, fighter.id)) return;
  const Tables& tables = request.tables();
  const std::string name = nameOf(tables, report.round), place = std::to_string(report.place);
  post(request, fighter.id, 6036, {name}, entryAward(report.round));
  post(request, fighter.id, 6034, {name, place},
       awardOfPlace(tables, awardTableOf(report.round), report.place));
  const AwardList streak = awardOfPlace(tables, warStreakTable, fighter.streak);
  if (!streak.empty()) {
    post(request, fighter.id, 6038, {name, std::to_string(fighter.streak)}, streak);
  }
  request.announce(Deed{fighter.id, Act::FoughtLegionWar});
}

// Afterwards `at` is the last legion, and while it is being rewarded, its next fighter.
void holdEvening(Request& request, Portion& portion) {
  const WarRound round = warRoundAt(request.now());
  if (round == WarRound::None) return;
  if (portion.at.empty() && !fightItOut(request, portion, round)) return;
  while (portion.goesOn()) {
    if (portion.at.size() == 1) {
      const auto next = legionAfter(request, portion.at[0]);
      if (!next) return;
      portion.at = {static_cast<int64_t>(*next)};
      if (legionState<WarCamp>(request, *next).report.evening == request.now()) {
        portion.at.push_back(0);
      }
      continue;
    }
    const LegionId id{portion.at[0]};
    const WarReport& report = legionState<WarCamp>(request, id).report;
    const auto fighter = static_cast<size_t>(portion.at[1]++);
    if (fighter < report.fighters.size()) {
      reward(request, report, report.fighters[fighter]);
      continue;
    }
    portion.at.pop_back();
    tellLegion(request, id, LegionPart::War,
               "军团战" + nameOf(request.tables(), report.round) + "结束，本军团获得第" +
                   std::to_string(report.place) + "名");
  }
}

bool hasEntered(Request& request, LegionId id, PlayerId player, Time evening) {
  const auto& camp = legionState<WarCamp>(request, id);
  return camp.evening == evening && std::ranges::find(camp.entered, player) != camp.entered.end();
}

// Who has left a legion after entering with it fights for it, unless they enter with another or it
// ends before the evening.
Outcome enter(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::War);
  const WarDate next = nextWar(request.now());
  if (const Outcome no = whyNotEnter(request.player(), request.now())) return no;
  if (next.round == WarRound::Final && !isFinalist(request, static_cast<int64_t>(id))) {
    return notInFinal;
  }
  auto& side = request.player().edit<WarSide>();
  const LegionId before = std::exchange(side.legion, id);
  if (before != id) side.before = before;
  if (before != LegionId{} && hasEntered(request, before, request.playerId(), next.time)) {
    std::erase(editLegion<WarCamp>(request, before).entered, request.playerId());
  }
  WarCamp& camp = editLegion<WarCamp>(request, id);
  if (camp.evening != next.time) {  // the last battle may not have begun yet
    camp.lastEvening = camp.evening;
    camp.lastEntered = std::exchange(camp.entered, {});
  }
  camp.evening = next.time;
  camp.entered.push_back(request.playerId());
  request.player().edit<WarEntry>().evening = next.time;
  return done;
}

// The legion whose last evening concerns the player: their own, or a former one if they have fought
// for it since.
LegionId lastSide(Request& request, LegionId own) {
  const auto& side = request.player().get<WarSide>();
  const Period latest = legionState<WarCamp>(request, own).report.evening;
  for (const LegionId id : {side.legion, side.before}) {
    if (id == LegionId{}) continue;
    const WarReport& report = legionState<WarCamp>(request, id).report;
    if (report.evening >= latest &&
        std::ranges::count(report.fighters, request.playerId(), &WarFighter::id)) {
      return id;
    }
  }
  return own;
}

Outcome viewWar(Request& request) {
  const LegionId id = ownLegion(request), side = lastSide(request, id);
  const War& war = thisWeek(request);
  WarState state{.scores = ranked(war.scores),
                 .last = war.last,
                 .lastRound = war.lastRound,
                 .report = legionState<WarCamp>(request, side).report,
                 .side = static_cast<int64_t>(side),
                 .inFinal = isFinalist(request, static_cast<int64_t>(id))};
  const WarDate next = nextWar(request.now());
  if (next.round != WarRound::Final || state.inFinal) {
    for (const PlayerId player : enteredFor(request, id, next.time)) {
      const LegionScore fighter = scoreOf(legionState(request, id), player, 0);
      state.entered.push_back({.id = player, .name = fighter.name, .head = fighter.head});
    }
  }
  request.answer("war", state);
  return done;
}

void letEnterAnew(Request& request, LegionId id, PlayerId player) {
  const Time evening = legionState<WarCamp>(request, id).evening;
  if (isComputer(request, player) || !hasEntered(request, id, player, evening)) return;
  auto& entry = request.player(player).edit<WarEntry>();
  if (entry.evening == evening) entry.evening = 0;
}

void showWar(Request& request, LegionId id, LegionState& state) {
  state.inWarFinal = nextWar(request.now()).round == WarRound::Final &&
                     isFinalist(request, static_cast<int64_t>(id));
}

const LegionLife warLife{{.show = showWar, .leave = letEnterAnew}};
const DailyJob evenings{"legion_war", warHour, holdEvening};
const Feature war{{"legion_war.view", viewWar}, {"legion_war.enter", enter}};

}  // namespace
