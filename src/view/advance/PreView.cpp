#include "view/advance/PreView.h"

#include "engine/Display.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/garage/Advancement.h"

namespace {

constexpr Size kRow{880, 118};
constexpr float kHeader = 62;  // lies over the top of the design's list

class PreCell : public BaseItem {
 public:
  PreCell(TankId tank, const AdvanceLevel& level) : BaseItem("view/advance/PreCell") {
    using enum AttributeType;
    find<Text>("level").setText("+" + std::to_string(level.id));
    find<Text>("condition").setText("战车等级" + std::to_string(level.requiredTankLevel));
    std::string bonus;
    for (const auto type : {Attack, Defence, Hp}) {
      bonus += std::string(nameOf(type)) + "+" + amountText(type, level.bonus[type]) + "　";
    }
    find<Text>("bonus").setText(bonus);
    const AdvanceSpecial* special = advanceSpecial(tables(), tank, level.id);
    find<Text>("special").setText(special ? special->text() : "");
    find("reached").setVisible(user().get<Garage>().tanks.at(tank).advance >= level.id);
  }
};

}  // namespace

PreView::PreView(TankId tank) : BaseView("view/advance/PreView") {
  useHeader("Resources/advance/jinjieyulan.png");

  auto& scroll = find<ScrollView>("ScrollView_1");
  list_ = std::make_unique<ListView>(scroll, ListView::Cell{kRow}, [tank](int row) {
    return std::make_unique<PreCell>(tank, tables().of<AdvanceLevel>().at(row + 1));
  });
  list_->show(tables().of<AdvancePlan>().at(tank).maxLevel);
}

void PreView::fit() {
  BaseView::fit();
  auto& scroll = find<ScrollView>("ScrollView_1");
  scroll.setSize({scroll.size().width, scroll.rules()->size.height - kHeader});
  auto& bar = find<ImageView>("Buttom");  // its pointed ends lie beyond the screen
  bar.setZ(1);                            // and the rows go below it
  constexpr float kEnds = 120;
  bar.setSize({Display::get().screen().width / layout().scale().x + kEnds, bar.size().height});
  list_->refresh();
}
