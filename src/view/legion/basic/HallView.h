#pragma once

#include <vector>

#include "rules/legion/LegionClub.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// The hall: members, posts, applications and the legion's log.
class HallView : public ListDialog {
 public:
  HallView();
  void resumed() override;

 private:
  enum Tab { Members, Posts, Audit, News, Ranks };
  void show(int tab);
  void load();
  void offerAudit();
  std::string fateOfLeaver() const;
  std::unique_ptr<Node> rowOf(int row);
  std::unique_ptr<Node> memberRow(const LegionPerson& member);
  std::unique_ptr<Node> postRow(int post);
  std::unique_ptr<Node> legionRow(const LegionCard& legion);
  std::unique_ptr<Node> applicantRow(const LegionPerson& applicant);
  void review(PlayerId player, bool accept);
  void challenge(int post, const LegionPerson& holder);

  int tab_ = 0;
  std::vector<LegionPerson> members_;
  PlayerId heir_{};  // takes over if the player, who commands, leaves
  std::optional<std::vector<LegionPerson>> applicants_;  // none until the answer is there
  std::vector<LegionCard> legions_;
  PendingReply request_, list_, ranks_, candidates_;
  Subscription changed_;
};

// The actions that the player may take on a member.
class MemberDialog : public ListDialog {
 public:
  explicit MemberDialog(LegionPerson member);

 private:
  struct Action {
    std::string name, line;
    std::function<void()> act;
  };
  void ask(const std::string& request, int post, const std::string& question);

  LegionPerson member_;
  std::vector<Action> actions_;
  PendingReply request_;
};
