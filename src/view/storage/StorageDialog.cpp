#include "view/storage/StorageDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/EquipKind.h"
#include "rules/Holdings.h"
#include "rules/Unlocks.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/TankStrength.h"
#include "rules/legion/LegionShop.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/equip/AlloyDialog.h"
#include "view/storage/PropSaleDialog.h"
#include "view/storage/PropUseDialog.h"
#include "view/storage/StorageCell.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kRow{830, 156};
constexpr Vec2 kList{125, 80};
constexpr float kListHeight = 468;

const Entrance entrance{ModuleType::Depot, [] { openView<StorageDialog>(); }};

bool restoresEnergy(const ItemModel& item) {
  return std::ranges::any_of(contentOf(tables(), item).certain, [](const AwardEntry& award) {
    return award.type == AwardType::Energy;
  });
}

// Something to open. Rations are kept for when they are needed, and chests that buy something for
// the legion shop.
bool isToOpen(const ItemModel& item) {
  return item.usable && !restoresEnergy(item) && !legionShopTakes(tables(), item.id);
}

const RedDotRule boxes{"mv_storage", [] {
                         return std::ranges::any_of(
                             user().get<Depot>().items, [](const auto& held) {
                               const ItemModel* item = tables().of<ItemModel>().find(held.first);
                               return item && held.second > 0 && isToOpen(*item);
                             });
                       }};

bool strengthens(const ItemModel& item) {
  using enum AwardType;
  constexpr AwardType kinds[] = {
      Silver,      TankExpCard,  TechBook, BlueIron,      PurpleIron,      OrangeIron,
      Tank,        Equip,        WarSoul,  EquipFragment, AdvanceMaterial, SoulFragment,
      AttackAlloy, DefenceAlloy, HpAlloy,  Crew};
  AwardList all = contentOf(tables(), item).certain;
  add(all, contentOf(tables(), item).oneOf);
  return std::ranges::any_of(all, [&](const AwardEntry& award) {
    return std::ranges::find(kinds, award.type) != std::end(kinds);
  });
}

// Opens chests of alloys and puts them to use, without those in store. Luck opens all, and brings
// at least what the worst kind would; who may choose takes the best of one.
void openAlloys(Trial& trial, const ItemModel& chest, int64_t count) {
  const bool chooses = chest.effect == ItemEffect::Choice;
  const AwardList kinds = contentOf(tables(), chest).oneOf;
  const auto open = [&](const AwardEntry& kind) {
    trial.undo();
    trial.player().edit<Armoury>().alloys = {{kind.type, {{kind.id, chooses ? 1 : count}}}};
    mountBetterAlloys(trial.player());
    return fightPower(trial.formation());
  };
  const auto [worst, best] = std::ranges::minmax_element(kinds, {}, open);
  open(chooses ? *best : *worst);
}

void adviseToOpen(Advisor& advisor) {
  for (const auto& [id, count] : user().get<Depot>().items) {
    const ItemModel* item = tables().of<ItemModel>().find(id);
    if (!item || count == 0 || !isToOpen(*item) || !strengthens(*item)) continue;
    Improvement way{
        .name = "打开宝箱", .line = "仓库里的" + item->name + "还没有打开", .place = [item] {
          openView<StorageDialog>();
          openView<PropUseDialog>(*item);
        }};
    Improvement mounted = way;
    mounted.name = "开箱并镶嵌合金";
    mounted.line = "仓库里的" + item->name + "能开出更好的合金";
    const bool bringsBetter =
        isOpen(tables(), "alloy", user().commander().level) &&
        bringAlloys(tables(), {1, AwardType::Item, int(id)}) &&
        advisor.offer(std::move(mounted), [&](Trial& trial) { openAlloys(trial, *item, count); });
    if (!bringsBetter) advisor.suggest(std::move(way), 0);
  }
}
const Advice onBoxes{ModuleType::Depot, adviseToOpen};

ScrollView& makeList(Node& panel) {
  auto& list = panel.make<ScrollView>();
  list.setName("list");
  list.setPosition(kList);
  list.setSize({kRow.width, kListHeight});
  list.setBounce(true);
  return list;
}

}  // namespace

StorageDialog::StorageDialog()
    : BaseDialog("view/storage/StorageDialog"),
      tabPlace_(panel_.make<Node>("tabs")),
      empty_(panel_.make<EmptyNote>(kList + Vec2{kRow.width / 2, kListHeight / 2})),
      list_(makeList(panel_), {.size = kRow, .origin = {0, 4}},
            [this](int row) {
              return tab_ == Items ? itemRow(ItemId{rows_[size_t(row)]})
                                   : fragmentRow(EquipId{rows_[size_t(row)]});
            }),
      tabs_([this](int tab) {
        tab_ = tab;
        list_.clear();
        showAll();
      }) {
  tabPlace_.setPosition(kList + Vec2{0, kListHeight + 8});
  tabs_.makeRow(tabPlace_, TabButton::Width::Medium, {"道具", "装备碎片"});
  tabs_.select(0);
  useFrame(1, "Resources/storage/title.png");
  closeOutside();
  changed_ = user().onChange([this] { showAll(); });
}

void StorageDialog::showAll() {
  rows_.clear();
  const auto list = [&](const auto& held, auto order) {
    std::vector<std::pair<int, int>> sorted;
    for (const auto& [id, count] : held) {
      if (count > 0) sorted.push_back({order(id, count), int(id)});
    }
    std::sort(sorted.begin(), sorted.end());
    for (const auto& [place, id] : sorted) rows_.push_back(id);
  };
  // First what can be done something with, of that the best.
  if (tab_ == Items) {
    list(user().get<Depot>().items, [](ItemId id, int64_t) {
      const auto& item = tables().of<ItemModel>().at(id);
      const int use = isToOpen(item) ? 0 : item.usable ? 10 : item.sellable ? 20 : 30;
      return use - int(item.quality);
    });
  } else {
    list(user().get<Armoury>().fragments, [](EquipId id, int64_t count) {
      const QualityType quality = tables().of<EquipKind>().at(id).quality;
      return (count >= fragmentsFor(quality) ? 0 : 10) - int(quality);
    });
  }
  empty_.setVisible(rows_.empty());
  if (tab_ == Items) {
    empty_.say(
        "仓库里还没有道具，战役、招募和活动都可获得\n"
        "经验卡、精铁和科技书不占仓库\n"
        "可直接在训练场、坦克工厂和科技部使用",
        ModuleType::Campaign);
  } else {
    empty_.say("还没有装备碎片\n装备箱和经典战役可获得碎片", ModuleType::ClassicBattle);
  }
  list_.show(int(rows_.size()));
}

std::unique_ptr<Node> StorageDialog::itemRow(ItemId id) {
  const auto& item = tables().of<ItemModel>().at(id);
  const int64_t count = user().get<Depot>().items.at(id);
  auto row = std::make_unique<StorageCell>(AwardEntry{1, AwardType::Item, int(id)},
                                           std::to_string(count), item.description);
  // They look closed, yet tell why when they are pressed.
  row->use().setBright(item.usable);
  row->sale().setBright(item.sellable);
  setRedDot(row->use(), isToOpen(item));
  row->use().onClick([&item] {
    if (item.usable) {
      openView<PropUseDialog>(item);
    } else {
      toast(item.whyNotUsed);
    }
  });
  row->sale().onClick([&item] {
    if (item.sellable) {
      openView<PropSaleDialog>(item);
    } else {
      toast(item.whyNotSold);
    }
  });
  return row;
}

std::unique_ptr<Node> StorageDialog::fragmentRow(EquipId id) {
  const auto& kind = tables().of<EquipKind>().at(id);
  const int64_t count = user().get<Armoury>().fragments.at(id), needed = fragmentsFor(kind.quality);
  auto row = std::make_unique<StorageCell>(AwardEntry{1, AwardType::EquipFragment, int(id)},
                                           std::to_string(count) + "/" + std::to_string(needed),
                                           kind.description);
  const int64_t pieces = count / needed;
  row->find<Sprite>("z1_1").setPicture("Resources/common/txt/hecheng.png");
  row->find<Sprite>("z1_2").setPicture("Resources/storage/hecheng2.png");
  row->use().setEnabled(pieces > 0, "碎片不足，集齐" + std::to_string(needed) + "片可合成");
  row->use().onClick([this, id] { merge(id, 1); });
  row->sale().setVisible(pieces > 1);
  row->sale().onClick([this, id, pieces] { merge(id, std::min(pieces, mostMerged)); });
  return row;
}

void StorageDialog::merge(EquipId id, int64_t count) {
  if (request_) return;
  request_ = requests().send("equip.merge", {{"equip", id}, {"count", count}},
                             [](const Reply& reply) { showAwards(reply.awards()); });
}
