#include "view/vip/VipProgress.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Recharge.h"
#include "rules/Vip.h"
#include "view/Entrance.h"
#include "widget/ViewStack.h"

void openOrReturn(BaseView& from, std::string_view name, ModuleType module) {
  const BaseView* opener = views().below(from);
  if (opener && opener->name() == name)
    from.close();
  else
    openModule(module);
}

void showVipProgress(Node& layout, std::string_view barPrefix) {
  const int64_t recharged = user().get<Recharges>().diamonds;
  const auto& level = tables().of<VipLevel>().at(user().commander().vip);
  const VipLevel* next = nextVipLevel(tables(), level.id);
  auto& line = layout.find<Text>("next_vip");
  auto& needed = layout.find<Text>("need_diamond");
  layout.find("diamond_icon").setVisible(next);
  needed.setVisible(next);
  layout.find("progressBarBg").setVisible(next);
  if (!next) return line.setText("您已达到最高VIP等级");

  line.setText("升级到VIP" + std::to_string(next->id) + "还需充");
  needed.setText(std::to_string(next->recharged - recharged));
  const int64_t have = recharged - level.recharged, all = next->recharged - level.recharged;
  layout.find<Text>("rechargeLabel")
      .setText(std::string(barPrefix) + std::to_string(have) + "/" + std::to_string(all));
  layout.find<LoadingBar>("rechargeBar").setPercent(float(have) * 100 / float(all));
}
