#include "view/soul/SoulView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/garage/WarSoul.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/soul/SoulDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const SoulKind& kindOf(int soul) {
  return tables().of<SoulKind>().at(soul);
}

int64_t amountOf(const MountedSoul& soul) {
  const SoulKind& kind = kindOf(soul.kind);
  return attributesOf(kind, soul.level)[kind.type];
}

bool canMountBetter(TankId tank) {
  for (size_t slot = 0; slot < SoulSlots{}.size(); ++slot) {
    if (user().commander().level >= openLevelOfSlot(slot) &&
        betterSoul(tables(), user().player(), tank, slot) != 0) {
      return true;
    }
  }
  return false;
}

const Entrance entrance{ModuleType::WarSoul, [] { openView<SoulView>(); }};

void tellMounted(const Reply& reply) {
  toast("装配成功");
  toastAwards(reply.awards());  // the fragments of the souls that were there before
}

bool isFielded(TankId tank) {
  return std::ranges::count(fieldedTanks(), tank) > 0;
}

// Small percentages stay the same for several levels: the fragments must do for the next gain.
bool paysToRaise(const Player& player, TankId tank, size_t slot) {
  if (whyNotRaiseSoul(tables(), player, tank, slot, user().now())) return false;
  const MountedSoul mounted = soulsOf(player, tank)[slot];
  MountedSoul soul = mounted;
  int64_t price = 0;
  do {
    price += fragmentsToRaise(tables(), soul);
    soul = nextSoul(tables(), slot, soul);
  } while (soul.kind == mounted.kind && amountOf(soul) == amountOf(mounted));
  return soul.kind != 0 && !whyNotPay(player, AwardType::SoulFragment, price, user().now());
}

bool canRaise(TankId tank, size_t slot) {
  return isFielded(tank) && paysToRaise(user().player(), tank, slot);
}
std::optional<size_t> slotToRaise(const Player& player, TankId tank) {
  for (size_t slot = 0; slot < SoulSlots{}.size(); ++slot) {
    if (paysToRaise(player, tank, slot)) return slot;
  }
  return std::nullopt;
}
std::optional<size_t> slotToRaise(TankId tank) {
  return slotToRaise(user().player(), tank);
}

void advise(Advisor& advisor) {
  for (const TankId tank : advisor.tanks()) {
    if (canMountBetter(tank)) {
      advisor.offer(
          {.name = "装配军魂", .line = nameOf(tank) + "有更好的军魂可以装配", .tank = tank},
          [tank](Trial& trial) {
            for (size_t slot = 0; slot < SoulSlots{}.size(); ++slot) {
              const int soul = betterSoul(tables(), trial.player(), tank, slot);
              if (soul == 0 || user().commander().level < openLevelOfSlot(slot)) continue;
              trial.player().edit<WarSouls>().mounted[tank][slot] = {soul, 1};
            }
          });
    }
    if (!slotToRaise(tank)) continue;
    advisor.offer({.name = "军魂升级", .line = nameOf(tank) + "的军魂可以升级", .tank = tank},
                  [tank](Trial& trial) {
                    while (const auto slot = slotToRaise(trial.player(), tank)) {
                      const MountedSoul soul = soulsOf(trial.player(), tank)[*slot];
                      trial.pay({{fragmentsToRaise(tables(), soul), AwardType::SoulFragment}});
                      trial.player().edit<WarSouls>().mounted[tank][*slot] =
                          nextSoul(tables(), *slot, soul);
                    }
                  });
  }
}
const Advice advice{ModuleType::WarSoul, advise};

bool waits(TankId tank) {
  return isFielded(tank) && (canMountBetter(tank) || slotToRaise(tank));
}
const RedDotRule soulsWait{"mv_soul", [] { return std::ranges::any_of(fieldedTanks(), waits); }};

constexpr int kHelp = 42;
constexpr float kButtons = -290;  // y of the buttons

std::string gainOf(const MountedSoul& soul) {
  return gainText(kindOf(soul.kind).type, amountOf(soul));
}

// Small percentages stay the same for several levels: then it says which one adds to them.
Fact nextGain(const MountedSoul& soul, const MountedSoul& next, size_t slot) {
  if (soul.kind == 0 || amountOf(next) != amountOf(soul)) {
    return {"下一级", gainOf(next), ink::kGreen};
  }
  MountedSoul later = next;
  while (later.kind != 0 && amountOf(later) == amountOf(soul)) {
    later = nextSoul(tables(), slot, later);
  }
  if (later.kind == 0) return {"下一级", "不变"};
  const std::string when = later.kind == soul.kind ? std::to_string(later.level) + "级" : "进化后";
  return {"下一级", "不变，" + when + "+" + amountText(kindOf(later.kind).type, amountOf(later))};
}

}  // namespace

SoulView::SoulView() : FigureView("Resources/soul/title.png", "Resources/soul/bg.jpg") {
  figure().find("blueBtn").setPosition({0, kButtons});
  figure().find("redBtn").setPosition({170, kButtons});
  auto& dissolve = figure().make<StandardButton>(StandardButton::Skin::Blue, "分解",
                                                 [] { openView<SoulDialog>(); });
  dissolve.setName("dissolveBtn");
  dissolve.setPosition({-170, kButtons});
  offerHelp(kHelp);
  const auto showAll = [this] {
    showTanks(
        allTanks(), [this](TankId) { showTank(); }, waits,
        [](TankId tank) { return isFielded(tank) && slotToRaise(tank); });
    showStore();
  };
  changed_ = user().onChange(showAll);
  showAll();
}

void SoulView::showTank() {
  if (std::exchange(shown_, tank()) != tank()) slot_ = slotToRaise(tank()).value_or(0);
  const Player& player = user().player();
  showTankAsFigure();
  auto& best = blueButton(figure(), "一键装配", [this] { mountBest(); });
  best.setEnabled(canMountBetter(tank()), "没有更好的军魂可以装配");
  best.setRedDot(isFielded(tank()) && canMountBetter(tank()));
  const SoulSlots souls = soulsOf(player, tank());
  std::vector<Slot> slots;
  for (size_t slot = 0; slot < souls.size(); ++slot) {
    const bool open = player.get<Commander>().level >= openLevelOfSlot(slot);
    const bool filled = souls[slot].kind != 0;
    slots.push_back({.picture = filled ? soulPicture(souls[slot].kind)
                                : open ? ""
                                       : "Resources/soul/locked.png",
                     .line = filled ? std::to_string(souls[slot].level) + "级"
                             : open ? nameOf(AttributeType(slot + 1))
                                    : std::to_string(openLevelOfSlot(slot)) + "级",
                     .click = [this, slot] {
                       slot_ = slot;
                       showSlot();
                     }});
  }
  showSlots(slots);
  showSlot();
}

// What the chosen slot holds, what the next step brings, and only then its price.
void SoulView::showSlot() {
  mark(slot_);
  const MountedSoul soul = soulsOf(user().player(), tank())[slot_];
  const MountedSoul next = nextSoul(tables(), slot_, soul);
  std::vector<Fact> facts;
  if (soul.kind != 0) {
    const SoulKind& kind = kindOf(soul.kind);
    facts.push_back({kind.name, std::to_string(soul.level) + "级", colorOf(kind.quality)});
    facts.push_back({"当前", gainOf(soul)});
  } else {
    facts.push_back({"空槽位", "凝聚军魂", ink::kGold});
  }
  const int level = openLevelOfSlot(slot_);
  const bool isOpen = user().commander().level >= level;
  auto& raise = figure().find("redBtn").find<Button>("Button_1");
  raise.setEnabled(isOpen && next.kind != 0, wordsOf(isOpen ? soulAtItsTop : soulSlotClosed));
  setRedDot(raise, canRaise(tank(), slot_));
  if (!isOpen) {
    facts.push_back({"指挥官", std::to_string(level) + "级开启", ink::kRed});
  } else if (next.kind == 0) {
    facts.push_back({"已达最高等级", "", ink::kGold});
  } else {
    const int64_t price = fragmentsToRaise(tables(), soul);
    const int64_t held = user().amount(AwardType::SoulFragment);
    facts.push_back(nextGain(soul, next, slot_));
    facts.push_back({"消耗碎片", std::to_string(price), held < price ? ink::kRed : ink::kWhite});
    facts.push_back({"拥有碎片", shortNumber(held), ink::kGold});
  }
  showInfo("军魂", facts);
}

void SoulView::showStore() {
  std::vector<int> souls;
  for (const auto& [soul, count] : user().get<WarSouls>().souls) {
    if (count > 0) souls.push_back(soul);
  }
  std::ranges::stable_sort(souls, std::greater{}, [](int soul) { return kindOf(soul).quality; });
  std::vector<StoreList::Thing> things;
  for (const int soul : souls) {
    const SoulKind& kind = kindOf(soul);
    things.push_back(
        {soulPicture(soul), kind.name,
         gainOf({soul, 1}) + " x" + std::to_string(user().get<WarSouls>().souls.at(soul)),
         colorOf(kind.quality), [this, soul] {
           if (request_) return;
           request_ =
               requests().send("soul.mount", {{"tank", tank()}, {"soul", soul}}, tellMounted);
         }});
  }
  store_.show(std::move(things));
}

void SoulView::raise() {
  if (request_ || tank() == TankId{}) return;
  request_ = requests().send(
      "soul.raise", {{"tank", tank()}, {"slot", slot_}},
      [this](const Reply&) { toast(gainOf(soulsOf(user().player(), tank())[slot_])); });
}

void SoulView::mountBest() {
  if (request_ || tank() == TankId{}) return;
  request_ = requests().send("soul.mount_best", {{"tank", tank()}}, tellMounted);
}
