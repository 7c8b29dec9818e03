#include "view/common/ItemContentView.h"

#include <algorithm>

#include "engine/Text.h"
#include "manager/Game.h"
#include "view/common/AwardItem.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

namespace {

constexpr float kScale = 0.56f, kStep = 72, kHeading = 30;

}  // namespace

ItemContentView::ItemContentView(const ItemModel& item, float width, int64_t count)
    : Node("content"), inRow_(size_t(width / kStep)) {
  ItemContent content = contentOf(tables(), item);
  for (AwardEntry& award : content.certain) award.num *= count;
  add("打开可获得", content.certain);
  AwardList oneOf = content.oneOf;
  const bool drawnAmount = content.most > 0;
  for (AwardEntry& award : oneOf) {
    if (award.num == 0) award.num = content.most;
  }
  const std::string amount =
      drawnAmount ? std::to_string(content.least) + "至" + std::to_string(content.most) + "个" : "";
  const std::string each = count > 1 ? "每个" : "";  // luck decides anew for each
  if (item.effect == ItemEffect::Choice) {
    for (AwardEntry& award : oneOf) award.num *= count;
    add("可自选其中一种", oneOf);
  } else if (oneOf.size() == 1) {
    add(each + "随机获得" + amount, oneOf);
  } else {
    add(each + "随机获得其中一种" + amount, oneOf);
  }
}

void ItemContentView::add(const std::string& heading, const AwardList& awards) {
  if (awards.empty()) return;
  auto& text = make<Text>();
  text.setStyle(type::small(ink::kQuiet));
  text.setText(heading);
  text.setPosition({0, -height_ - kHeading / 2});
  height_ += kHeading;
  for (size_t i = 0; i < awards.size(); ++i) {
    const size_t inRow = std::min(inRow_, awards.size() - i / inRow_ * inRow_);
    auto& item = make<AwardItem>(awards[i]);
    item.setScale(kScale);
    item.keepCountLarge(kScale);
    item.setPosition({(float(i % inRow_) - float(inRow - 1) / 2) * kStep,
                      -height_ - float(i / inRow_) * kStep - kStep / 2});
  }
  height_ += float((awards.size() + inRow_ - 1) / inRow_) * kStep;
}
