#include "view/battle/BattleResultView1.h"

#include <algorithm>
#include <cmath>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/StrongModel.h"
#include "rules/Commander.h"
#include "rules/TankModel.h"
#include "rules/battle/BattleAdvice.h"
#include "rules/battle/FightReport.h"
#include "rules/battle/FightSupplies.h"
#include "rules/battle/Losses.h"
#include "rules/campaign/Guide.h"
#include "rules/garage/DefeatCause.h"
#include "rules/garage/Odds.h"
#include "rules/garage/PowerLeft.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/Expedition.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/battle/BattleShareDialog.h"
#include "view/common/AwardItem.h"
#include "view/common/Breathe.h"
#include "view/common/StandardButton.h"
#include "view/common/TouchArea.h"
#include "view/scene/BattleScene.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"
#include "widget/progress/BattleExpBar.h"

namespace {

// Where the supplies lie on the victory board, below their heading.
constexpr Rect kSupplies{70, 80, 590, 150};
constexpr float kWidest = 104;  // largest distance between two awards

// The commander's experience, between title and supplies.
constexpr Vec2 kPlate{173, 288};
constexpr float kPlateScale = 0.78f;
constexpr float kGainHeight = 300;  // of what a fight without experience has brought

constexpr float kLineWidth = 490;  // on the board of a defeat, beside the officer
constexpr float kHelpHeight = 116, kHelpStep = 190;

// The animation's times, in seconds.
constexpr float kStamped = 0.4f;  // the title has landed
constexpr float kDealt = 0.7f;    // the first supply appears
constexpr float kEach = 0.14f;    // between two supplies
constexpr float kOver = 100;      // later than everything
constexpr float kHabit = 1;       // who taps on as after other victories pays for nothing

constexpr SprayLook kStampSparks{.count = 40,
                                 .reach = 380,
                                 .rise = -80,
                                 .first = 0.9f,
                                 .color = {255, 214, 120},
                                 .isStreak = true};

// Whether the next enemy there is another one, also after a defeat.
bool isDrawnAnew(BattleType type) {
  using enum BattleType;
  return type == Arena || type == Invasion || type == Olympics || type == CrossServer;
}

bool isAsStrong(const Formation& one, const Formation& other) {
  return std::ranges::equal(one, other, [](const auto& a, const auto& b) {
    if (!a || !b) return !a && !b;
    return a->attributes == b->attributes && a->lostHp == b->lostHp;
  });
}

// The tanks of a fight that takes one, or a team of its own; none if it takes the formation.
std::optional<TankPlaces> teamOf(const FightRecord& fight) {
  const Garage& garage = user().get<Garage>();
  TankPlaces team{};
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    const auto& fighter = fight.attacker.formation[slot];
    if (fighter && garage.tanks.contains(fighter->tank)) team[slot] = fighter->tank;
  }
  const bool isAlone = fight.type == BattleType::LoneHero;
  if (!isAlone && std::ranges::is_permutation(team, garage.formation)) return std::nullopt;
  return team;
}

}  // namespace

BattleResultView1::BattleResultView1(BattleScene& battle)
    : BaseDialog("view/battle/BattleResultView1"),
      battle_(battle),
      attacked_(battle.side() == Side::Defender),
      mayRetry_(!attacked_ && !battle.end().isPast && !isDrawnAnew(battle.fight().type)),
      own_(attacked_ ? battle.fight().defender : battle.fight().attacker),
      won_(battle.won()),
      sparks_(find("panel").make<Spray>(kStampSparks)) {
  find("winNode").setVisible(won_);
  find("title").setVisible(won_);
  find("failNode").setVisible(!won_);
  sparks_.setPosition(find("title").position());
  showCommander();
  if (won_) {
    showSupplies();
  } else {
    showAdvice();
  }
  if (won_ || battle_.end().another) next_ = battle_.offerNext(find("panel"));
  find<Button>("replayBtn").onClick([this] {
    battle_.replay();
    close();
  });
  auto& share = find<Button>("shareBtn");
  share.setVisible(battle_.end().fight != 0 && reportOf(tables(), battle_.fight(), won_));
  share.onClick([this] {
    askToShare(battle_.fight(), won_, [this] { request_ = shareFight(battle_.end().fight); });
  });
  find<Button>("getBtn").onClick([this] { claim(1); });
  find<Button>("getBtn3").onClick([this] { claim(3); });
  find<Button>("getBtn3").setTouchable(false);
  showClaim();
  changed_ = user().onChange([this] { showClaim(); });
  find<Panel>("backdrop").onClick([this] {
    if (arriving_ || !waits()) back();  // a stray tap doesn't choose the smaller share
  });
  const float seconds = won_ ? kDealt + kEach * float(supplies_.size()) + 0.4f : 1.2f;
  arriving_ = ticker().animate(
      seconds, [this, seconds](float t) { arrive(t * seconds); }, [this] { settle(); });
}

// One tap leaves where nothing is left to choose. One that was still meant for the battle only
// shows everything.
void BattleResultView1::back() {
  if (arriving_ && (waits() || seconds_ < kStamped)) {
    arrive(kOver);
    settle();
  } else if (waits()) {
    claim(1);
  } else {
    leave();
  }
}

// Claimed before a replay, or sent by mail meanwhile, they wait no more.
bool BattleResultView1::waits() const {
  return !refused_ && user().get<FightSupplies>().waiting.contains(battle_.end().fight);
}

void BattleResultView1::showClaim() {
  find("additionNode").setVisible(waits());
  find("click_tip").setVisible(!waits());
  if (next_) next_->setVisible(!waits());
  if (!waits()) return;
  const int left = triplesLeft(user().player(), user().now());
  find<Text>("remain3").setText("今日剩余次数：" + std::to_string(left));
  find<Text>("consume3").setText(std::to_string(triplePrice));
  find<Button>("getBtn3").setEnabled(left > 0, wordsOf(noTriplesLeft));
}

void BattleResultView1::claim(int times) {
  if (arriving_) return back();  // a tap meant for the battle neither pays nor chooses
  request_ = requests().send(
      "fight.claim", {{"fight", battle_.end().fight}, {"times", times}},
      [this](const Reply& reply) {
        toastAwards(reply.awards());  // the page has shown them already
        leave();
      },
      [this, times](Refusal) {
        refused_ |= times == 1;
        showClaim();
        requests().tell("state.refresh");  // they may have been sent by mail
      });
}

void BattleResultView1::settle() {
  arriving_.end();
  standing_ = ticker().after(kHabit, [this] { find<Button>("getBtn3").setTouchable(true); });
}

void BattleResultView1::arrive(float seconds) {
  seconds_ = seconds;
  won_ ? arriveWon(seconds) : arriveLost(seconds);
}

void BattleResultView1::showCommander() {
  Node& figure = find("figure");
  if (won_) figure.keep(breathe(figure));
  const int head = own_.head;
  if (head > 0) {
    find<Sprite>("figure").setPicture("Resources/battle/figure_" + std::to_string(head) +
                                      (won_ ? ".png" : "_lost.png"));
  }
}

// The title comes down like a stamp, and the supplies are dealt one by one.
void BattleResultView1::arriveWon(float seconds) {
  const float fall = part(seconds, 0.15f, kStamped - 0.15f), after = seconds - kStamped;
  Node& title = find("title");
  title.setScale(1 + 2.2f * (1 - fall * fall));
  title.setOpacity(uint8_t(255 * fall));
  sparks_.show(after);
  const float shaking = after > 0 ? 9 * (1 - part(after, 0, 0.3f)) : 0;
  layout().setSkew({0, 0.12f * shaking * std::sin(after * 60)});
  find("figure").setOpacity(uint8_t(255 * part(seconds, 0, 0.2f)));
  const auto told = uint8_t(255 * part(seconds, kStamped, 0.2f));
  find("tip_0").setOpacity(told);
  if (outcome_) outcome_->setOpacity(told);
  for (size_t i = 0; i < supplies_.size(); ++i) {
    const float there = part(seconds, kDealt + kEach * float(i), 0.22f);
    supplies_[i]->setScale(supplyScale_ * (1 + 1.2f * (1 - easeOut(there))));
    supplies_[i]->setOpacity(uint8_t(255 * there));
  }
}

// Slow and cold: the board sinks in, and the commander stands in the dark.
void BattleResultView1::arriveLost(float seconds) {
  const float there = easeInOut(part(seconds, 0, 1));
  Node& board = find("failNode");
  board.setPosition({0, 90 * (1 - there)});
  board.setOpacity(uint8_t(255 * there));
  find("tipTitle").setOpacity(uint8_t(255 * part(seconds, 0.7f, 0.4f)));
  const auto dark = [there](int left) { return uint8_t(255 - (255 - left) * there); };
  find("figure").setColor({dark(104), dark(116), dark(140)});
}

void BattleResultView1::showSupplies() {
  const BattleEnd& end = battle_.end();
  const AwardList& awards = end.supplies.empty() ? end.awards : end.supplies;
  Node& board = find("winBg");
  find("tip_0").setVisible(!awards.empty());  // a replay brings nothing
  if (end.exp > 0) {
    const Commander& commander = user().commander();
    auto& plate = board.make<BattleExpBar>(
        commander.level, commander.exp, tables().of<LevelRow>().at(commander.level).exp, end.exp);
    plate.setScale(kPlateScale);
    plate.setPosition(kPlate);
    outcome_ = &plate;
  } else if (!end.gain.empty()) {
    auto& gain = board.make<Text>(end.gain, 30);
    gain.setName("gain");
    gain.setPosition({find("tip_0").position().x, kGainHeight});
    outcome_ = &gain;
  }
  const float step = std::min(kWidest, kSupplies.width / float(std::max<size_t>(1, awards.size())));
  supplyScale_ = std::min(1.f, step / kWidest) * 0.9f;
  float x = kSupplies.x + (kSupplies.width - step * float(awards.size() - 1)) / 2;
  for (const AwardEntry& award : awards) {
    auto& item = board.make<AwardItem>(award, true);
    item.setPosition({x, kSupplies.y + kSupplies.height / 2});
    supplies_.push_back(&item);
    x += step;
  }
  if (awards.empty() && end.exp == 0) showBestTank();
}

// In place of supplies, after a drill, a climb in the arena or a replay.
void BattleResultView1::showBestTank() {
  const auto first = battle_.report().damage.begin() + (attacked_ ? formationSlots : 0);
  const auto best = std::max_element(first, first + formationSlots);
  const auto& fighter = own_.formation[size_t(best - first)];
  if (!fighter) return;
  auto& group = find("winBg").make<Node>("best");
  group.setPosition({kSupplies.x + kSupplies.width / 2, kSupplies.y + kSupplies.height / 2 + 26});
  const bool isBelow = !battle_.end().gain.empty();  // leaves room for a line
  auto& picture = group.make<ImageView>();
  picture.setSize(isBelow ? Size{360, 190} : Size{420, 240});
  fitPicture(picture, tankPicture(fighter->tank));
  picture.setPosition({0, isBelow ? 10.f : 30.f});
  auto& line = group.make<Text>("头功 " + tables().of<TankModel>().at(fighter->tank).name +
                                    "  造成伤害 " + shortNumber(*best),
                                26);
  line.setTextColor(ink::kGold);
  line.setPosition({0, -86});
  supplies_.push_back(&group);
}

void BattleResultView1::showAdvice() {
  const DefeatCause cause = whyLost(tables(), battle_.fight(), battle_.side());
  auto& line = find("failBg").make<Text>("败因：" + cause.line);
  line.setName("cause");
  line.setStyle(type::name(ink::kGold));
  line.setMaxWidth(kLineWidth);
  line.setPosition({find("item2").position().x, 349});
  // The guide's own battles leave nothing to chance.
  const bool isGuided = user().get<Guide>().isRunning();
  const bool isOnExpedition =
      battle_.fight().type == BattleType::Expedition;  // never the same again
  if (!attacked_ && !isGuided && !isOnExpedition)
    chance_ = chanceText(own_.formation, battle_.fight().defender.formation);
  showPowers();
  const auto& ways = adviceFor(tables(), user().commander().level).ways;
  for (size_t i = 0; i < ways.size(); ++i) {
    const std::string number = std::to_string(i + 1);
    auto& way = find<ImageView>("item" + number);
    find<Text>("label" + number).setText(ways[i].name);
    way.onClick(
        [this, module = ways[i].module] { leaveFor(module, [module] { openModule(module); }); });
    auto& icon = way.make<Sprite>(pictureOfWay(ways[i].module));
    icon.setPosition({way.size().width / 2, 84});
  }
  if (isGuided) return;  // it gives advice of its own
  showGap(cause.remedy);
  showHelp();
}

// In a row of fights, no screen has shown this enemy before.
void BattleResultView1::showPowers() {
  const FightRecord& fight = battle_.fight();
  const int64_t own = powerLeft(own_.formation);
  const int64_t other = powerLeft((attacked_ ? fight.attacker : fight.defender).formation);
  std::string powers = "我方战力 " + shortNumber(own) + "  敌方战力 " + shortNumber(other);
  if (!chance_.empty()) powers += "  " + chance_;
  for (const AwardEntry& award : battle_.end().awards) {  // some contests reward losers too
    const AwardLook look = lookOf(award);
    powers += "  " + look.name + "+" + shortNumber(look.count);
  }
  auto& line = find("failBg").make<Text>(powers);
  line.setName("powers");
  line.setStyle(type::small(own < other ? ink::kRed : ink::kQuiet));
  line.setMaxWidth(kLineWidth - 30);  // the officer stands before its beginning
  line.setPosition({find("item2").position().x, 108});
}

// What the mode itself can tell about this enemy, below the board.
void BattleResultView1::showHelp() {
  const auto& help = battle_.end().help;
  float x = find("click_tip").position().x - kHelpStep * float(help.size() - 1) / 2;
  for (const FightHelp& way : help) {
    auto& button =
        find("failNode").make<StandardButton>(StandardButton::Skin::Blue, way.name, way.open);
    button.setName(way.name);
    button.setPosition({x, kHelpHeight});
    x += kHelpStep;
  }
}

BattleResultView1::Rematch BattleResultView1::rematch() const {
  const FightRecord& fight = battle_.fight();
  if (!mayRetry_) return {.own = own_.formation};
  Rematch next{teamOf(fight), own_.formation, fight.defender.formation};
  if (fight.type != BattleType::Expedition) return next;
  // Both sides keep their losses, and others take the places of the fallen.
  next.team = withReserves(tables(), user().player(), expeditionTeam(user().player()));
  next.own = expeditionFormation(tables(), user().player(), *next.team);
  takeLosses(next.enemy, battle_.report(), Side::Defender);
  return next;
}

bool BattleResultView1::hasFreePlace() const {
  return !rematch().team &&
         !std::ranges::all_of(own_.formation, [](const auto& tank) { return tank.has_value(); });
}

// Those three go by the commander's level; below them stands what this one has overlooked.
// What mends the cause of the defeat comes first. Who was only unlucky need not spend anything.
void BattleResultView1::showGap(ModuleType cause) {
  const Rematch next = rematch();
  if (fightPower(next.own) == 0) return;  // nobody is left
  const double odds = mayRetry_ ? oddsOf(tables(), next.own, next.enemy) : 0;
  if (odds >= goodOdds) {
    const bool isFuller = fightPower(next.own) > fightPower(own_.formation);
    return offer(isFuller ? "派上其余战车再战，多半能赢" : "下次多半能赢", [this] { leave(); });
  }
  // Nobody can tell where the tanks fight damaged, or with more than their own strength.
  const TankPlaces team = next.team.value_or(user().get<Garage>().formation);
  const bool isKnown =
      mayRetry_ && isAsStrong(next.own, formationOf(tables(), user().player(), team));
  const Formation* enemy = isKnown ? &next.enemy : nullptr;
  const std::vector<Improvement> gaps = improvements(next.team, enemy);
  if (gaps.empty()) return;
  const auto mending = std::ranges::find_if(gaps, [&](const Improvement& gap) {
    const bool fillsPlace =
        cause == ModuleType::Formation && gap.isWorthwhile && gap.module == ModuleType::Recruitment;
    return gap.isAtHand && (gap.module == cause || fillsPlace);
  });
  // Neither a cheap trifle nor one that mends the cause stands before what helps far more.
  constexpr int kFarMore = 4;
  int64_t most = 0;
  for (const Improvement& gap : gaps) most = std::max(most, gap.isAtHand ? gap.gain : 0);
  const auto counts = [&](const Improvement& gap) {
    return gap.gain == 0 || gap.gain * kFarMore >= most;
  };
  const Improvement& first = gaps.front().wins ? gaps.front()
                             : mending != gaps.end() && counts(*mending)
                                 ? *mending
                                 : *std::ranges::find_if(gaps, counts);
  remedy_ = first.module;
  offer(first.gain > 0 ? adviceText(first, enemy, odds) : first.line,
        [this, first] { leaveFor(first.module, [first] { first.go(); }); });
}

void BattleResultView1::offer(const std::string& advice, std::function<void()> go) {
  auto& gap = find("failBg").make<Text>("", 22);
  gap.setName("gap");
  gap.setTextColor(ink::kGreen);
  gap.setMaxWidth(kLineWidth);
  gap.setText(advice);
  gap.setPosition({find("item2").position().x, 80});
  gap.onClick(std::move(go));
  auto& arrow = gap.make<Sprite>("Resources/common/icon/SJ_5.png");
  arrow.setScale(0.7f);
  arrow.setPosition({gap.size().width + 18, gap.size().height / 2});
  addTouchArea(gap, {-6, -4, gap.size().width + 48, gap.size().height + 8});
}

// What it brings and costs, and the chance in the same fight then. That is found by trying, like
// the present `odds`: after a small gain it could seem to be less.
std::string BattleResultView1::adviceText(const Improvement& way, const Formation* enemy,
                                          double odds) {
  const std::string terms = way.termsText();
  const std::string text =
      way.name + (terms.empty() ? "" : "（" + terms + "）") + "后" + way.gainText();
  if (!enemy) return text;
  return text + "，" + oddsText(std::max(odds, oddsOf(tables(), *way.after, *enemy)));
}

// The way back then leads to where the fight began: who has grown stronger tries again.
void BattleResultView1::leaveFor(ModuleType module, const std::function<void()>& open) {
  if (!mayEnter(module)) return;
  leave();
  open();
}

void BattleResultView1::leave() {
  const BattleEnd& end = battle_.end();
  if (!won_ || !end.supplies.empty()) toastAwards(end.awards);  // the page has no place for them
  close();
  battle_.leave();
}
