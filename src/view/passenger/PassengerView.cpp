#include "view/passenger/PassengerView.h"

#include <algorithm>

#include "engine/Text.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/passenger/PassengerDialog.h"
#include "view/passenger/RecruitDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Crew, [] { openView<PassengerView>(); }};

bool couldBeServedBetter(TankId tank) {
  const auto fielded = fieldedTanks();
  return std::ranges::find(fielded, tank) != fielded.end() && canSeatBetter(tank);
}
const RedDotRule betterCrewWaits{
    "mv_passenger", [] { return std::ranges::any_of(fieldedTanks(), couldBeServedBetter); }};

// The member with the lowest level gets all that is spare.
void adviseToRaise(Advisor& advisor, TankId tank, const std::set<PieceId>& spare) {
  const Player& player = user().player();
  PieceId last{};
  const auto levelOf = [&](PieceId id) {
    return ::levelOf(tables(), player.get<Barracks>().crew.at(id));
  };
  for (const PieceId id : crewOf(tables(), player, tank)) {
    if (id == PieceId{} || whyNotRaiseCrew(tables(), player, id, spare)) continue;
    if (last == PieceId{} || levelOf(id) < levelOf(last)) last = id;
  }
  if (last == PieceId{}) return;
  advisor.offer({.name = "乘员升级",
                 .line = nameOf(tank) + "的乘员可以用多余乘员升级",
                 .place =
                     [tank, last] {
                       openView<PassengerView>().lookAt(tank);
                       openView<PassengerDialog>(last);
                     }},
                [&](Trial& trial) {
                  auto& crew = trial.player().edit<Barracks>().crew;
                  for (const PieceId other : spare)
                    crew.at(last).exp += expOf(tables(), crew.at(other));
                });
}

void adviseOnCrew(Advisor& advisor) {
  const Player& player = user().player();
  const auto spare = spareCrew(tables(), player);
  for (const TankId tank : advisor.tanks()) {
    if (couldBeServedBetter(tank)) {
      advisor.offer(
          {.name = "乘员上阵", .line = nameOf(tank) + "有更好的乘员可以上阵", .tank = tank},
          [tank](Trial& trial) {
            for (const PieceId member : bestCrew(tables(), trial.player(), tank)) {
              if (member != PieceId{})
                seat(tables(), trial.player().edit<Barracks>(), member, tank);
            }
          });
    }
    adviseToRaise(advisor, tank, {spare.begin(), spare.end()});
    if (std::ranges::count(bestCrew(tables(), player, tank), PieceId{}) > 0 &&
        !whyNotDrawCrew(tables(), player, CrewPool::Recruits, 1, user().now())) {
      advisor.suggest({.name = "招募乘员",
                       .line = nameOf(tank) + "还缺乘员，可以用银币招募",
                       .place =
                           [tank] {
                             openView<PassengerView>().lookAt(tank);
                             openView<RecruitDialog>();
                           },
                       .price = {crewPrice(CrewPool::Recruits, 1)}},
                      5);
    }
  }
}
const Advice onCrew{ModuleType::Crew, adviseOnCrew};

constexpr int kHelp = 25;

std::string lineOf(const OwnedCrew& member) {
  const CrewKind& kind = tables().of<CrewKind>().at(member.kind);
  return std::string(nameOf(kind.position)) + " " + std::to_string(levelOf(tables(), member)) +
         "级" + (member.tank == TankId{} ? "" : "·" + nameOf(member.tank));
}

bool isTrainee(const OwnedCrew& member) {
  return tables().of<CrewKind>().at(member.kind).position == CrewPosition::Trainee;
}

// Those whose own tank doesn't fight come, too.
bool couldCome(const OwnedCrew& member, TankId tank) {
  const auto fielded = fieldedTanks();
  return !isTrainee(member) && member.tank != tank &&
         std::ranges::find(fielded, member.tank) == fielded.end();
}

}  // namespace

PassengerView::PassengerView()
    : FigureView("Resources/passenger/title.png", "Resources/passenger/bg.jpg") {
  redButton(figure(), "招募", [] { openView<RecruitDialog>(); });
  offerHelp(kHelp);
  const auto showAll = [this] {
    showTanks(
        allTanks(), [this](TankId) { showTank(); }, couldBeServedBetter);
  };
  changed_ = user().onChange(showAll);
  showAll();
}

void PassengerView::showTank() {
  const Player& player = user().player();
  showTankAsFigure();
  seats_ = crewOf(tables(), player, tank());
  const bool isFull = std::ranges::find(seats_, PieceId{}) == seats_.end();
  auto& best = blueButton(figure(), "一键上阵", [this] { serveBest(); });
  best.setEnabled(bestCrew(tables(), player, tank()) != seats_,
                  isFull ? "已是最佳乘员阵容" : "没有合适的待命乘员，请先招募");
  best.setRedDot(couldBeServedBetter(tank()));
  std::vector<Slot> slots;
  for (size_t seat = 0; seat < seats_.size(); ++seat) {
    Slot slot{.picture = {}, .line = nameOf(CrewPosition(seat + 1)), .click = [this, seat] {
                tapSeat(seat);
              }};
    if (seats_[seat] != PieceId{}) {
      const OwnedCrew& member = player.get<Barracks>().crew.at(seats_[seat]);
      slot.picture = lookOf({1, AwardType::Crew, int(member.kind)}).picture;
      slot.line = std::to_string(levelOf(tables(), member)) + "级";
    }
    slots.push_back(slot);
  }
  showSlots(slots);
  const Attributes sum = crewBonus(tables(), player, tank());
  std::vector<Fact> facts;
  for (const auto type : {AttributeType::Attack, AttributeType::Defence, AttributeType::Hp}) {
    facts.push_back(
        {nameOf(type), "+" + std::to_string(sum[type]), sum[type] ? ink::kGreen : ink::kWhite});
  }
  // Trainees only serve to raise others.
  int waiting = 0, trainees = 0;
  for (const auto& [id, member] : player.get<Barracks>().crew) {
    trainees += isTrainee(member);
    waiting += couldCome(member, tank());
  }
  facts.push_back({});
  facts.push_back({"待命乘员", std::to_string(waiting), ink::kGold});
  if (trainees > 0) facts.push_back({"经验乘员", std::to_string(trainees), ink::kGold});
  showInfo("乘员加成", facts);
  showWaiting();
}

// Who could take a seat, the best first.
void PassengerView::showWaiting() {
  std::vector<std::pair<int64_t, PieceId>> sorted;
  const auto& crew = user().get<Barracks>().crew;
  for (const auto& [id, member] : crew) {
    if (!couldCome(member, tank())) continue;
    sorted.emplace_back(-fightPower(attributesOf(tables(), member)), id);
  }
  std::ranges::sort(sorted);
  std::vector<StoreList::Thing> things;
  for (const auto& [power, id] : sorted) {
    const OwnedCrew& member = crew.at(id);
    const AwardLook look = lookOf({1, AwardType::Crew, int(member.kind)});
    things.push_back({look.picture, look.name, lineOf(member), colorOf(look.quality),
                      [this, id = id] { offerSeat(id); }});
  }
  waiting_.show(std::move(things));
}

void PassengerView::tapSeat(size_t seat) {
  if (seats_[seat] != PieceId{}) {
    openView<PassengerDialog>(seats_[seat]);
    return;
  }
  const PieceId best = bestCrew(tables(), user().player(), tank())[seat];
  if (best != PieceId{}) return serve(best);
  toast("没有待命的" + std::string(nameOf(CrewPosition(seat + 1))) + "，请先招募");
}

// Somebody better keeps the seat unless the player insists.
void PassengerView::offerSeat(PieceId member) {
  const auto& crew = user().get<Barracks>().crew;
  const auto powerOf = [&](PieceId id) { return fightPower(attributesOf(tables(), crew.at(id))); };
  const auto kindOf = [&](PieceId id) -> const CrewKind& {
    return tables().of<CrewKind>().at(crew.at(id).kind);
  };
  const PieceId now = seats_[seatOf(kindOf(member).position)];
  if (now == PieceId{} || powerOf(now) <= powerOf(member)) return serve(member);
  confirm(kindOf(member).name + "不如现在的" + kindOf(now).name + "，确定要换上吗？",
          [this, member] { serve(member); });
}

void PassengerView::serve(PieceId member) {
  if (request_) return;
  request_ = requests().send("crew.serve", {{"member", member}, {"tank", tank()}},
                             [](const Reply&) { toast("上阵成功"); });
}

void PassengerView::serveBest() {
  if (request_ || tank() == TankId{}) return;
  request_ = requests().send("crew.serve_best", {{"tank", tank()}},
                             [](const Reply&) { toast("上阵成功"); });
}
