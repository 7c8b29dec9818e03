#include "view/advance/AdvanceView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/StrongModel.h"
#include "rules/Texts.h"
#include "rules/garage/Advancement.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/advance/PreView.h"
#include "view/advance/TankInfoList.h"
#include "view/common/RedDot.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

// From elsewhere than the garage: the first tank in the field that can advance now, or ever.
void open() {
  const auto tanks = fieldedTanks();
  auto tank = std::ranges::find_if(tanks, canAdvance);
  if (tank == tanks.end()) {
    tank = std::ranges::find_if(
        tanks, [](TankId id) { return tables().of<AdvancePlan>().find(id) != nullptr; });
  }
  openAdvance(tank == tanks.end() ? TankId{} : *tank);
}

const Entrance entrance{ModuleType::Advance, open};

const Advice advice{ModuleType::Advance, [](Advisor& advisor) {
                      for (const TankId tank : advisor.tanks()) {
                        if (!canAdvance(tank)) continue;
                        advisor.offer(
                            {.name = "战车进阶", .line = nameOf(tank) + "可以进阶", .tank = tank},
                            [tank](Trial& trial) {
                              int& advance = trial.player().edit<Garage>().tanks.at(tank).advance;
                              const AdvanceLevel& next = *nextAdvance(tables(), tank, advance);
                              trial.pay(advancePrice(tables().of<AdvancePlan>().at(tank), next));
                              advance = next.id;
                            });
                      }
                    }};

constexpr Color kEnough{255, 255, 255, 255}, kShort{255, 92, 72, 255};

}  // namespace

void openAdvance(TankId tank) {
  if (!mayEnter(ModuleType::Advance)) return;
  if (tables().of<AdvancePlan>().find(tank))
    openView<AdvanceView>(tank);
  else
    toast(resultMessage(tables(), neverAdvances));
}

AdvanceView::AdvanceView(TankId tank) : BaseView("view/advance/AdvanceView") {
  useHeader("Resources/advance/zhanchejinjie.png");
  info_ = &find("infoNode").make<AdvanceInfoList>();
  find<Widget>("previewBtn").onClick([this] { openView<PreView>(tank_); });
  find<Widget>("advanceBtn").onClick([this] { advance(); });
  lookAt(tank);
  changed_ = user().onChange([this] {
    if (!user().get<Garage>().tanks.contains(tank_)) return close();  // decomposed for iron
    show();
  });
}

void AdvanceView::lookAt(TankId tank) {
  tank_ = tank;
  find<Sprite>("tankImg").setPicture(tankPicture(tank));
  show();
}

void AdvanceView::show() {
  const OwnedTank& state = user().get<Garage>().tanks.at(tank_);
  const AdvanceLevel* next = nextAdvance(tables(), tank_, state.advance);
  OwnedTank advanced = state;
  if (next) advanced.advance = next->id;
  info_->show(tank_, state, advanced);

  find<Text>("levelTxt").setText("+" + std::to_string(state.advance));
  find<Text>("nextTxt").setText(next ? "+" + std::to_string(next->id) : "已满级");
  const AdvanceSpecial* special = next ? advanceSpecial(tables(), tank_, next->id) : nullptr;
  find("specialBg").setVisible(special);
  if (special) find<Text>("specialTxt").setText(special->text());
  const auto no = whyNotAdvance(tables(), user().player(), tank_, user().now());
  find<Button>("advanceBtn").setEnabled(no != fullyAdvanced && no != tankLevelTooLow, wordsOf(no));
  setRedDot(find("advanceBtn"), !no);
  find("costNode").setVisible(next);
  if (next) showPrice(state, *next);
}

void AdvanceView::showPrice(const OwnedTank& state, const AdvanceLevel& next) {
  const auto write = [this](const std::string& name, const std::string& text, bool enough) {
    auto& node = find<Text>(name);
    node.setText(text);
    node.setTextColor(enough ? kEnough : kShort);
  };
  write("needLevel", std::to_string(state.level) + "/" + std::to_string(next.requiredTankLevel),
        state.level >= next.requiredTankLevel);
  const AwardList price = advancePrice(tables().of<AdvancePlan>().at(tank_), next);
  for (size_t i = 0; i < 4; ++i) {
    const std::string row = "cost" + std::to_string(i + 1);
    find(row).setVisible(i < price.size());
    if (i >= price.size()) continue;
    const int64_t held = user().amount(price[i].type);
    find<Sprite>(row + "/icon").setPicture(coinPicture(price[i].type));
    find<Text>(row + "/name").setText(lookOf(price[i]).name);
    write(row + "/amount", shortNumber(held) + "/" + shortNumber(price[i].num),
          held >= price[i].num);
  }
}

void AdvanceView::advance() {
  if (request_) return;
  request_ = requests().send("tank.advance", {{"tank", tank_}}, [this](const Reply&) {
    auto& word = layout().make<Sprite>("Resources/common/title/jinjiechenggong.png");
    word.setPosition(find("tankImg").position());
    word.keep(ticker().animate(
        1.2f,
        [&word](float t) {
          word.setScale(1 + easeOutBack(std::min(1.f, 3 * t)));
          word.setOpacity(uint8_t(255 * std::min(1.f, 4 * (1 - t))));
        },
        [&word] { word.remove(); }));
  });
}
