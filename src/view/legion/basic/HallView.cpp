#include "view/legion/basic/HallView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "rules/battle/FightRecord.h"
#include "rules/data/Tables.h"
#include "rules/legion/LegionWar.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/battle/showFight.h"
#include "view/common/RedDot.h"
#include "view/examine/ExamineDialog.h"
#include "view/legion/MainView.h"
#include "view/legion/basic/TextDialog.h"
#include "view/template/ListRow.h"
#include "widget/ViewStack.h"

namespace {

ListRow::Content personContent(const LegionPerson& person) {
  return {.icon = headPicture(person.head),
          .name = person.name,
          .line = std::to_string(person.level) + "级  战力 " + shortNumber(person.power)};
}

bool isSelf(const LegionPerson& person) {
  return person.id == user().commander().id;
}

}  // namespace

HallView::HallView()
    : ListDialog("Resources/legion/title_hall.png", [this](int row) { return rowOf(row); }),
      changed_(legionModel().onChange([this] {
        offerAudit();
        if (tab_ == News) show(News);
        load();
      })) {
  useMaterial(Material::Canvas);
  tabs({"成员", "职务", "审核", "动态", "排行"}, [this](int tab) { show(tab); });
  addRedDot(find("tabs").find("tab3"), "legion_tab_3");
  offerAudit();
  load();
}

// Only officers review applications, and the player may become one at any time.
void HallView::offerAudit() {
  const bool reviews = isOfficer(membership());
  Node& all = find("tabs");
  all.find("tab3").setVisible(reviews);
  const float width = all.find("tab2").position().x;
  for (int tab = Audit + 1; tab <= Ranks; ++tab) {
    all.find("tab" + std::to_string(tab + 1))
        .setPosition({width * float(reviews ? tab : tab - 1), 0});
  }
  if (tab_ == Audit && !reviews) tabs().select(Members);
}

void HallView::resumed() {
  load();
}

void HallView::load() {
  list_ = requests().sendQuietly("legion.members", {}, [this](const Reply& reply) {
    members_ = reply.get<std::vector<LegionPerson>>("members");
    heir_ = reply.get<PlayerId>("heir");
    if (tab_ == Members || tab_ == Posts) show(tab_);
  });
  ranks_ = requests().sendQuietly("legion.list", {}, [this](const Reply& reply) {
    legions_ = reply.get<std::vector<LegionCard>>("legions");
    if (tab_ == Ranks) show(Ranks);
  });
  if (!isOfficer(membership())) return;
  candidates_ = requests().sendQuietly("legion.applicants", {}, [this](const Reply& reply) {
    applicants_ = reply.get<std::vector<LegionPerson>>("applicants");
    if (tab_ == Audit) show(Audit);
  });
}

void HallView::show(int tab) {
  tab_ = tab;
  for (const char* button : {"blueBtn", "redBtn"}) find("foot").find(button).removeChildren();
  note(std::to_string(legionModel().state().card.members) + "/" + std::to_string(mostMembers) +
       "人");
  switch (tab) {
    case Members: {
      Node& place = foot("司令" + std::to_string(longestAbsence / days(1)) +
                         "天不上线，就由副司令等依次接任");
      if (members_.empty()) return showRows(0, "正在集合");
      if (isOfficer(membership())) {
        blueButton(place, "军团邮件", [this] {
          if (members_.size() == 1) return showRefusal(nobodyToWriteTo);
          writeToMembers();
        });
      }
      redButton(place, "退出军团", [this] {
        confirm("确定要退出军团吗？\n" + fateOfLeaver() + "\n" +
                    std::to_string(rejoinAfter / hours(1)) + "小时后才能加入或创建军团",
                [this] {
                  request_ = requests().send("legion.leave", {}, [this](const Reply&) { close(); });
                });
      });
      return showRows(int(members_.size()));
    }
    case Posts:
      blueButton(
          foot("副司令、参谋长由司令任命，其余职务打赢现任者即可取而代之。今日剩余" +
               std::to_string(postFightsADay - membership().postFights.today(user().now())) + "次"),
          "说明", openLegionRules);
      return showRows(privatePost - 1);
    case Audit: {
      const bool open = legionModel().state().card.isOpen;
      blueButton(foot(open ? "现在任何人都可以直接加入" : "新成员需要审核"),
                 open ? "开启审核" : "自由加入", [this, open] {
                   request_ = legionModel().ask("legion.set_open", {{"open", !open}});
                 });
      return showRows(applicants_ ? int(applicants_->size()) : 0,
                      applicants_ ? "暂无入团申请" : "正在查看申请");
    }
    case Ranks:
      own(nullptr);
      return showRows(int(legions_.size()), "正在查看排行");
    default:
      own(nullptr);
      return showRows(int(legionModel().state().news.size()));
  }
}

std::string HallView::fateOfLeaver() const {
  std::string fate = "已获得的收益会保留";
  const int post = membership().post;
  const auto heir = std::ranges::find(members_, heir_, &LegionPerson::id);
  if (members_.size() == 1) {
    fate = "您是最后一名成员，军团将会解散";
  } else if (post == legionCommander && heir != members_.end()) {
    fate += "\n" + heir->name + "将接任司令\n司令之职不能自行收回";
  } else if (post < privatePost) {
    fate += "\n您将失去" + postName(post) + "之职";
  }
  if (members_.size() > 1 && user().get<WarEntry>().evening == nextWar(user().now()).time)
    fate += "\n除非军团解散，报名的军团战仍会出战";
  if (weekOf(membership().bossFought) == weekOf(user().now()))
    fate += "\n本周不能再随其他军团挑战BOSS";
  return fate;
}

std::unique_ptr<Node> HallView::rowOf(int row) {
  if (tab_ == Members) return memberRow(members_[size_t(row)]);
  if (tab_ == Posts) return postRow(row + 1);
  if (tab_ == Audit) return applicantRow((*applicants_)[size_t(row)]);
  if (tab_ == Ranks) return legionRow(legions_[size_t(row)]);
  const LegionNews& news = legionModel().state().news[size_t(row)];
  return std::make_unique<ListRow>(
      ListRow::Content{.name = news.text, .line = momentText(news.time, user().now())});
}

std::unique_ptr<Node> HallView::memberRow(const LegionPerson& member) {
  ListRow::Content content = personContent(member);
  content.value = postName(member.post);
  content.detail = "贡献经验 " + shortNumber(member.merit);
  auto row = std::make_unique<ListRow>(content);
  if (isSelf(member)) return row;
  blueButton(*row, "查看", [id = member.id] { examine(id); });
  if (isOfficer(membership()) && member.post > membership().post) {
    redButton(*row, "管理", [member] { openView<MemberDialog>(member); });
  }
  return row;
}

std::unique_ptr<Node> HallView::postRow(int post) {
  const LegionPost& row = tables().of<LegionPost>().at(post);
  const auto holder =
      std::find_if(members_.begin(), members_.end(),
                   [post](const LegionPerson& member) { return member.post == post; });
  ListRow::Content content{.icon = "Resources/legion/seat.png", .name = "虚位以待"};
  if (holder != members_.end()) {
    content = personContent(*holder);
  } else if (row.isContested) {
    content.line = "由考官把守";
  }
  content.value = row.name;
  const bool paysToday = post != membership().post || post == paidPost(membership(), user().now());
  content.detail = (paysToday ? "工资 " : "明日起工资 ") + std::to_string(row.percent) + "%";
  auto item = std::make_unique<ListRow>(content);
  if (row.isContested && post < membership().post) {
    const LegionPerson opponent = holder == members_.end() ? LegionPerson{} : *holder;
    redButton(*item, "挑战", [this, post, opponent] { challenge(post, opponent); });
  }
  return item;
}

std::unique_ptr<Node> HallView::legionRow(const LegionCard& legion) {
  const bool isOwn = legion.id == membership().legion;
  return std::make_unique<ListRow>(
      ListRow::Content{.icon = emblemPicture(legion.emblem),
                       .name = "第" + std::to_string(legion.place) + "名  " + legion.name,
                       .line = "司令 " + legion.leader,
                       .value = std::to_string(legionLevelAt(tables(), legion.exp).id) + "级",
                       .detail = std::to_string(legion.members) + "人",
                       .detailColor = isOwn ? ink::kGreen : ink::kQuiet});
}

std::unique_ptr<Node> HallView::applicantRow(const LegionPerson& applicant) {
  auto row = std::make_unique<ListRow>(personContent(applicant));
  blueButton(*row, "拒绝", [this, id = applicant.id] { review(id, false); });
  redButton(*row, "同意", [this, id = applicant.id] { review(id, true); });
  return row;
}

void HallView::review(PlayerId player, bool accept) {
  request_ = legionModel().ask("legion.review", {{"player", player}, {"accept", accept}});
}

void HallView::challenge(int post, const LegionPerson& holder) {
  request_ = requests().send(
      "legion.challenge_post", {{"post", post}, {"holder", holder.id}, {"power", holder.power}},
      [post](const Reply& reply) {
        showFight(reply, {.gain = "就任" + tables().of<LegionPost>().at(post).name});
      },
      [this](Refusal why) {
        if (why == postHolderChanged || why == enemyStronger) load();
      });
}

MemberDialog::MemberDialog(LegionPerson member)
    : ListDialog("Resources/legion/title_member.png",
                 [this](int row) {
                   const Action& action = actions_[size_t(row)];
                   auto item = std::make_unique<ListRow>(
                       ListRow::Content{.name = action.name, .line = action.line});
                   redButton(*item, "确定", action.act);
                   return item;
                 }),
      member_(std::move(member)) {
  useMaterial(Material::Canvas);
  const auto add = [this](const char* name, const char* line, const char* request, int post,
                          const std::string& cost = {}) {
    actions_.push_back({name, line, [this, name, request, post, cost] {
                          ask(request, post, std::string(name) + "：" + member_.name + "？" + cost);
                        }});
  };
  if (membership().post == legionCommander) {
    if (member_.post != 2) add("任命为副司令", "可审核申请、发布公告", "legion.appoint", 2);
    if (member_.post != 3) add("任命为参谋长", "可审核申请、发布公告", "legion.appoint", 3);
    if (member_.post <= lastTrustedPost) {
      add("免去职务", "成为列兵，可以重新晋升", "legion.appoint", privatePost);
    }
    const auto& posts = tables().of<LegionPost>();
    const LegionPost& next = posts.at(postAfterTransfer(member_.post));
    add("转让司令之职", "由对方领导军团", "legion.transfer", 0,
        "\n您将改任" + next.name + "\n工资由" + std::to_string(posts.at(legionCommander).percent) +
            "%降为" + std::to_string(next.percent) + "%\n司令之职不能自行收回");
  }
  add("请出军团", "对方保留已获得的收益", "legion.dismiss", 0);
  note(member_.name);
  showRows(int(actions_.size()));
}

void MemberDialog::ask(const std::string& request, int post, const std::string& question) {
  confirm(question, [this, request, post] {
    request_ = legionModel().ask(request, {{"player", member_.id}, {"post", post}},
                                 [this](const Reply&) { close(); });
  });
}
