#pragma once

#include <chrono>
#include <cstdint>
#include <exception>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <source_location>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "rules/Acts.h"
#include "rules/Player.h"
#include "rules/Refusal.h"

class Request;

// What came of a request: nothing more to say, or why it was refused.
using Outcome = std::optional<Refusal>;
inline constexpr std::nullopt_t done = std::nullopt;

// Ends a request from deeper down, where no Outcome can be returned.
struct Refused : std::exception {
  explicit Refused(Refusal refusal) : refusal(refusal) {}
  const char* what() const noexcept override { return "refused"; }
  Refusal refusal;
};

// A feature of the server. Its file makes one, and nothing else needs to know of it:
//
//   Outcome sell(Request& request) { ... }
//   const Feature depot{{"item.sell", sell}, {"item.use", use}};
class Feature {
 public:
  using Handle = Outcome (*)(Request& request);
  Feature(std::initializer_list<std::pair<const char*, Handle>> handlers);

  static Handle find(std::string_view name);
  static std::vector<std::string> names();
};

// When a feature is called, where several are: by its turn, then by the name of its file. Neither
// the order of linking nor a move to another folder changes that.
enum class Turn {
  First,  // updates what others read
  Early,  // reads what others may overwrite
  Any,
};
std::string_view fileNameOf(const std::source_location& place);  // without the folder

// Something that a player has done.
struct Deed {
  PlayerId player{};
  Act act{};
  int64_t count = 1;
  int what = 0;
};

// Is told what players do, within the request in which they do it:
//   const ActListener tasks{[](Request& request, const Deed& deed) { ... }};
class ActListener {
 public:
  using Listen = void (*)(Request& request, const Deed& deed);
  explicit ActListener(Listen listen, Turn turn = Turn::Any,
                       std::source_location from = std::source_location::current());

  static void tell(Request& request, const Deed& deed);
};

// How much of a job is done at a time. One that goes through many players or legions notes each of
// them in `at` before it does anything, and goes on after that one:
//
//   for (const PlayerId id : playersAfter(portion.at)) {
//     if (!portion.goesOn()) return;
//     portion.at = {static_cast<int64_t>(id)};
//     pay(request, id);
//   }
//
// Each portion is stored together with its `at`: everybody has their turn once, also after a crash.
class Portion {
 public:
  using Clock = std::chrono::steady_clock;
  Portion(std::vector<int64_t> at, std::shared_ptr<void> memory, Clock::time_point end,
          int mostSteps)
      : at(std::move(at)), memory(std::move(memory)), end_(end), mostSteps_(mostSteps) {}

  std::vector<int64_t> at;  // empty at first
  // What one portion leaves to the next. A restart of the server loses it.
  std::shared_ptr<void> memory;

  // False when others are to be served before the next step.
  bool goesOn() {
    isLast_ = steps_ == 0 || (steps_ < mostSteps_ && Clock::now() < end_);
    if (isLast_) ++steps_;
    return isLast_;
  }
  // Whether others are served meanwhile.
  bool isLimited() const { return end_ != Clock::time_point::max(); }
  int steps() const { return steps_; }
  bool isLast() const { return isLast_; }

 private:
  Clock::time_point end_;
  int mostSteps_;
  int steps_ = 0;
  bool isLast_ = true;
};

// What is done for each district once a day, at this hour of Chinese time, or as soon as the server
// runs again. The request that it gets is nobody's, and its now() is that hour.
struct Job {
  using Run = std::function<void(Request& request, Portion& portion)>;
  std::string name;
  int hour = 0;
  Run run{};
};

//   const DailyJob awards{"arena.awards", 22, [](Request& request, Portion& portion) { ... }};
// Jobs of the same hour run by name, and mustn't depend on each other.
class DailyJob {
 public:
  DailyJob(const char* name, int hour, Job::Run run);
  static const std::vector<Job>& all();
};

// Brings a player's state up to the time, when they enter and before each of their requests:
//   const Upkeep training{creditTraining};
class Upkeep {
 public:
  using Run = void (*)(Request& request);
  explicit Upkeep(Run run, Turn turn = Turn::Any,
                  std::source_location from = std::source_location::current());

  static void runAll(Request& request);
};
