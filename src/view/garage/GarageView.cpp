#include "view/garage/GarageView.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/EquipKind.h"
#include "rules/Holdings.h"
#include "rules/battle/Skill.h"
#include "rules/battle/Talent.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/Newcomer.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Training.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/advance/AdvanceView.h"
#include "view/common/HelpDialog.h"
#include "view/common/RedDot.h"
#include "view/common/TankInfoList.h"
#include "view/equip/EquipView.h"
#include "view/garage/GarageTankCell.h"
#include "view/garage/StrengthDialog.h"
#include "view/garage/TankSelectDialog.h"
#include "view/garage/offerNewcomer.h"
#include "view/tip/TankTip.h"
#include "widget/Amount.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance garageEntrance{ModuleType::Garage, [] { openView<GarageView>(); }};

bool anyFielded(bool (*can)(TankId)) {
  return std::ranges::any_of(fieldedTanks(), can);
}
const RedDotRule dots[] = {
    {"ga_advance", [] { return anyFielded(canAdvance); }},
    {"ga_equip_key", [] { return anyFielded(canCarryBetter); }},
    {"ga_change_Ta", [] { return tankToReplace() != TankId{}; }},
    {"mv_garage", {"ga_advance", "ga_equip_key", "ga_change_Ta"}},
};

void mountBest(Trial& trial, TankId tank) {
  for (const PieceId piece : bestOutfit(tables(), trial.player(), tank)) {
    if (piece != PieceId{}) mount(tables(), trial.player().edit<Armoury>(), piece, tank);
  }
}

void advise(Advisor& advisor) {
  const auto newcomer = findNewcomer(tables(), user().player());
  if (newcomer && newcomer->instead != TankId{}) {
    advisor.offer(
        {.name = "更换战车",
         .line = nameOf(newcomer->tank) + "比上阵的" + nameOf(newcomer->instead) + "潜力更高",
         .tank = newcomer->tank},
        [&](Trial& trial) {
          Player& player = trial.player();
          replaceTank(tables(), player, newcomer->tank, newcomer->instead);
          mountBest(trial, newcomer->tank);
          const int cards = cardsToCatchUp(player, newcomer->tank);
          if (cards == 0) return;  // a full bar becomes a level with the next lesson
          trial.pay({{cards, AwardType::TankExpCard}});
          gainExp(player, player.edit<Garage>().tanks.at(newcomer->tank), cards * expPerCard);
        });
  }
  for (const TankId tank : advisor.tanks()) {
    if (!canCarryBetter(tank)) continue;
    const bool isBare = outfitOf(tables(), user().player(), tank) == Outfit{};
    advisor.offer({.name = "更换装备",
                   .line = nameOf(tank) + (isBare ? "还没有装备" : "有更好的装备可以换上"),
                   .tank = tank},
                  [tank](Trial& trial) { mountBest(trial, tank); });
  }
}
const Advice advice{ModuleType::Garage, advise};

constexpr int kHelp = 1;

class SkillLines : public BaseItem {
 public:
  SkillLines() : BaseItem("view/garage/SkillLines") {}
};

}  // namespace

GarageView::GarageView() : BaseView("view/garage/GarageView") {
  find<Panel>("panel").setPicture("");  // the hall reaches beyond it
  addBackground("Resources/garage/garage_bg.jpg");
  hangFromTop({"helpBtn", "exitBtn"});

  Node& infoPanel = find("infoListPanel");
  Node& area = infoPanel.find("bg");
  const Vec2 corner = area.position() + Vec2{-area.size().width / 2 + 10, area.size().height / 2};
  info_ = &infoPanel.make<TankInfoList>();
  info_->setPosition(corner + Vec2{0, -8});
  skills_ = &infoPanel.make<SkillLines>();
  skills_->setPosition(corner + Vec2{0, -area.size().height});
  find("infoTips").setVisible(false);  // all fits in the area

  Node& listArea = find("tankListPanel/bg");
  auto& scroll = find("tankListPanel").make<ScrollView>();
  scroll.setName("tankList");
  scroll.setSize(listArea.size());
  scroll.setAnchor(listArea.anchor());
  scroll.setPosition(listArea.position());
  list_ = std::make_unique<ListView>(
      scroll, ListView::Cell{GarageTankCell::cell, GarageTankCell::origin}, [this](int row) {
        auto cell = std::make_unique<GarageTankCell>(tanks_[row]);
        cell->select(tanks_[row] == selected_);
        const bool isFielded = row < int(fielded_);
        if (isFielded) cell->mark("出战");
        cell->find("redDot").setVisible(isFielded && isWaiting(tanks_[row]));
        cell->onClick([this, tank = tanks_[row]] { select(tank); });
        return cell;
      });

  find<Widget>("exitBtn").onClick([this] { close(); });
  find<Widget>("helpBtn").onClick([] { openHelp(kHelp); });
  find<Widget>("ImgBtn").onClick([this] {
    if (selected_ != TankId{}) openView<TankTip>(selected_);
  });
  // What the numbers are made of.
  find<Widget>("infoListPanel/bg").onClick([this] {
    if (selected_ != TankId{}) openView<StrengthDialog>(selected_);
  });
  find<Widget>("changeTankBtn").onClick([this] { changeTank(); });
  find<Widget>("changeFormationBtn").onClick([] { openModule(ModuleType::Formation); });
  find<Widget>("updateTankBtn").onClick([this] { openModule(ModuleType::Training, selected_); });
  find<Widget>("equipmentBtn").onClick([this] { equipBest(); });
  find<Widget>("advanceBtn").onClick([this] { openAdvance(selected_); });
  constexpr std::array slotDots = {"ga_gun", "ga_bullet", "ga_armor", "ga_engine"};
  for (size_t slot = 0; slot < slotDots.size(); ++slot) {
    auto& place = find<Widget>("equip_" + std::to_string(slot + 1));
    place.onClick([this, slot] {
      if (selected_ != TankId{}) openView<EquipView>(selected_, EquipPartType(slot + 1));
    });
    slotDots_[slot] = &makeRedDot(place, slotDots[slot]);
  }
  bestDot_ = &makeRedDot(find("equipmentBtn"), "ga_equip_key");
  changeDot_ = &makeRedDot(find("changeTankBtn"), "ga_change_Ta");

  showTanks();
  changed_ = user().onChange([this] { showTanks(); });
}

void GarageView::showTanks() {
  tanks_ = allTanks();
  fielded_ = fieldedTanks().size();
  toReplace_ = tankToReplace();
  if (std::find(tanks_.begin(), tanks_.end(), selected_) == tanks_.end())
    selected_ = tanks_.empty() ? TankId{} : tanks_.front();
  list_->show(int(tanks_.size()));
  showTank();
}

bool GarageView::isWaiting(TankId tank) const {
  return tank == toReplace_ || canAdvance(tank) || canCarryBetter(tank);
}

void GarageView::select(TankId tank) {
  selected_ = tank;
  list_->refresh();
  const auto row = std::ranges::find(tanks_, tank);
  if (row != tanks_.end()) list_->scrollTo(int(row - tanks_.begin()));
  showTank();
}

// Advice leads here too. What it promised takes more than the exchange: all of it is offered.
void GarageView::lookAt(TankId tank) {
  select(tank);
  const auto newcomer = findNewcomer(tables(), user().player());
  if (newcomer && newcomer->tank == tank && newcomer->instead != TankId{}) offerNewcomer(*newcomer);
}

void GarageView::showTank() {
  const bool any = selected_ != TankId{};
  find("freeTips").setVisible(!any);
  find("panel/tankImg").setVisible(any);
  info_->setVisible(any);
  skills_->setVisible(any);
  // Only a tank in the field can be changed for another one.
  const auto place = std::find(tanks_.begin(), tanks_.end(), selected_);
  find("changeTankBtn").setVisible(place < tanks_.begin() + fielded_);
  showEquipment();
  changeDot_->setVisible(any && selected_ == toReplace_);
  setRedDot(find("advanceBtn"), any && canAdvance(selected_));
  if (!any) return;

  const auto& model = tables().of<TankModel>().at(selected_);
  const Attributes attributes = attributesOf(tables(), user().player(), selected_);
  find<Sprite>("panel/tankImg").setPicture(tankPicture(selected_));
  info_->show(model, user().get<Garage>().tanks.at(selected_).level, attributes);
  showAmount(skills_->find<Text>("power"), fightPower(attributes));
  skills_->find<Text>("skill").setText(tables().of<Skill>().at(model.compatSkill).name);
  skills_->find<Text>("talent").setText(tables().of<Talent>().at(model.talent).name);
}

void GarageView::showEquipment() {
  const Player& player = user().player();
  const Outfit worn = outfitOf(tables(), player, selected_);
  const Outfit best = selected_ == TankId{} ? worn : bestOutfit(tables(), player, selected_);
  for (size_t slot = 0; slot < worn.size(); ++slot) {
    const std::string number = std::to_string(slot + 1);
    std::string frame = "Resources/common/item/item_bg_1.png";
    std::string picture = "Resources/garage/equip_d" + number + ".png";
    if (worn[slot] != PieceId{}) {
      const EquipId kind = player.get<Armoury>().pieces.at(worn[slot]).kind;
      const AwardLook look = lookOf({1, AwardType::Equip, int(kind)});
      frame = look.frame;
      picture = look.picture;
    }
    find<ImageView>("equip_" + number).setPicture(frame);
    find<Sprite>("equip_icon_" + number).setPicture(picture);
    slotDots_[slot]->setVisible(best[slot] != worn[slot]);
  }
  bestDot_->setVisible(best != worn);
}

Node& GarageView::wornSlot() {
  const Outfit worn = outfitOf(tables(), user().player(), selected_);
  const auto slot = std::ranges::find_if(worn, [](PieceId piece) { return piece != PieceId{}; });
  return find("equip_" + std::to_string(slot == worn.end() ? 1 : slot - worn.begin() + 1));
}

void GarageView::equipBest() {
  if (selected_ == TankId{} || request_) return;
  if (!canCarryBetter(selected_)) return suggestPiece();
  request_ = requests().send("equip.mount_best", {{"tank", selected_}},
                             [](const Reply&) { toast("装备成功"); });
}

// The best of today may stand in the way of something better that isn't strengthened yet.
void GarageView::suggestPiece() {
  const PieceId piece = promisingPiece(tables(), user().player(), selected_);
  if (piece == PieceId{}) {
    const Outfit worn = outfitOf(tables(), user().player(), selected_);
    const bool isFull = std::find(worn.begin(), worn.end(), PieceId{}) == worn.end();
    return toast(isFull ? "已是最佳装备" : "没有可装的装备了，战役掉落和商店可补齐空位");
  }
  const EquipKind& kind = tables().of<EquipKind>().at(user().get<Armoury>().pieces.at(piece).kind);
  confirm(whereaboutsOf(piece) + kind.name + "潜力更高，强化到同级后会更强。现在去强化吗？",
          [piece, tank = selected_, part = kind.part] {
            openView<EquipView>(tank, part).choose(piece, 0, tank);
          });
}

// The other tank gets this one's equipment and crew too.
void GarageView::changeTank() {
  std::vector<TankId> reserves = reserveTanks(user().get<Garage>().formation);
  const auto power = [instead = selected_](TankId tank) { return powerInstead(tank, instead); };
  std::ranges::stable_sort(reserves, std::greater(), power);
  if (const auto newcomer = findNewcomer(tables(), user().player())) {
    std::ranges::stable_partition(reserves, [&](TankId tank) { return tank == newcomer->tank; });
  }
  openView<TankSelectDialog>(
      "Resources/garage/z4.png", "出战", std::move(reserves),
      [this](TankId tank) {
        const TankId instead = std::exchange(selected_, tank);
        requests().order("garage.replace", {{"tank", tank}, {"instead", instead}});
      },
      [power](Node& row, TankId tank) {
        row.find<Text>("power").setText("战力 " + shortNumber(power(tank)));
      });
}
