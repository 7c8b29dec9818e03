#include "view/mine/OilList.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/mine/Mine.h"
#include "view/common/followTime.h"

OilList::OilList()
    : BaseItem("view/mine/OilList"),
      following_(followTime([this] { show(); }, [this] { show(); })) {
  show();
}

void OilList::show() {
  const Mine& mine = user().get<Mine>();
  const Time now = user().now();
  const int left = drumsLeft(mine, now);
  for (int drum = 1; drum <= fullDrums; ++drum) {
    constexpr Color empty{60, 60, 60}, full{};
    find("oil_" + std::to_string(drum)).setColor(drum <= left ? full : empty);
  }
  // Spelled this way in the design, which the layout follows.
  auto& remaining = find<Text>("remianTime");
  const auto next = nextDrum(mine, now);
  remaining.setText(next ? std::to_string((*next - now) / minutes(1)) + "分" +
                               std::to_string((*next - now) % minutes(1)) + "秒"
                         : "油料充足");
}
