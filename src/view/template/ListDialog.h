#pragma once

#include <string>
#include <vector>

#include "view/BaseView.h"
#include "view/common/EmptyNote.h"
#include "view/common/StandardButton.h"
#include "widget/ListView.h"
#include "widget/TabButtonGroup.h"

// A dialog that holds a list, under tabs and above a hint and buttons if it has them.
//
//   class LegionHallDialog : public ListDialog {
//    public:
//     LegionHallDialog() : ListDialog("Resources/legion/hall.png", [this](int row) {
//       auto item = std::make_unique<ListRow>(ListRow::Content{.icon = ..., .name = ...});
//       redButton(*item, "挑战", [this, row] { challenge(row); });
//       return item;
//     }) {
//       tabs({"成员", "职务"}, [this](int tab) { showMembers(tab); });
//       redButton(foot("升职要打赢前一位"), "领取工资", [this] { claim(); });
//     }
//   };
class ListDialog : public BaseDialog {
 protected:
  // Rows are 920 wide.
  ListDialog(std::string_view title, ListView::Make row, float rowHeight = 100);

  // Selects the first and shows it. Call it last: it fills the list.
  void tabs(std::vector<std::string> titles, std::function<void(int)> selected);
  TabButtonGroup& tabs() { return tabs_; }
  void note(std::string_view text);  // beside the tabs
  // The foot and the player's own row take room from the list: show its rows after them.
  Node& foot(std::string_view hint = {});  // has room for a red and a blue button
  void own(std::unique_ptr<Node> row);     // in place of the foot: the player's own; null hides it
  // Without rows it tells why, and perhaps leads to where the player gets some.
  void showRows(int count, std::string_view noneText = "暂无记录",
                ModuleType way = ModuleType::None);
  ListView& list() { return list_; }

 private:
  void makeRoom(bool below);
  void spread(bool bare);

  bool bare_ = false;
  std::function<void(int)> selected_;
  TabButtonGroup tabs_{[this](int tab) {
    list_.clear();
    selected_(tab);
  }};
  ListView list_;
  EmptyNote& empty_;
};
