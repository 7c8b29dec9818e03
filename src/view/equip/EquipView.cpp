#include "view/equip/EquipView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/Text.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/Unlocks.h"
#include "rules/garage/TankStrength.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/EmptyNote.h"
#include "view/common/RedDot.h"
#include "view/equip/AlloyCell.h"
#include "view/equip/EquipBaseInfo.h"
#include "view/equip/EquipInfoCell.h"
#include "view/equip/SuitCell.h"
#include "view/garage/TankSelectDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance equipEntrance{ModuleType::Equip, [] { openView<EquipView>(); }};

// A tank in the field wears it, and it has stayed behind the commander.
bool staysBehind(PieceId id) {
  const auto& pieces = user().get<Armoury>().pieces;
  const auto piece = pieces.find(id);
  const auto fielded = fieldedTanks();
  return piece != pieces.end() && std::ranges::find(fielded, piece->second.tank) != fielded.end() &&
         lagsBehind(tables(), user().player(), id, user().now());
}
// It belongs to the tank's best outfit, and the tank doesn't carry it yet.
bool wouldMount(TankId tank, PieceId piece) {
  const Player& player = user().player();
  const Outfit worn = outfitOf(tables(), player, tank), best = bestOutfit(tables(), player, tank);
  return std::ranges::find(worn, piece) == worn.end() &&
         std::ranges::find(best, piece) != best.end();
}
bool isComplete(EquipId fragments) {
  return !whyNotMerge(tables(), user().player(), fragments);
}

const RedDotRule waits{
    "mv_equip", [] {
      const Armoury& armoury = user().get<Armoury>();
      return std::ranges::any_of(armoury.pieces,
                                 [](const auto& piece) { return staysBehind(piece.first); }) ||
             std::ranges::any_of(armoury.fragments,
                                 [](const auto& kind) { return isComplete(kind.first); });
    }};

// What the next level of a piece adds for its price.
double worthOfNextLevel(const OwnedEquip& piece) {
  const EquipLevel* next = nextLevel(tables(), piece);
  if (!next) return 0;
  const EquipKind& kind = tables().of<EquipKind>().at(piece.kind);
  const int64_t gain = kind.amountAt(next->id) - kind.amountAt(piece.level);
  // In thousandths, as it may be less than a point.
  return double(fightPower(Attributes(attributeOf(kind.part), 1000 * gain))) / double(next->base);
}

// Of what the tank wears the piece for which that is best, or none if all have reached that level.
PieceId worthiestPiece(const Player& player, TankId tank, int level) {
  const auto& pieces = player.get<Armoury>().pieces;
  PieceId best{};
  double most = -1;
  for (const PieceId id : outfitOf(tables(), player, tank)) {
    if (id == PieceId{} || pieces.at(id).level >= level) continue;
    const double worth = worthOfNextLevel(pieces.at(id));
    if (worth > most) best = id, most = worth;
  }
  return best;
}

void strengthen(Trial& trial, PieceId piece, int level) {
  const auto& pieces = trial.player().get<Armoury>().pieces;
  while (pieces.at(piece).level < level &&
         !whyNotStrengthen(tables(), trial.player(), piece, user().now())) {
    trial.pay({{nextLevel(tables(), pieces.at(piece))->base, AwardType::Silver}});
    ++trial.player().edit<Armoury>().pieces.at(piece).level;
  }
}

// All that these tanks wear. Whether the silver does for it.
bool strengthen(Trial& trial, const std::vector<TankId>& tanks, int level) {
  for (const TankId tank : tanks) {
    for (const PieceId piece : outfitOf(tables(), trial.player(), tank)) {
      if (piece == PieceId{}) continue;
      strengthen(trial, piece, level);
      if (trial.player().get<Armoury>().pieces.at(piece).level < level) return false;
    }
  }
  return true;
}

// All tanks together, as the page shows them: what lags in one of them rarely decides a fight.
bool offerLevel(Advisor& advisor, int level) {
  PieceId first{};
  for (const TankId tank : advisor.tanks()) {
    if (first == PieceId{}) first = worthiestPiece(user().player(), tank, level);
  }
  bool isReached = false;
  const std::string goal = std::to_string(level) + "级";
  advisor.offer({.name = "强化装备",
                 .line = "上阵战车的装备逐件强化",
                 .place = [first, level] { openView<EquipView>().choose(first, level); },
                 .extent = "都到" + goal},
                [&](Trial& trial) {
                  isReached = strengthen(trial, advisor.tanks(), level);
                  if (!isReached) trial.undo();
                });
  return isReached;
}

void adviseOnEquipment(Advisor& advisor) {
  const int cap = equipLevelCap(user().commander().level);
  int reached = 0, goal = fairEquipLevel(user().commander().level);
  while (reached < cap && offerLevel(advisor, goal)) {
    reached = goal;
    goal = std::min(cap, goal + 1 + goal / 10);  // each about a tenth higher, as prices soar
  }
  while (--goal > reached && !offerLevel(advisor, goal)) {  // as far as the silver goes
  }
  for (const TankId tank : advisor.tanks()) {
    const PieceId piece = promisingPiece(tables(), user().player(), tank);
    if (piece == PieceId{}) continue;
    const auto& pieces = user().get<Armoury>().pieces;
    const EquipKind& kind = tables().of<EquipKind>().at(pieces.at(piece).kind);
    const PieceId worn = outfitOf(tables(), user().player(), tank)[size_t(kind.part) - 1];
    const int level = pieces.at(worn).level;
    advisor.offer({.name = "强化新装备",
                   .line = whereaboutsOf(piece) + kind.name + "潜力更高，强化后装给" + nameOf(tank),
                   .tank = tank,
                   .place = [=] { openView<EquipView>().choose(piece, level, tank); }},
                  [&](Trial& trial) {
                    mount(tables(), trial.player().edit<Armoury>(), piece, tank);
                    strengthen(trial, piece, level);
                  });
  }
}
const Advice onEquipment{ModuleType::Equip, adviseOnEquipment};

constexpr float kButtons = 80, kMargin = 34, kSuitMargin = 12, kGap = 14;

}  // namespace

EquipView::EquipView() : EquipView(TankId{}, std::nullopt) {}
EquipView::EquipView(TankId tank, EquipPartType part) : EquipView(tank, std::optional(part)) {}

EquipView::EquipView(TankId tank, std::optional<EquipPartType> part)
    : BaseView("view/equip/EquipView"), tank_(tank), part_(part) {
  freeBackground("bg", "Resources/extractionCard/card_0001.jpg");
  useHeader("Resources/equip/zhuangbei_title.png");

  Node& listArea = find("list_bg_1");
  auto& scroll = listArea.make<ScrollView>();
  scroll.setName("equipList");
  scroll.setPosition({5, 8});
  scroll.setSize({510, listArea.size().height - 16});
  scroll.setBounce(true);
  list_ = std::make_unique<ListView>(
      scroll, ListView::Cell{EquipInfoCell::cell, EquipInfoCell::origin}, [this](int index) {
        const Row row = rows_[index];
        const Armoury& armoury = user().get<Armoury>();
        auto cell = row.piece == PieceId{}
                        ? std::make_unique<EquipInfoCell>(row.kind, armoury.fragments.at(row.kind))
                        : std::make_unique<EquipInfoCell>(armoury.pieces.at(row.piece));
        cell->select(row == selected_);
        setRedDot(cell->find("bg"), isWaiting(row));
        cell->onClick([this, row] { select(row); });
        return cell;
      });

  Node& detailArea = find("list_bg_2");
  details_ = &detailArea.make<ScrollView>();
  details_->setName("details");
  details_->setPosition({0, kButtons});
  details_->setSize({detailArea.size().width, detailArea.size().height - kButtons - 10});
  details_->setBounce(true);

  listArea.make<EmptyNote>(Vec2{listArea.size().width / 2, listArea.size().height / 2})
      .say("暂无装备\n通关战役可获得", ModuleType::Campaign);

  find<Button>("equip_btn").onClick([this] { selected_.piece == PieceId{} ? merge() : mount(); });
  find("formationTitle").setVisible(false);

  rows_ = rows();
  if (tank_ != TankId{}) {  // select the best piece for this slot
    const PieceId best = bestOutfit(tables(), user().player(), tank_)[size_t(*part_) - 1];
    const auto row = std::find_if(rows_.begin(), rows_.end(),
                                  [best](const Row& row) { return row.piece == best; });
    if (best != PieceId{} && row != rows_.end()) selected_ = *row;
  }
  const auto waiting =
      std::ranges::find_if(rows_, [this](const Row& row) { return isWaiting(row); });
  if (selected_ == Row{} && waiting != rows_.end()) selected_ = *waiting;
  showAll();
  list_->scrollTo(int(std::ranges::find(rows_, selected_) - rows_.begin()));
  changed_ = user().onChange([this] {
    if (tank_ != TankId{} && !user().get<Garage>().tanks.contains(tank_)) return close();
    showAll();
  });
}

void EquipView::choose(PieceId piece, int goal, TankId wearer) {
  goal_ = goal;
  if (wearer != TankId{}) advised_ = {piece, wearer};
  const auto row = std::ranges::find(rows_, piece, &Row::piece);
  if (row == rows_.end()) return;
  select(*row);
  list_->scrollTo(int(rows_.size()) - 1);  // so that it stands above the tank's other pieces
  list_->scrollTo(int(row - rows_.begin()));
}

std::vector<EquipView::Row> EquipView::rows() const {
  const Armoury& armoury = user().get<Armoury>();
  const auto fits = [this](EquipId kind) {
    return !part_ || tables().of<EquipKind>().at(kind).part == *part_;
  };
  // Tank by tank, then what lies in store. For a slot: its own piece, the store, other tanks.
  const std::vector<TankId> fielded = fieldedTanks();
  std::vector<std::pair<std::array<int, 4>, Row>> sorted;
  for (const auto& [id, piece] : armoury.pieces) {
    if (!fits(piece.kind)) continue;
    const bool stored = piece.tank == TankId{};
    const int tank = int(std::find(fielded.begin(), fielded.end(), piece.tank) - fielded.begin());
    const int place = piece.tank == tank_ && !stored ? -1
                      : stored                       ? 10
                      : tank_ == TankId{}            ? tank
                                                     : 20;
    const int run = (int(piece.kind) - 1) / 4;  // later ones are stronger
    const int part = int(tables().of<EquipKind>().at(piece.kind).part);
    sorted.push_back({{place, place < 10 ? 0 : -run, part, int(id)}, {id, piece.kind}});
  }
  std::sort(sorted.begin(), sorted.end(),
            [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<Row> rows;
  for (const auto& [order, row] : sorted) rows.push_back(row);
  for (const auto& [kind, count] : armoury.fragments) {
    if (!fits(kind)) continue;
    const bool complete = isComplete(kind);
    rows.insert(complete ? rows.begin() : rows.end(), Row{PieceId{}, kind});
  }
  return rows;
}

void EquipView::showAll() {
  rows_ = rows();
  if (std::find(rows_.begin(), rows_.end(), selected_) == rows_.end()) {
    selected_ = rows_.empty() ? Row{} : rows_.front();
  }
  list_->show(int(rows_.size()));
  showSelected();
}

void EquipView::select(const Row& row) {
  selected_ = row;
  details_->scrollTo({});
  list_->refresh();
  showSelected();
}

// For a slot, what would be better there as well.
bool EquipView::isWaiting(const Row& row) const {
  return row.piece == PieceId{} ? isComplete(row.kind) : staysBehind(row.piece) || isBetter(row);
}

bool EquipView::isBetter(const Row& row) const {
  return tank_ != TankId{} && row.piece != PieceId{} && wouldMount(tank_, row.piece);
}

// The tank that advice has named for it, else all in the field that have nothing better.
std::vector<TankId> EquipView::meantFor(PieceId piece) const {
  if (advised_.first == piece) return {advised_.second};
  std::vector<TankId> tanks = fieldedTanks();
  std::erase_if(tanks, [piece](TankId tank) { return !wouldMount(tank, piece); });
  return tanks;
}

void EquipView::showSelected() {
  const bool any = !rows_.empty();
  const bool fragments = any && selected_.piece == PieceId{};
  find("empty").setVisible(!any);
  find("equip_btn").setVisible(any);
  find("strength_btn").setVisible(any && !fragments);
  find("strength_btn/redDot").setVisible(staysBehind(selected_.piece));
  // It looks closed, yet tells why when it is pressed.
  find<Button>("strength_btn")
      .setBright(whyNotStrengthen(tables(), user().player(), selected_.piece, user().now()) !=
                 strengthenedToTheCap);
  setRedDot(find("equip_btn"),
            any && (fragments ? isComplete(selected_.kind) : isBetter(selected_)));
  find<Sprite>("btn_txt").setPicture(fragments ? "Resources/common/txt/hecheng.png"
                                               : "Resources/common/txt/zhuangzai.png");
  details_->content().removeChildren();
  if (!any) return;
  const auto& pieces = user().get<Armoury>().pieces;
  find<Button>("equip_btn")
      .setEnabled(fragments ? isComplete(selected_.kind)
                            : tank_ == TankId{} || pieces.at(selected_.piece).tank != tank_,
                  fragments ? "碎片不足，还不能合成" : "这件装备已经装在战车上");
  showDetails(fragments ? OwnedEquip{.kind = selected_.kind} : pieces.at(selected_.piece));
}

void EquipView::showDetails(const OwnedEquip& piece) {
  auto info = std::make_unique<EquipBaseInfo>(piece);
  std::unique_ptr<SuitCell> suit;
  float height = info->height() + kGap;
  if (const auto* kind =
          tables().of<EquipSuit>().find(tables().of<EquipKind>().at(piece.kind).suit)) {
    suit = std::make_unique<SuitCell>(*kind, outfitOf(tables(), user().player(), piece.tank));
    height += suit->height() + suit->below() + kGap;
  }
  std::unique_ptr<AlloyCell> alloys;
  if (selected_.piece != PieceId{} && isOpen(tables(), "alloy", user().commander().level)) {
    alloys = std::make_unique<AlloyCell>(selected_.piece, piece);
    height += AlloyCell::height + kGap;
  }
  const Vec2 offset = details_->offset();
  details_->setInnerSize({details_->size().width, height});
  float top = details_->innerSize().height;
  info->setPosition({kMargin, top});
  top -= info->height() + kGap;
  details_->content().add(std::move(info));
  if (suit) {
    suit->setPosition({kSuitMargin, top - suit->height()});
    top -= suit->height() + suit->below() + kGap;
    details_->content().add(std::move(suit));
  }
  if (alloys) {
    alloys->setPosition({kSuitMargin, top - AlloyCell::height});
    details_->content().add(std::move(alloys));
  }
  details_->scrollTo(offset);
}

void EquipView::mount() {
  if (tank_ != TankId{}) return mountOn(tank_);
  std::vector<TankId> others = allTanks();
  std::erase(others, user().get<Armoury>().pieces.at(selected_.piece).tank);
  const std::vector<TankId> meant = meantFor(selected_.piece);
  const auto isMeant = [meant](TankId tank) { return std::ranges::count(meant, tank) > 0; };
  std::ranges::stable_partition(others, isMeant);
  openView<TankSelectDialog>(
      "Resources/equip/zhuangbei_title.png", "装载", std::move(others),
      [this](TankId tank) { mountOn(tank); },
      [isMeant](Node& row, TankId tank) { setRedDot(row.find("btn"), isMeant(tank)); });
}

// A tank in the field may lose more by it than this one gains.
void EquipView::mountOn(TankId tank) {
  const PieceId piece = selected_.piece;
  Trial trial(tables(), user().player(), user().now());
  const int64_t before = fightPower(trial.formation());
  ::mount(tables(), trial.player().edit<Armoury>(), piece, tank);
  const int64_t loss = before - fightPower(trial.formation());
  if (loss <= 0) return mountOn(tank, piece);
  confirm(
      "装给" + nameOf(tank) + "后，上阵战车的总战力会减少" + shortNumber(loss) + "，确定要装载吗？",
      [=, this] { mountOn(tank, piece); });
}

void EquipView::mountOn(TankId tank, PieceId piece) {
  if (request_) return;
  request_ = requests().send("equip.mount", {{"piece", piece}, {"tank", tank}},
                             [](const Reply&) { toast("装备成功"); });
}

int EquipView::restAfter(int level) const {
  const int own = user().commander().level;
  for (const int rest : {goal_, fairEquipLevel(own), own}) {
    if (level < rest) return rest;
  }
  return (level / 10 + 1) * 10;
}

void EquipView::strengthen() {
  if (request_) return;
  const PieceId id = selected_.piece;
  const OwnedEquip before = user().get<Armoury>().pieces.at(id);
  const auto tell = [=, this](const Reply& reply) {
    const OwnedEquip& now = user().get<Armoury>().pieces.at(id);
    const bool canGoOn = !whyNotStrengthen(tables(), user().player(), id, user().now());
    if (canGoOn && now.level >= restAfter(before.level)) strengthening_.stop();
    const EquipKind& kind = tables().of<EquipKind>().at(now.kind);
    const int64_t gain = kind.amountAt(now.level) - kind.amountAt(before.level);
    const AttributeType type = attributeOf(kind.part);
    if (reply.get<bool>("critical"))
      toastPoints(nameOf(type), gain, true);
    else
      showGain(gainText(type, gain));
  };
  request_ = requests().send("equip.strengthen", {{"piece", id}}, tell);
}

// Rises from the piece's picture, so that the next one can follow at once.
void EquipView::showGain(const std::string& gain) {
  auto& text = find("list_bg_2").make<Text>(gain, 26);
  TextStyle style = text.style();
  style.color = {130, 240, 90, 255};
  style.outline = TextOutline{{20, 20, 10}, 2};
  text.setStyle(style);
  text.keep(ticker().animate(
      0.9f,
      [&text](float t) {
        text.setPosition({106, 430 + 90 * easeOut(t)});
        text.setOpacity(uint8_t(255 * std::min(1.f, 3 * (1 - t))));
      },
      [&text] { text.remove(); }));
}

void EquipView::merge() {
  if (request_) return;
  request_ =
      requests().send("equip.merge", {{"equip", selected_.kind}}, [this](const Reply& reply) {
        // Fragments that are left over don't hold up the next ones that are complete.
        if (!isWaiting(selected_) && isWaiting(rows_.front())) select(rows_.front());
        showAwards(reply.awards());
      });
}
