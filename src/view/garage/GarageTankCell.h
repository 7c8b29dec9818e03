#pragma once

#include "rules/Ids.h"
#include "view/BaseItem.h"

// One of the player's tanks in a list.
class GarageTankCell : public BaseItem {
 public:
  static constexpr Size cell{210, 132};
  static constexpr Vec2 origin{1.5f, 5};

  explicit GarageTankCell(TankId tank);

  void select(bool selected);
  // A word at the card's upper right corner.
  void mark(std::string_view word);
  void onClick(std::function<void()> handler) { face_.onClick(std::move(handler)); }
  void onTouch(std::function<void(const Touch&)> handler) {
    face_.onTouch(std::move(handler), true);
  }

 private:
  Widget& face_;
};
