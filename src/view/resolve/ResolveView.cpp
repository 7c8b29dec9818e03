#include "view/resolve/ResolveView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/EquipKind.h"
#include "rules/TankModel.h"
#include "rules/garage/Equipment.h"
#include "view/Entrance.h"
#include "view/common/EmptyNote.h"
#include "view/common/HelpDialog.h"
#include "view/common/StandardButton.h"
#include "view/resolve/RewardDialog.h"
#include "view/resolve/TankItem.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Decomposition, [] { openView<ResolveView>(); }};

constexpr int kHelp = 7;
constexpr QualityType kTickedAtOnce = QualityType::Blue;  // and below

}  // namespace

ResolveView::ResolveView() : BaseView("view/resolve/ResolveView") {
  freeBackground("JDZ_2_19", "Resources/extractionCard/card_0001.jpg");
  useHeader("Resources/common/title/fenjie.png");
  find("xia_33").setScale({1.3f, 1});  // to the edges of long screens
  Node& area = find("Panel");
  auto& scroll = area.make<ScrollView>();
  scroll.setName("list");
  scroll.setPosition({9, 6});
  scroll.setSize({ResolveItem::cell.width, area.size().height - 12});
  scroll.setBounce(true);
  list_ = std::make_unique<ListView>(scroll, ListView::Cell{ResolveItem::cell}, [this](int index) {
    const Row& row = rows_[index];
    auto item =
        row.piece != PieceId{}
            ? std::make_unique<ResolveItem>(user().get<Armoury>().pieces.at(row.piece))
            : std::make_unique<ResolveItem>(
                  row.tank, row.spare ? OwnedTank{} : user().get<Garage>().tanks.at(row.tank));
    item->tick(ticked_.contains(index));
    item->onTick([this, index, row] {  // others may have come under the finger
      if (size_t(index) < rows_.size() && rows_[size_t(index)] == row) tick(index);
    });
    return item;
  });
  area.make<EmptyNote>(Vec2{area.size().width / 2, area.size().height / 2})
      .say("没有可以分解的物品");

  find<Widget>("helpBtn").onClick([] { openHelp(kHelp); });
  find<Widget>("Btn_all").onClick([this] { tickAll(); });
  find<Widget>("Btn_verify").onClick([this] { ask(); });
  tabs_.add(find<Button>("Btn_tank"));
  tabs_.add(find<Button>("Btn_equip"));
  tabs_.select(0);
  changed_ = user().onChange([this] {
    if (rows() != rows_) showAll();  // a mail or a full hour leaves the ticks alone
  });
}

std::vector<ResolveView::Row> ResolveView::rows() const {
  std::vector<Row> rows;
  if (tanksShown()) {
    for (const auto& [tank, state] : user().get<Garage>().tanks) {
      const QualityType quality = tables().of<TankModel>().at(tank).quality;
      for (int copy = 0; copy < state.spare; ++copy) rows.push_back({tank, true, {}, quality});
      if (state.spare == 0 && mayDecompose(user().player(), tank)) {
        rows.push_back({tank, false, {}, quality});
      }
    }
  } else {
    for (const auto& [id, piece] : user().get<Armoury>().pieces) {
      if (piece.tank != TankId{}) continue;
      rows.push_back({{}, false, id, tables().of<EquipKind>().at(piece.kind).quality});
    }
  }
  // The plainest first, and copies before the tanks that the player has trained.
  std::stable_sort(rows.begin(), rows.end(), [](const Row& a, const Row& b) {
    return std::pair(!a.spare, a.quality) < std::pair(!b.spare, b.quality);
  });
  return rows;
}

void ResolveView::showAll() {
  rows_ = rows();
  ticked_.clear();
  find<Text>("info").setText(tanksShown() ? "已选择战车" : "已选择装备");
  find("empty").setVisible(rows_.empty());
  list_->show(int(rows_.size()));
  showCount();
}

void ResolveView::showCount() {
  find<Text>("Num").setText(std::to_string(ticked_.size()) + " / " + std::to_string(Scrap::most));
  find<Button>("Btn_verify").setEnabled(!ticked_.empty(), wordsOf(nothingChosen));
  find<Button>("Btn_all").setEnabled(!rows_.empty(), "没有可以分解的物品");
}

void ResolveView::tick(int row) {
  if (!ticked_.erase(row)) {
    if (ticked_.size() == size_t(Scrap::most)) return showRefusal(tooManyChosen);
    ticked_.insert(row);
  }
  list_->refresh(row);
  showCount();
}

// Copies of tanks up to blue, and such equipment if no tank of the formation could use it. A second
// tap takes the ticks away.
void ResolveView::tickAll() {
  std::set<int> plain;
  for (int row = 0; row < int(rows_.size()) && int(plain.size()) < Scrap::most; ++row) {
    const PieceId piece = rows_[row].piece;
    const bool useless =
        piece == PieceId{} ? rows_[row].spare : !isWanted(tables(), user().player(), piece);
    if (rows_[row].quality <= kTickedAtOnce && useless) plain.insert(row);
  }
  if (plain.empty()) {
    const bool tanks = !rows_.empty() && rows_.front().piece == PieceId{};
    return toast(tanks ? "没有蓝色及以下的重复战车，唯一的请逐辆勾选" : "没有多余的蓝色及以下装备");
  }
  ticked_ = ticked_ == plain ? std::set<int>{} : plain;
  list_->refresh();
  showCount();
}

Scrap ResolveView::chosen() const {
  Scrap scrap;
  for (const int index : ticked_) {
    const Row& row = rows_[index];
    if (row.piece != PieceId{}) {
      scrap.equipment.insert(row.piece);
    } else if (row.spare) {
      ++scrap.spares[row.tank];
    } else {
      scrap.tanks.insert(row.tank);
    }
  }
  return scrap;
}

// Names the most valuable one, which may have been scrolled out of sight.
std::string ResolveView::lossOf(const Scrap& scrap) const {
  const auto tankOf = [this](int row) {
    const TankId tank = rows_[row].tank;
    return rows_[row].spare ? OwnedTank{} : user().get<Garage>().tanks.at(tank);
  };
  const auto isTrained = [&](const OwnedTank& tank) {
    return tank.level > 1 || tank.exp > 0 || tank.reforms > 0;
  };
  const auto levelAt = [&](int row) {
    const PieceId piece = rows_[row].piece;
    return tanksShown() ? tankOf(row).level : user().get<Armoury>().pieces.at(piece).level;
  };
  const int best = *std::ranges::max_element(ticked_, {}, [&](int row) {
    const int star = tanksShown() ? tables().of<TankModel>().at(rows_[row].tank).star : 0;
    return std::tuple(rows_[row].quality, star, levelAt(row));
  });
  const std::string name = tanksShown()
                               ? tables().of<TankModel>().at(rows_[best].tank).name
                               : tables()
                                     .of<EquipKind>()
                                     .at(user().get<Armoury>().pieces.at(rows_[best].piece).kind)
                                     .name;
  std::string loss = "分解" + name + "（" + std::to_string(levelAt(best)) + "级）";
  if (scrap.count() > 1)
    loss += "等" + std::to_string(scrap.count()) + (tanksShown() ? "辆战车" : "件装备");
  const bool wasTrained = tanksShown() && std::ranges::any_of(ticked_, isTrained, tankOf);
  return wasTrained ? loss + "\n训练和改造的消耗不返还" : loss;
}

void ResolveView::ask() {
  const Scrap scrap = chosen();
  openView<RewardDialog>(yieldOf(tables(), user().player(), scrap), lossOf(scrap), [this, scrap] {
    if (request_) return;
    request_ = requests().send("decompose.run", {{"scrap", scrap}},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  });
}
