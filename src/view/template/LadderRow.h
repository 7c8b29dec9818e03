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

// Brings a ladder's rows up to date, in the table's order. Once its event is over they stay as they
// were: what waits on them comes by mail.
void follow(const AnyLadder& ladder, std::vector<Rung>& rungs);

// The same with those to be claimed first, claimed ones last.
std::vector<Rung> rungsOf(const AnyLadder& ladder, std::vector<Rung> before);

// A row with its award and its state: claim it, go where one gets further, claimed. `condition`
// tells what is asked for ("累计登录%d天") where the ladder's rows have no title of their own.
class LadderRow : public BaseItem {
 public:
  LadderRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
            PendingReply& request);
  static constexpr ListView::Cell cell{{920, 120}, {0, 2}};
};

// The same for the narrow list beside a draw.
class DrawRow : public BaseItem {
 public:
  DrawRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
          PendingReply& request);
  static constexpr ListView::Cell cell{{352, 107}, {2, 1}};
};
