#include <algorithm>

#include "engine/Text.h"
#include "manager/Game.h"
#include "model/StrongModel.h"
#include "rules/campaign/Campaign.h"
#include "rules/garage/Odds.h"
#include "rules/garage/TankStrength.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kGap = 24;

// "How do I grow stronger?", answered from what this player has.
class StrongDialog : public ListDialog {
 public:
  StrongDialog()
      : ListDialog("Resources/strong/title.png",
                   [this](int row) { return rowOf(ways_[size_t(row)]); }) {
    show();
  }
  void resumed() override { show(); }

 private:
  void show() {
    const Checkpoint* next = nextBattle();
    const Formation enemy = next ? enemyOf(*next) : Formation{};
    ways_ = improvements({}, next ? &enemy : nullptr);
    const Formation own = formationOf(tables(), user().player());
    const auto filling = std::ranges::find_if(
        ways_, [](auto& way) { return way.module == ModuleType::Formation && way.after; });
    if (!next || oddsOf(tables(), own, enemy) >= goodOdds) {
      foot("目前没有打不过的战役");
    } else if (filling == ways_.end()) {
      foot(lineOf(*next, own));
    } else {
      foot(filling->name + "后，" + lineOf(*next, *filling->after));
    }
    showRows(int(ways_.size()));
  }

  static std::string lineOf(const Checkpoint& battle, const Formation& own) {
    const int64_t missing = powerMissing(own, enemyOf(battle));
    if (missing == 0) return "战役" + battle.number() + "多半能赢";
    const std::string gap = "还差战力约" + shortNumber(missing);
    const std::string chance = chanceText(own, enemyOf(battle));
    return chance.empty() ? "要打赢战役" + battle.number() + "，" + gap
                          : "战役" + battle.number() + chance + "，到" +
                                std::to_string(int(goodOdds)) + "%" + gap;
  }

  static std::unique_ptr<Node> rowOf(const Improvement& way) {
    auto row = std::make_unique<ListRow>(
        ListRow::Content{.icon = pictureOfWay(way.module), .name = way.name, .line = way.line});
    auto& line = row->find<Text>("line");
    line.setMaxWidth(620);
    line.setText(way.line);
    auto& name = row->find<Text>("name");
    auto& gain = row->make<Text>(way.gainText(), 20);
    gain.setName("gain");
    gain.setTextColor(ink::kGreen);
    gain.setAnchor({0, 0.5f});
    gain.setPosition(name.position() + Vec2{name.size().width + kGap, 0});
    auto& price = row->make<Text>(way.termsText(), 20);
    price.setName("price");
    price.setTextColor(ink::kGold);
    price.setAnchor({0, 0.5f});
    const float width = way.gain > 0 ? gain.size().width + kGap : 0;
    price.setPosition(gain.position() + Vec2{width, 0});
    redButton(*row, "前往", [way] { way.go(); });
    return row;
  }

  std::vector<Improvement> ways_;
};

const Entrance entrance{ModuleType::Stronger, [] { openView<StrongDialog>(); }};

}  // namespace
