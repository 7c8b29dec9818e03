#include "view/mine/PlunderLogDialog.h"

#include "manager/Game.h"
#include "rules/mine/Mine.h"
#include "view/battle/showFight.h"
#include "view/mine/PlunderLogCell.h"

PlunderLogDialog::PlunderLogDialog()
    : ListDialog(
          "Resources/mine/title_log.png",
          [this](int row) {
            const RaidNews& raid = user().get<MineNews>().raids.at(size_t(row));
            auto cell = std::make_unique<PlunderLogCell>(
                raid, user().now(), [this, fight = raid.fight] { request_ = watchFight(fight); });
            return cell;
          },
          PlunderLogCell::height),
      changed_(user().onChange([this] { showRows(int(user().get<MineNews>().raids.size())); })) {
  useMaterial(Material::Card);
  note("最近的掠夺与防守");
  showRows(int(user().get<MineNews>().raids.size()), "还没有掠夺记录");
}
