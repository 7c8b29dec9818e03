#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/ScrollView.h"

// Fills a scroll view with rows, of which it builds only those in sight. A cell narrower than half
// the view gives a grid. A member of the view that shows it.
//
//   list_(find<ScrollView>("scrollView"), {.size = {780, 120}, .origin = {390, 60}},
//         [this](int row) { return std::make_unique<MailCell>(mails_[row]); })
//   list_.show(int(mails_.size()));
//
// The first rows that it shows come in one after the other. While a finger presses something in it,
// the rows stay as they are: made anew, they would lose the tap.
//
// For a layout that has no scroll view there, it makes one, named `list`:
//
//   list_(find("panel"), {10, 10, 780, 480}, {.size = {780, 120}}, ...)
class ListView {
 public:
  struct Cell {
    Size size;
    Vec2 origin = {};  // where a row's own origin lies, from the cell's bottom left corner
  };
  using Make = std::function<std::unique_ptr<Node>(int row)>;

  ListView(ScrollView& scroll, Cell cell, Make make);
  ListView(Node& parent, Rect place, Cell cell, Make make);

  // Builds all rows anew, and stays where the player has scrolled to. Scripts find them by the
  // names row1, row2 and on.
  void show(int count);
  void refresh() { show(count_); }
  // Call it before other rows come, such as another tab's: the list then begins with the first.
  void clear() { show(0); }
  void refresh(int row);
  // After so many seconds the row folds up and the others close in. Then the list has to be shown
  // without it; whoever shows it earlier ends that.
  void fold(int row, float delay, std::function<void()> then);
  bool folds() const { return bool(folding_); }
  void scrollTo(int row);
  // Whether a finger presses something in it: then that is called once it doesn't any more.
  bool waits(std::function<void()> then);
  ScrollView& scroll() const { return scroll_; }

 private:
  Rect placeOf(int row) const;
  void build();
  void arrange(int folding, float folded);
  void enter();

  ScrollView& scroll_;
  Cell cell_;
  Make make_;
  int count_ = 0;
  std::map<int, Node*> built_;
  float entered_ = 0;  // seconds
  float ahead_ = 0;    // how far out of sight rows are built
  Subscription scrolled_, entering_, folding_, pressed_;
};
