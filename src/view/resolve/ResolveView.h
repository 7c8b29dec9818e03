#pragma once

#include <set>

#include "rules/QualityType.h"
#include "rules/garage/Decomposition.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"
#include "widget/TabButtonGroup.h"

// Turns tanks and equipment that are no longer wanted into materials.
class ResolveView : public BaseView {
 public:
  ResolveView();

 private:
  struct Row {
    TankId tank;
    bool spare;
    PieceId piece;
    QualityType quality;
    bool operator==(const Row&) const = default;
  };
  bool tanksShown() const { return tabs_.selected() == 0; }
  std::vector<Row> rows() const;
  void showAll();  // clears all ticks
  void showCount();
  void tick(int row);
  void tickAll();
  Scrap chosen() const;
  std::string lossOf(const Scrap& scrap) const;
  void ask();

  std::vector<Row> rows_;
  std::set<int> ticked_;
  std::unique_ptr<ListView> list_;
  TabButtonGroup tabs_{[this](int) {
    list_->clear();
    showAll();
  }};
  PendingReply request_;
  Subscription changed_;
};
