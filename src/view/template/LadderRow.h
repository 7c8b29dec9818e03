#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "rules/Ladder.h"
#include "service/Requests.h"
#include "view/BaseItem.h"
#include "widget/ListView.h"

// The ladder of that name, which must exist.
const AnyLadder& ladderCalled(std::string_view name);

// The ladder's rows as the player finds them now, in the table's order.
std::vector<Rung> rungsOf(const AnyLadder& ladder);
// Index of the first row whose award can be claimed, or else is still to be reached: lists begin
// there.
int firstReady(const std::vector<Rung>& rungs);

// The award of a row and its state: claim it, go where one gets further, not reached, claimed. The
// place has the nodes `awards`, `redBtn` and `done`.
void showRung(Node& place, const AnyLadder& ladder, const Rung& rung, PendingReply& request,
              size_t fit = 5);

// A row with its award and its state: claim it, go where one gets further, claimed. `condition`
// tells what is asked for ("累计登录%d天") where the ladder's rows have no title of their own.
class LadderRow : public BaseItem {
 public:
  LadderRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
            PendingReply& request);
  static constexpr ListView::Cell cell{{920, 120}, {0, 2}};
};

// A row for the narrow list beside a draw.
class DrawRow : public BaseItem {
 public:
  DrawRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
          PendingReply& request);
  static constexpr ListView::Cell cell{{352, 107}, {2, 1}};
};
