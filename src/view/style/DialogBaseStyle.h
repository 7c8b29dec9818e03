#pragma once

#include <functional>

#include "view/BaseItem.h"

// The frame of a dialog whose layout has none: a face, a border, a title and a close control.
//
//   1  large, of steel            4  the same on a coarser face
//   2  with a band for tabs       5  small, a border only
//   3  on olive                   6  small, with title and close control
class DialogBaseStyle : public BaseItem {
 public:
  // Without a title's picture there is no title plate.
  DialogBaseStyle(int style, std::string_view title, std::function<void()> close);

  // The title plate and the close control, which lie over the dialog's content.
  std::unique_ptr<Node> takeFront() { return std::move(front_); }

  // Fits the frame around that part of the parent, and gives all that it covers.
  Rect surround(Rect content);

 private:
  int style_;
  std::unique_ptr<Node> front_ = std::make_unique<Node>("front");
  Node* plate_ = nullptr;
  Node* close_ = nullptr;
};
