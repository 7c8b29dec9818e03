#include "view/equip/AlloyDialog.h"

#include <functional>
#include <map>

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/Shortage.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/Equipment.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/Entrance.h"
#include "view/common/EmptyNote.h"
#include "view/common/StandardButton.h"
#include "view/shop/PropShopView.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kFoot = 72;
constexpr const char* kSources = "黄金地堡和合金宝箱可获得";

const Entrance alloyEntrance{ModuleType::Alloy, [] { openView<AlloyDialog>(); }};
const RedDotRule betterAlloyWaits{"mv_alloy",
                                  [] { return !betterAlloys(user().player()).empty(); }};

const Advice betterAlloysWait{ModuleType::Alloy, [](Advisor& advisor) {
                                advisor.offer(
                                    {.name = "镶嵌合金", .line = "有更好的合金可以镶嵌到装备上"},
                                    [](Trial& trial) { mountBetterAlloys(trial.player()); });
                              }};

// Why an alloy can't rise: for want of others, how many.
std::string whyNotUp(AwardType kind, int level, bool mounted) {
  const auto no = whyNotRaise(tables(), user().player(), kind, level, mounted);
  if (!no || withoutThing(*no) != shortOf(kind)) return wordsOf(no);
  const int64_t needed = othersToRise(tables(), level) + !mounted;
  const int64_t missing = needed - amountOf(user().player(), kind, level, user().now());
  return "还差" + std::to_string(missing) + "个" + lookOf({1, kind, level}).name + "，" + kSources;
}

class AlloyInfoCell : public BaseItem {
 public:
  AlloyInfoCell() : BaseItem("view/equip/AlloyInfoCell") {}
};

}  // namespace

void mountBetterAlloys(Player& player) {
  const auto moves = betterAlloys(player);
  auto& pieces = player.edit<Armoury>().pieces;
  for (const auto& [piece, slot, level] : moves) pieces.at(piece).alloys[slot] = level;
}

AlloyDialog::AlloyDialog() : AlloyDialog(PieceId{}, 0) {}

AlloyDialog::AlloyDialog(PieceId piece, size_t slot)
    : BaseDialog("view/equip/AlloyDialog"),
      piece_(piece),
      slot_(slot),
      list_(find<ScrollView>("list"), {.size = {740, 130}, .origin = {4, 3}},
            [this](int row) { return cell(rows_[row]); }),
      tabs_([this](int tab) {
        slot_ = size_t(tab);
        list_.clear();
        showAll();
      }) {
  find("panel")
      .make<EmptyNote>(Vec2{370, 228})
      .say(std::string("没有闲置的此类合金\n") + kSources, ModuleType::GoldBunker);
  useFrame(1, "Resources/equip/hejin_title.png");
  closeOutside();
  if (piece_ == PieceId{}) {
    ScrollView& scroll = list_.scroll();
    scroll.setPosition({0, kFoot});
    scroll.setSize({scroll.size().width, scroll.size().height - kFoot});
    auto& best = find("panel").make<StandardButton>(StandardButton::Skin::Blue, "一键镶嵌",
                                                    [this] { mountBest(); });
    best.setName("bestBtn");
    best.setPosition({270, kFoot / 2 - 4});
    addRedDot(best.find("Button_1"), "mv_alloy");
    auto& more = find("panel").make<StandardButton>(
        StandardButton::Skin::Red, "购买", [] { openView<PropShopView>(AwardType::AttackAlloy); });
    more.setName("moreBtn");
    more.setPosition({470, kFoot / 2 - 4});
    tabs_.makeRow(find("tabs"), TabButton::Width::Narrow, {"攻击", "防御", "生命"});
    tabs_.select(0);
  } else {
    showAll();
  }
  changed_ = user().onChange([this] { showAll(); });
}

const int* AlloyDialog::mounted() const {
  if (piece_ == PieceId{}) return nullptr;
  return &user().get<Armoury>().pieces.at(piece_).alloys[slot_];
}

std::vector<AlloyDialog::Row> AlloyDialog::raisable() const {
  std::map<int, PieceId, std::greater<>> found;
  const auto& pieces = user().get<Armoury>().pieces;
  for (const TankId tank : fieldedTanks()) {
    for (const PieceId piece : outfitOf(tables(), user().player(), tank)) {
      const int level = piece == PieceId{} ? 0 : pieces.at(piece).alloys[slot_];
      if (level > 0 && !whyNotRaise(tables(), user().player(), alloyOf(slot_), level, true))
        found.emplace(level, piece);
    }
  }
  std::vector<Row> rows;
  for (const auto& [level, piece] : found) rows.push_back({level, 1, piece});
  return rows;
}

void AlloyDialog::showAll() {
  rows_.clear();
  if (piece_ == PieceId{}) rows_ = raisable();
  if (const int* level = mounted(); level && *level > 0) rows_.push_back({*level, 1, piece_});
  const auto& alloys = user().get<Armoury>().alloys;
  if (const auto held = alloys.find(alloyOf(slot_)); held != alloys.end()) {
    for (auto alloy = held->second.rbegin(); alloy != held->second.rend(); ++alloy) {
      rows_.push_back({alloy->first, alloy->second});
    }
  }
  if (piece_ == PieceId{}) {
    find<StandardButton>("bestBtn").setEnabled(!betterAlloys(user().player()).empty(),
                                               "没有装备能换上更好的合金");
  }
  find("empty").setVisible(rows_.empty());
  list_.show(int(rows_.size()));
}

std::unique_ptr<Node> AlloyDialog::cell(const Row& row) {
  const AwardType kind = alloyOf(slot_);
  const AwardLook look = lookOf({1, kind, row.level});
  auto cell = std::make_unique<AlloyInfoCell>();
  cell->find<Sprite>("frame").setPicture(look.frame);
  cell->find<Sprite>("icon").setPicture(look.picture);
  cell->find<Text>("name").setText(look.name);
  cell->find<Text>("name").setTextColor(colorOf(look.quality));
  cell->find<Text>("gain").setText(gainText(
      Alloy::attribute(kind), tables().of<Alloy>().at(Alloy::key(kind, row.level)).amount));
  const bool isMounted = row.carrier != PieceId{};
  cell->find<Text>("count").setText(!isMounted            ? "拥有：" + std::to_string(row.count)
                                    : piece_ != PieceId{} ? "已镶嵌"
                                                          : whereaboutsOf(row.carrier) + "装备");
  using enum StandardButton::Skin;
  if (const int* level = mounted()) {
    auto& mountBtn =
        cell->find("mountBtn")
            .make<StandardButton>(Blue, isMounted ? "卸下" : "镶嵌",
                                  [this, row, isMounted] { mount(isMounted ? 0 : row.level); });
    mountBtn.setEnabled(isMounted || row.level != *level, "已经镶嵌了同样的合金");
  }
  auto& raiseBtn =
      cell->find("raiseBtn").make<StandardButton>(Red, "升级", [this, row] { raise(row); });
  const std::string no = whyNotUp(kind, row.level, isMounted);
  raiseBtn.setEnabled(no.empty(), no);
  return cell;
}

void AlloyDialog::mountBest() {
  if (request_) return;
  request_ = requests().send("alloy.mount_best", {}, [](const Reply&) { toast("镶嵌成功"); });
}

void AlloyDialog::mount(int level) {
  if (request_) return;
  request_ = requests().send("alloy.mount", {{"piece", piece_}, {"slot", slot_}, {"level", level}});
}

void AlloyDialog::raise(const Row& row) {
  if (request_) return;
  request_ = row.carrier != PieceId{}
                 ? requests().send("alloy.raise_mounted", {{"piece", row.carrier}, {"slot", slot_}})
                 : requests().send("alloy.raise", {{"kind", alloyOf(slot_)}, {"level", row.level}});
}
