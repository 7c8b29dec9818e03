#pragma once

#include <functional>

#include "rules/modes/GroupBattle.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// A team that gathers for a dungeon. Its leader decides when it sets out. `again` gathers the next
// team, which the result offers.
class GroupTeamDialog : public ListDialog {
 public:
  explicit GroupTeamDialog(GroupTeam team, std::function<void()> again = {});
  void back() override;

 private:
  std::unique_ptr<Node> makeRow(size_t seat);
  bool leads() const;
  void wait();
  void show(GroupTeam team);
  void start();
  void end(const GroupResult& result);

  GroupTeam team_;
  const std::function<void()> again_;
  StandardButton* startBtn_ = nullptr;
  PendingReply request_, waiting_;
  Subscription gathering_, changed_, fought_;
};

// How far a team came, with all its fights to be watched.
class GroupResultDialog : public ListDialog {
 public:
  explicit GroupResultDialog(GroupResult result, std::function<void()> again = {});

 private:
  std::unique_ptr<Node> makeRow(size_t part);

  GroupResult result_;
  PendingReply watching_;
};
