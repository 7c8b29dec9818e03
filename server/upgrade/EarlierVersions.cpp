#include "server/upgrade/EarlierVersions.h"

#include <algorithm>
#include <cstring>

#include "rules/Holdings.h"
#include "rules/Ladder.h"
#include "rules/Mail.h"
#include "rules/Tally.h"
#include "rules/battle/FightRecord.h"
#include "rules/campaign/Campaign.h"
#include "rules/campaign/Guide.h"
#include "rules/contest/Arena.h"
#include "rules/shop/Recruitment.h"
#include "server/Jobs.h"
#include "server/Names.h"
#include "server/Request.h"
#include "server/legion/Legion.h"
#include "server/storage/WriteBatch.h"

namespace {

// Features kept what was claimed before `Claims` did it for all ladders.
template <class Section, class Id>
void moveClaims(Request& request, const AnyLadder& ladder, std::set<Id> Section::*old) {
  if ((request.player().get<Section>().*old).empty()) return;
  auto& claims = request.player().edit<Claims>().ladders[ladder.terms().name];
  auto& rows = request.player().edit<Section>().*old;
  for (const Id row : rows) claims.rows.insert(static_cast<int>(row));
  rows.clear();
}

// `Collection` and `Barracks::known` list all that a player ever had. What was owned before these
// lists existed is added to them.
void completeCollections(Request& request) {
  Player& player = request.player();
  if (!player.get<Collection>().begun) {
    auto& collection = player.edit<Collection>();
    collection.begun = true;
    for (const auto& [id, tank] : player.get<Garage>().tanks) collection.tanks.insert(id);
  }
  if (player.get<Barracks>().known.empty() && !player.get<Barracks>().crew.empty()) {
    auto& barracks = player.edit<Barracks>();
    for (const auto& [id, member] : barracks.crew) barracks.known.insert(member.kind);
  }
}

// Mails didn't keep since when their player knows them: at the last login they were there.
void completeMails(Request& request) {
  const Time lastLogin = request.player().get<Commander>().lastLogin;
  const auto wasThere = [lastLogin](const auto& entry) {
    return !entry.second.met && entry.second.time < lastLogin;
  };
  if (std::ranges::none_of(request.player().get<Mailbox>().mails, wasThere)) return;
  for (auto& entry : request.player().edit<Mailbox>().mails) {
    if (wasThere(entry)) entry.second.met = entry.second.time;
  }
}

// Nobody said good morning yet: that begins tomorrow.
void completeGreetings(Request& request) {
  const auto& guide = request.player().get<Guide>();
  if (guide.step != Guide::finished || guide.greeted != 0) return;
  request.player().edit<Guide>().greeted = dayOf(request.now());
}

void upgradePlayer(Request& request) {
  moveClaims(request, sceneAwards, &CampaignProgress::sceneAwards);
  moveClaims(request, chapterAwards, &CampaignProgress::chapterAwards);
  moveClaims(request, recruitMilestones, &Recruitment::claimed);
  completeCollections(request);
  completeMails(request);
  completeGreetings(request);
}

const Upkeep upgrade{upgradePlayer, Turn::First};

struct CommandReturned {
  static constexpr const char* section = "_command";
  bool isDone = false;
  void fields(auto& f) { f("isDone", isDone); }
};

// Commanders lost their legion to a computer commander when they stayed away. Whoever founded it,
// or still has the letter about it, gets it back.
void returnCommand(Request& request) {
  if (request.player().get<CommandReturned>().isDone) return;
  request.player().edit<CommandReturned>().isDone = true;
  const LegionId id = request.player().get<Membership>().legion;
  if (id == LegionId{}) return;
  const Legion& legion = legionState(request, id);
  const auto leader = holderOf(legion, legionCommander);
  if (!leader || !legion.members.at(*leader).isComputer) return;
  const Time joined = legion.members.at(request.playerId()).joined;
  const bool isFounder = std::ranges::all_of(
      legion.members, [&](const auto& member) { return member.second.joined >= joined; });
  const bool isToldSo =
      std::ranges::any_of(request.player().get<Mailbox>().mails, [&](const auto& entry) {
        const Mail& mail = entry.second;
        return mail.body == absentMail && std::ranges::count(mail.parameters, legion.name);
      });
  if (isFounder || isToldSo) passCommand(request, id, request.playerId());
}

const Upkeep commands{returnCommand, Turn::Early};  // once the mails have come

}  // namespace

void passKnownGuide(Request& request) {
  const Player& player = request.player();
  if (player.get<CampaignProgress>().cleared < CheckpointId{5}) return;
  auto& guide = request.player().edit<Guide>();
  request.grant(request.tables().of<GuideStep>().at(guide.step).award);
  guide.step = Guide::finished;
  guide.toldLevel = player.get<Commander>().level;
  for (const Introduction& known : request.tables().of<Introduction>()) {
    if (known.isDue(request.tables(), player, request.now())) guide.introduced.insert(known.id);
  }
}

std::optional<int64_t> lastPaidEvening(Request& request, PlayerId id) {
  if (const int64_t evening = request.player(id).get<Arena>().evening) return evening;
  const auto& jobs = request.district().get<JobsDone>().lastDay;
  const auto last = jobs.find("ranking.arena");
  return last == jobs.end() ? std::nullopt : std::optional(last->second);
}

Time seenBefore(Request& request, PlayerId member) {
  return request.player(member).get<Commander>().lastLogin;
}

std::string withLegionHall(const std::string& state) {
  std::string renamed;
  eachField(state, [&](std::string_view section, std::string_view json) {
    renamed += renamed.empty() ? '{' : ',';
    appendQuoted(renamed, section == "legion" ? "legionHall" : section);
    (renamed += ':') += json;
  });
  return renamed.empty() ? "{}" : renamed + '}';
}

void fightAnew(Request& request, FightRecord& record) {
  fight(request.tables(), record);
}

bool isUncompressed(std::string_view fight) {
  return fight.starts_with('{');
}

void applyWaitingTable(Storage& database) {
  if (!database.find("SELECT 1 FROM sqlite_schema WHERE name = 'waiting'", {})) return;
  WriteBatch waiting;
  database.read("SELECT writes FROM waiting ORDER BY id", {},
                [&](const Storage::Row& row) { waiting.append(WriteBatch(row.text(0))); });
  waiting.apply(database);
  database.write("DELETE FROM waiting", {});
  database.commit();
}

void takeNames(Storage& database) {
  // What looks alike has been judged otherwise by earlier versions.
  constexpr const char* judged = "by traditional letters, without dots";
  if (database.find("SELECT 1 FROM look WHERE kind = ? AND district = 0", {judged})) return;
  database.write("DELETE FROM look", {});
  database.write("INSERT INTO look VALUES (?, 0, '') ON CONFLICT DO NOTHING", {judged});
  constexpr size_t together = 500;  // as many answers as a connection holds back without harm
  const auto take = [&](Named kind, const char* sql) {
    std::vector<std::pair<int, std::string>> names;
    database.read(sql, {}, [&](const Storage::Row& row) {
      names.emplace_back(static_cast<int>(row.integer(0)), row.text(1));
    });
    for (size_t i = 0; i < names.size(); ++i) {
      takeName(database, kind, names[i].first, names[i].second);
      if (i % together == 0) database.changed();
    }
  };
  take(Named::Player, "SELECT district, name FROM player ORDER BY id");
  take(Named::Legion, "SELECT district, name FROM legion ORDER BY id");
  database.commit();
}

uint64_t earlierChecksum(int64_t number, std::string_view record) {
  uint64_t sum = static_cast<uint64_t>(number) ^ record.size();
  const auto add = [&sum](uint64_t word) {
    sum = (sum ^ word) * 0x9e3779b97f4a7c15;
    sum ^= sum >> 32;
  };
  for (; record.size() >= sizeof sum; record.remove_prefix(sizeof sum)) {
    uint64_t word;
    std::memcpy(&word, record.data(), sizeof word);
    add(word);
  }
  for (const char byte : record) add(static_cast<unsigned char>(byte));
  return sum;
}
