/*
 * Lets a team gather, then shows how its fights went. News of the team comes from the constructor,
 * from pushes and from the regular wait() requests, and goes through show(). The result can arrive
 * in the reply to start(), wait() or back(), whichever is answered with it, and each hands it to
 * end(), which replaces this dialog with the result dialog. A pending request_ holds off both
 * leaving and waiting, so that these don't cross with a start.
 */
#include "view/groupBattles/GroupTeamDialog.h"

#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "utils/AwardUtils.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/battle/showFight.h"
#include "view/template/ListRow.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

std::string gainOf(const GroupResult& result) {
  // The first award needs two stages. From there on, an empty list can only mean that the awards
  // for these stages were received earlier.
  if (result.passed < 2) return "每突破两关得一份奖励";
  if (result.awards.empty()) return "这几关的奖励今日已得";
  AwardList all;
  add(all, result.awards);
  std::string gain = "获得";
  for (const AwardEntry& award : all) {
    const AwardLook look = lookOf(award);
    gain += " " + look.name + "x" + shortNumber(look.count);
  }
  return gain;
}

}  // namespace

// The number pushed with "group.fought" isn't used. The push merely brings the next wait()
// forward, and the reply to that carries the result.
GroupTeamDialog::GroupTeamDialog(GroupTeam team, NextTeam next)
    : ListDialog("Resources/groupBattles/team.png",
                 [this](int row) { return makeRow(size_t(row)); }),
      next_(std::move(next)),
      gathering_(ticker().every(float(groupWait) + 0.5f, [this] { wait(); })),
      changed_(requests().onPush<GroupTeam>("group.team",
                                            [this](const GroupTeam& next) { show(next); })),
      fought_(requests().onPush<int>("group.fought", [this](int) { wait(); })) {
  setName("GroupTeamDialog");
  show(std::move(team));
}

// The team may have set out just before: its result still comes here.
void GroupTeamDialog::back() {
  // A second press, or one while the start is under way, is dropped.
  if (request_) return;
  request_ = requests().send("group.leave", {}, [this](const Reply& reply) {
    if (reply.has("result")) return end(reply);
    close();
  });
}

bool GroupTeamDialog::leads() const {
  // The first member is the leader. front() needs a team that isn't empty, which show() ensures by
  // never storing an empty one.
  return team_.members.front().player == user().commander().id;
}

// Also tells the server that the player is still there.
void GroupTeamDialog::wait() {
  // One question at a time. While a start or a leave is pending this one is skipped, since that
  // reply can bring the result itself.
  if (waiting_ || request_) return;
  waiting_ = requests().sendQuietly(
      "group.wait", {},
      [this](const Reply& reply) {
        if (reply.has("result")) return end(reply);
        auto team = reply.get<GroupTeam>("team");
        // Most answers repeat what is known, so the rows are rebuilt only if the start time or the
        // number of members differs. An empty team differs in number and so reaches show(), which
        // closes the dialog.
        const bool isNews =
            team.since != team_.since || team.members.size() != team_.members.size();
        if (isNews) show(std::move(team));
      },
      [this](Refusal why) {
        showRefusal(why);
        close();
      });
}

std::unique_ptr<Node> GroupTeamDialog::makeRow(size_t seat) {
  // There is a row for each possible seat. With two members, seats 0 and 1 show them and the rest
  // show that a comrade is awaited.
  if (seat >= team_.members.size()) {
    return std::make_unique<ListRow>(
        ListRow::Content{.name = "等待队友加入", .line = "附近的指挥官很快就会赶来"});
  }
  const GroupMember& member = team_.members[seat];
  return std::make_unique<ListRow>(ListRow::Content{
      .icon = headPicture(member.head),
      .name = member.name,
      .line = std::to_string(member.level) + "级",
      .value = "战力 " + shortNumber(member.power),
      .detail = seat == 0 ? "队长，第1个出战" : "第" + std::to_string(seat + 1) + "个出战",
      .detailColor = ink::kGreen});
}

void GroupTeamDialog::show(GroupTeam team) {
  // An empty team means that the player is no longer in it. This must return before the assignment
  // below, because leads() and the footer rely on a first member.
  if (team.members.empty()) {
    close();
    return toast("太久没有出击，队伍已由队友接手");
  }
  team_ = std::move(team);
  const std::string late = "人齐后" + std::to_string(leaderWait) + "秒还没出击";
  Node& foot = this->foot(leads() ? "前一位倒下后，下一位接着打。\n" + late + "，队友可能接手带队"
                                  : "等待队长出击。" + late + "，就换队友带队");
  Node& place = foot.find("redBtn");
  if (!leads()) {
    place.removeChildren();
  } else if (place.children().empty()) {  // another one would lose a press that is under way
    startBtn_ = &redButton(foot, "出击", [this] { start(); });
  }
  // After a change of leader the pointer may be that of a removed button. It is used only while
  // the player leads, when the branch above has kept or made one.
  if (leads()) startBtn_->setEnabled(team_.members.size() >= leastGroup, wordsOf(groupTooSmall));
  showRows(int(groupSize));
}

void GroupTeamDialog::start() {
  request_ = requests().send("group.start", {}, [this](const Reply& reply) { end(reply); });
}

void GroupTeamDialog::end(const Reply& reply) {
  auto result = reply.get<GroupResult>("result");
  // The awards travel beside the result in the reply, so they are copied in before the result is
  // passed on.
  result.awards = reply.awards();
  close();
  openView<GroupResultDialog>(result, next_);
}

GroupResultDialog::GroupResultDialog(GroupResult result, const NextTeam& next)
    : ListDialog("Resources/groupBattles/result.png",
                 [this](int row) { return makeRow(size_t(row)); }),
      result_(std::move(result)) {
  setName("GroupResultDialog");
  useMaterial(Material::Card);
  const bool whole = result_.passed == int(groupStagesOf(tables(), result_.scene).size());
  Node& foot =
      this->foot((whole ? "副本全部攻克！" : "突破" + std::to_string(result_.passed) + "关。") +
                 gainOf(result_));
  auto& again = redButton(foot, "继续组队", [this, gather = forOpener(next.gather)] {
    close();
    gather();
  });
  // Asked once now and again with each change of the user's data, so the button disappears as soon
  // as another team would bring nothing.
  const auto offer = [&again, mayGather = next.mayGather] { again.setVisible(mayGather()); };
  offer();
  changed_ = user().onChange(offer);  // members other than the leader learn the result first
  showRows(int(result_.parts.size()));
  stayUntilSeen();
}

void GroupResultDialog::back() {
  if (isSeen()) close();
}

std::unique_ptr<Node> GroupResultDialog::makeRow(size_t number) {
  const GroupResult::Part& part = result_.parts[number];
  // Stages count from 1 and the table's list from 0: stage 3 takes its name from index 2.
  auto row = std::make_unique<ListRow>(ListRow::Content{
      .name = "第" + std::to_string(part.stage) + "关",
      .line = groupStagesOf(tables(), result_.scene).at(size_t(part.stage) - 1)->name,
      .value = part.name,
      .detail = part.won ? "突破" : "倒下",
      .detailColor = part.won ? ink::kGreen : ink::kRed});
  // The fight is copied into the callback, so the button doesn't depend on the reference to the
  // part.
  blueButton(*row, "观看", [this, fight = part.fight] { watching_ = watchFight(fight); });
  row->closeUp();
  return row;
}
