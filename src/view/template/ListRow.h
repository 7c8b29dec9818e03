#pragma once

#include <string>

#include "rules/AwardEntry.h"
#include "view/BaseItem.h"
#include "view/common/StandardButton.h"
#include "view/template/Parts.h"

// A row of a ListDialog. It has room for a red and a blue button:
//
//   redButton(*row, "挑战", [this] { ... }).setEnabled(online, "对手不在线");
class ListRow : public BaseItem {
 public:
  struct Content {
    std::string icon;  // none: the texts begin further left
    std::string name, line;
    std::string value, detail;  // in the middle
    Color detailColor = ink::kQuiet;
    AwardList awards = {};  // in their place, up to four beside one button
    bool isWordy = false;   // its texts take the place of two awards
  };
  explicit ListRow(const Content& content);

  void stamp();    // as claimed, in place of the red button
  void closeUp();  // for a row with only a blue button: moves it to the edge
};
