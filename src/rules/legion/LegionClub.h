#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "rules/Acts.h"
#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/QualityType.h"
#include "rules/legion/Legion.h"

// What a legion's members do for it and with each other, day by day.

// The farm: one harvest a day, which brings the legion experience.
struct LegionHarvest {
  static constexpr const char* table = "legion_farm";
  int id = 0;
  std::string name;
  QualityType color{};  // of the name
  AwardEntry price;
  int64_t legionExp = 0, contribution = 0;
  static LegionHarvest read(const Record& record);
};
constexpr Refusal harvested{4330};
std::optional<Refusal> whyNotHarvest(const Player& player, const LegionHarvest& harvest, Time now);

// The treasury: gifts bring contribution to the giver, and all gifts of a day together open its
// chests for everybody who gave.
struct LegionGift {
  static constexpr const char* table = "legion_bank";
  int id = 0;
  std::string name;
  AwardList price;
  int64_t contribution = 0;
  int points = 0;
  static LegionGift read(const Record& record);
};
struct LegionChest {
  static constexpr const char* table = "legion_bank_chest";
  int id = 0;
  int points = 0;
  AwardList award;
  static LegionChest read(const Record& record);
};
constexpr int giftsADay = 3;
constexpr Refusal noGiftsLeft{4331};
constexpr Refusal chestClosed{4332};
constexpr Refusal nothingGiven{4333};
AwardList priceOf(const Player& player, const LegionGift& gift);
std::optional<Refusal> whyNotGive(const Player& player, const LegionGift& gift, Time now);
std::optional<Refusal> whyNotOpenChest(const Player& player, const LegionChest& chest, int points,
                                       Time now);

// Parties: somebody invites, and once enough have come, all of them gain silver.
struct LegionParty {
  static constexpr const char* table = "legion_party";
  int id = 0;
  std::string name;
  QualityType color{};                    // of the name
  int64_t price = 0;                      // diamonds
  int guests = 0;                         // with the host
  int64_t startPrice = 0;                 // diamonds to begin before enough guests have come
  int64_t silver = 0;                     // for each level of a guest
  int64_t legionExp = 0;                  // for each guest
  int hostTimes = 1, commanderTimes = 1;  // the silver of the host and of the legion's commander
  static LegionParty read(const Record& record);
};
constexpr int partiesADay = 3;
constexpr Refusal noPartiesLeft{4334};
constexpr Refusal partyOver{4335};
constexpr Refusal atAParty{4336};  // one that hasn't begun yet
constexpr Refusal notYourParty{4337};

struct PartyGuest {
  PlayerId id{};
  std::string name;
  int head = 1;
  void fields(auto& f) { f("id", id), f("name", name), f("head", head); }
};
struct OpenParty {
  int number = 0;
  int kind = 0;
  Time time = 0;
  std::vector<PartyGuest> guests;  // the host first
  void fields(auto& f) {
    f("number", number), f("kind", kind), f("time", time), f("guests", guests);
  }
};

// A party counts for the day on which the player joined it.
std::optional<Refusal> whyNotFeast(const Player& player, const std::vector<OpenParty>& parties,
                                   Time now);
bool isGuest(const OpenParty& party, PlayerId player);

// Dice: the best of some throws counts, and each day the places bring contribution.
constexpr int throwsADay = 3, diceInAThrow = 5;
constexpr Refusal noThrowsLeft{4338};
constexpr Refusal diceThrownElsewhere{4339};
struct DicePlace {
  static constexpr const char* table = "legion_dice_rank_award";
  int id = 0;
  int64_t contribution = 0;
  static DicePlace read(const Record& record);
};
std::optional<Refusal> whyNotThrow(const Player& player, Time now);
int throwsLeft(const Player& player, Time now);

// Skills strengthen all tanks of a player who has learned them, for good.
struct LegionSkill {
  static constexpr const char* table = "legion_skill";
  int id = 0;
  std::string name;
  AttributeType type{};
  int amount = 0;  // of each level
  static LegionSkill read(const Record& record);
};
struct LegionSkillLevel {
  static constexpr const char* table = "legion_skill_level";
  static constexpr size_t skills = 4;
  int id = 0;
  std::array<int64_t, skills> contribution{}, silver{};  // to the next level, by skill
  static LegionSkillLevel read(const Record& record);
};
constexpr Refusal skillComplete{4340};
int skillLevelOf(const Player& player, int skill);
AwardList skillPrice(const Tables& tables, int skill, int level);
std::optional<Refusal> whyNotRaiseSkill(const Tables& tables, const Player& player, int skill,
                                        Time now);
Attributes legionBonus(const Tables& tables, const Player& player, TankId tank);

// Mobilisations: what all members do of one kind within a mobilisation counts, and all who have
// answered its call are paid once it is fulfilled.
struct Mobilisation {
  static constexpr const char* table = "legion_sport";
  int id = 0;
  std::string title, description;
  int kind = 0;  // see `mobilisedKind`, 1 to 8
  int count = 0;
  QualityType quality{};
  int weight = 0;
  int64_t price = 0;                        // diamonds
  int64_t callerExp = 0, callerSilver = 0;  // silver for each level
  int64_t exp = 0, silver = 0;              // for each member who answers the call
  // Contribution for one who answered, and as much again for the caller.
  int64_t contribution() const { return 15 * static_cast<int64_t>(quality); }
  static Mobilisation read(const Record& record);
};
constexpr int responsesADay = 3;
constexpr size_t mobilisationOffers = 3;
constexpr Refusal sameMobilisation{4320};
constexpr Refusal mobilisationNotOffered{4321};
constexpr Refusal mobilisationGone{4322};
constexpr Refusal alreadyMobilised{4324};
constexpr Refusal noResponsesLeft{4325};

struct RunningMobilisation {
  int id = 0;
  PlayerId caller{};
  std::string callerName;
  int64_t done = 0;
  std::map<PlayerId, int64_t> members;  // who answered, and what each has done
  void fields(auto& f) {
    f("id", id), f("caller", caller), f("callerName", callerName), f("done", done);
    f("members", members);
  }
};
std::optional<Refusal> whyNotAnswer(const Player& player, const RunningMobilisation& call,
                                    Time now);
// The kind of act that counts, 0 for none.
int mobilisedKind(Act act);

// The boss: awake all week, and as strong as the last one that fell.
struct LegionBossAward {
  static constexpr const char* table = "legion_boss_rank_award";
  int id = 0;
  std::array<AwardList, 3> award, fallenAward;  // by boss
  static LegionBossAward read(const Record& record);
};
constexpr const char* legionBossTable = "legion_boss_monster";
constexpr int legionBosses = 3;
constexpr int bossFightsADay = 2;
constexpr Refusal noBossFightsLeft{4341};
constexpr Refusal bossFallen{4342};
constexpr Refusal bossFoughtElsewhere{4343};
constexpr int64_t weekOf(Time time) {  // begins on Monday
  return (dayOf(time) + 3) / 7;
}
std::optional<Refusal> whyNotFightBoss(const Player& player, Time now);

struct LegionScore {
  PlayerId id{};
  std::string name;
  int head = 1;
  int64_t score = 0;
  void fields(auto& f) { f("id", id), f("name", name), f("head", head), f("score", score); }
};

struct LegionNews {
  Time time = 0;
  LegionPart part{};  // 0 for the hall
  std::string text;
  void fields(auto& f) { f("time", time), f("part", part), f("text", text); }
};

// All that a member's screens show of the legion.
struct LegionState {
  LegionCard card;
  std::vector<LegionNews> news;  // the newest first
  int points = 0;                // from today's gifts
  std::vector<OpenParty> parties;
  std::vector<RunningMobilisation> mobilisations;
  std::vector<LegionScore> dice;  // by place
  int boss = 1;
  int64_t bossHp = 0, bossFullHp = 0;
  std::vector<LegionScore> bossFighters;
  bool inWarFinal = false;  // the next war is the final, and the legion takes part

  void fields(auto& f) {
    f("card", card), f("news", news), f("points", points), f("parties", parties);
    f("mobilisations", mobilisations), f("dice", dice), f("boss", boss), f("bossHp", bossHp);
    f("bossFullHp", bossFullHp), f("bossFighters", bossFighters);
    f("inWarFinal", inWarFinal);
  }
};
