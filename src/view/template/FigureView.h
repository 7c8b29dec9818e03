#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "rules/Ids.h"
#include "view/BaseView.h"
#include "view/common/StandardButton.h"
#include "view/template/Parts.h"
#include "widget/ListView.h"

// One figure among up to eight slots, with a list to choose it from and what it gains.
class FigureView : public BaseView {
 public:
  void lookAt(TankId tank) override;

 protected:
  FigureView(std::string_view title, std::string_view background);

  // The list at the left: the player's tanks, or rows of the feature's own, 210 wide. Without
  // either it isn't there.
  // Those with a red dot wait for something. The first of them is chosen, or else the first for
  // which the player could do something at a price.
  void showTanks(std::vector<TankId> tanks, std::function<void(TankId)> chosen,
                 bool (*waits)(TankId), bool (*affords)(TankId) = nullptr);
  void showList(ListView::Cell cell, ListView::Make row, int count);
  TankId tank() const { return tank_; }

  void showFigure(std::string_view picture, std::string_view name, std::string_view line);
  void showTankAsFigure();                                 // the chosen one, with its power
  void showBar(float percent, std::string_view progress);  // below the figure; empty hides it

  struct Slot {
    std::string picture;  // none: a plus, for something to put there
    std::string line;     // such as its level
    std::function<void()> click = {};
  };
  void showSlots(const std::vector<Slot>& slots);  // from above, left before right
  void mark(std::optional<size_t> slot);

  void offerHelp(int rules);  // a row of `module_rules`
  void showInfo(std::string_view title, const std::vector<Fact>& facts);
  Node& figure() { return find("figure"); }  // has room for a red and a blue button

 private:
  std::vector<TankId> tanks_;
  TankId tank_{};
  std::function<void(TankId)> chosen_;
  std::optional<ListView> list_;
};
