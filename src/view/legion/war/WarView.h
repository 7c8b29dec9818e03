#pragma once

#include "rules/legion/LegionWar.h"
#include "service/Requests.h"
#include "view/template/FieldView.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"

// The war's next evening, and how the legions stand this week.
class WarView : public FieldView {
 public:
  WarView();

 private:
  void load();
  void show();

  WarState state_;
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
  std::unique_ptr<Node> rowOf(int row);

  const WarState state_;
  const std::vector<ListRow::Content> awards_;
  int tab_ = 0;
  PendingReply request_;
};
