#pragma once

#include "rules/Items.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/common/EmptyNote.h"
#include "widget/ListView.h"
#include "widget/TabButtonGroup.h"

// The depot: the items to open, use and sell, and the fragments to put together.
class StorageDialog : public BaseDialog {
 public:
  StorageDialog();

 private:
  enum Tab { Items, Fragments };

  void showAll();
  std::unique_ptr<Node> itemRow(ItemId id);
  std::unique_ptr<Node> fragmentRow(EquipId id);
  void merge(EquipId id, int64_t count);

  Node& panel_ = find("panel");
  Node& tabPlace_;
  EmptyNote& empty_;
  int tab_ = Items;
  std::vector<int> rows_;  // ids of items or equipment
  ListView list_;
  TabButtonGroup tabs_;
  PendingReply request_;
  Subscription changed_;
};
