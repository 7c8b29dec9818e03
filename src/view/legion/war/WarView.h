#pragma once

#include <optional>

#include "rules/legion/LegionWar.h"
#include "service/Requests.h"
#include "view/template/FieldView.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"

// The war's next evening, and how the legions stand this week.
class WarView : public FieldView {
 public:
  WarView();
  void resumed() override { load(); }

 private:
  void load();
  void show();
  void tellResult();

  WarState state_;
  std::optional<WarRound> known_;  // the last round that the player knows to be over
  PendingReply request_, loading_;
  Subscription changed_, following_, loadingOthers_;
};

// The last evening: the own battles and fighters, the places of all, and what places bring.
class ResultList : public ListDialog {
 public:
  explicit ResultList(WarState state);

 private:
  enum Tab { Battles, Fighters, Places, Awards };
  void show(int tab);
  std::string headingOf(int tab) const;
  std::unique_ptr<Node> rowOf(int row);

  const WarState state_;
  const std::vector<ListRow::Content> awards_;
  int tab_ = 0;
  PendingReply request_;
};
