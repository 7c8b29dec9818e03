#pragma once

#include <set>
#include <string>

#include "rules/AwardEntry.h"
#include "rules/ModuleType.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/battle/FightRecord.h"
#include "rules/data/Record.h"

// How far a player has come in the novice guide.
struct Guide {
  static constexpr const char* section = "guide";
  static constexpr int finished = -1;
  static constexpr int firstTanks = 2;  // the last step before the main city: pays the first tanks

  int step = 0;
  int toldLevel = 1;         // features that open up to this commander level have been announced
  std::set<int> introduced;  // rows of `introduction`
  bool knowsTown = false;    // shows all ways into features at once
  DayNumber greeted;         // the last day on which somebody said good morning
  void fields(auto& f) {
    f("step", step), f("toldLevel", toldLevel), f("introduced", introduced);
    f("knowsTown", knowsTown), f("greeted", greeted);
  }

  // The player has reached the town, and the guide goes on there.
  bool isRunning() const { return step > firstTanks; }

  // Steps are finished one after the other.
  bool hasPassed(int other) const { return step == finished || step > other; }
};
extern template struct SectionOf<Guide>;

constexpr Refusal notThisGuideStep{1206};

// One row of `new_user_guide`.
struct GuideStep {
  static constexpr const char* table = "new_user_guide";
  int id = 0;
  int next = Guide::finished;
  AwardList award;
  static GuideStep read(const Record& record) {
    return {
        .id = record.id(), .next = record.integer("next_step_id"), .award = record.awards("award")};
  }
};

// One sub-step, a row of `novice_guide`: a line that somebody speaks, or a control to be tapped.
struct GuideLine {
  static constexpr const char* table = "novice_guide";
  int id = 0;
  int step = 0;
  std::string key;  // not derived from the id
  bool isSpoken = false;
  bool onTheRight = false;
  std::string figure;
  std::string speaker;
  std::string text;
  int arrow = 0;  // where it points, clockwise: 1 up, 3 right, 5 down, 7 left; 0 is none
  bool isPlayed = false;
  // Where it belongs: a screen and, of a prompt, the control there. None is the whole screen. What
  // somebody says may be about the end of a letter.
  std::string screen, node;
  ModuleType leadsTo{};  // the town shows that feature from this step on
  static GuideLine read(const Record& record);
  std::string picture() const { return "Resources/guide/role/" + figure + ".png"; }
};

// What the town gets after the guide, one thing at a time: a row of `introduction`.
struct Introduction {
  static constexpr const char* table = "introduction";
  int id = 0;
  CheckpointId after{};      // due once this checkpoint is won and the feature is open,
  bool afterDefeat = false;  // or told at the first lost fight that `module` would have mended
  ModuleType module{};       // the feature that appears; none if somebody only speaks
  std::string figure, speaker, text;
  static Introduction read(const Record& record);
  std::string picture() const { return "Resources/guide/role/" + figure + ".png"; }
  bool isDue(const Tables& tables, const Player& player, Time now) const;
};

// The guide's own battles. They pay nothing, and always take the same course.
FightRecord nightAttack(const Tables& tables, const Player& player);  // won in one round
FightRecord fogBattle(const Tables& tables, const Player& player);    // lost to the white tank
