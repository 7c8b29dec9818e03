#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/Layout.h"

// A layout with the logic that drives it, as one node: a row, a card, a widget. It ends with its
// place in the tree, and with it all that it listens to.
class BaseItem : public Node {
 protected:
  explicit BaseItem(std::string_view layout, const HandlerProvider& provider = {});

  Node& layout() const { return *layout_; }
  Size canvas() const { return canvas_; }

  // For a design with a header of its own: lets these parts of it hang from the screen's edge,
  // which on high screens is above the stage.
  void hangFromTop(std::initializer_list<std::string_view> parts);

 private:
  Node* layout_;
  Size canvas_;
};
