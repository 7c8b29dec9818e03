#include "view/achievement/PictureView.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/garage/TankSet.h"
#include "view/achievement/CommentDialog.h"
#include "view/common/TankItem.h"
#include "view/tip/TankTip.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kInRow = 3;
constexpr float kFirstTotal = 300, kTotal = 38;

std::vector<TankId> catalogue() {
  std::vector<const TankModel*> models;
  for (const TankModel& tank : tables().of<TankModel>()) models.push_back(&tank);
  std::ranges::stable_sort(models, [](auto* a, auto* b) { return a->quality > b->quality; });
  std::vector<TankId> tanks;
  for (const TankModel* model : models) tanks.push_back(model->id);
  return tanks;
}

class PictureFragment : public BaseItem {
 public:
  PictureFragment(const std::vector<TankId>& tanks, int row)
      : BaseItem("view/achievement/PictureFragment") {
    for (int i = 0; i < kInRow; ++i) {
      Node& card = find("Item" + std::to_string(i + 1));
      const size_t place = size_t(row * kInRow + i);
      card.setVisible(place < tanks.size());
      if (!card.visible()) continue;
      const TankId tank = tanks[place];
      showTankItem2(card, tank, hadTank(user().player(), tank));
      card.find<ImageView>("Tank/fatherSprite").onClick([tank] { openCatalogueTip(tank); });
    }
  }
};

class Total : public BaseItem {
 public:
  Total(const std::string& name, const std::string& amount)
      : BaseItem("view/achievement/Attribute") {
    find<Text>("Name").setText(name);
    find<Text>("Num").setText(amount);
  }
};

}  // namespace

PictureView::PictureView()
    : BaseItem("view/achievement/PictureView"),
      tanks_(catalogue()),
      list_(layout(), {17, 83, 580, 351}, {.size = {580, 152}, .origin = {0, 4}},
            [this](int row) { return std::make_unique<PictureFragment>(tanks_, row); }) {
  list_.scroll().setZ(1);
  find("Panel_4").setZ(2);  // the strips lie above the list
  find("Panel_4_0").setZ(2);
  list_.show((int(tanks_.size()) + kInRow - 1) / kInRow);
  changed_ = user().onChange([this] {
    list_.refresh();
    showTotals();
  });
  showTotals();
}

void PictureView::showTotals() {
  const auto had =
      std::ranges::count_if(tanks_, [](TankId tank) { return hadTank(user().player(), tank); });
  const std::string all = std::to_string(tanks_.size());
  for (const auto& child : layout().children()) {
    if (child->name() == "Num") {
      dynamic_cast<Text&>(*child).setText("完成度：" + std::to_string(had) + "/" + all);
    }
  }

  for (Node* line : totals_) line->remove();
  totals_.clear();
  const auto write = [&](const std::string& name, const std::string& amount) {
    auto& line = find("Panel_2").make<Total>(name, amount);
    line.setPosition({0, kFirstTotal - kTotal * float(totals_.size())});
    totals_.push_back(&line);
  };
  const Attributes sum = catalogueBonus(tables(), user().player(), TankId{});
  for (const auto& [name, type] : {std::pair{"攻击力：", AttributeType::Attack},
                                   {"防御力：", AttributeType::Defence},
                                   {"生命值：", AttributeType::Hp}}) {
    write(name, "+" + std::to_string(sum[type]));
  }
}

void openCatalogueTip(TankId tank) {
  openView<TankTip>(tank).offerReviews([tank] { openView<CommentDialog>(tank); });
}
