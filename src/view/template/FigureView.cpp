/*
 * Shows a figure among its slots, with facts about it and an optional list to choose it from.
 * showTanks() fills `tanks_`, settles the choice in `tank_` and reports it through `chosen_`,
 * where a derived view draws what belongs to that tank. A click on a row goes through lookAt(),
 * which moves the choice and reports it in the same way. Views with rows of their own call
 * showList() directly and take no part in this choice.
 */
#include "view/template/FigureView.h"

#include <algorithm>

#include "engine/Text.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "rules/TankModel.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/common/HelpDialog.h"
#include "view/garage/GarageTankCell.h"

namespace {
constexpr size_t kSlots = 8;
// Slots count from 0 in the code and from 1 in the layout.
std::string slotName(size_t slot) {
  return "slot" + std::to_string(slot + 1);
}
// Tries what waits, then what can be had at a price, and falls back to the first tank. The list
// mustn't be empty, which showTanks() checks before calling; `affords` may be null.
TankId firstOf(const std::vector<TankId>& tanks, bool (*waits)(TankId), bool (*affords)(TankId)) {
  auto first = std::ranges::find_if(tanks, waits);
  if (first == tanks.end() && affords) first = std::ranges::find_if(tanks, affords);
  return first != tanks.end() ? *first : tanks.front();
}

}  // namespace

FigureView::FigureView(std::string_view title, std::string_view background)
    : BaseView("view/template/FigureView") {
  addBackground(background);
  useHeader(title);
  find("side").setVisible(false);
  showBar(0, "");
  showSlots({});
}

void FigureView::showList(ListView::Cell cell, ListView::Make row, int count) {
  find("side").setVisible(true);
  list_.emplace(find<ScrollView>("side/list"), cell, std::move(row));
  list_->show(count);
}

void FigureView::showTanks(std::vector<TankId> tanks, std::function<void(TankId)> chosen,
                           bool (*waits)(TankId), bool (*affords)(TankId)) {
  tanks_ = std::move(tanks);
  chosen_ = std::move(chosen);
  // A tank chosen before stays chosen as long as it is in the new list, so the method can be
  // called again after a change without losing the player's place.
  const bool isChosen = std::ranges::find(tanks_, tank_) != tanks_.end();
  if (!isChosen) tank_ = tanks_.empty() ? TankId{} : firstOf(tanks_, waits, affords);
  // Reads `tanks_` and `tank_` when a row is made, not now, so a refresh is enough to move the
  // selection.
  const auto row = [this, waits](int row) {
    const TankId tank = tanks_[size_t(row)];
    auto cell = std::make_unique<GarageTankCell>(tank);
    cell->find("redDot").setVisible(waits(tank));
    cell->select(tank == tank_);
    cell->onClick([this, tank] { lookAt(tank); });
    return cell;
  };
  // An existing list keeps the row maker of the first call, and with it that call's `waits`; the
  // tanks it reads are the new ones.
  if (list_)
    list_->show(int(tanks_.size()));
  else
    showList({GarageTankCell::cell, GarageTankCell::origin}, row, int(tanks_.size()));
  // Without tanks there is nothing to report, and `chosen_` isn't called.
  if (tank_ == TankId{}) return;
  // Scrolls only to a newly made choice, so a mere update leaves the list where the player has
  // moved it.
  if (!isChosen) list_->scrollTo(int(std::ranges::find(tanks_, tank_) - tanks_.begin()));
  chosen_(tank_);
}

void FigureView::lookAt(TankId tank) {
  const auto row = std::ranges::find(tanks_, tank);
  // A tank that isn't listed changes nothing. Past this point `list_` exists, as showTanks()
  // creates it whenever it stores tanks.
  if (row == tanks_.end()) return;
  // Set before the refresh, because the rows compare themselves with it to show the selection.
  tank_ = tank;
  list_->refresh();
  list_->scrollTo(int(row - tanks_.begin()));
  chosen_(tank);
}

void FigureView::showTankAsFigure() {
  showFigure(tankPicture(tank_), tables().of<TankModel>().at(tank_).name,
             "战力 " + shortNumber(powerOf(tank_)));
}

void FigureView::showFigure(std::string_view picture, std::string_view name,
                            std::string_view line) {
  fitPicture(figure().find<ImageView>("picture"), picture);
  auto& words = figure().find<Text>("name");
  words.setMaxWidth(290);
  words.setText(name);
  figure().find<Text>("line").setText(line);
}

void FigureView::showBar(float percent, std::string_view progress) {
  Node& bar = figure().find("barBg");
  bar.setVisible(!progress.empty());
  bar.find<LoadingBar>("bar").setPercent(percent);
  bar.find<Text>("progress").setText(progress);
}

void FigureView::showSlots(const std::vector<Slot>& slots) {
  // Goes over the eight places whatever the number given: places without a slot are hidden, and
  // slots beyond the eighth are ignored.
  for (size_t i = 0; i < kSlots; ++i) {
    auto& place = figure().find<ImageView>(slotName(i));
    place.setVisible(i < slots.size());
    if (i >= slots.size()) continue;
    const Slot& slot = slots[i];
    // The picture of an earlier call goes first, found by the name given to it below; otherwise an
    // emptied slot would keep it behind its plus.
    if (Node* old = place.lookFor("content")) old->remove();
    place.find("plus").setVisible(slot.picture.empty());
    if (!slot.picture.empty()) {
      auto& content = place.make<ImageView>();
      content.setName("content");
      content.setSize({84, 84});
      content.setPosition({52, 52});
      content.setZ(-1);  // the line lies over it
      fitPicture(content, slot.picture);
    }
    place.find<Text>("level").setText(slot.line);
    // Set even when the slot has no click, so that the one of an earlier call doesn't stay.
    place.onClick(slot.click);
  }
}

void FigureView::mark(std::optional<size_t> slot) {
  Node& marker = figure().find("marker");
  // Without a slot the marker is hidden and keeps its old position.
  marker.setVisible(slot.has_value());
  if (slot) marker.setPosition(figure().find(slotName(*slot)).position());
}

void FigureView::offerHelp(int rules) {
  // Adds a new button at each call, so one call per view is enough.
  auto& help = find("info").make<Button>();
  help.setName("helpBtn");
  help.setPictures("Resources/common/button/D_1.png", "Resources/common/button/D_1.png", "");
  help.setSize({56, 48});
  help.setPosition({228, 574});
  help.onClick([rules] { openHelp(rules); });
}

void FigureView::showInfo(std::string_view title, const std::vector<Fact>& facts) {
  find<Text>("info/title").setText(title);
  showFacts(find<ScrollView>("info/facts"), facts);
}
