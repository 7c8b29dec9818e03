#pragma once

#include <functional>
#include <string>
#include <vector>

#include "view/BaseView.h"
#include "view/template/LadderRow.h"

// An award ladder, shown and claimed by its name alone:
//
//   openView<LadderDialog>(LadderDialog::Look{.ladder = "recharge_gift",
//                                             .title = "Resources/rechargeGift/title.png",
//                                             .banner = "Resources/rechargeGift/banner.jpg",
//                                             .headline = "充值越多，奖励越多",
//                                             .rule = "活动期间累计充值达到档位，即可领取奖励",
//                                             .own = [] { return Own{"已累计", "3200钻石"}; }});
//
// A ladder of an event shows by itself how long it still runs.
class LadderDialog : public BaseDialog {
 public:
  struct Own {
    std::string title, value;
  };
  struct Look {
    std::string ladder;         // name of the ladder
    std::string title, banner;  // pictures
    std::string headline, rule;
    std::string condition = {};     // for rows without a title: "累计登录%d天"
    std::function<Own()> own = {};  // the player's own number; without one the last award
  };
  explicit LadderDialog(Look look);

 private:
  void showLastAward();
  void show();

  Look look_;
  const AnyLadder& ladder_;
  std::vector<Rung> rungs_;
  PendingReply request_;
  ListView list_{find<ScrollView>("list"), LadderRow::cell, [this](int row) {
                   return std::make_unique<LadderRow>(ladder_, rungs_[size_t(row)], look_.condition,
                                                      request_);
                 }};
  Subscription following_;
};
