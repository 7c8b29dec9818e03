#pragma once

#include <map>
#include <optional>
#include <source_location>
#include <string>
#include <vector>

#include "rules/data/Sections.h"
#include "rules/legion/LegionClub.h"
#include "server/Request.h"

// What a legion's members share, and how it lives. Computer commanders are members like others: by
// the hour they do their part, as each LegionLife tells.

struct LegionMember {
  std::string name;
  int head = 1;
  int post = privatePost;
  Time joined = 0;
  int64_t merit = 0;
  int64_t week = 0, weekMerit = 0, lastWeekMerit = 0;  // by which a computer gives its trust
  bool isComputer = false;

  void fields(auto& f) {
    f("name", name), f("head", head), f("post", post), f("joined", joined), f("merit", merit);
    f("week", week), f("weekMerit", weekMerit), f("lastWeekMerit", lastWeekMerit);
    f("isComputer", isComputer);
  }
};

struct Legion {
  static constexpr const char* section = "legion";

  LegionId id{};
  std::string name;
  int emblem = 1;
  std::string announcement;
  int64_t exp = 0;
  bool isOpen = true;
  std::map<PlayerId, LegionMember> members;
  std::map<PlayerId, Time> applicants;
  std::vector<LegionNews> news;  // the newest first
  Time lived = 0;                // the hour up to which the computer commanders have acted

  void fields(auto& f) {
    f("id", id), f("name", name), f("emblem", emblem), f("announcement", announcement);
    f("exp", exp), f("isOpen", isOpen), f("members", members), f("applicants", applicants);
    f("news", news), f("lived", lived);
  }
};
extern template struct SectionOf<Legion>;

// Those that the game provides: a district's first ones, and those that come from other fronts to
// the war.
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

// What a district knows of its legions.
struct LegionsOfDistrict {
  static constexpr const char* section = "_legions";
  bool begun = false;                      // computer commanders have founded the first ones
  std::map<PlayerId, LegionId> computers;  // where they are
  void fields(auto& f) { f("begun", begun), f("computers", computers); }
};

// Of any player; also of a computer commander, whose own state doesn't know it.
std::optional<LegionId> legionOf(Request& request, PlayerId player);
std::string legionNameOf(Request& request, PlayerId player);  // empty without one

// The legion of whoever asks, brought up to the time. Throws the refusal of those without one, and
// of a part that the legion's level hasn't opened.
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

LegionId foundLegion(Request& request, const std::string& name, int emblem);
void enroll(Request& request, LegionId id, PlayerId player, int post);
void admit(Request& request, LegionId id, PlayerId player);  // who has waited for it
// Takes somebody out, with all that they have earned. A legion without a commander gets another
// one; one without members ends.
void discharge(Request& request, LegionId id, PlayerId player);
void setPost(Request& request, LegionId id, PlayerId player, int post);
void appoint(Request& request, LegionId id, PlayerId player, int post);  // and lets them know
std::optional<PlayerId> holderOf(const Legion& legion, int post);        // of 1 to 50
void showApplicants(Request& request, LegionId id);                      // to those who review them

void addLegionExp(Request& request, LegionId id, int64_t exp, PlayerId by);
void tellLegion(Request& request, LegionId id, LegionPart part, std::string text);
// Lets a player collect it, wherever they are by then. The computer's commanders need none.
void earn(Request& request, PlayerId player, std::string title, AwardList awards);
LegionCard legionCard(Request& request, LegionId id);
LegionScore scoreOf(const Legion& legion, PlayerId member, int64_t score);

// "legion": the state that a member's screens show.
void answerLegion(Request& request);

// All of the district, those with the most experience first.
std::vector<LegionId> legionsOf(Request& request);

// What a part of the legion adds to its life. Its file makes one.
class LegionLife {
 public:
  struct Part {
    // What computer commanders do in an hour, and what is settled when a day has ended.
    void (*hour)(Request& request, LegionId id, Time time) = nullptr;
    void (*day)(Request& request, LegionId id, int64_t day) = nullptr;
    void (*show)(Request& request, LegionId id, LegionState& state) = nullptr;
    // Somebody goes, with what they have earned.
    void (*leave)(Request& request, LegionId id, PlayerId player) = nullptr;
    // The last one has gone: what was paid for and can't happen any more is paid back.
    void (*end)(Request& request, LegionId id) = nullptr;
  };
  explicit LegionLife(const Part& part,
                      std::source_location from = std::source_location::current());
};

// Brings a legion up to the time.
void live(Request& request, LegionId id);
// Whether this is the hour at which a computer commander does something that is done once a day.
bool isHourOf(PlayerId computer, Time time, int what);
