#include "view/mine/PlunderLogDialog.h"

#include "manager/Game.h"
#include "model/MessageModel.h"
#include "rules/mine/Mine.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/mine/PlunderLogCell.h"

PlunderLogDialog::PlunderLogDialog()
    : ListDialog(
          "Resources/mine/title_log.png",
          [this](int row) {
            const RaidNews& raid = user().get<MineNews>().raids.at(size_t(row));
            std::function<void()> revenge;
            if (offersRevenge(raid)) revenge = [] { goToModule(ModuleType::Plunder); };
            return std::make_unique<PlunderLogCell>(
                raid, user().now(), [this, fight = raid.fight] { request_ = watchFight(fight); },
                std::move(revenge));
          },
          PlunderLogCell::height),
      changed_(user().onChange([this] { showRows(int(user().get<MineNews>().raids.size())); })) {
  useMaterial(Material::Card);
  note("最近的掠夺与防守");
  showRows(int(user().get<MineNews>().raids.size()), "还没有掠夺记录");
}
