#pragma once

#include <functional>
#include <optional>
#include <string>

#include "rules/AwardEntry.h"
#include "view/BaseView.h"
#include "view/common/StandardButton.h"
#include "view/template/Parts.h"
#include "widget/ListView.h"

// One of the tall cards of a RoadView.
class RoadCard : public BaseItem {
 public:
  struct Content {
    std::string picture;
    std::string number, name;
    std::string state;  // for a closed card: when it opens
    bool ready = false, closed = false;
    std::optional<Color> odds = {};  // of the fight, as the colour of `state`
    bool dot = false;                // something free waits there
    bool whole = false;              // the picture fits into the card, as a tank should
    std::optional<Color> numberColor = {};
  };
  RoadCard(const Content& content, bool chosen, std::function<void()> click);
};

// Stages, opponents or plans side by side, of which one is chosen; the foot tells of it.
//
//   class SoulRoadView : public RoadView {
//    public:
//     SoulRoadView() : RoadView("Resources/soulRoad/title.png", "Resources/soulRoad/bg.jpg",
//                               [this](int card) { return contentOf(card); }) {
//       line("今日剩余挑战 3次");
//       blueButton(foot(), "布阵", [] { openModule(ModuleType::Formation); });
//       act("挑战", [this] { fight(chosen()); });
//       showCards(20, firstOpen);
//     }
//     void showChosen() override { tell({.name = ..., .power = ..., .awards = ...}); }
//   };
class RoadView : public BaseView {
 public:
  void fit() override;

 protected:
  RoadView(std::string_view title, std::string_view background,
           std::function<RoadCard::Content(int)> card);

  void line(std::string_view text);  // above the cards, at the left; empty hides it
  void note(std::string_view text);  // at the right
  // Puts one of three smaller buttons between the two lines.
  StandardButton& above(int number, std::string_view caption, std::function<void()> click);
  void showCards(int count, int chosen = 0);
  // Some have come or gone by themselves: the player stays where they have scrolled to.
  void changeCards(int count, int chosen);
  void refresh();  // the cards and the foot
  void choose(int card);
  int chosen() const { return chosen_; }
  virtual void showChosen() = 0;

  struct Telling {
    std::string name, power;
    std::string advice;
    Color color = ink::kGreen;  // of the advice
    AwardList awards = {};
  };
  void tell(const Telling& telling);
  Node& foot() { return find("foot"); }
  Button& act(std::string_view caption, std::function<void()> click);  // the large red button

 private:
  void showArrows();  // where more cards are out of sight

  std::function<RoadCard::Content(int)> card_;
  int count_ = 0, chosen_ = 0;
  ListView list_;
  Subscription scrolled_;
};
