#include "widget/InputBox.h"

TextField& addInput(Node& background, std::string_view placeholder, int maxLength, float right) {
  constexpr float kMargin = 16;
  const Size size = background.size();
  auto& input = background.make<TextField>();
  input.setName("input");
  input.setPosition({(size.width - right) / 2, size.height / 2});
  input.setSize({size.width - right - 2 * kMargin, size.height});
  TextStyle style;
  style.size = 22;
  style.color = {235, 230, 214};
  input.setStyle(style);
  input.setPlaceholder(std::string(placeholder));
  input.setMaxLength(maxLength);
  return input;
}
