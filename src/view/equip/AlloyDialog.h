#pragma once

#include "rules/garage/Alloy.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"
#include "widget/TabButtonGroup.h"

// The player's alloys, to be raised, and those in equipment for which there are enough others.
// Opened for a slot of a piece, to be put there too.
class AlloyDialog : public BaseDialog {
 public:
  AlloyDialog();
  AlloyDialog(PieceId piece, size_t slot);

 private:
  struct Row {
    int level;
    int64_t count;
    PieceId carrier{};  // PieceId{}: in store
  };
  const int* mounted() const;         // level in the slot, or null if opened without one
  std::vector<Row> raisable() const;  // in the formation's equipment, one of each level
  void showAll();
  std::unique_ptr<Node> cell(const Row& row);
  void mountBest();
  void mount(int level);
  void raise(const Row& row);

  PieceId piece_{};
  size_t slot_ = 0;
  std::vector<Row> rows_;
  ListView list_;
  TabButtonGroup tabs_;
  PendingReply request_;
  Subscription changed_;
};

// In a trial of what that brings: those that leave the equipment aren't kept.
void mountBetterAlloys(Player& player);
