#pragma once

#include <map>
#include <optional>
#include <set>
#include <source_location>
#include <string>
#include <vector>

#include "rules/data/Sections.h"
#include "rules/legion/LegionClub.h"
#include "server/Request.h"

// A legion's shared state. Computer commanders are members like players; what they do each hour
// stands in the LegionLife of each part.

struct LegionMember {
  std::string name;
  int head = 1;
  int post = privatePost;
  Time joined = 0;
  int64_t merit = 0;
  int64_t week = 0, weekMerit = 0, lastWeekMerit = 0;
  bool isComputer = false;
  Time seen = 0;  // the day's first login; unset for computer commanders

  void fields(auto& f) {
    f("name", name), f("head", head), f("post", post), f("joined", joined), f("merit", merit);
    f("week", week), f("weekMerit", weekMerit), f("lastWeekMerit", lastWeekMerit);
    f("isComputer", isComputer), f("seen", seen);
  }
};

struct Legion {
  static constexpr const char* section = "legionHall";

  LegionId id{};
  std::string name;
  int emblem = 1;
  std::string announcement;
  int64_t exp = 0;
  bool isOpen = true;
  std::map<PlayerId, LegionMember> members;
  std::map<PlayerId, Time> applicants;
  std::set<PlayerId> unwanted;   // computer commanders whom officers rejected or dismissed
  std::vector<LegionNews> news;  // newest first
  Time lived = 0;                // up to this hour, hourly and daily jobs have run

  void fields(auto& f) {
    f("id", id), f("name", name), f("emblem", emblem), f("announcement", announcement);
    f("exp", exp), f("isOpen", isOpen), f("members", members), f("applicants", applicants);
    f("news", news), f("lived", lived), f("unwanted", unwanted);
  }
};
extern template struct SectionOf<Legion>;

// A legion that the game provides: a district's first ones, and the foreign ones in the legion war.
struct LegionName {
  static constexpr const char* table = "legion_name";
  int id = 0;
  std::string name;
  int emblem = 1;
  std::string announcement;
  static LegionName read(const Record& r) {
    return {r.id(), r.text("name"), r.integer("emblem"), r.text("announcement")};
  }
};

struct LegionsOfDistrict {
  static constexpr const char* section = "_legions";
  bool begun = false;                      // the first legions are founded
  std::map<PlayerId, LegionId> computers;  // the legions of computer commanders
  std::set<LegionId> full;
  void fields(auto& f) { f("begun", begun), f("computers", computers), f("full", full); }
};

// Also works for computer commanders, whose own state doesn't hold their legion.
std::optional<LegionId> legionOf(Request& request, PlayerId player);
std::string legionNameOf(Request& request, PlayerId player);  // empty without one

// The requesting player's legion, after its due jobs have run. Refuses the request if the player
// has none, or if the legion's level hasn't opened the part.
LegionId ownLegion(Request& request);
LegionId ownLegion(Request& request, LegionPart part);

template <class Section = Legion>
const Section& legionState(Request& request, LegionId id) {
  return request.group(static_cast<int64_t>(id)).get<Section>();
}
template <class Section = Legion>
Section& editLegion(Request& request, LegionId id) {
  return request.group(static_cast<int64_t>(id)).edit<Section>();
}

// Computer commanders without a legion who may join this one, by how near their levels are.
std::vector<PlayerId> recruitsNear(Request& request, LegionId id, int level);

LegionId foundLegion(Request& request, const std::string& name, int emblem);
void enroll(Request& request, LegionId id, PlayerId player, int post);
// Accepts an applicant and notifies them.
void admit(Request& request, LegionId id, PlayerId player);
// Accepts the applicant, or turns them down if the legion is full or they have joined another.
void decide(Request& request, LegionId id, PlayerId player);
// Decides on those who applied until `last`, the first ones first, while there is room. When many
// wait, the others follow in the next hours: each one accepted must be loaded.
void admitWaiting(Request& request, LegionId id, Time last);
// Removes a member, who keeps all earned awards. The legion gets another commander if it has lost
// its own, and ends without members.
void discharge(Request& request, LegionId id, PlayerId player);
// A player who loses an officer's post gets this mail.
constexpr int relievedMail = 6331, absentMail = 6333, noMail = 0;
void setPost(Request& request, LegionId id, PlayerId player, int post, int mail = relievedMail);
// Like setPost(), and notifies the player.
void appoint(Request& request, LegionId id, PlayerId player, int post);
std::optional<PlayerId> holderOf(const Legion& legion, int post);  // 1 to 50
// The commander hands the post to another member, and gets theirs if it is an officer's.
void passCommand(Request& request, LegionId id, PlayerId heir, int mail = noMail);
// Who takes over from the commander: an active member if there is one, with the highest post, then
// the most merit. Computer commanders come after players. They, and players who have just joined,
// get the post only once it is vacant: nobody loses it to them by staying away.
std::optional<PlayerId> heirOf(Request& request, LegionId id, bool isVacant);
// Updates the number of applicants that the officers' clients show.
void showApplicants(Request& request, LegionId id);
// Removes an application and tells the applicant by mail.
constexpr int rejectedMail = 6335, endedMail = 6336;
void turnDown(Request& request, LegionId id, PlayerId player, int mail = rejectedMail);

void addLegionExp(Request& request, LegionId id, int64_t exp, PlayerId by);
void tellLegion(Request& request, LegionId id, LegionPart part, std::string text);
// Awards that the player collects later, even after leaving the legion. Does nothing for computer
// commanders.
void earn(Request& request, PlayerId player, std::string title, AwardList awards);
LegionCard legionCard(Request& request, LegionId id);
LegionScore scoreOf(const Legion& legion, PlayerId member, int64_t score);

// Answers "legion", the state that a member's screens show.
void answerLegion(Request& request);

// The next one by id, for jobs that go through all.
std::optional<LegionId> legionAfter(Request& request, int64_t id);
// The district's legions, by descending experience.
std::vector<LegionId> legionsOf(Request& request);

// The jobs and hooks of one part of the legion. Each part's file defines its own.
class LegionLife {
 public:
  struct Part {
    // Run for each full hour, and for each day that has ended.
    void (*hour)(Request& request, LegionId id, Time time) = nullptr;
    void (*day)(Request& request, LegionId id, int64_t day) = nullptr;
    void (*show)(Request& request, LegionId id, LegionState& state) = nullptr;
    // A member is about to leave.
    void (*leave)(Request& request, LegionId id, PlayerId player) = nullptr;
    // The last member has left: refund what was paid for and won't take place.
    void (*end)(Request& request, LegionId id) = nullptr;
  };
  explicit LegionLife(const Part& part,
                      std::source_location from = std::source_location::current());
};

// Runs the hourly and daily jobs that are due.
void live(Request& request, LegionId id);
// Whether a computer commander does its daily `what` in this hour.
bool isHourOf(PlayerId computer, Time time, int what);
