#include "widget/TabButton.h"

TabButton::TabButton(Width width, std::string_view title)
    : BaseItem("widget/TabButton" + std::to_string(int(width))) {
  setSize(button().size());
  button().setTitle(title);
}
