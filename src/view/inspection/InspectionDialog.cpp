#include "view/inspection/InspectionDialog.h"

#include "command/AwardCommand.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/daily/Inspection.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Inspection, [] { openView<InspectionDialog>(); }, nullptr,
                        [] { return inspectionsLeft(user().player(), user().now()); }};

}  // namespace

InspectionDialog::InspectionDialog() : BaseDialog("view/inspection/InspectionDialog") {
  const char* const prices[] = {"Text_1_0", "Text_1_0_1", "Text_1_0_2", "Text_1_0_3"};
  const char* const gains[] = {"Text_1_0_0", "Text_1_0_0_0", "Text_1_0_0_1", "Text_1_0_0_2"};
  for (size_t troop = 0; troop < troopOffers.size(); ++troop) {
    find<Text>(prices[troop]).setText(shortNumber(troopOffers[troop].price.num));
    find<Text>(gains[troop]).setText(shortNumber(troopOffers[troop].gain.num));
    find<Button>("inspectBtn" + std::to_string(troop + 1)).onClick([this, troop] {
      request_ = requests().send("inspection.inspect", {{"troop", troop}},
                                 [](const Reply& reply) { toastAwards(reply.awards()); });
    });
  }
  // Between "消耗" or "获得" and an amount.
  for (const char* icon : {"ZJM_2_18", "SD_3_17", "SD_2_16", "SD_1_14", "SD_1_15"}) {
    find(icon).setScale(0.38f);
  }
  // Beside those words.
  for (const char* troop : {"JY_5_5", "JY_6_6", "JY_7_7", "JY_8_8"}) {
    find(troop).setScale(0.88f);
    find(troop).setPosition({63, 142});
  }
  auto& hint = find("infoContainer").make<Text>("每支部队每天可检阅一次", 20);
  hint.setPosition({52, -35.5f});  // on the strip below it
  // Else that strip would lie across the officer's face.
  find("JY_10_3").setScale(0.84f);
  find("JY_10_3").setPosition({-357.5f, 68});
  useFrame(1, "Resources/inspection/title.png");
  changed_ = user().onChange([this] { show(); });
  show();
}

void InspectionDialog::show() {
  for (size_t troop = 0; troop < troopOffers.size(); ++troop) {
    const std::string number = std::to_string(troop + 1);
    const bool done = isInspected(user().player(), troop, user().now());
    find("inspectBtn" + number).setVisible(!done);
    find("done" + number).setVisible(done);
  }
}
