#include "server/legion/Legion.h"

#include <algorithm>

#include "rules/TimedEvent.h"
#include "rules/Unlocks.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/Names.h"
#include "server/Notice.h"
#include "server/Parcels.h"
#include "server/upgrade/EarlierVersions.h"

template struct SectionOf<Legion>;

namespace {

constexpr size_t newsKept = 40, gainsKept = 30;
constexpr size_t legionsAtStart = 5;
constexpr size_t computersPerLegion = 18;
constexpr int mostAdmitted = 5;   // at a time
constexpr int mostLookedUp = 10;  // members of whom an earlier version didn't note the last login
constexpr int admittedNotice = 6323, appointedNotice = 6324;

auto& parts() {
  static std::multimap<std::string_view, LegionLife::Part> all;  // by file
  return all;
}

bool isGrown(Request& request, PlayerId computer) {
  return isOpen(request.tables(), "legion", levelOfComputer(request, computer));
}

// Founds the district's first legions, led by the strongest computer commanders. Some commanders
// stay free for the legions that players found.
void beginLegions(Request& request) {
  if (request.district().get<LegionsOfDistrict>().begun) return;
  std::vector<PlayerId> grown = computerCommanders(request);
  const auto young =
      std::find_if(grown.begin(), grown.end(), [&](PlayerId id) { return !isGrown(request, id); });
  grown.erase(young, grown.end());
  size_t number = 0;
  std::erase_if(grown, [&](PlayerId) { return number++ % 4 == 3; });  // stay free
  const size_t each = std::min(computersPerLegion, grown.size() / legionsAtStart);
  if (each == 0) return;
  request.district().edit<LegionsOfDistrict>().begun = true;
  const int64_t age = dayOf(request.now()) - dayOf(request.district().get<DistrictAge>().opened);
  for (number = 0; number < legionsAtStart; ++number) {
    const auto& row = request.tables().of<LegionName>().at(static_cast<int>(number) + 1);
    const LegionId id = foundLegion(request, row.name, row.emblem);
    editLegion(request, id).announcement = row.announcement;
    for (size_t i = 0; i < each; ++i) {
      enroll(request, id, grown[i * legionsAtStart + number], static_cast<int>(i) + 1);
    }
    const int64_t expADay = 1100 - 180 * static_cast<int64_t>(number);
    addLegionExp(request, id, expADay * std::min<int64_t>(age + 3, 60), PlayerId{});
  }
}

// Free computer commanders join small legions of players. Friends who review who joins are left
// among themselves.
void fillUp(Request& request, LegionId id, Time time) {
  const Legion& legion = legionState(request, id);
  if (legion.members.size() + legion.applicants.size() >= computersPerLegion) return;
  const auto isPerson = [](const auto& member) { return !member.second.isComputer; };
  const auto person = std::ranges::find_if(legion.members, isPerson);
  if (person == legion.members.end()) return;
  if (!legion.isOpen && std::ranges::count_if(legion.members, isPerson) > 1) return;
  const int level = request.player(person->first).get<Commander>().level;
  const auto recruits = recruitsNear(request, id, level);
  if (recruits.empty()) return;
  if (legion.isOpen) return enroll(request, id, recruits.front(), privatePost);
  editLegion(request, id).applicants[recruits.front()] = time;
  showApplicants(request, id);
}

// A computer commander in command makes last week's best two members its deputies. A player who is
// the best for a second week in a row takes over the command.
void giveTrust(Request& request, LegionId id) {
  const Legion& legion = legionState(request, id);
  const auto leader = holderOf(legion, legionCommander);
  if (!leader || !legion.members.at(*leader).isComputer) return;
  const int64_t week = weekOf(request.now());
  std::vector<std::pair<int64_t, PlayerId>> merits;
  for (const auto& [player, member] : legion.members) {
    if (player == *leader) continue;
    const int64_t merit = member.week == week       ? member.lastWeekMerit
                          : member.week == week - 1 ? member.weekMerit
                                                    : 0;
    merits.emplace_back(-merit, player);
  }
  std::sort(merits.begin(), merits.end());
  if (merits.size() < 2 || merits[0].first == 0) return;
  const PlayerId first = merits[0].second, second = merits[1].second;
  const bool leads = legion.members.at(first).post == 2 && !legion.members.at(first).isComputer;
  for (const int post : {2, 3}) {
    const auto holder = holderOf(legion, post);
    if (holder && holder != first && holder != second) setPost(request, id, *holder, privatePost);
  }
  setPost(request, id, first, 2);
  setPost(request, id, second, 3);
  if (!leads) return;
  setPost(request, id, *leader, 2);
  appoint(request, id, first, legionCommander);
  tellLegion(request, id, {}, legion.members.at(first).name + "众望所归，出任军团司令");
}

const ActListener logins{[](Request& request, const Deed& deed) {
  if (deed.act != Act::LoggedIn) return;
  const LegionId id = request.player(deed.player).get<Membership>().legion;
  if (id != LegionId{}) editLegion(request, id).members.at(deed.player).seen = request.now();
}};

bool isAbsent(Request& request, LegionId id, PlayerId player) {
  const LegionMember& member = legionState(request, id).members.at(player);
  if (member.isComputer) return false;
  if (!member.seen) editLegion(request, id).members.at(player).seen = seenBefore(request, player);
  return member.seen + longestAbsence < request.now();
}

void appointCommander(Request& request, LegionId id) {
  const bool isVacant = !holderOf(legionState(request, id), legionCommander);
  if (const auto heir = heirOf(request, id, isVacant)) passCommand(request, id, *heir, absentMail);
}

void hallHour(Request& request, LegionId id, Time time) {
  if (time / hours(1) % 2 == 0) fillUp(request, id, time);
  // Applicants that no player has reviewed for two hours are accepted if a computer commander is
  // among the officers, or all players among them stay away.
  const Legion& legion = legionState(request, id);
  bool hasComputer = false, hasPlayer = false;
  for (int post = legionCommander; post <= lastTrustedPost; ++post) {
    const auto officer = holderOf(legion, post);
    if (!officer) continue;
    const bool isComputer = legion.members.at(*officer).isComputer;
    hasComputer = hasComputer || isComputer;
    hasPlayer = hasPlayer || (!isComputer && !isAbsent(request, id, *officer));
  }
  const bool reviews = hasComputer || !hasPlayer;
  if (legion.isOpen || reviews) admitWaiting(request, id, legion.isOpen ? time : time - hours(2));
}

void hallDay(Request& request, LegionId id, int64_t day) {
  const Legion& legion = legionState(request, id);
  const auto leader = holderOf(legion, legionCommander);
  if (!leader || isAbsent(request, id, *leader)) appointCommander(request, id);
  if (weekOf(startOfDay(day + 1)) != weekOf(startOfDay(day))) giveTrust(request, id);
}

const LegionLife hall{{.hour = hallHour, .day = hallDay}};

void noteWhetherFull(Request& request, LegionId id) {
  const bool isFull = legionState(request, id).members.size() >= mostMembers;
  if (request.district().get<LegionsOfDistrict>().full.contains(id) == isFull) return;
  auto& full = request.district().edit<LegionsOfDistrict>().full;
  if (isFull)
    full.insert(id);
  else
    full.erase(id);
}

// The first hour whose jobs haven't run.
std::optional<Time> dueHour(Request& request, LegionId id) {
  const Time next = legionState(request, id).lived + hours(1);
  return next <= request.now() ? std::optional(next) : std::nullopt;
}

void liveAnHour(Request& request, LegionId id, Time hour) {
  editLegion(request, id).lived = hour;
  noteWhetherFull(request, id);  // one that filled up in an earlier version isn't noted yet
  for (const auto& [file, part] : parts()) {
    if (hourOf(hour) == 0 && part.day) part.day(request, id, dayOf(hour) - 1);
    if (part.hour) part.hour(request, id, hour);
  }
}

// Each hour of each legion is a step.
void liveThroughTheDay(Request& request, Portion& portion) {
  if (portion.at.empty()) beginLegions(request);
  while (portion.goesOn()) {
    std::optional<LegionId> id;
    std::optional<Time> hour;
    if (portion.at.size() == 2) {
      id = LegionId{portion.at[0]};
      // An hour that failed isn't tried again tonight.
      if (legionState(request, *id).lived >= portion.at[1]) hour = dueHour(request, *id);
    }
    if (!hour) {
      id = legionAfter(request, portion.at.empty() ? 0 : portion.at[0]);
      if (!id) return;
      portion.at = {static_cast<int64_t>(*id)};
      hour = dueHour(request, *id);
    }
    if (!hour) continue;
    portion.at = {static_cast<int64_t>(*id), *hour};
    liveAnHour(request, *id, *hour);
  }
}

const DailyJob nights{"legions", 0, liveThroughTheDay};

// Where many play, nobody who visits a legion should wait until it has lived through a whole day.
const bool livesByDay = [] {
  for (int hour = 1; hour < 24; ++hour) {
    DailyJob(("legions." + std::to_string(hour)).c_str(), hour,
             [](Request& request, Portion& portion) {
               if (portion.isLimited()) liveThroughTheDay(request, portion);
             });
  }
  return true;
}();

struct GainsLeft : Parcels<LegionGain> {
  static constexpr const char* section = "_gains";
  static void put(Request& request, PlayerId player, LegionGain gain);
};

void GainsLeft::put(Request& request, PlayerId player, LegionGain gain) {
  auto& gains = request.player(player).edit<Membership>().gains;
  gains.push_back(std::move(gain));
  if (gains.size() <= gainsKept) return;
  // Beyond the limit, the two oldest are merged: no award is lost.
  add(gains[1].awards, gains[0].awards);
  gains[1].title = "更早的军团收益";
  gains.erase(gains.begin());
}

const Upkeep gainsLeft{takeIn<GainsLeft>, Turn::First};

struct ApplicationsEnded : Parcels<LegionId> {
  static constexpr const char* section = "_applications";
  static void put(Request& request, PlayerId player, LegionId id) {
    std::erase(request.player(player).edit<Membership>().applications, id);
  }
};
const Upkeep applicationsEnded{takeIn<ApplicationsEnded>, Turn::First};

// Computer commanders who join a legion don't tell the others for which they have waited.
void forgetJoined(Request& request, LegionId id) {
  const auto& joined = request.district().get<LegionsOfDistrict>().computers;
  const auto isGone = [&](const auto& applicant) { return joined.contains(applicant.first); };
  if (std::ranges::any_of(legionState(request, id).applicants, isGone))
    std::erase_if(editLegion(request, id).applicants, isGone);
}

void countApplicants(Request& request, PlayerId officer) {
  const auto& own = request.player(officer).get<Membership>();
  if (isOfficer(own)) forgetJoined(request, own.legion);
  const auto number = isOfficer(own) ? std::ssize(legionState(request, own.legion).applicants) : 0;
  if (own.applicants != number) {
    request.player(officer).edit<Membership>().applicants = static_cast<int>(number);
  }
}
const Upkeep applicantsCounted{
    [](Request& request) { countApplicants(request, request.playerId()); }};

int64_t placeOf(Request& request, const Legion& legion) {
  return 1 + request.storage()
                 .find("SELECT count(*) FROM legion WHERE district = ? AND exp > ?",
                       {int64_t{request.districtNumber()}, legion.exp})
                 .value_or(0);
}

}  // namespace

LegionLife::LegionLife(const Part& part, std::source_location from) {
  parts().emplace(fileNameOf(from), part);
}

std::optional<LegionId> legionAfter(Request& request, int64_t id) {
  const auto next = request.storage().find(
      "SELECT id FROM legion WHERE district = ? AND id > ? ORDER BY id LIMIT 1",
      {int64_t{request.districtNumber()}, id});
  return next ? std::optional(LegionId{*next}) : std::nullopt;
}

std::vector<LegionId> legionsOf(Request& request) {
  beginLegions(request);
  std::vector<LegionId> ids;
  request.storage().read("SELECT id FROM legion WHERE district = ? ORDER BY exp DESC, id",
                         {int64_t{request.districtNumber()}},
                         [&](auto& row) { ids.push_back(LegionId{row.integer(0)}); });
  return ids;
}

std::vector<PlayerId> recruitsNear(Request& request, LegionId id, int level) {
  const auto& taken = request.district().get<LegionsOfDistrict>().computers;
  const Legion& legion = legionState(request, id);
  std::vector<PlayerId> recruits = computerCommanders(request);
  std::erase_if(recruits, [&](PlayerId next) {
    return taken.contains(next) || legion.applicants.contains(next) ||
           legion.unwanted.contains(next) || !isGrown(request, next);
  });
  std::ranges::stable_sort(recruits, {}, [&](PlayerId next) {
    return std::abs(levelOfComputer(request, next) - level);
  });
  return recruits;
}

bool isHourOf(PlayerId computer, Time time, int what) {
  const auto own = static_cast<uint64_t>(computer) * 7 + static_cast<uint64_t>(what) * 5 +
                   static_cast<uint64_t>(dayOf(time)) * 11;
  return hourOf(time) == 8 + static_cast<int>(own % 15);  // between 8 and 22 o'clock
}

void live(Request& request, LegionId id) {
  while (const auto hour = dueHour(request, id)) liveAnHour(request, id, *hour);
}

std::optional<LegionId> legionOf(Request& request, PlayerId player) {
  const auto& computers = request.district().get<LegionsOfDistrict>().computers;
  if (const auto place = computers.find(player); place != computers.end()) return place->second;
  const LegionId id = request.player(player).get<Membership>().legion;
  return id == LegionId{} ? std::nullopt : std::optional(id);
}

std::string legionNameOf(Request& request, PlayerId player) {
  const auto id = legionOf(request, player);
  return id ? legionState(request, *id).name : "";
}

LegionId ownLegion(Request& request) {
  if (!inLegion(request.player())) throw Refused{notInLegion};
  const LegionId id = request.player().get<Membership>().legion;
  request.follow(static_cast<int64_t>(id));
  live(request, id);
  return id;
}

LegionId ownLegion(Request& request, LegionPart part) {
  const LegionId id = ownLegion(request);
  if (!isOpen(request.tables(), part, legionState(request, id).exp))
    throw Refused{legionLevelTooLow};
  return id;
}

LegionId foundLegion(Request& request, const std::string& name, int emblem) {
  const LegionId id{request.storage().add("INSERT INTO legion (district, name) VALUES (?, ?)",
                                          {int64_t{request.districtNumber()}, name})};
  takeName(request.storage(), Named::Legion, request.districtNumber(), name);
  Legion& legion = editLegion(request, id);
  legion.id = id;
  legion.name = name;
  legion.emblem = emblem;
  legion.lived = request.now() / hours(1) * hours(1);
  return id;
}

std::optional<PlayerId> holderOf(const Legion& legion, int post) {
  for (const auto& [player, member] : legion.members) {
    if (member.post == post) return player;
  }
  return std::nullopt;
}

std::optional<PlayerId> heirOf(Request& request, LegionId id, bool isVacant) {
  const Legion& legion = legionState(request, id);
  std::vector<std::tuple<bool, int, int64_t, PlayerId>> heirs;  // the first in line in front
  for (const auto& [player, member] : legion.members) {
    const bool isNew = member.joined + longestAbsence > request.now();
    if (member.post == legionCommander || ((member.isComputer || isNew) && !isVacant)) continue;
    heirs.emplace_back(member.isComputer, postAfterTransfer(member.post), -member.merit, player);
  }
  std::ranges::sort(heirs);
  int unknown = 0;
  auto heir = std::ranges::find_if(heirs, [&](const auto& next) {
    const PlayerId player = std::get<PlayerId>(next);
    const LegionMember& member = legion.members.at(player);
    const bool isUnknown = !member.isComputer && !member.seen;
    if (isUnknown && ++unknown > mostLookedUp) return false;  // another night
    return !isAbsent(request, id, player);
  });
  if (heir == heirs.end() && isVacant) heir = heirs.begin();
  return heir == heirs.end() ? std::nullopt : std::optional(std::get<PlayerId>(*heir));
}

void setPost(Request& request, LegionId id, PlayerId player, int post, int mail) {
  auto& member = editLegion(request, id).members.at(player);
  const int old = std::exchange(member.post, post);
  if (member.isComputer) return;
  if (mail != noMail && old <= lastTrustedPost && old < post) {
    const auto& posts = request.tables().of<LegionPost>();
    ::post(request, player, mail,
           {legionState(request, id).name, posts.at(old).name, posts.at(post).name});
  }
  changePost(request.player(player).edit<Membership>(), post, request.now());
  countApplicants(request, player);
}

void appoint(Request& request, LegionId id, PlayerId player, int post) {
  setPost(request, id, player, post);
  notify(request, player, NoticeKind::Legion, appointedNotice,
         {request.tables().of<LegionPost>().at(post).name}, ModuleType::Legion);
}

void passCommand(Request& request, LegionId id, PlayerId heir, int mail) {
  const Legion& legion = legionState(request, id);
  const int freed = postAfterTransfer(legion.members.at(heir).post);
  if (const auto old = holderOf(legion, legionCommander)) setPost(request, id, *old, freed, mail);
  appoint(request, id, heir, legionCommander);
  tellLegion(request, id, {}, legion.members.at(heir).name + "接任军团司令");
}

void turnDown(Request& request, LegionId id, PlayerId player, int mail) {
  editLegion(request, id).applicants.erase(player);
  hand<ApplicationsEnded>(request, player, id);
  post(request, player, mail, {legionState(request, id).name});
}

void showApplicants(Request& request, LegionId id) {
  for (const auto& [player, member] : legionState(request, id).members) {
    const bool isOfficer = !member.isComputer && member.post <= lastTrustedPost;
    if (isOfficer && request.isLoaded(player)) countApplicants(request, player);
  }
}

void enroll(Request& request, LegionId id, PlayerId player, int post) {
  const bool isComputer = ::isComputer(request, player);
  const Commander commander =
      isComputer ? computerCard(request, player) : request.player(player).get<Commander>();
  const LegionMember member{.name = commander.name,
                            .head = commander.head,
                            .joined = request.now(),
                            .isComputer = isComputer,
                            .seen = commander.lastLogin};
  editLegion(request, id).members[player] = member;
  noteWhetherFull(request, id);
  editLegion(request, id).applicants.erase(player);
  if (member.isComputer) {
    request.district().edit<LegionsOfDistrict>().computers[player] = id;
  } else {
    auto& own = request.player(player).edit<Membership>();
    own.legion = id;
    for (const LegionId other : std::exchange(own.applications, {})) {
      if (!legionState(request, other).applicants.contains(player)) continue;
      editLegion(request, other).applicants.erase(player);
      showApplicants(request, other);
    }
    request.announce(Deed{player, Act::JoinedLegion});
  }
  tellLegion(request, id, {},
             member.name + (post == legionCommander ? "创建了军团" : "加入了军团"));
  setPost(request, id, player, post);
}

void admit(Request& request, LegionId id, PlayerId player) {
  enroll(request, id, player, privatePost);
  notify(request, player, NoticeKind::Legion, admittedNotice, {legionState(request, id).name},
         ModuleType::Legion);
}

void decide(Request& request, LegionId id, PlayerId player) {
  if (legionState(request, id).members.size() >= mostMembers || legionOf(request, player)) {
    turnDown(request, id, player);
  } else {
    admit(request, id, player);
  }
}

void admitWaiting(Request& request, LegionId id, Time last) {
  const Legion& legion = legionState(request, id);
  std::set<std::pair<Time, PlayerId>> waiting;
  for (const auto& [player, since] : legion.applicants) waiting.emplace(since, player);
  int admitted = 0;
  for (const auto& [since, player] : waiting) {
    const bool hasRoom = legion.members.size() < mostMembers;
    if (!hasRoom && !legion.isOpen) break;  // its officers may still make room
    if (hasRoom && (since > last || ++admitted > mostAdmitted)) break;
    decide(request, id, player);
  }
  showApplicants(request, id);
}

void discharge(Request& request, LegionId id, PlayerId player) {
  for (const auto& [file, part] : parts()) {
    if (part.leave) part.leave(request, id, player);
  }
  Legion& legion = editLegion(request, id);
  const LegionMember member = legion.members.at(player);
  legion.members.erase(player);
  noteWhetherFull(request, id);
  if (member.isComputer) {
    request.district().edit<LegionsOfDistrict>().computers.erase(player);
  } else {
    auto& own = request.player(player).edit<Membership>();
    own.legion = LegionId{};
    changePost(own, 0, request.now());
    own.applicants = 0;
  }
  if (legion.members.empty()) {
    for (const auto& [file, part] : parts()) {
      if (part.end) part.end(request, id);
    }
    const auto applicants = legion.applicants;
    for (const auto& [applicant, since] : applicants) turnDown(request, id, applicant, endedMail);
    request.storage().write("DELETE FROM legion WHERE id = ?", {static_cast<int64_t>(id)});
    giveUpName(request.storage(), Named::Legion, request.districtNumber(), legion.name);
    return;
  }
  tellLegion(request, id, {}, member.name + "离开了军团");
  if (member.post == legionCommander) appointCommander(request, id);
}

void addLegionExp(Request& request, LegionId id, int64_t exp, PlayerId by) {
  Legion& legion = editLegion(request, id);
  const int before = legionLevelAt(request.tables(), legion.exp).id;
  legion.exp += exp;
  request.storage().write("UPDATE legion SET exp = ? WHERE id = ?",
                          {legion.exp, static_cast<int64_t>(id)});
  if (const auto place = legion.members.find(by); place != legion.members.end()) {
    LegionMember& member = place->second;
    const int64_t week = weekOf(request.now());
    if (member.week != week) {
      member.lastWeekMerit = member.week == week - 1 ? member.weekMerit : 0;
      member.week = week;
      member.weekMerit = 0;
    }
    member.merit += exp;
    member.weekMerit += exp;
  }
  const int level = legionLevelAt(request.tables(), legion.exp).id;
  if (level > before && by != PlayerId{}) {
    tellLegion(request, id, {}, "军团升到" + std::to_string(level) + "级！");
    for (const LegionPartRow& part : request.tables().of<LegionPartRow>()) {
      const bool hasOpened = part.openLevel > before && part.openLevel <= level;
      if (hasOpened) tellLegion(request, id, {}, part.name + "已开启");
    }
  }
}

void tellLegion(Request& request, LegionId id, LegionPart part, std::string text) {
  auto& news = editLegion(request, id).news;
  news.insert(news.begin(), {request.now(), part, std::move(text)});
  if (news.size() > newsKept) news.pop_back();
}

void earn(Request& request, PlayerId player, std::string title, AwardList awards) {
  hand<GainsLeft>(request, player, {request.now(), std::move(title), std::move(awards)});
}

LegionScore scoreOf(const Legion& legion, PlayerId player, int64_t score) {
  const auto member = legion.members.find(player);
  if (member == legion.members.end()) return {.id = player, .name = "已离开的战友", .score = score};
  return {player, member->second.name, member->second.head, score};
}

LegionCard legionCard(Request& request, LegionId id) {
  const Legion& legion = legionState(request, id);
  LegionCard card{.id = id,
                  .name = legion.name,
                  .emblem = legion.emblem,
                  .exp = legion.exp,
                  .place = placeOf(request, legion),
                  .members = static_cast<int>(legion.members.size()),
                  .announcement = legion.announcement,
                  .isOpen = legion.isOpen};
  if (const auto leader = holderOf(legion, legionCommander)) {
    card.leader = legion.members.at(*leader).name;
    card.leaderHead = legion.members.at(*leader).head;
  }
  return card;
}

void answerLegion(Request& request) {
  const LegionId id = request.player().get<Membership>().legion;
  if (id == LegionId{}) return;
  request.follow(static_cast<int64_t>(id));
  LegionState state{.card = legionCard(request, id), .news = legionState(request, id).news};
  for (const auto& [file, part] : parts()) {
    if (part.show) part.show(request, id, state);
  }
  request.answer("legion", state);
}
