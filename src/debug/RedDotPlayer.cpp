#include "debug/RedDotPlayer.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "debug/Hands.h"
#include "engine/Button.h"
#include "engine/Script.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "manager/Game.h"
#include "model/GlintModel.h"
#include "model/RedDotModel.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kMostPresses = 1000;  // of one dot
constexpr int kMostInVain = 2;
constexpr int kTriesToLeave = 20;
constexpr int kMostHints = 20;

// Screens that are what the dot has offered: the player takes it, or gives any answer.
struct Offer {
  const char* screen;
  const char* control = nullptr;
  float wait = 0;  // seconds before the control can be pressed
};
constexpr Offer kOffers[] = {
    {"Alert", "confirmBtn"},
    {"ArenaAwardView", "card1/card"},
    {"ChooseShare", "row1/redBtn/Button_1", 15},
    {"AwardGetDialog"},
    {"BattleScene"},
    {"BattleResultView1"},
    {"BattleResultView2"},
    {"ExtractionCardResultView"},
    {"QuizDialog", "answer1"},
    {"PartnerList", "foot/redBtn/Button_1"},
    {"PartyKinds", "row1/redBtn/Button_1"},
    {"TankSelectDialog", "row1/btn"},
    {"PropUseDialog", "sureBtn"},
    {"ChoiceAwardDialog", "Btn_sure"},
    {"UpgradeDescDialog", "Btn_upgrade"},
    {"EnemyInfoDialog", "goBtn"},
    {"FightJapanView"},  // a new run begins as it opens
    {"GroupTeamDialog", "foot/redBtn/Button_1", 10},
    {"GroupResultDialog"},
};

float distance(const Rect& box, Vec2 from) {
  const float x = std::clamp(from.x, box.x, box.x + box.width) - from.x;
  const float y = std::clamp(from.y, box.y, box.y + box.height) - from.y;
  return x * x + y * y;
}

// What a player would press there: the nearest control around the dot, or beside it.
Node* controlOf(const Node& dot) {
  if (claims(dot)) return const_cast<Node*>(&dot);
  for (Node* around = dot.parent(); around; around = around->parent()) {
    Node* nearest = nullptr;
    eachVisible(*around, [&](const Node& node) {
      const auto* widget = dynamic_cast<const Widget*>(&node);
      if (!widget || !widget->touchable() || !widget->hasClick()) return;
      const Vec2 place = middleOf(dot);
      if (!nearest || distance(node.bounds(), place) < distance(nearest->bounds(), place))
        nearest = const_cast<Node*>(&node);
    });
    if (nearest) return nearest;
  }
  return nullptr;
}

class Follower {
 public:
  Follower(Display& display, const std::function<bool()>& busy)
      : display_(display), hands_(display, busy) {}

  // Some ways lead to another scene, and the city is built anew.
  void followAll() {
    for (bool isDone = false; !isDone;) {
      const auto scene = views().first()->life();
      follow(*views().first());
      if (scene.expired()) continue;
      isDone = isInCity();
      hands_.goHome();
    }
  }

  // The town's hint does at once what it says, and then says something else, or it leads there.
  void followHint() {
    for (int presses = 0; presses < kMostHints; ++presses) {
      const std::string said = hintText();
      if (said.empty()) return;
      press(display_, *nodeOnScreen(display_, "MainView/hint"));
      hands_.rest();
      if (screenName() == "Alert") {
        press(display_, *nodeOnScreen(display_, "confirmBtn"));
        hands_.rest();
      } else if (!isInCity()) {
        return hands_.goHome();
      }
      hands_.goHome();
      if (hintText() == said) return fault("the hint stays: " + said);
    }
  }

  void follow(BaseView& screen) {
    const auto life = screen.life();
    const std::string here = screenName();
    while (!life.expired()) {
      const Node* dot = nullptr;
      std::string chosen;
      eachVisible(screen, [&](const Node& node) {
        if (!isDot(node)) return;
        const std::string name = node.path();
        const Tries& known = tries_[here + name];
        if (known.all >= kMostPresses || known.inVain >= kMostInVain) return;
        if (dot && tries_[here + chosen].inVain <= known.inVain) return;
        dot = &node;
        chosen = name;
      });
      if (!dot && scrollOn(screen)) continue;
      if (!dot) break;
      Node* control = controlOf(*dot);
      Tries& known = tries_[here + chosen];
      ++known.all;
      const int before = changes_;
      const auto dotsBefore = dotsOf(screen);
      if (!control) {
        fault(here + ": nothing to press at " + chosen);
        known.inVain = kMostInVain;
        continue;
      }
      std::printf("%s: %s\n", here.c_str(), control->path().c_str());
      std::fflush(stdout);
      try {
        pressAt(*dot, *control);
      } catch (const std::runtime_error& error) {
        fault(here + ": " + error.what());
      }
      hands_.rest();
      takeWhatCame(screen, life);
      const bool isMoved = changes_ != before || (!life.expired() && dotsOf(screen) != dotsBefore);
      known.inVain = isMoved ? 0 : known.inVain + 1;
    }
    if (life.expired()) return;
    eachVisible(screen, [&](const Node& node) {
      if (isDot(node)) fault(here + ": stays lit: " + node.path());
    });
  }

  void report() const {
    for (const std::string& fault : faults_) std::printf("FAULT %s\n", fault.c_str());
    if (!faults_.empty()) throw std::runtime_error(*faults_.begin());
  }

 private:
  std::string hintText() const {
    std::string said;
    const Node* hint = nodeOnScreen(display_, "MainView/hint");
    if (!hint) return said;
    eachVisible(*hint, [&](const Node& node) {
      if (const auto* text = dynamic_cast<const Text*>(&node)) said += text->text();
    });
    return said;
  }

  static std::set<std::string> dotsOf(const Node& screen) {
    std::set<std::string> dots;
    eachVisible(screen, [&](const Node& node) {
      if (isDot(node)) dots.insert(node.path());
    });
    return dots;
  }

  // Lists build only what is in sight.
  bool scrollOn(Node& screen) {
    bool moved = false;
    eachVisible(screen, [&](const Node& node) {
      auto* list = const_cast<ScrollView*>(dynamic_cast<const ScrollView*>(&node));
      if (!list) return;
      const Vec2 before = list->offset();
      list->scrollBy({list->size().width / 2, list->size().height / 2});
      moved |= (list->offset() - before).length() > 1;
    });
    if (moved) hands_.rest();
    return moved;
  }

  // Other controls may lie over a building: its sign is pressed, where the dot hangs.
  void pressAt(const Node& dot, Node& control) {
    const Widget* below = TouchRouter::at(display_.stage(), middleOf(dot));
    if (below != &control && below && below->standsIn(control))
      hands_.tap(middleOf(dot));
    else
      press(display_, control);
  }

  void takeWhatCame(BaseView& screen, const std::weak_ptr<void>& life) {
    std::map<std::string, int> tries;  // by screen: a tip may come between
    // What has answered with a question or a refusal isn't asked again.
    std::set<std::weak_ptr<void>, std::owner_less<>> taken;
    for (int attempt = 0; !life.expired() && views().top() != &screen; ++attempt) {
      if (attempt == kTriesToLeave) throw std::runtime_error(screenName() + " has no way out");
      BaseView& top = *views().top();
      const auto itsLife = top.life();
      const auto offer = std::ranges::find(kOffers, screenName(), &Offer::screen);
      bool leads = !dotsOf(top).empty();
      while (!leads && attempt == 0 && offer == std::end(kOffers) && scrollOn(top))
        leads = !dotsOf(top).empty();
      if (leads && attempt == 0) {
        follow(top);
      } else if (offer != std::end(kOffers) && taken.insert(itsLife).second) {
        Node* control = offer->control ? nodeOnScreen(display_, offer->control) : nullptr;
        for (float left = offer->wait; left > 0; left -= Hands::frame) display_.step(Hands::frame);
        if (control) press(display_, *control);
        if (control) hands_.rest();
      } else if (attempt == 0) {
        std::string lit;
        for (const std::string& spot : litSpots()) lit += " " + spot;
        std::printf("%s: shows no dot; lit:%s\n", screenName().c_str(), lit.c_str());
      }
      if (!itsLife.expired() && views().top() == &top) hands_.leave(tries[screenName()]++);
    }
  }

  void fault(const std::string& what) {
    if (faults_.insert(what).second) std::printf("FAULT %s\n", what.c_str());
  }

  Display& display_;
  Hands hands_;
  int changes_ = 0;  // of the player's state
  Subscription changed_ = user().onChange([this] { ++changes_; });
  std::set<std::string> faults_;
  struct Tries {
    int all = 0, inVain = 0;
  };
  std::map<std::string, Tries> tries_;  // by screen and dot
};

}  // namespace

void followRedDots(Display& display, const std::function<bool()>& busy) {
  Follower follower(display, busy);
  follower.followAll();
  follower.followHint();
  follower.report();
}
