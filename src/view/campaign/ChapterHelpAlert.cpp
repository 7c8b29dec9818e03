#include "view/campaign/ChapterHelpAlert.h"

#include "engine/Layout.h"
#include "view/Alert.h"
#include "widget/ViewStack.h"

void showCampaignRules() {
  auto rules = createLayout("view/campaign/ChapterHelpAlert").root;
  Node& text = rules->find("Text_6");
  const Size size = text.size();
  text.setPosition({0, size.height / 2});  // hangs from the layout's origin
  openView<Alert>(
      Alert::Question{.title = "战役规则", .content = std::move(rules), .contentSize = size});
}
