#include "view/campaign/HowToPlayDialog.h"

#include "manager/Game.h"
#include "view/battle/showFight.h"
#include "view/campaign/HowToPlayItem.h"
#include "widget/ViewStack.h"

namespace {

// From the title bar down to the close button.
constexpr Rect kWalkthroughs{-74.5f, -364, HowToPlayItem::size.width, 346};

}  // namespace

HowToPlayDialog::HowToPlayDialog(const Checkpoint& checkpoint)
    : BaseDialog("view/campaign/HowToPlayDialog"), list_(find("biaotidi_1").make<ScrollView>()) {
  list_.setName("list");
  list_.setPosition({kWalkthroughs.x, kWalkthroughs.y});
  list_.setSize({kWalkthroughs.width, kWalkthroughs.height});
  find<Button>("closeBtn").onClick([this] { close(); });
  useFrame(5);
  closeOutside();
  request_ = requests().send("campaign.walkthroughs", {{"checkpoint", checkpoint.id}},
                             [this](const Reply& reply) { show(reply); });
}

void HowToPlayDialog::show(const Reply& reply) {
  const auto walkthroughs = reply.get<std::vector<Walkthrough>>("walkthroughs");
  const float height =
      std::max(kWalkthroughs.height, HowToPlayItem::size.height * float(walkthroughs.size()));
  list_.setInnerSize({kWalkthroughs.width, height});
  float bottom = height;
  for (const Walkthrough& walkthrough : walkthroughs) {
    bottom -= HowToPlayItem::size.height;
    auto& row = list_.content().make<HowToPlayItem>(
        walkthrough, [this, fight = walkthrough.fight] { watch(fight); });
    row.setPosition({0, bottom});
  }
  if (walkthroughs.empty()) {
    auto& none = list_.content().make<Text>("还没有指挥官通关，等您来拿下首胜！", 22);
    none.setName("noneTxt");
    none.setPosition({kWalkthroughs.width / 2, height / 2});
  }
}

void HowToPlayDialog::watch(int64_t fight) {
  request_ = watchFight(fight);
}
