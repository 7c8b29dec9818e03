#pragma once

#include <functional>

#include "view/BaseItem.h"
#include "view/common/RedDot.h"

// A button of the two skins that all screens share, around its own middle.
class StandardButton : public BaseItem {
 public:
  enum class Skin { Blue, Red };  // red is for what goes on, costs or can't be undone
  StandardButton(Skin skin, std::string_view caption, std::function<void()> click);

  Skin skin() const { return skin_; }
  void setCaption(std::string_view caption);
  void change(std::string_view caption, std::function<void()> click);  // as if made anew
  void setEnabled(bool enabled, std::string whyNot) {
    button_.setEnabled(enabled, std::move(whyNot));
  }
  void setRedDot(bool lit) { ::setRedDot(button_, lit); }

 private:
  Skin skin_;
  Button& button_;
};

// The two answers of a layout, coloured and placed as everywhere: red and on the right is what
// acts.
void orderAnswers(Button& yes, Button& no);

// Puts a button on that spot. An earlier one of the same skin stays and is changed.
StandardButton& putButton(Node& spot, StandardButton::Skin skin, std::string_view caption,
                          std::function<void()> click);
// The same on the spot that a layout keeps for it, `redBtn` or `blueBtn`.
StandardButton& redButton(Node& parent, std::string_view caption, std::function<void()> click);
StandardButton& blueButton(Node& parent, std::string_view caption, std::function<void()> click);
