#include "server/Ranking.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <stdexcept>

#include "rules/RandomName.h"
#include "rules/TimedEvent.h"
#include "server/DistrictRow.h"
#include "server/Mail.h"
#include "server/Outline.h"

// The table `standing` holds one row for each contender of a run. A new score is a new row: the
// lower `id` had the same score first.

struct Ranking::Standing {
  int64_t id = 0;
  int64_t score = 0;
};

namespace {

constexpr int64_t rowsPerRequest = 20;
constexpr int64_t lastListed = 2000;
constexpr Time longestWait = days(30);  // for a district whose server is down

// Up to when a district has paid the runs of each ranking.
struct PaidRuns {
  static constexpr const char* section = "_paidRuns";
  std::map<std::string, Period> before;
  void fields(auto& f) { f("before", before); }
};

auto& rankings() {
  static std::map<std::string_view, const RankedList*> all;
  return all;
}

Outcome list(Request& request) {
  const RankedList* ranking = RankedList::find(request.arg<std::string>("name"));
  const auto from = request.arg<int64_t>("from", 1);
  if (!ranking || from < 1 || from > lastListed) return notUnderstood;
  request.answer("rows", ranking->rows(request, from, rowsPerRequest));
  if (const auto own = ranking->own(request)) request.answer("own", *own);
  return done;
}

const Feature lists{{"ranking.list", list}};

}  // namespace

RankRow strangerOf(const Tables& tables, uint64_t number) {
  Random random(number);
  const int head = static_cast<int>(random.between(1, 4));
  return {.name = drawName(tables.of<RandomName>(), isWoman(head), random), .head = head};
}

std::string strangersDistrict(const Tables& tables, uint64_t number) {
  const auto& districts = tables.of<DistrictRow>().rows();
  return districts[number % districts.size()].name;
}

RankedList::RankedList(const char* name) {
  if (!rankings().emplace(name, this).second) {
    throw std::logic_error(std::string("two rankings are called ") + name);
  }
}

const RankedList* RankedList::find(std::string_view name) {
  const auto ranking = rankings().find(name);
  return ranking == rankings().end() ? nullptr : ranking->second;
}

Ranking::Ranking(const Terms& terms) : RankedList(terms.name), terms_(terms) {
  if (terms.awards) Tables::Shared<RankBandAward>{terms.awards};
  if (terms.closing == Closing::Never) return;
  DailyJob(("ranking." + std::string(terms.name)).c_str(), terms.hour,
           [this](Request& request, Portion& portion) { close(request, portion); });
}

const Ranking* Ranking::find(std::string_view name) {
  return dynamic_cast<const Ranking*>(RankedList::find(name));
}

std::vector<const Ranking*> Ranking::all() {
  std::vector<const Ranking*> all;
  for (const auto& [name, list] : rankings()) {
    if (const Ranking* ranking = find(name)) all.push_back(ranking);
  }
  return all;
}

int64_t Ranking::pool(Request& request) const {
  return terms_.allDistricts ? 0 : request.districtNumber();
}

std::optional<Time> Ranking::runAt(Request& request) const {
  const int hour = terms_.hour;
  const int64_t day = dayOf(request.now(), hour);
  switch (terms_.closing) {
    case Closing::Never:
      return 0;
    case Closing::Daily:
      return startOfDay(day, hour);
    case Closing::WithEvent:
      if (const auto run = terms_.event->run(request.tables(), request.district(), request.now())) {
        return run->start;
      }
  }
  return std::nullopt;
}

std::optional<Time> Ranking::shownRun(Request& request) const {
  if (const auto run = runAt(request)) return run;
  return request.storage().find(
      "SELECT run FROM standing WHERE ranking = ? AND pool = ? ORDER BY run DESC LIMIT 1",
      {terms_.name, pool(request)});
}

std::optional<Ranking::Standing> Ranking::standingOf(Request& request, Contender who,
                                                     Time run) const {
  std::optional<Standing> found;
  request.storage().read(
      "SELECT id, score FROM standing WHERE ranking = ? AND pool = ? AND run = ? AND owner = ?",
      {terms_.name, pool(request), run, who.id}, [&](auto& row) {
        found = {row.integer(0), row.integer(1)};
      });
  return found;
}

void Ranking::put(Request& request, Contender who, int64_t score) const {
  const auto run = runAt(request);
  if (!run) return;
  // One that a wrong clock has closed goes on, and is paid when it ends.
  const auto& paid = request.district().get<PaidRuns>().before;
  if (const auto until = paid.find(terms_.name); until != paid.end() && until->second > *run) {
    request.district().edit<PaidRuns>().before[terms_.name] = *run;
  }
  request.storage().write(
      "DELETE FROM standing WHERE ranking = ? AND pool = ? AND run = ? AND owner = ?",
      {terms_.name, pool(request), *run, who.id});
  request.storage().write(
      "INSERT INTO standing (ranking, pool, run, owner, district, score) VALUES (?, ?, ?, ?, ?, ?)",
      {terms_.name, pool(request), *run, who.id, int64_t{request.districtNumber()}, score});
}

int64_t Ranking::scoreOf(Request& request, Contender who) const {
  const auto run = shownRun(request);
  const auto standing = run ? standingOf(request, who, *run) : std::nullopt;
  return standing ? standing->score : 0;
}

void Ranking::add(Request& request, Contender who, int64_t more) const {
  const auto run = runAt(request);
  const auto own = run ? standingOf(request, who, *run) : std::nullopt;
  if (more > 0 || !own) put(request, who, (own ? own->score : 0) + more);
}

void Ranking::raise(Request& request, Contender who, int64_t best) const {
  if (best > scoreOf(request, who)) put(request, who, best);
}

std::optional<int64_t> Ranking::placeOf(Request& request, Contender who) const {
  const auto run = shownRun(request);
  const auto own = run ? standingOf(request, who, *run) : std::nullopt;
  if (!own) return std::nullopt;
  const auto better = request.storage().find(
      "SELECT (SELECT count(*) FROM standing WHERE ranking = ?1 AND pool = ?2 AND run = ?3 AND "
      "score > ?4) + (SELECT count(*) FROM standing WHERE ranking = ?1 AND pool = ?2 AND run = ?3 "
      "AND score = ?4 AND id < ?5)",
      {terms_.name, pool(request), *run, own->score, own->id});
  const auto others = competitors(request, *run);
  return 1 + *better + std::count_if(others.begin(), others.end(), [&](const RankRow& other) {
           return other.score > own->score;
         });
}

std::optional<RankRow> Ranking::own(Request& request) const {
  if (terms_.describe) return std::nullopt;  // its feature knows whose the player is
  const auto place = placeOf(request, request.playerId());
  if (!place) return std::nullopt;
  const auto& commander = request.player().get<Commander>();
  RankRow own{*place,         commander.id,    commander.name,
              commander.head, commander.level, scoreOf(request, commander.id)};
  if (terms_.allDistricts) own.district = districtName(request.tables(), request.districtNumber());
  return own;
}

std::vector<RankRow> Ranking::rows(Request& request, int64_t from, int64_t count) const {
  const auto run = shownRun(request);
  return run ? rows(request, *run, from, count) : std::vector<RankRow>{};
}

std::vector<RankRow> Ranking::rows(Request& request, Time run, int64_t from, int64_t count) const {
  struct Holder {
    int64_t owner, score, district;
  };
  std::vector<Holder> holders;
  const auto take = [&](auto& row) {
    holders.push_back({row.integer(0), row.integer(1), row.integer(2)});
  };
  std::map<PlayerId, Outline> players;
  const auto describe = [&](const Holder& holder, int64_t place) {
    RankRow row;
    if (terms_.describe) {
      row = terms_.describe(request, holder.owner);
    } else {
      const Outline& player = players.at(PlayerId{holder.owner});
      row = {.player = player.id, .name = player.name, .head = player.head, .level = player.level};
    }
    row.place = place;
    row.contender = holder.owner;
    row.score = holder.score;
    if (terms_.allDistricts) row.district = districtName(request.tables(), holder.district);
    return row;
  };

  const auto readPlayersFrom = [&](auto holder) {
    if (terms_.describe) return;
    std::vector<PlayerId> ids;
    for (; holder != holders.end() && std::ssize(ids) < count; ++holder) {
      ids.push_back(PlayerId{holder->owner});
    }
    for (Outline& player : outlinesOf(request, ids)) players[player.id] = std::move(player);
  };

  std::vector<RankRow> rows;
  const auto others = competitors(request, run);
  // So many can be left out: even with all competitors before them, they come before `from`.
  int64_t ahead = std::max<int64_t>(0, from - 1 - std::ssize(others));
  const auto read = [&] {
    request.storage().read(
        "SELECT owner, score, district FROM standing WHERE ranking = ? AND pool = ? AND run = ? "
        "ORDER BY score DESC, id LIMIT ? OFFSET ?",
        {terms_.name, pool(request), run, from + count - 1 - ahead, ahead}, take);
  };
  read();
  if (holders.empty() && std::exchange(ahead, 0) > 0) read();
  auto holder = holders.begin();
  auto other = others.begin();
  for (int64_t place = ahead + 1; place < from + count; ++place) {
    if (place == from) readPlayersFrom(holder);
    const bool isOther =
        other != others.end() && (holder == holders.end() || other->score > holder->score);
    if (!isOther && holder == holders.end()) break;
    if (place < from) {
      isOther ? void(++other) : void(++holder);
    } else if (isOther) {
      // Their names cost more than their scores: only those in sight get one.
      const uint64_t number = seedFrom(terms_.name) + other->place;
      RankRow row = strangerOf(request.tables(), number);
      if (terms_.allDistricts) row.district = strangersDistrict(request.tables(), number);
      row.place = place;
      row.contender = -1 - other->place;
      row.level = other->level;
      row.score = (other++)->score;
      rows.push_back(std::move(row));
    } else {
      rows.push_back(describe(*holder++, place));
    }
  }
  return rows;
}

// By score. Until they are put among the others, their places are their numbers.
std::vector<RankRow> Ranking::competitors(Request& request, Time run) const {
  const auto& [count, lowest, highest, score, from, step] = terms_.competitors;
  std::vector<RankRow> rows;
  const bool closed = run != runAt(request);
  Time end = run + days(1);
  if (terms_.closing == Closing::WithEvent && !closed) {
    const auto event = terms_.event->run(request.tables(), request.district(), request.now());
    if (event) end = event->end;
  }
  // On a single day most play early, so that a place seen in the afternoon says something.
  const int haste = terms_.closing == Closing::Daily ? 4 : 1;
  for (int number = 0; number < count; ++number) {
    Random random(seedFrom(terms_.name) + static_cast<uint64_t>(run) * 1000003 +
                  static_cast<uint64_t>(number));
    const double share = 1 - static_cast<double>(number) / count;
    const int level = lowest + static_cast<int>((highest - lowest) * share * share);
    const int64_t percent = random.between(80, 120);
    // Each has a moment of their own.
    const double moment = double(random.between(0, 1000)) / 1001;
    const Time played =
        run + from + Time(double(std::max<Time>(0, end - run - from)) * std::pow(moment, haste));
    if (closed || played <= request.now()) {
      const int64_t reached = score(level) * percent / 100;
      rows.push_back({.place = number, .level = level, .score = reached - reached % step});
    }
  }
  std::stable_sort(rows.begin(), rows.end(),
                   [](const RankRow& a, const RankRow& b) { return a.score > b.score; });
  return rows;
}

// A run that ended while the server was down is paid by the first job after it.
void Ranking::close(Request& request, Portion& portion) const {
  const Time current = runAt(request).value_or(request.now());
  // A clock that was ahead has paid all runs until then.
  const auto& noted = request.district().get<PaidRuns>().before;
  if (const auto until = noted.find(terms_.name); until != noted.end() && until->second > current) {
    request.district().edit<PaidRuns>().before[terms_.name] = current;
  }
  while (true) {
    const auto& paid = request.district().get<PaidRuns>().before;
    const auto before = paid.find(terms_.name);
    const auto run = request.storage().find(
        "SELECT run FROM standing WHERE ranking = ? AND pool = ? AND run >= ? AND run < ? "
        "ORDER BY run LIMIT 1",
        {terms_.name, pool(request), before == paid.end() ? 0 : before->second, current});
    if (!run) break;
    if (!payRun(request, *run, portion)) return;
    request.district().edit<PaidRuns>().before[terms_.name] = *run + 1;
    portion.at.clear();
  }
  forgetRuns(request, portion);
}

// From the first place on. Nothing changes a run that is over.
bool Ranking::payRun(Request& request, Time run, Portion& portion) const {
  if (!terms_.pay && !terms_.awards) return true;
  struct Row {
    int64_t id, owner, score;
    bool isOwed;
  };
  const auto others = competitors(request, run);
  if (portion.at.empty()) portion.at = {0, std::numeric_limits<int64_t>::max(), 0};
  while (true) {
    std::vector<Row> rows;
    request.storage().read(
        "SELECT id, owner, score, district, paid FROM standing WHERE ranking = ?1 AND pool = ?2 "
        "AND run = ?3 AND score <= ?4 AND (score < ?4 OR id > ?5) ORDER BY score DESC, id LIMIT 50",
        {terms_.name, pool(request), run, portion.at[1], portion.at[2]}, [&](auto& row) {
          const bool isOwn = row.integer(3) == request.districtNumber();
          rows.push_back(
              {row.integer(0), row.integer(1), row.integer(2), isOwn && row.integer(4) == 0});
        });
    if (rows.empty()) return true;
    for (const Row& row : rows) {
      if (!portion.goesOn()) return false;
      const int64_t place = portion.at[0] + 1;
      portion.at = {place, row.score, row.id};
      if (!row.isOwed) continue;
      const auto better = std::count_if(others.begin(), others.end(), [&](const RankRow& other) {
        return other.score > row.score;
      });
      pay(request, row.owner, place + better, row.score);
    }
  }
}

// The last one can still be looked at. One of all districts stays until each has paid its own.
void Ranking::forgetRuns(Request& request, Portion& portion) const {
  auto before = request.storage().find(
      "SELECT run FROM standing WHERE ranking = ? AND pool = ? AND run < ? ORDER BY run DESC "
      "LIMIT 1",
      {terms_.name, pool(request), runAt(request).value_or(request.now())});
  if (!before) return;
  for (const auto& district : request.tables().of<DistrictRow>()) {
    if (!terms_.allDistricts) break;
    if (!request.storage().find("SELECT id FROM player WHERE district = ? LIMIT 1",
                                {int64_t{district.id}})) {
      continue;
    }
    const auto& paid = request.district(district.id).get<PaidRuns>().before;
    const auto until = paid.find(terms_.name);
    before = std::min(*before, until == paid.end() ? 0 : until->second);
  }
  before = std::max<int64_t>(*before, request.now() - longestWait);
  do {
    if (!portion.goesOn()) return;
    request.storage().write(
        "DELETE FROM standing WHERE id IN (SELECT id FROM standing WHERE ranking = ? AND "
        "pool = ? AND run < ? LIMIT 100)",
        {terms_.name, pool(request), *before});
  } while (request.storage().changed());
}

void Ranking::pay(Request& request, Contender who, int64_t place, int64_t score) const {
  if (terms_.pay) return terms_.pay(request, who, place, score);
  const AwardList awards = awardOfPlace(request.tables(), terms_.awards, place);
  if (awards.empty()) return;
  post(request, PlayerId{who.id}, terms_.mail, {std::to_string(place)}, awards);
}
