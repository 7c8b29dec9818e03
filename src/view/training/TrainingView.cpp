#include "view/training/TrainingView.h"

#include <algorithm>
#include <utility>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "model/TrainingModel.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Training.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/style/Type.h"
#include "view/training/BatchTrainDialog.h"
#include "view/training/TankInfoCell.h"
#include "view/training/TrainAreaCell.h"
#include "widget/Amount.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Training, [] { openView<TrainingView>(); }};
const RedDotRule aTankCouldTrain{"mv_train", [] {
                                   const auto tanks = fieldedTanks();
                                   return std::any_of(tanks.begin(), tanks.end(), canTrain);
                                 }};

// Too few diamonds don't hinder it: the refusal leads to more.
bool canTrainRapidly(TankId tank) {
  const auto no = whyNotTrainRapidly(user().player(), tank, user().now());
  return !no || *no == shortOf(AwardType::Diamond);
}

// Rapid trainings become dearer; these are still cheap.
constexpr int64_t kCheap = 5;

bool trainOnceCheaply(Trial& trial, TankId tank) {
  const Player& player = trial.player();
  const Time now = user().now();
  const int64_t price = rapidPrice(player, now);
  if (price > kCheap || whyNotTrainRapidly(player, tank, now)) return false;
  trial.pay({{price, AwardType::Diamond}});
  trial.player().edit<TrainingGround>().rapid.add(now);
  learn(trial.player(), tank, expOf(*slotOf(player, tank), rapidLength), now);
  return true;
}

// As long as it brings a level: further ones would be paid for nothing. Nothing else has been
// tried.
void trainCheaply(Trial& trial, TankId tank) {
  const auto level = [&] { return trial.player().get<Garage>().tanks.at(tank).level; };
  int useful = 0, before = level();
  for (int times = 1; trainOnceCheaply(trial, tank); ++times) {
    if (level() > std::exchange(before, level())) useful = times;
  }
  trial.undo();
  while (useful-- > 0) trainOnceCheaply(trial, tank);
}

constexpr int kAdvisedLesson = 1;  // a day's, for silver

void adviseOnLesson(Advisor& advisor, TankId tank) {
  const auto& slots = user().get<TrainingGround>().slots;
  const TrainingOption& lesson = trainingOptions[kAdvisedLesson];
  const auto teach = [&](Trial& trial, int quality) {
    trial.pay({{lesson.price, lesson.currency}});
    learn(trial.player(), tank, expOf({.quality = quality}, lesson.length), user().now());
  };
  const auto no = whyNotTrain(user().player(), tank, lesson, user().now());
  const int next = int(slots.size());
  const std::string time = std::to_string(lesson.length / hours(1)) + "小时";
  if (!no) {
    const int quality = slots[nextSlot(user().get<TrainingGround>())].quality;
    advisor.offer({.name = "训练战车",
                   .line = "训练场有空位，" + nameOf(tank) + "可以练" + time,
                   .tank = tank,
                   .wait = lesson.length},
                  [&](Trial& trial) { teach(trial, quality); });
  } else if (*no == noSlotFree && next < mostSlots &&
             user().amount(AwardType::Silver) >= slotPrices[size_t(next)] + lesson.price) {
    advisor.offer({.name = "开训练位",
                   .line = "训练位已满，再开一个让" + nameOf(tank) + "练" + time,
                   .tank = tank,
                   .wait = lesson.length},
                  [&](Trial& trial) {
                    trial.pay({{slotPrices[size_t(next)], AwardType::Silver}});
                    teach(trial, 1);
                  });
  }
}

// The tank once it has learned all that again for which it gets cards back.
OwnedTank reformed(const OwnedTank& tank) {
  OwnedTank next = tank;
  ++next.reforms;
  next.level = 1;
  next.exp = 0;
  gainExp(user().player(), next, cardsFromReform(tank) * expPerCard);
  return next;
}

// The player can stop a lesson for it.
std::optional<Refusal> whyNotReformEvenIdle(TankId tank) {
  const auto no = whyNotReform(user().player(), tank, user().now());
  return no == alreadyTraining ? std::nullopt : no;
}

void adviseOnReform(Advisor& advisor, TankId tank) {
  if (whyNotReformEvenIdle(tank)) return;
  const std::string way = slotOf(user().player(), tank) ? "终止训练后可改造，" : "改造后";
  advisor.offer({.name = "坦克改造",
                 .line = nameOf(tank) + way + "用返还的经验卡升级",
                 .tank = tank,
                 .place = [tank] { openView<TrainingView>().leadToReform(tank); }},
                [tank](Trial& trial) {
                  const OwnedTank now = trainedTank(user().player(), tank, user().now());
                  trial.pay({{reformPrice(now.reforms), AwardType::Silver}});
                  trial.player().edit<Garage>().tanks.at(tank) = reformed(now);
                });
}

void adviseOnCards(Advisor& advisor, TankId tank) {
  const Player& player = user().player();
  const TrainingSlot* lesson = slotOf(player, tank);
  // They aren't for what a lesson will teach all the same.
  if (lesson && expRoom(player, trainedTank(player, tank, lesson->end)) == 0) return;
  const int64_t held = user().amount(AwardType::TankExpCard);
  const OwnedTank now = trainedTank(player, tank, user().now());
  OwnedTank grown = now;
  gainExp(player, grown, held * expPerCard);
  if (held == 0 || grown.level == now.level) return;
  grown.exp = 0;  // further cards would only begin the next level
  const int64_t exp = expRoom(player, now) - expRoom(player, grown);
  // One also where the bar was full before the commander rose.
  const int64_t cards = std::max<int64_t>(1, (exp + expPerCard - 1) / expPerCard);
  advisor.offer({.name = "批量训练",
                 .line = nameOf(tank) + "可以用经验卡升级",
                 .tank = tank,
                 .place =
                     [tank] {
                       openView<TrainingView>().lookAt(tank);
                       openView<BatchTrainDialog>(tank);
                     },
                 .extent = std::to_string(cards) + "张经验卡"},
                [tank, cards](Trial& trial) {
                  trial.pay({{cards, AwardType::TankExpCard}});
                  learn(trial.player(), tank, cards * expPerCard, user().now());
                });
}

void adviseOnTraining(Advisor& advisor) {
  for (const TankId tank : advisor.tanks()) {
    adviseOnReform(advisor, tank);
    adviseOnCards(advisor, tank);
    if (slotOf(user().player(), tank)) {
      const std::string price = std::to_string(rapidPrice(user().player(), user().now()));
      advisor.offer({.name = "突飞猛进",
                     .line = nameOf(tank) + "的训练可以加快，可多次，每次" + price + "钻石起",
                     .tank = tank},
                    [tank](Trial& trial) { trainCheaply(trial, tank); });
      continue;
    }
    adviseOnLesson(advisor, tank);
  }
}
const Advice onTraining{ModuleType::Training, adviseOnTraining};

constexpr Rect kTankList{3, 12, 260, 576};  // within its area's frame
constexpr Rect kSlotList{49, 3, 690, 230};  // between the arrows
constexpr Vec2 kDiamondsMoved{45, -76};
constexpr Vec2 kGain{169.5f, 35};  // in the gap of its line: our font's blanks are narrow
constexpr Vec2 kMoreExp{96, 0};    // from the time
constexpr Vec2 kTick{5, 4};        // from the middle of its box

ScrollView& addList(Node& area, std::string_view name, Rect place) {
  auto& list = area.make<ScrollView>();
  list.setName(std::string(name));
  list.setPosition({place.x, place.y});
  list.setSize({place.width, place.height});
  return list;
}

std::string numbered(const char* name, int number) {
  return name + std::to_string(number);
}

// One that can begin now: of those in the field the one furthest behind. Else one that can go on
// rapidly.
TankId firstChoice(const std::vector<TankId>& tanks) {
  const auto& states = user().get<Garage>().tanks;
  std::vector<TankId> fielded = fieldedTanks();
  std::ranges::stable_sort(fielded, {}, [&](TankId tank) {
    const OwnedTank& state = states.at(tank);
    return std::pair(state.level, state.exp);
  });
  if (const auto tank = std::ranges::find_if(fielded, canTrain); tank != fielded.end())
    return *tank;
  auto tank = std::ranges::find_if(tanks, canTrain);
  if (tank == tanks.end()) tank = std::ranges::find_if(tanks, canTrainRapidly);
  return tank != tanks.end() ? *tank : tanks.empty() ? TankId{} : tanks.front();
}

}  // namespace

TrainingView::TrainingView()
    : BaseView("view/training/TrainingView"),
      slotScroll_(addList(find("trainingListPanel"), "slotList", kSlotList)) {
  useHeader("Resources/common/title/train_title.png");
  find("panel").add(createLayout("view/training/TrainingActions").root);

  // Where the header would cover the diamonds they stand above the buttons, below the silver.
  for (const char* part : {"Image_3_16", "diamondTxt", "ZJM_3_18_49"}) {
    find(part).setPosition(find(part).position() + kDiamondsMoved);
  }

  find("ratio_num").setPosition(kGain);

  // The edges, frames and arrows lie over the lists.
  find("mask_1").setZ(1);
  find("mask_2").setZ(1);
  tankList_ = std::make_unique<ListView>(
      addList(find("tankListPanel"), "tankList", kTankList),
      ListView::Cell{TankInfoCell::cell, TankInfoCell::origin}, [this](int row) {
        const TankId tank = tanks_[row];
        auto cell = std::make_unique<TankInfoCell>(tank, tank == selected_);
        cell->onClick([this, tank] { select(tank); });
        return cell;
      });
  slotScroll_.setDirection(ScrollView::Direction::Horizontal);
  slotList_ = std::make_unique<ListView>(
      slotScroll_, ListView::Cell{TrainAreaCell::cell, TrainAreaCell::origin}, [this](int row) {
        const auto& slots = user().get<TrainingGround>().slots;
        const TrainingSlot* slot = row < int(slots.size()) ? &slots[row] : nullptr;
        auto cell = std::make_unique<TrainAreaCell>(slot);
        cell->onUpgrade([this, row] { changeSlot(row); });
        if (row > int(slots.size())) cell->awaitOthers();
        if (slot && slot->tank != TankId{}) {
          cell->onClick([this, tank = slot->tank] { select(tank); });
        }
        return cell;
      });
  find<Widget>("moveLeftBtn").onClick([this] { page(-1); });
  find<Widget>("moveRightBtn").onClick([this] { page(1); });

  for (int option = 0; option < int(trainingOptions.size()); ++option) {
    find<Text>(numbered("timeText", option + 1))
        .setText(std::to_string(trainingOptions[option].length / hours(1)) + "小时：");
    find<Text>(numbered("costText", option + 1))
        .setText(std::to_string(trainingOptions[option].price));
    find<Widget>(numbered("radioBtn", option + 1)).onClick([this, option] { choose(option); });
    if (trainingOptions[option].currency == AwardType::Diamond) tellOfExp(option);
  }
  find<Button>("beginTrainBtn").onClick([this] { begin(); });
  find<Button>("stopTrainBtn").onClick([this] { stop(); });
  find<Button>("rapidTrainBtn").onClick([this] { trainRapidly(); });
  find<Button>("beginReformBtn").onClick([this] { reform(); });
  find<Button>("batchTrainBtn").onClick([this] {
    if (selected_ != TankId{}) openView<BatchTrainDialog>(selected_);
  });
  find<Button>("reformBtn").onClick([this] {
    reforming_ = !reforming_;
    showMiddle();
  });

  show();
  following_ = followTime([this] { show(); }, [this] { tick(); });
  scrolled_ = slotScroll_.onScroll([this] { showArrows(); });
}

// Else the rows for diamonds look like dearer ones for silver.
void TrainingView::tellOfExp(int option) {
  const int64_t usual = expOf({}, hours(1)), more = expOf({.intensive = true}, hours(1)) - usual;
  const auto& time = find<Text>(numbered("timeText", option + 1));
  auto& exp = find("costIngfoLayout").make<Text>();
  exp.setStyle(time.style());
  exp.setTextColor(ink::kGreen);
  exp.setAnchor({0, 0.5f});
  exp.setPosition(time.position() + kMoreExp);
  exp.setText("经验+" + std::to_string(100 * more / usual) + "%");
}

void TrainingView::show() {
  tanks_ = allTanks();
  const bool isSelected = std::ranges::find(tanks_, selected_) != tanks_.end();
  if (!isSelected) selected_ = firstChoice(tanks_);
  tankList_->show(int(tanks_.size()));
  if (!isSelected) scrollToSelected();
  slotList_->show(mostSlots);
  showWhole(find<Text>("diamondTxt"), user().amount(AwardType::Diamond), 94);
  showWhole(find<Text>("silverTxt"), user().amount(AwardType::Silver), 94);
  showArrows();
  showMiddle();
}

void TrainingView::leadToRapid() {
  const auto tank = std::ranges::find_if(tanks_, canTrainRapidly);
  if (tank != tanks_.end())
    select(*tank);
  else
    toast("请先开始训练，再使用突飞猛进");
}

void TrainingView::leadToReform(TankId tank) {
  reforming_ = true;
  select(tank);
}

void TrainingView::lookAt(TankId tank) {
  select(tank);
  choose(kAdvisedLesson);  // whose price the advice named
}

void TrainingView::select(TankId tank) {
  selected_ = tank;
  tankList_->refresh();
  scrollToSelected();
  showMiddle();
}

// The middle shows its training, without its name.
void TrainingView::scrollToSelected() {
  const auto row = std::ranges::find(tanks_, selected_);
  if (row != tanks_.end()) tankList_->scrollTo(int(row - tanks_.begin()));
}

void TrainingView::showMiddle() {
  const bool training = slotOf(user().player(), selected_);
  find("reformLayout").setVisible(reforming_);
  find("trainIngfoLayout").setVisible(!reforming_ && training);
  find("costIngfoLayout").setVisible(!reforming_ && !training);
  find("beginTrainBtn").setVisible(!reforming_ && !training);
  showWhetherReady();
  find("beginReformBtn").setVisible(reforming_);
  find<Button>("reformBtn").setTitle(reforming_ ? "返回训练" : "坦克改造");
  if (selected_ == TankId{}) return;
  const auto no = whyNotReformEvenIdle(selected_);
  find<Button>("beginReformBtn").setBright(!no || no == shortOf(AwardType::Silver));
  const int64_t gain = nextReformGain(user().get<Garage>().tanks.at(selected_).reforms);
  find<Text>("ratio_num")
      .setText(std::to_string(gain / 100) + '.' + std::to_string(gain / 10 % 10) +
               std::to_string(gain % 10));
  if (training) showProgress();
}

// The chosen length may cost more than the player has.
void TrainingView::showWhetherReady() {
  const TrainingOption& option = trainingOptions[size_t(option_)];
  const auto no = whyNotTrain(user().player(), selected_, option, user().now());
  auto& begin = find<Button>("beginTrainBtn");
  begin.setBright(no != noSlotFree && no != tankFull);  // a tap tells why
  setRedDot(begin, canTrain(selected_) && !no);
}

void TrainingView::showProgress() {
  const Player& player = user().player();
  const Time now = user().now();
  const TrainingSlot& slot = *slotOf(player, selected_);
  const OwnedTank tank = trainedTank(player, selected_, now);
  const auto percentOf = [&](int64_t exp) {
    return std::min(100.f, 100 * float(exp) / float(expToNext(tank.level)));
  };
  const bool full = expRoom(player, tank) == 0;
  find<Text>("trainTime").setText(clockText(std::max<Time>(0, slot.end - now)));
  find<LoadingBar>("progressBar").setPercent(percentOf(tank.exp));
  // What a rapid training would bring.
  find<LoadingBar>("loadingBar").setPercent(percentOf(tank.exp + expOf(slot, rapidLength)));
  find<Text>("progressNum")
      .setText(std::to_string(tank.exp) + '/' + std::to_string(expToNext(tank.level)));
  find<Text>("tankLevelNum").setText(std::to_string(tank.level));
  find<Text>("rapidTrainCost").setText(std::to_string(rapidPrice(player, now)) + "钻石");
  find<Button>("rapidTrainBtn").setEnabled(!full, wordsOf(tankFull));
  // The tank can't gain more and only takes up the slot.
  find("stopTrainBtn/redDot").setVisible(full);
}

void TrainingView::tick() {
  if (slotOf(user().player(), selected_)) showProgress();
}

void TrainingView::choose(int option) {
  option_ = option;
  showWhetherReady();
  find("tickSprite").setPosition(find(numbered("radioBtn", option + 1)).position() + kTick);
}

void TrainingView::begin() {
  if (request_) return;
  request_ = requests().send(
      "training.start", {{"tank", selected_}, {"option", option_ + 1}}, [this](const Reply&) {
        const Player& player = user().player();
        const int64_t room = expRoom(player, player.get<Garage>().tanks.at(selected_));
        const TrainingOption& option = trainingOptions[size_t(option_)];
        const TrainingSlot* slot = slotOf(player, selected_);
        if (slot && expOf(*slot, option.length) > room)
          toast("指挥官升级前，这辆战车最多再得" + std::to_string(room) + "点经验");
      });
}

void TrainingView::stop() {
  confirm("已获得的经验会保留，训练费用不退还。确定要终止训练吗？", [this] {
    request_ = requests().send("training.stop", {{"tank", selected_}});
  });
}

void TrainingView::trainRapidly() {
  request_ = requests().send("training.rapid", {{"tank", selected_}}, [](const Reply& reply) {
    toastPoints("战车经验", reply.get<int64_t>("exp"));
  });
}

void TrainingView::reform() {
  const auto no = whyNotReformEvenIdle(selected_);
  // Show the price even if the player is short of silver.
  if (no && *no != shortOf(AwardType::Silver)) return showRefusal(*no);
  const bool isTraining = slotOf(user().player(), selected_);
  const OwnedTank tank = trainedTank(user().player(), selected_, user().now());
  const int64_t cards = cardsFromReform(tank);
  const OwnedTank next = reformed(tank);
  const auto powerOf = [this](const OwnedTank& state) {
    return fightPower(attributesOf(tables(), user().player(), selected_, state));
  };
  const int64_t gain = powerOf(next) - powerOf(tank);
  confirm("花费" + shortNumber(reformPrice(tank.reforms)) + "银币改造？" +
              (isTraining ? "训练会终止，训练费用不退还。" : "") + "战车将回到1级，并返还" +
              std::to_string(cards) + "张战车经验卡，全部用上可回到" + std::to_string(next.level) +
              "级，战力" + (gain < 0 ? "" : "+") + shortNumber(gain) + "。",
          [this] {
            // No lesson ends for a reform that can't be paid.
            if (const auto no = whyNotReformEvenIdle(selected_)) return showRefusal(*no);
            if (slotOf(user().player(), selected_))
              requests().tell("training.stop", {{"tank", selected_}});
            request_ = requests().send("training.reform", {{"tank", selected_}},
                                       [](const Reply& reply) { showAwards(reply.awards()); });
          });
}

void TrainingView::changeSlot(int slot) {
  const auto& slots = user().get<TrainingGround>().slots;
  if (slot > int(slots.size())) return showRefusal(previousSlotClosed);
  if (slot == int(slots.size())) {
    return confirm("花费" + std::to_string(slotPrices[slot]) + "银币开启新的训练位？",
                   [this, slot] {
                     request_ = requests().send("training.open_slot", {{"slot", slot + 1}});
                   });
  }
  const int quality = slots[slot].quality;
  auto info = createLayout("view/training/UpgradeAreaInfo").root;
  info->find<Text>("gain").setText("训练经验：" + std::to_string(slotYield(quality)) + "% → " +
                                   std::to_string(slotYield(quality + 1)) + "%");
  info->find<Text>("num").setText(std::to_string(upgradePrices[quality]));
  openView<Alert>(Alert::Question{
      .yes =
          [this, slot] {
            request_ = requests().send("training.upgrade_slot", {{"slot", slot + 1}});
          },
      .title = "升级训练位",
      .content = std::move(info),
      .contentSize = {300, 80}});
}

void TrainingView::page(int way) {
  const Vec2 from = slotScroll_.offset(), step{float(way) * kSlotList.width, 0};
  paging_ = ticker().animate(
      0.25f, [this, from, step](float t) { slotScroll_.scrollTo(from + step * easeOut(t)); });
}

void TrainingView::showArrows() {
  const float end = slotScroll_.innerSize().width - slotScroll_.size().width;
  find("moveLeftBtn").setVisible(slotScroll_.offset().x > 1);
  find("moveRightBtn").setVisible(slotScroll_.offset().x < end - 1);
}
