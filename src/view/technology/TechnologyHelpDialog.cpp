/*
 * Offers three ways to get technology books, one behind each button. `moreBooks` ties a shortage
 * of them to this dialog, so a command refused for that reason can lead here.
 */
#include "view/technology/TechnologyHelpDialog.h"

#include "command/RefusalCommand.h"
#include "engine/Sprite.h"
#include "rules/Commander.h"
#include "view/Entrance.h"
#include "view/arena/ArenaView.h"
#include "view/common/TouchArea.h"
#include "view/scene/MainScene.h"
#include "widget/ViewStack.h"

namespace {
const WayOut moreBooks{shortOf(AwardType::TechBook), [] { openView<TechnologyHelpDialog>(); }};
}

TechnologyHelpDialog::TechnologyHelpDialog() : BaseDialog("view/technology/TechnologyHelpDialog") {
  find<Widget>("btn1").onClick([] { goToModule(ModuleType::ClassicBattle); });
  find<Widget>("btn2").onClick([] { goToModule(ModuleType::Recruitment); });
  // This way ends in a shop and not in the module itself, so the arena's entry condition is asked
  // here first. If it fails, the player stays where he is.
  find<Widget>("btn3").onClick([] {
    if (mayEnter(ModuleType::Arena)) goHome(openPrestigeShop);
  });
  for (const char* source : {"btn1", "btn2", "btn3"})
    addTouchArea(find<Widget>(source), {-6, -16, 436, 74});  // with the words beside it
  auto& room = find("container").make<Panel>();              // between the rows and the frame
  room.setAnchor({0.5f, 0.5f});
  room.setSize({470, 230});
  useFrame(6, "Resources/technology/books_title.png");
  closeOutside();
}
