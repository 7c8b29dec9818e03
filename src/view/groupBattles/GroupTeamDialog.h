#pragma once

#include <functional>

#include "rules/modes/GroupBattle.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// What the result of one team offers.
struct NextTeam {
  std::function<bool()> mayGather;
  std::function<void()> gather;
};

// A team that gathers for a dungeon. Its leader decides when it sets out.
class GroupTeamDialog : public ListDialog {
 public:
  GroupTeamDialog(GroupTeam team, NextTeam next);
  void back() override;

 private:
  std::unique_ptr<Node> makeRow(size_t seat);
  bool leads() const;
  void wait();
  void show(GroupTeam team);
  void start();
  void end(const Reply& reply);

  GroupTeam team_;
  const NextTeam next_;
  StandardButton* startBtn_ = nullptr;
  PendingReply request_, waiting_;
  Subscription gathering_, changed_, fought_;
};

// How far a team came, with all its fights to be watched.
class GroupResultDialog : public ListDialog {
 public:
  GroupResultDialog(GroupResult result, const NextTeam& next);
  void back() override;

 private:
  std::unique_ptr<Node> makeRow(size_t part);

  GroupResult result_;
  PendingReply watching_;
  Subscription changed_;
};
