#pragma once

#include <map>
#include <string>
#include <vector>

#include "rules/Ladder.h"

// Events in which the player draws from pools of prizes. What a draw scores counts towards awards,
// and towards a place in the event's ranking.

// A row of any such pool. Their tables have several names for the columns.
struct DrawPrize {
  int id = 0;
  int pool = 1;
  int weight = 0;
  int fewest = 1, most = 1;  // points that a draw scores
  bool announced = false;    // as news in everybody's main city
  AwardList award;
  static DrawPrize read(const Record& record);
};

struct EventDraws {
  static constexpr const char* section = "event_draws";

  struct OfEvent {
    Period run = 0;
    int64_t points = 0;
    DailyCount free;
    void fields(auto& f) { f("run", run), f("points", points), f("free", free); }
  };
  std::map<std::string, EachRun<OfEvent>> events;
  void fields(auto& f) { f("events", events); }
};
extern template struct SectionOf<EventDraws>;

class DrawEvent : public TimedEvent {
 public:
  struct Pool {
    const char* name;
    int64_t price;  // of a draw, in diamonds
  };
  struct Terms {
    const char* name = "";    // also the name of its ranking
    const char* table = "";   // its prizes
    std::vector<Pool> pools;  // their numbers begin with 1
    int many = 10;            // size of a multiple draw
    int free = 1;             // free draws each day, from the first pool only
  };
  explicit DrawEvent(Terms terms);

  const Terms& terms() const { return terms_; }

  std::vector<const DrawPrize*> prizes(const Tables& tables, int pool) const;
  int64_t points(const Player& player, const EventRun& run) const;
  int freeDraws(const Player& player, const EventRun& run, int pool, Time now) const;
  int64_t price(const Player& player, const EventRun& run, int pool, int count, Time now) const;

  static const DrawEvent* find(std::string_view name);
  static const std::vector<const DrawEvent*>& all();

 private:
  Terms terms_;
};

extern const DrawEvent searchTreasure, earthSoul, headTreasure, pubDraw, beatEnemy;
