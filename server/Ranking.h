#pragma once

#include "rules/Ranking.h"
#include "server/Request.h"

class TimedEvent;

// An entry of a ranking: a player or, with ids of their own, a legion.
struct Contender {
  template <class Id>
  Contender(Id id) : id(static_cast<int64_t>(id)) {}
  int64_t id;
};

// What players can look through, whatever its order: the request "ranking.list" finds it by name.
class RankedList {
 public:
  explicit RankedList(const char* name);
  RankedList(const RankedList&) = delete;
  static const RankedList* find(std::string_view name);

  virtual std::vector<RankRow> rows(Request& request, int64_t from, int64_t count) const = 0;
  // The player's own one; none for what isn't about players, or without a place.
  virtual std::optional<RankRow> own(Request& request) const = 0;

 protected:
  ~RankedList() = default;
};

enum class Closing { Never, Daily, WithEvent };

// Players by score. The first to reach a score is ahead of others with the same. Its feature makes
// one:
//
//   const Ranking worldBoss{{.name = "world_boss", .closing = Closing::Daily, .hour = 22,
//                            .awards = "boss_award", .mail = 6041}};
//   worldBoss.add(request, request.playerId(), damage);
//
// When it closes, all awards are mailed, once, and the next run begins empty.
class Ranking final : public RankedList {
 public:
  // Made-up entries, for rankings whose awards expect thousands of players. Strong ones are rare.
  struct Competitors {
    int count = 0;
    int lowest = 1, highest = 1;            // levels
    int64_t (*score)(int level) = nullptr;  // the average score at this level
    Time from = 0;                          // the first scores appear so long after the start
    int64_t step = 1;                       // players' scores are multiples of it
  };

  struct Terms {
    const char* name = "";
    Closing closing = Closing::Never;
    int hour = 0;
    const TimedEvent* event = nullptr;
    bool allDistricts = false;
    const char* awards = nullptr;  // a table of RankBandAward
    int mail = 0;                  // the body; its "%s" takes the place
    // Takes the place of that mail, and of those to a legion's members.
    void (*pay)(Request& request, Contender who, int64_t place, int64_t score) = nullptr;
    // The row of a contender that is no player.
    RankRow (*describe)(Request& request, Contender who) = nullptr;
    Competitors competitors = {};
  };
  explicit Ranking(const Terms& terms);

  const Terms& terms() const { return terms_; }
  static const Ranking* find(std::string_view name);
  static std::vector<const Ranking*> all();

  // While no run is on, nothing counts and the last one's scores and places are shown.
  // Adding nothing ranks a newcomer last.
  void add(Request& request, Contender who, int64_t more) const;
  void raise(Request& request, Contender who, int64_t best) const;  // a lower one leaves it
  int64_t scoreOf(Request& request, Contender who) const;

  std::optional<int64_t> placeOf(Request& request, Contender who) const;
  std::optional<RankRow> own(Request& request) const override;
  std::vector<RankRow> rows(Request& request, int64_t from, int64_t count) const override;
  // The places of the run that began then. They are known until the next one has been paid.
  std::vector<RankRow> rows(Request& request, Time run, int64_t from, int64_t count) const;

 private:
  struct Standing;

  std::optional<Time> runAt(Request& request) const;
  std::optional<Time> shownRun(Request& request) const;
  int64_t pool(Request& request) const;
  std::optional<Standing> standingOf(Request& request, Contender who, Time run) const;
  void put(Request& request, Contender who, int64_t score) const;
  std::vector<RankRow> competitors(Request& request, Time run) const;
  void close(Request& request, Portion& portion) const;
  bool payRun(Request& request, Time run, Portion& portion) const;
  void pay(Request& request, Contender who, int64_t place, int64_t score) const;
  void forgetRuns(Request& request, Portion& portion) const;

  Terms terms_;
};

// A made-up commander; the same number always gives the same one.
RankRow strangerOf(const Tables& tables, uint64_t number);
// The name of the district that such a one comes from.
std::string strangersDistrict(const Tables& tables, uint64_t number);
