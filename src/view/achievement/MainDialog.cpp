#include "view/achievement/MainDialog.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/garage/TankSet.h"
#include "view/Entrance.h"
#include "view/achievement/AchievementView.h"
#include "view/achievement/PictureView.h"
#include "view/common/HelpDialog.h"
#include "widget/Amount.h"
#include "widget/ViewStack.h"

namespace {

const Entrance achievement{ModuleType::Achievement, [] { openView<AchievementDialog>(); }};

const RedDotRule aSetCanRise{
    "mv_achievement", [] {
      return std::ranges::any_of(tables().of<TankSet>(), [](const TankSet& set) {
        return !whyNotRaiseSet(tables(), user().player(), set.id, user().now());
      });
    }};

const Advice setsToRaise{
    ModuleType::Achievement, [](Advisor& advisor) {
      const TankSet* set = setToRaise();
      if (!set) return;
      const bool isActive = starOf(user().player(), set->id) > 0;
      advisor.offer({.name = "坦克成就",
                     .line = "成就“" + set->name + "”" + (isActive ? "可以提升品质" : "可以激活")},
                    [set](Trial& trial) { raiseSet(trial, *set); });
    }};

constexpr int kHelp = 6;

// What of the pages is seen. Their touch strips reach further.
Panel& pageArea(Node& canvas) {
  auto& area = canvas.make<Panel>();
  area.setName("pages");
  area.setPosition({97, 96});
  area.setSize({888, 440});
  area.setClipping(true);
  return area;
}

}  // namespace

AchievementDialog::AchievementDialog()
    : BaseDialog("view/achievement/MainDialog"), pages_(pageArea(find("panel"))) {
  find<Button>("helpBtn").onClick([] { openHelp(kHelp); });
  useFrame(1, "Resources/achievement/title.png");
  closeOutside();
  pages_.add([] { return std::make_unique<AchievementView>(); });
  pages_.add([] { return std::make_unique<PictureView>(); });
  Node& tabs = find("panel").make<Node>("tabs");
  tabs.setPosition({108, 540});
  pages_.tabs().makeRow(tabs, TabButton::Width::Medium, {"坦克成就", "战车图鉴"});
  pages_.tabs().select(0);
  changed_ = user().onChange([this] { showIron(); });
  showIron();
}

void AchievementDialog::showIron() {
  showWhole(find<Text>("purpleIron"), user().amount(AwardType::PurpleIron), 94);
  showWhole(find<Text>("orangeIron"), user().amount(AwardType::OrangeIron), 94);
}
