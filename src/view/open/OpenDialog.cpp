#include "view/open/OpenDialog.h"

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "rules/Unlocks.h"
#include "view/Entrance.h"
#include "view/open/ItemCell.h"
#include "view/style/Type.h"
#include "widget/ViewStack.h"

namespace {
const Entrance entrance{ModuleType::FeaturesToCome, [] { openView<OpenDialog>(); }};
}

OpenDialog::OpenDialog() : BaseDialog("view/open/OpenDialog") {
  Node& board = find("bg");
  auto& title = board.make<Text>("即将开启");
  title.setStyle(type::heading(ink::kGold));
  title.setPosition({board.size().width / 2, board.size().height - 44});
  auto& ground = board.make<Panel>();  // taps on the board don't close it
  ground.setSize(board.size());
  ground.setTouchable(true);
  ground.setZ(-1);
  find<Widget>("close").onClick([this] { close(); });
  closeOutside();

  Node& area = find("tv_Bg");
  auto& list = area.make<ScrollView>();
  list.setName("list");
  list.setSize(area.size());
  const auto coming = unlocksToCome(tables(), user().commander().level);
  const float height = area.size().height / 2;  // height of a row
  list.setInnerSize({area.size().width, height * float(coming.size())});
  float top = list.innerSize().height;
  for (const Unlock* unlock : coming) {
    list.content().make<ItemCell>(*unlock).setPosition({0, top -= height});
  }
}
