#include "view/storage/PropUseDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "view/common/ItemContentView.h"
#include "view/storage/ChoiceAwardDialog.h"
#include "widget/ViewStack.h"

namespace {

// Boxes are opened all at once; energy would go to waste, and a choice holds for all of them.
int64_t usualQuantity(const ItemModel& item) {
  const bool isEnergy = std::any_of(item.awards.begin(), item.awards.end(), [](const auto& award) {
    return award.type == AwardType::Energy;
  });
  return isEnergy || item.effect == ItemEffect::Choice ? 1 : mostToUse(user().player(), item);
}

}  // namespace

PropUseDialog::PropUseDialog(const ItemModel& item)
    : QuantityDialog("view/storage/PropUseDialog", mostToUse(user().player(), item)), item_(item) {
  find<Text>("name").setText(item.name);
  find<Text>("haveNum").setText(
      std::to_string(amountOf(user().player(), AwardType::Item, int(item.id), 0)));
  find<Button>("sureBtn").onClick([this] {
    AwardList choice = choiceOf(tables(), item_);
    if (choice.empty()) return use(-1);
    for (AwardEntry& award : choice) award.num *= quantity();
    openView<ChoiceAwardDialog>(choice, [this](int chosen) { use(chosen); });
  });
  letType();
  choose(usualQuantity(item));
}

// The design has no place for it: the buttons make room.
void PropUseDialog::showQuantity() {
  Node& panel = find("panel");
  if (content_) content_->remove();
  auto& content = panel.make<ItemContentView>(item_, panel.size().width, quantity());
  content_ = &content;
  constexpr float top = 160, gap = 40;
  content.setPosition({panel.size().width / 2, top});
  for (const char* button : {"sureBtn", "cancelBtn"}) {
    Node& node = find(button);
    node.setPosition({node.position().x, top - content.height() - gap});
  }
}

void PropUseDialog::use(int choice) {
  request_ =
      requests().send("item.use", {{"item", item_.id}, {"count", quantity()}, {"choice", choice}},
                      [this](const Reply& reply) {
                        const AwardList awards = reply.awards();
                        close();
                        showAwards(awards);
                      });
}
