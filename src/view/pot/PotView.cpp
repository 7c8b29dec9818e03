#include "view/pot/PotView.h"

#include "engine/Display.h"
#include "engine/Sprite.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/daily/Meal.h"
#include "utils/AwardUtils.h"
#include "view/Entrance.h"
#include "view/common/Breathe.h"
#include "view/common/Ground.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/style/Type.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Meal, [] { openView<PotView>(); }};
const RedDotRule dots[] = {
    {"kitchen", [] { return !whyNotEat(user().player(), user().now()); }},
    {"pots", [] { return user().get<Kitchen>().pool != 0; }},
    {"kitchen", {"pots"}},
};

constexpr Color kGrey{178, 178, 178};

// The dots of round things: their pictures' corners are empty, and the last one's lies off a narrow
// screen.
constexpr Vec2 kOnMeal{180, 114}, kOnLid{152, 126};

void hangDot(Node& spot, Vec2 place, const char* key) {
  showRedDot(makeRedDot(spot, place), [key] { return isLit(key); });
}

std::string hourText(Time time) {
  return std::to_string(hourOf(time)) + "点";
}

}  // namespace

PotView::PotView() : BaseView("view/pot/PotView") {
  find<Button>("chicken").onClick([this] { eat(); });
  hangDot(find("chicken"), kOnMeal, "kitchen");
  for (size_t i = 0; i < potsOfMeal; ++i) {
    Node& pot = find("pot" + std::to_string(i + 1));
    pots_.emplace_back(pot, [this, i] { open(i); });
    hangDot(pot.find("close"), kOnLid, "pots");
  }
  find<ImageView>("BG").onClick([this] {
    const bool potsWait = user().get<Kitchen>().pool;
    if (isOver_ || (!potsWait && whyNotEat(user().player(), user().now()))) close();
  });
  auto& cook = find("BG").make<Sprite>("Resources/guide/role/lead_31.png");  // behind the table
  cook.setAnchor({0.5f, 0});
  cook.setScale(0.66f);
  cook.setPosition({690, 314});  // where nothing on the table reaches up to him
  cook.keep(breathe(cook));
  // The bubble leaves his face free, and the hints can be read on the table.
  constexpr Size kWords{276, 60};
  auto& words = find<Text>("sayContent1");
  words.setBox(kWords);
  find<ImageView>("say1").setSize({kWords.width + 44, kWords.height + 30});
  find("say1").setPosition({350, 150});
  words.setPosition({22, 15 + kWords.height / 2});
  for (const char* hint : {"tips1", "tips2"}) {
    find<Text>(hint).setStyle(type::onPicture(type::small(kGrey)));
  }
  board_ = &addGround(find("panel"), {-200, -296, 400, 48});
  board_->setZ(0);
  notice_ = &board_->make<Text>("", 28);
  notice_->setStyle(type::heading(ink::kGold));
  notice_->setPosition({200, 24});
  useHeader("Resources/pot/title.png");
  show();
  following_ = followTime([this] { show(); });
}

void PotView::fit() {
  BaseView::fit();
  // The background lies in a group and grows with the screen all the same.
  const Rect screen = Display::get().screen();
  const Size ground = find("BG").size();
  find("BG").setScale(std::max({1.f, screen.width / ground.width, screen.height / ground.height}));
}

void PotView::show() {
  const bool potsWait = user().get<Kitchen>().pool;
  const auto no = whyNotEat(user().player(), user().now());
  const bool isServed = !no && !isOver_;  // what a pot held stays in sight until the screen closes
  find("pots").setVisible(potsWait || isOver_);
  find("tips2").setVisible(isOver_);
  find("chicken").setVisible(isServed);
  find("tips1").setVisible(isServed);
  board_->setVisible(no && !isOver_);
  notice_->setText(potsWait ? "挑一口锅，揭开看看"
                            : (no == mealEaten ? "吃饱了！下一顿" : "还没开伙，下一顿") +
                                  hourText(nextMealAfter(user().now())) + "见");
}

void PotView::eat() {
  if (request_) return;
  request_ = requests().send("pot.eat", {}, [this](const Reply&) {
    toastGain(coinPicture(AwardType::Energy), energyOfMeal);
    show();
  });
}

void PotView::open(size_t pot) {
  if (isOver_) return close();
  if (request_) return;
  request_ = requests().send("pot.open", {}, [this, pot](const Reply& reply) {
    pots_[pot].open(reply.awards());
    isOver_ = true;
    show();
  });
}
