#include "view/resolve/RewardDialog.h"

#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "view/common/AwardItem.h"
#include "view/style/Type.h"

namespace {
constexpr float kItem = 140, kMargin = 8;
constexpr float kLoss = -86;  // its top, below the buttons
}  // namespace

RewardDialog::RewardDialog(const AwardList& yield, const std::string& loss,
                           std::function<void()> confirmed)
    : BaseDialog("view/resolve/RewardDialog") {
  Node& body = find("Image_1");
  auto& list = body.make<ScrollView>();
  list.setDirection(ScrollView::Direction::Horizontal);
  list.setBounce(true);
  list.setPosition({kMargin, kMargin});
  list.setSize({body.size().width - 2 * kMargin, body.size().height - 2 * kMargin});
  list.setInnerSize({kItem * float(yield.size()), list.size().height});
  const float left = (list.innerSize().width - kItem * float(yield.size())) / 2;
  for (size_t i = 0; i < yield.size(); ++i) {
    auto& item = list.content().make<AwardItem>(yield[i], true);
    item.setPosition(
        {left + kItem * (float(i) + 0.5f), (list.size().height + AwardItem::nameHeight) / 2});
  }
  auto& warning = body.make<Text>(loss);
  warning.setName("loss");
  warning.setStyle(type::small(ink::kRed));
  warning.setAlign(Align::Center, Align::Start);
  warning.setAnchor({0.5f, 1});
  warning.setPosition({body.size().width / 2, kLoss});
  warning.setMaxWidth(body.size().width);
  useFrame(5);
  find<Button>("Btn_cancel").onClick([this] { close(); });
  find<Button>("Btn_verify").onClick([this, confirmed = forOpener(std::move(confirmed))] {
    close();
    confirmed();
  });
}
