#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "rules/Ranking.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// A player's line in a ranking.
class RankingRow : public BaseItem {
 public:
  RankingRow(const RankRow& row, const AwardList& awards, bool own);
};

// "第3名", "未上榜", or nothing as long as the answer isn't there.
std::string placeText(const std::optional<RankRow>& own);

// A ranking, shown by its name alone, with the awards of its places and the player's own line:
//
//   openView<RankingDialog>(RankingDialog::Look{.ranking = "world_boss",
//                                               .title = "Resources/boss/ranking.png",
//                                               .awards = "boss_award",
//                                               .note = "22:00结算，奖励由邮件发放"});
class RankingDialog : public ListDialog {
 public:
  struct Look {
    std::string ranking;                            // name of the ranking
    std::string title;                              // path of a picture
    std::string awards = {};                        // table of the awards by place
    AwardList (*awardOf)(int64_t place) = nullptr;  // instead, for a table of another form
    std::string note = {};
    std::function<void(const RankRow&)> click = {};  // a player's card
  };
  explicit RankingDialog(Look look);

 private:
  std::unique_ptr<Node> makeRow(size_t row);
  void show(int tab);
  void load();
  void showRanks();
  AwardList awardOf(int64_t place) const;

  Look look_;
  std::vector<RankRow> rows_;
  std::optional<RankRow> own_;  // none until the answer is there
  bool hasMore_ = true;
  int tab_ = 0;
  PendingReply request_;
  Subscription loading_;
};
