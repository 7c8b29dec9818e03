#include "view/mission/MissionDialog.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Unlocks.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const MissionState& state() {
  return user().get<MissionState>();
}

bool isDone() {
  return state().running && user().now() >= state().end;
}

std::string timeText() {
  return isDone() ? "已完成" : "剩余 " + clockText(state().end - user().now());
}

std::string status() {
  return !state().running ? "可接受" : isDone() ? "可领取" : "执行中";
}

const Entrance entrance{ModuleType::Missions, [] { openView<MissionDialog>(); }, status};
const RedDotRule waits{"reward", [] {
                         if (!isOpen(tables(), "reward", user().commander().level)) return false;
                         return state().running ? isDone() : !state().offered.empty();
                       }};

constexpr float kRow = 176;
constexpr Rect kBriefing{24, 14, 640, 84};

Text& addText(Node& parent, std::string_view text, Vec2 position, const TextStyle& style) {
  auto& line = parent.make<Text>(text);
  line.setStyle(style);
  line.setAnchor({0, 0.5f});
  line.setPosition(position);
  return line;
}

}  // namespace

MissionDialog::MissionDialog()
    : ListDialog(
          "Resources/task/missions.png", [this](int row) { return rowOf(row); }, kRow) {
  useMaterial(Material::Card);
  show();
  following_ = followTime([this] { show(); }, [this] { showTime(); });
}

void MissionDialog::showTime() {
  if (!isCounting_) return;
  if (isDone()) return show();
  list().scroll().find<Text>("time").setText(timeText());
}

void MissionDialog::show() {
  if (state().running) {
    const auto& text = tables().of<IntelligenceText>().at(state().intelligence).text;
    const auto& bonus = tables().of<IntelligenceBonus>().at(state().intelligence);
    const AwardEntry& price = tables().of<IntelligencePrice>().at(state().intelligence).price;
    if (state().hasBought) {
      foot("情报已生效：战功 +" + std::to_string(bonus.percent) + "%")
          .find("redBtn")
          .removeChildren();
    } else {
      redButton(foot("情报：" + text), "购买", [this] { buyIntelligence(); });
      note("情报可使战功+" + std::to_string(bonus.percent) + "%，售价" + shortNumber(price.num) +
           lookOf(price).name);
    }
    if (state().hasBought) note("战功 " + std::to_string(user().get<Exploits>().held));
    return showRows(1);
  }
  foot("一次执行一个任务。完成后会有新的悬赏。").find("redBtn").removeChildren();
  note("战功 " + std::to_string(user().get<Exploits>().held));
  showRows(int(state().offered.size()));
}

std::unique_ptr<Node> MissionDialog::rowOf(int row) {
  const int id = state().running ? state().running : state().offered[size_t(row)];
  const auto& mission = tables().of<Mission>().at(id);
  isCounting_ = state().running && !isDone();
  auto item = std::make_unique<Node>();
  auto& ground = item->make<ImageView>();
  ground.setPicture("Resources/common/img/c_1.png");
  ground.setSlice(Rect{20, 20, 746, 68});
  ground.setSize({920, kRow - 6});
  ground.setPosition({460, (kRow - 6) / 2});
  auto& title = addText(*item, mission.title, {24, 144},
                        type::heading(colorOf(QualityType(mission.quality))));
  addText(*item, "悬赏人：" + mission.commander,
          {title.position().x + title.size().width + 24, 144}, type::text(ink::kQuiet));
  auto& briefing = addText(*item, mission.briefing, {kBriefing.x, kBriefing.y}, type::small());
  briefing.setAnchor({0, 0});
  briefing.setBox(Size{kBriefing.width, kBriefing.height + 20});
  briefing.setAlign(Align::Start, Align::Center);
  addText(*item, "钻石 " + std::to_string(mission.diamonds), {690, 144}, type::text(ink::kGreen));
  const IntelligenceBonus* bonus =
      state().hasBought ? &tables().of<IntelligenceBonus>().at(state().intelligence) : nullptr;
  addText(*item, "战功 " + std::to_string(exploitsOf(mission, bonus)), {800, 144},
          type::text(ink::kGreen));
  addText(*item,
          state().running ? timeText() : "耗时 " + std::to_string(mission.length / 3600) + "小时",
          {690, 108}, type::text(ink::kGold))
      .setName("time");
  Node& place = item->make<Node>("redBtn");
  place.setPosition({800, 48});
  if (state().running)
    redButton(*item, isDone() ? "领取" : "执行中", [this] {
      claim();
    }).setEnabled(isDone(), wordsOf(noMissionDone));
  else
    redButton(*item, "接受", [this, &mission] { accept(mission); }).setRedDot(true);
  return item;
}

void MissionDialog::accept(const Mission& mission) {
  if (request_) return;
  request_ = requests().send("offer_reward.accept", {{"mission", mission.id}});
}

void MissionDialog::claim() {
  if (request_) return;
  request_ = requests().send("offer_reward.claim", {}, [](const Reply& reply) {
    const AwardLook diamonds = lookOf(reply.awards().front());
    toastMedals(reply.get<int64_t>("exploits"), diamonds.picture, diamonds.count);
  });
}

void MissionDialog::buyIntelligence() {
  if (request_) return;
  request_ = requests().send("offer_reward.buy_intelligence", {},
                             [](const Reply&) { toast("情报已生效"); });
}
