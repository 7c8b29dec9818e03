#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "rules/AwardEntry.h"
#include "view/BaseView.h"
#include "view/common/StandardButton.h"
#include "view/template/LadderRow.h"
#include "view/template/Parts.h"

// Prizes around a head prize, of which a marker finds one; a ladder for many draws beside them.
class DrawView : public BaseView {
 protected:
  DrawView(std::string_view title, std::string_view background);

  // Up to 14 run around the head prize, more fill the board in its place, 20 at most.
  void showPrizes(const AwardList& prizes);
  void showHeadPrize(std::string_view title, const AwardEntry& award, std::string_view rule);
  // What to do, above prizes that leave no room for a head prize.
  void showRule(std::string_view rule);
  // The marker runs over the prizes, slows down and rests on one; then `arrived` is called. A tap
  // on the board or a button brings it there at once.
  static constexpr float runSeconds = 2.2f;
  void runTo(size_t prize, std::function<void()> arrived);

  void showPurse(std::string_view coin, int64_t owned, std::string_view free = {});
  struct Action {
    std::string caption, price;
    std::string coin;
    std::function<void()> click;
    bool dot = false;
    bool enabled = true;
  };
  void showActions(const Action& one, const Action& ten);

  // Above the ladder: other pools, and what else belongs to the draw. Three at most.
  struct Choice {
    std::string caption;
    bool chosen = false;
    std::function<void()> click;
  };
  void showChoices(const std::vector<Choice>& choices);
  // A draw without a ladder shows in its place what can be hoped for.
  void showHopes(std::string_view title, const AwardList& awards);

  // The awards for many draws, which the player claims there.
  void showLadder(std::string_view ladder, std::string_view title,
                  std::string_view condition = "%d次");
  void showTime(std::string_view time);  // beside the title of either

 private:
  void rest();

  std::vector<Node*> prizes_;
  size_t drawn_ = 0;
  std::function<void()> arrived_;
  Subscription running_;
  std::vector<Rung> rungs_;
  PendingReply request_;
  std::optional<ListView> ladder_;
  Subscription changed_;
};
