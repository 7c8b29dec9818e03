#include "view/storage/ChoiceAwardDialog.h"

#include <algorithm>

#include "engine/ScrollView.h"
#include "view/common/AwardItem.h"
#include "view/storage/ChoiceAwardCell.h"

namespace {

constexpr float kStep = 176;

}  // namespace

ChoiceAwardDialog::ChoiceAwardDialog(const AwardList& offered,
                                     std::function<void(int chosen)> choose)
    : BaseDialog("view/storage/ChoiceAwardDialog") {
  Node& area = find("Image_9");
  auto& list = area.make<ScrollView>();
  list.setSize(area.size());
  list.setDirection(ScrollView::Direction::Horizontal);
  const float width = float(offered.size()) * kStep;
  list.setInnerSize({width, area.size().height});
  const float left = std::max(0.f, (area.size().width - width) / 2);
  for (size_t i = 0; i < offered.size(); ++i) {
    auto& cell = list.content().make<ChoiceAwardCell>(offered[i], [this, i] { mark(i); });
    cell.setName("award" + std::to_string(i + 1));
    cell.setPosition({left + float(i) * kStep, 60});
    marks_.push_back(&cell.find("Receive"));
  }
  find<Button>("Btn_close").onClick([this] { close(); });
  find<Button>("Btn_sure").onClick([this, choose = std::move(choose)] {
    const auto confirm = forOpener([choose, chosen = int(chosen_)] { choose(chosen); });
    close();
    confirm();
  });
  mark(0);
}

void ChoiceAwardDialog::mark(size_t chosen) {
  chosen_ = chosen;
  for (size_t i = 0; i < marks_.size(); ++i) marks_[i]->setVisible(i == chosen);
}
