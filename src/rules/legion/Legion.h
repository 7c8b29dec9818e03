#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Record;
class Tables;

// The legion: commanders who grow, fight and feast together. What belongs to a player (the post,
// what was earned, what has been done today) stands in their own state and goes with them; what
// all members share stands in the legion's, of which clients know a LegionState.

enum class LegionId : int64_t {};

struct LegionLevel {
  static constexpr const char* table = "legion_level";
  int id = 0;
  int64_t exp = 0;     // needed for the next level
  int64_t expSum = 0;  // total on reaching this level
  AwardList salary;    // before the post's share
  static LegionLevel read(const Record& record);
};

// The level of a legion with this much experience.
const LegionLevel& legionLevelAt(const Tables& tables, int64_t exp);

// What opens with the legion's level, a row of `legion_open_gongneng`.
enum class LegionPart : int {
  Escort = 1,
  Farm,
  Party,
  Dice,
  Treasury,
  Boss,
  Mobilisation,
  War,
  Skills
};
struct LegionPartRow {
  static constexpr const char* table = "legion_open_gongneng";
  LegionPart id{};
  std::string name;
  int openLevel = 1;
  int clubPlace = 0;  // in the club's menu; 0 for what isn't there
  static LegionPartRow read(const Record& record);
};
bool isOpen(const Tables& tables, LegionPart part, int64_t legionExp);
constexpr Refusal legionLevelTooLow{4310};

// Post 1 is the highest. Posts 4 to 50 are won in battle, each by one member; all others are
// privates.
struct LegionPost {
  static constexpr const char* table = "legion_user_score";
  int id = 0;
  std::string name;
  int percent = 100;  // of the salary
  bool isContested = false;
  static LegionPost read(const Record& record);
};
constexpr int legionCommander = 1, lastTrustedPost = 3, privatePost = 51;
// The post of a commander who hands the command to the holder of this one.
constexpr int postAfterTransfer(int post) {
  return post <= lastTrustedPost ? post : privatePost;
}
constexpr Time longestAbsence = days(7);  // after which a commander is replaced

constexpr size_t mostMembers = 50;
constexpr int64_t foundingPrice = 200;  // diamonds
constexpr int legionEmblems = 8;
constexpr size_t mostApplications = 3;
constexpr Time rejoinAfter = hours(12);  // for players who left by choice
constexpr int postFightsADay = 5;
constexpr size_t longestAnnouncement = 60, longestLegionMail = 200;
constexpr int legionMailsADay = 2;

// Something earned with the legion that waits to be collected. It stays the player's, wherever
// they have gone meanwhile.
struct LegionGain {
  Time time = 0;
  std::string title;
  AwardList awards;
  void fields(auto& f) { f("time", time), f("title", title), f("awards", awards); }
};

// A player's own part in a legion.
struct Membership {
  static constexpr const char* section = "legion";

  LegionId legion{};
  int post = 0;
  DayNumber postDay;                   // when it changed last
  int lowestPost = 0;                  // held on `postDay`, 0 for none
  Time left = 0;                       // when the player last left one by choice
  std::vector<LegionId> applications;  // to legions that haven't answered yet
  int applicants = 0;                  // number that this officer can accept
  std::vector<LegionGain> gains;

  DailyCount salary, harvest, gifts, parties, responses, postFights, mails;
  DayNumber chestDay;
  std::vector<int> chests;  // treasury chests opened on `chestDay`
  DayNumber offerDay;
  std::vector<int> offers;  // mobilisations that the player may call for on `offerDay`

  // Dice are thrown for one legion a day, the boss is fought for one a week.
  DayNumber diceDay;
  LegionId diceLegion{};
  int throws = 0;
  Time bossFought = 0;
  LegionId bossLegion{};
  DailyCount bossFights;

  std::map<int, int> skills;  // levels

  void fields(auto& f) {
    f("legion", legion), f("post", post), f("postDay", postDay), f("lowestPost", lowestPost);
    f("left", left), f("applications", applications);
    f("applicants", applicants), f("gains", gains), f("salary", salary), f("harvest", harvest);
    f("gifts", gifts), f("parties", parties), f("responses", responses);
    f("postFights", postFights), f("mails", mails), f("chestDay", chestDay), f("chests", chests);
    f("offerDay", offerDay), f("offers", offers), f("diceDay", diceDay);
    f("diceLegion", diceLegion), f("throws", throws), f("bossFought", bossFought);
    f("bossLegion", bossLegion), f("bossFights", bossFights), f("skills", skills);
  }
};
extern template struct SectionOf<Membership>;

inline bool inLegion(const Player& player) {
  return player.get<Membership>().legion != LegionId{};
}
inline bool isOfficer(const Membership& member) {
  return member.post >= legionCommander && member.post <= lastTrustedPost;
}

// What anybody may know of a legion.
struct LegionCard {
  LegionId id{};
  std::string name;
  int emblem = 1;
  int64_t exp = 0;
  int64_t place = 0;  // by experience
  int members = 0;
  std::string leader;
  int leaderHead = 1;
  std::string announcement;
  bool isOpen = true;  // anybody may join; else officers review the applications

  void fields(auto& f) {
    f("id", id), f("name", name), f("emblem", emblem), f("exp", exp), f("place", place);
    f("members", members), f("leader", leader), f("leaderHead", leaderHead);
    f("announcement", announcement), f("isOpen", isOpen);
  }
};

// A member or an applicant.
struct LegionPerson {
  PlayerId id{};
  std::string name;
  int head = 1, level = 1;
  int64_t power = 0;
  int post = 0;       // 0 for an applicant
  int64_t merit = 0;  // the experience that the legion owes them

  void fields(auto& f) {
    f("id", id), f("name", name), f("head", head), f("level", level), f("power", power);
    f("post", post), f("merit", merit);
  }
};

constexpr Refusal notInLegion{4301};
constexpr Refusal alreadyInLegion{4302};
constexpr Refusal badLegionName{4303};
constexpr Refusal legionNameTaken{4304};
constexpr Refusal legionFull{4305};
constexpr Refusal noSuchLegion{4306};
constexpr Refusal leftLately{4307};
constexpr Refusal tooManyApplications{4308};
constexpr Refusal notAllowedInLegion{4309};  // the post doesn't permit it
constexpr Refusal notAMember{4311};
constexpr Refusal postNotContested{4312};
constexpr Refusal postNotHigher{4313};
constexpr Refusal noPostFightsLeft{4314};
constexpr Refusal badAnnouncement{4315};
constexpr Refusal noLegionMailsLeft{4316};
constexpr Refusal takenToday{4300};
constexpr Refusal nothingEarned{4317};
constexpr Refusal applicantGone{4318};
constexpr Refusal postHolderChanged{4319};
constexpr Refusal nobodyToWriteTo{4326};

std::optional<Refusal> whyNotJoin(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotFound(const Tables& tables, const Player& player,
                                   const std::string& name, Time now);
std::optional<Refusal> whyNotChallengePost(const Tables& tables, const Player& player, int post,
                                           Time now);

// What goes by the post goes by the lowest one that the member has held today, in any legion: being
// handed a higher one for a moment brings nothing.
int paidPost(const Membership& member, Time now);
void changePost(Membership& member, int post, Time now);  // 0 for none

// Silver comes for each level of the commander.
AwardList salaryOf(const Tables& tables, int64_t legionExp, int post);
std::optional<Refusal> whyNotTakeSalary(const Player& player, Time now);
