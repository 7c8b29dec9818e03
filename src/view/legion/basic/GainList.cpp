#include "view/legion/basic/GainList.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "rules/Texts.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/template/ListRow.h"

namespace {

int64_t sumOf(const LegionGain& gain, AwardType type) {
  int64_t sum = 0;
  for (const AwardEntry& award : gain.awards) {
    if (award.type == type) sum += lookOf(award).count;
  }
  return sum;
}

ListRow::Content contentOf(const LegionGain& gain) {
  ListRow::Content content{.name = gain.title,
                           .line = momentText(gain.time, user().now()) + "发放"};
  const int64_t contribution = sumOf(gain, AwardType::Contribution);
  const int64_t silver = sumOf(gain, AwardType::Silver);
  if (contribution && silver) {  // a mobilisation has words of its own
    constexpr int kMobilisationGain = 52001;
    content.line = clientText(tables(), kMobilisationGain, {contribution, silver}).substr(1);
  } else {
    content.awards = gain.awards;
  }
  return content;
}

}  // namespace

GainList::GainList()
    : ListDialog("Resources/legion/title_gains.png", [](int row) {
        const auto& gains = membership().gains;
        return std::make_unique<ListRow>(contentOf(gains[gains.size() - 1 - size_t(row)]));
      }) {
  useMaterial(Material::Canvas);
  redButton(foot("离开军团也不会失去这些收益"), "全部领取", [this] {
    request_ = requests().send("legion.collect", {}, [this](const Reply& reply) {
      close();
      showAwards(reply.awards());
    });
  });
  const auto show = [this] { showRows(int(membership().gains.size())); };
  changed_ = user().onChange(show);
  show();
}
