#include "view/storage/ChoiceAwardCell.h"

#include "view/common/AwardItem.h"

ChoiceAwardCell::ChoiceAwardCell(const AwardEntry& award, std::function<void()> choose)
    : BaseItem("view/storage/ChoiceAwardCell") {
  auto& item = make<AwardItem>(award, true);
  item.setPosition({88, 60});  // so that the mark lies over its corner
  item.setZ(-1);
  item.onClick(std::move(choose));
}
