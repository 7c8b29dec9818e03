#include "view/soul/SoulDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/template/ListRow.h"
#include "widget/Toast.h"

namespace {

int64_t fragmentsFor(const SoulCounts& souls) {
  int64_t sum = 0;
  for (const auto& [soul, count] : souls) {
    sum += count * ::fragmentsFor(tables(), tables().of<SoulKind>().at(soul));
  }
  return sum;
}

}  // namespace

SoulDialog::SoulDialog()
    : ListDialog("Resources/soul/dissolve.png", [this](int row) { return rowOf(row); }) {
  changed_ = user().onChange([this] { showAll(); });
  showAll();
}

void SoulDialog::showAll() {
  souls_.clear();
  for (const auto& [soul, count] : user().get<WarSouls>().souls) souls_.push_back(soul);
  std::ranges::stable_sort(souls_, {},
                           [](int soul) { return tables().of<SoulKind>().at(soul).quality; });
  redButton(foot("拥有碎片 " + shortNumber(user().amount(AwardType::SoulFragment))), "分解多余",
            [this] { dissolveSpare(); })
      .setEnabled(!spareSouls(tables(), user().player()).empty(),
                  souls_.empty() ? "没有备用军魂" : "上阵战车都用得上，没有多余的军魂");
  showRows(int(souls_.size()), "没有备用军魂", ModuleType::SoulRoad);
}

std::unique_ptr<Node> SoulDialog::rowOf(int row) {
  const int soul = souls_[size_t(row)];
  const SoulKind& kind = tables().of<SoulKind>().at(soul);
  auto item = std::make_unique<ListRow>(ListRow::Content{
      .icon = soulPicture(soul),
      .name = kind.name + " x" + std::to_string(user().get<WarSouls>().souls.at(soul)),
      .line = gainText(kind.type, kind.amount),
      .value = "碎片+" + std::to_string(fragmentsFor({{soul, 1}})),
      .detail = "每个"});
  const int level = openLevelOfSlot(slotOf(kind));
  redButton(*item, "分解", [this, soul, level] {
    if (spareSouls(tables(), user().player()).contains(soul)) return dissolve({{soul, 1}});
    const std::string use = user().commander().level < level
                                ? "指挥官" + std::to_string(level) + "级时，上阵战车能用上这个军魂"
                                : "上阵战车还能用上这个军魂";
    confirm(use + "，确定要分解吗？", [this, soul] { dissolve({{soul, 1}}); });
  });
  return item;
}

void SoulDialog::dissolveSpare() {
  const SoulCounts spare = spareSouls(tables(), user().player());
  int64_t count = 0;
  for (const auto& [soul, more] : spare) count += more;
  const int best =
      *std::find_if(souls_.rbegin(), souls_.rend(), [&](int soul) { return spare.contains(soul); });
  confirm("分解上阵战车用不上的" + tables().of<SoulKind>().at(best).name +
              (count > 1 ? "等" + std::to_string(count) + "个军魂" : "") + "，获得" +
              std::to_string(fragmentsFor(spare)) + "军魂碎片？",
          [this, spare] { dissolve(spare); });
}

void SoulDialog::dissolve(const SoulCounts& souls) {
  if (request_) return;
  request_ = requests().send("soul.dissolve", {{"souls", souls}},
                             [](const Reply& reply) { showAwards(reply.awards()); });
}
