#include "view/passenger/PassengerDialog.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "utils/TipUtil.h"
#include "view/Alert.h"
#include "view/template/ListRow.h"
#include "widget/Toast.h"

namespace {

std::string gainsOf(const Attributes& sum) {
  std::string text;
  for (const auto type : {AttributeType::Attack, AttributeType::Defence, AttributeType::Hp}) {
    if (sum[type] != 0) text += (text.empty() ? "" : " ") + gainText(type, sum[type]);
  }
  return text;
}

}  // namespace

PassengerDialog::PassengerDialog(PieceId member)
    : ListDialog("Resources/passenger/raise.png", [this](int row) { return rowOf(row); }),
      member_(member) {
  showAll();
  changed_ = user().onChange([this] {
    const auto& crew = user().get<Barracks>().crew;
    std::erase_if(spent_, [&](PieceId id) { return !crew.contains(id); });
    showAll();
  });
}

void PassengerDialog::showAll() {
  const auto& crew = user().get<Barracks>().crew;
  if (!crew.contains(member_)) return close();
  others_.clear();
  for (const auto& [id, other] : crew) {
    if (id != member_ && other.tank == TankId{}) others_.push_back(id);
  }
  // The plainest first, since they are what one spends.
  std::ranges::stable_sort(others_, {}, [&](PieceId id) {
    const CrewKind& kind = tables().of<CrewKind>().at(crew.at(id).kind);
    return std::tuple(kind.position != CrewPosition::Trainee, kind.quality, crew.at(id).exp);
  });

  OwnedCrew raised = crew.at(member_);
  const Attributes before = attributesOf(tables(), raised);
  int64_t exp = 0;
  for (const PieceId id : spent_) exp += expOf(tables(), crew.at(id));
  raised.exp += exp;
  std::string hint = "选择要消耗的乘员";
  if (!spent_.empty()) {
    const Attributes gain = attributesOf(tables(), raised) - before;
    const int level = levelOf(tables(), raised);
    hint = "经验+" + shortNumber(exp);
    if (level > levelOf(tables(), crew.at(member_)))
      hint += "，升至" + std::to_string(level) + "级 " + gainsOf(gain);
  }
  Node& below = foot(hint);
  redButton(below, "升级", [this] { ask(); }).setEnabled(!spent_.empty(), "请先选择要消耗的乘员");
  blueButton(below, "一键选择", [this] { chooseSpare(); })
      .setEnabled(!spareCrew(tables(), user().player(), member_).empty(),
                  others_.empty() ? "没有可以消耗的乘员" : "待命乘员将来可能替换上阵的，不宜消耗");
  showRows(1 + int(others_.size()));
}

// As many as it takes to the highest level that they reach together, the plainest first.
void PassengerDialog::chooseSpare() {
  const auto spare = spareCrew(tables(), user().player(), member_);
  if (const auto no =
          whyNotRaiseCrew(tables(), user().player(), member_, {spare.begin(), spare.end()})) {
    return showRefusal(*no);
  }
  const auto& crew = user().get<Barracks>().crew;
  OwnedCrew raised = crew.at(member_);
  const int before = levelOf(tables(), raised);
  for (const PieceId id : spare) raised.exp += expOf(tables(), crew.at(id));
  const int highest = levelOf(tables(), raised);
  if (highest == before) {
    return toast(spare.size() == others_.size() ? "可消耗乘员的经验加起来还不够升一级"
                                                : "多余乘员不够升级，其余更强或更有潜力，不宜消耗");
  }
  spent_.clear();
  raised = crew.at(member_);
  for (const PieceId id : others_) {
    if (std::ranges::find(spare, id) == spare.end()) continue;
    spent_.insert(id);
    raised.exp += expOf(tables(), crew.at(id));
    if (levelOf(tables(), raised) == highest) break;
  }
  showAll();
}

std::unique_ptr<Node> PassengerDialog::rowOf(int row) {
  const Player& player = user().player();
  const PieceId id = row == 0 ? member_ : others_[size_t(row) - 1];
  const OwnedCrew& member = player.get<Barracks>().crew.at(id);
  const CrewKind& kind = tables().of<CrewKind>().at(member.kind);
  const AwardLook look = lookOf({1, AwardType::Crew, int(member.kind)});
  const CrewLevel& level = crewLevel(tables(), kind, member.exp);
  ListRow::Content content{.icon = look.picture,
                           .name = look.name,
                           .line = std::string(nameOf(kind.position)) + " " +
                                   std::to_string(levelOf(tables(), member)) + "级",
                           .value = row == 0 ? gainsOf(attributesOf(tables(), member))
                                             : "经验+" + shortNumber(expOf(tables(), member)),
                           .detail = row == 0
                                         ? "经验 " + shortNumber(member.exp - level.total(kind)) +
                                               "/" + std::to_string(level.next(kind))
                                         : ""};
  auto item = std::make_unique<ListRow>(content);
  item->find<ImageView>("icon").onClick([kind = int(member.kind)] {
    openTip({1, AwardType::Crew, kind});
  });
  item->find<Text>("value").setMaxWidth(300);  // beside the button
  if (row == 0) {
    if (member.tank != TankId{}) {
      redButton(*item, "下阵", [this] {
        if (request_) return;
        request_ = requests().send("crew.dismiss", {{"member", member_}},
                                   [this](const Reply&) { close(); });
      });
    }
  } else if (spent_.contains(id)) {
    redButton(*item, "取消", [this, id] {
      spent_.erase(id);
      showAll();
    });
  } else {
    blueButton(*item, "选择", [this, id] {
      spent_.insert(id);
      showAll();
    });
  }
  return item;
}

// Somebody who could replace one who serves isn't spent by mistake.
void PassengerDialog::ask() {
  const auto spare = spareCrew(tables(), user().player(), member_);
  const auto best = std::find_if(others_.rbegin(), others_.rend(), [&](PieceId id) {
    return spent_.contains(id) && std::ranges::find(spare, id) == spare.end();
  });
  if (best == others_.rend()) return raise();
  const OwnedCrew& member = user().get<Barracks>().crew.at(*best);
  const std::string among =
      spent_.size() > 1 ? "选中的" + std::to_string(spent_.size()) + "名乘员中，" : "";
  confirm(among + lookOf({1, AwardType::Crew, int(member.kind)}).name + "（" +
              std::to_string(levelOf(tables(), member)) +
              "级）比上阵的更强或更有潜力，确定要消耗吗？",
          [this] { raise(); });
}

void PassengerDialog::raise() {
  if (request_) return;
  const OwnedCrew before = user().get<Barracks>().crew.at(member_);
  request_ = requests().send(
      "crew.raise", {{"member", member_}, {"spent", spent_}}, [this, before](const Reply&) {
        const Player& player = user().player();
        const OwnedCrew& now = player.get<Barracks>().crew.at(member_);
        const Attributes gain = attributesOf(tables(), now) - attributesOf(tables(), before);
        const std::string gains = gainsOf(gain);
        toast(gains.empty() ? "乘员获得了经验" : "升级成功 " + gains);
      });
}
