#include "view/campaign/CheckpointAwardDialog.h"

#include "manager/Game.h"
#include "rules/campaign/Campaign.h"
#include "view/common/AwardItem.h"
#include "view/template/Parts.h"

CheckpointAwardDialog::CheckpointAwardDialog(const Checkpoint& checkpoint)
    : BaseDialog("view/campaign/CheckpointAwardDialog") {
  struct Part {
    const AwardList& awards;
    std::string when;
  };
  const bool cleared = isCleared(user().get<CampaignProgress>(), checkpoint.id);
  std::vector<Part> parts{{checkpoint.firstAward, cleared ? "首次通关 已领取" : "首次通关"},
                          {checkpoint.award, "每次胜利"}};
  if (checkpoint.drop) {
    const int percent = checkpoint.drop->chance / 10;
    parts.push_back({checkpoint.drop->award,
                     percent == 100 ? "每次掉落" : "掉落几率 " + std::to_string(percent) + "%"});
  }

  constexpr float middle = 220.5f, step = 190;
  Node& list = find("itemList");
  float x = middle - step * float(parts.size() - 1) / 2;
  for (const Part& part : parts) {
    auto& item = list.make<AwardItem>(part.awards.front(), true);
    item.setPosition({x, 0});
    auto& when = list.make<Text>(part.when, 22);
    when.setTextColor(ink::kGold);
    when.setPosition({x, 85});
    if (&part.awards == &checkpoint.firstAward && cleared) item.setColor({120, 120, 120});
    x += step;
  }
  useFrame(6, "Resources/campaign/jiangliyulan.png");
  closeOutside();
}
