#include "view/arena/AwardPreviewDialog.h"

#include <algorithm>
#include <limits>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Texts.h"
#include "rules/contest/Arena.h"
#include "utils/AwardUtils.h"
#include "view/arena/ArenaCell.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

namespace {

constexpr int kBest = 4024, kWhen = 4025;
constexpr Size kAwardRow{735, 46};
constexpr Rect kList{-270, -60, 740, 368};  // below the title, which stands above the panel

bool isOwn(const RankBandAward& band) {
  const int64_t place = user().get<Arena>().place;
  return place >= band.first && place <= band.last;
}

std::string labelOf(const RankBandAward& band) {
  const std::string first = std::to_string(band.first);
  if (band.last == std::numeric_limits<int64_t>::max()) return "第" + first + "名以后：";
  if (band.first == band.last) return "第" + first + "名：";
  return "第" + first + "-" + std::to_string(band.last) + "名：";
}

class AwardPreviewCell : public BaseItem {
 public:
  explicit AwardPreviewCell(const RankBandAward& band) : BaseItem("view/arena/AwardPreviewCell") {
    auto& label = find<Text>("rank");
    label.setText(labelOf(band));
    label.setMaxWidth(210);
    if (isOwn(band)) label.setTextColor(ink::kGreen);
    for (size_t i = 0; i < 3; ++i) {
      const AwardEntry& award = band.award.at(i);
      const std::string number = std::to_string(i + 1);
      find<Text>("num" + number).setText(std::to_string(award.num));
      find<Sprite>("icon" + number).setPicture(coinPicture(award.type));
    }
  }
};

}  // namespace

AwardPreviewDialog::AwardPreviewDialog()
    : BaseDialog("view/arena/AwardPreviewDialog"),
      bands_(tables().of<RankBandAward>("arena_daily_award").rows()),
      list_(find("panel"), kList, {.size = kAwardRow},
            [this](int row) { return std::make_unique<AwardPreviewCell>(bands_[size_t(row)]); }) {
  useFrame(5);
  useCloseControl();
  const int64_t best = user().get<Arena>().best;
  auto& foot = find("panel").make<Text>(clientText(tables(), kBest) +
                                            clientText(tables(), kArenaPlace, {best}) + "  " +
                                            clientText(tables(), kWhen),
                                        22);
  foot.setStyle(type::text(ink::kGold));
  foot.setPosition({100, -84});
  list_.show(int(bands_.size()));
  const auto own = std::ranges::find_if(bands_, isOwn);
  if (own != bands_.end()) list_.scrollTo(int(own - bands_.begin()));
}
