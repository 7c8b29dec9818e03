#pragma once

#include <string_view>

#include "engine/Layout.h"

// A layout with the logic that drives it, as one node: a row, a card, a widget. It ends with its
// place in the tree, and with it all that it listens to.
class BaseItem : public Node {
 protected:
  explicit BaseItem(std::string_view layout, const HandlerProvider& provider = {});

  Node& layout() const { return *layout_; }
  Size canvas() const { return canvas_; }

 private:
  Node* layout_;
  Size canvas_;
};
