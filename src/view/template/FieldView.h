#pragma once

#include <functional>
#include <vector>

#include "view/BaseView.h"
#include "view/common/StandardButton.h"
#include "view/template/Parts.h"

// A screen about one large thing (a boss, a convoy, a well): its state, and the players who have
// done most about it.
class FieldView : public BaseView {
 protected:
  FieldView(std::string_view title, std::string_view background);

  void showFigure(std::string_view picture, std::string_view name);
  void showBar(float percent, std::string_view progress);  // below the name; empty hides it
  // The boxes at the left and at the right; without facts they aren't there.
  void showState(std::string_view title, const std::vector<Fact>& facts);
  void showTop(std::string_view title, const std::vector<Fact>& facts);

  void hint(std::string_view text);
  Button& act(std::string_view caption, std::function<void()> click);  // the large red button
  // The blue ones to its left, from the right to the left.
  StandardButton& choice(int number, std::string_view caption, std::function<void()> click);
};
