#pragma once

#include <vector>

#include "rules/Ids.h"
#include "rules/talk/Review.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/common/Draft.h"
#include "view/common/EmptyNote.h"
#include "widget/ListView.h"

// What players think of a tank.
class CommentDialog : public BaseDialog {
 public:
  explicit CommentDialog(TankId tank);

 private:
  void show(const Reply& reply);
  void post();
  void like(size_t row);

  TankId tank_;
  std::vector<Review> reviews_;
  ListView list_;
  TextField& field_;
  Draft draft_{field_};
  EmptyNote* none_;
  PendingReply listing_, post_, like_;
};
