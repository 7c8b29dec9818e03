#pragma once

#include <string>
#include <vector>

class Life;

// What model players do for one feature at each visit. Each is declared in a file of its own, and
// nothing else needs to know of it:
//
//   void draw(Life& life) {
//     if (!life.isOpen("passenger")) return;
//     while (!whyNotDrawCrew(life.player(), life.now())) {
//       if (!life.request("crew.draw", {{"count", 1}})) return;
//     }
//   }
//   const Habit crew{"crew", When::Strengthen, draw};
enum class When {
  Arrive,      // what came to an end meanwhile, and pays on return
  Gather,      // what waits to be taken
  Strengthen,  // what is to be spent
  Play,        // fights and attempts of the day: life.spend(seconds) for each
  Rest,        // what the rest of the visit is for
};

class Habit {
 public:
  using Follow = void (*)(Life& life);
  Habit(const char* name, When when, Follow follow);

  // They come in the order in which a visit goes.
  static const std::vector<Habit>& all();

  void follow(Life& life) const { follow_(life); }
  When when() const { return when_; }

 private:
  std::string name_;
  When when_;
  Follow follow_;
};
