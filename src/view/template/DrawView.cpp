/*
 * Lays out a draw: prizes on a board, a marker that runs to the one drawn, the buttons that draw,
 * and a side panel with a ladder or a list of hopes. A derived view calls the show methods for the
 * parts it needs; head prize, rule and panel stay hidden until then. showPrizes() must come before
 * runTo(), which moves the marker over the places stored in `prizes_`. A run is under way exactly
 * while `arrived_` holds a callback, and rest() is its one end, whether time runs out or the
 * player taps.
 */
#include "view/template/DrawView.h"

#include <algorithm>
#include <utility>

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "utils/AwardUtils.h"
#include "view/common/AwardItem.h"
#include "widget/Amount.h"

DrawView::DrawView(std::string_view title, std::string_view background)
    : BaseView("view/template/DrawView") {
  addBackground(background);
  useHeader(title);
  find("ladder").setVisible(false);
  find("core").setVisible(false);
  find("note").setVisible(false);
  showTime("");
  find<Widget>("board").onClick([this] { rest(); });
}

void DrawView::showPrizes(const AwardList& prizes) {
  Node& board = find("board");
  // All 20 slots are emptied, since a former list may have been longer or have used other slots.
  for (int slot = 1; slot <= 20; ++slot) board.find("slot" + std::to_string(slot)).removeChildren();
  board.find("marker").setVisible(false);
  prizes_.clear();
  // Slots 6 and 7 are the right side, 13 and 14 the left one. Ten prizes leave them out, twelve
  // take the middle of each.
  const size_t atSide = prizes.size() <= 10 ? 0 : prizes.size() <= 12 ? 1 : 2;
  constexpr float kMiddle = 302, kUpper = 374, kLower = 230;
  // With two at a side the order runs around the board, down on the right and up on the left. Slot
  // 6 is therefore the upper one and slot 13 the lower.
  board.find("slot6").setPosition({588, atSide == 1 ? kMiddle : kUpper});
  board.find("slot13").setPosition({76, atSide == 1 ? kMiddle : kLower});
  for (size_t i = 0; i < prizes.size(); ++i) {
    size_t slot = i + 1;
    // Jumps over the unused slots of the right side, and the next line over those of the left. Ten
    // prizes take slots 1 to 5 and 8 to 12. Of twelve, the sixth takes slot 6, the seventh slot 8
    // and the last slot 13. From 13 prizes on, slot and position agree.
    if (i >= 5 + atSide) slot += 2 - atSide;
    if (i >= 10 + atSide) slot = i + 3 - atSide;
    Node& place = board.find("slot" + std::to_string(slot));
    place.make<AwardItem>(prizes[i]);
    // Stored in the order of the prizes, so that an index into the list is also the marker's stop.
    prizes_.push_back(&place);
  }
}

void DrawView::showHeadPrize(std::string_view title, const AwardEntry& award,
                             std::string_view rule) {
  Node& core = find("core");
  core.setVisible(true);
  core.find<Text>("title").setText(title);
  // Clears the award of an earlier call, which would otherwise remain under the new one.
  core.find("award").removeChildren();
  core.find("award").make<AwardItem>(award);
  auto& name = core.find<Text>("name");
  name.setMaxWidth(340);
  name.setText(lookOf(award).name);
  auto& words = core.find<Text>("rule");
  words.setMaxWidth(340);
  words.setText(rule);
}

void DrawView::showRule(std::string_view rule) {
  auto& note = find<Text>("note");
  note.setVisible(true);
  note.setText(rule);
}

// Needs prizes on the board, `prize` as an index among them, and a callback that isn't empty,
// because rest() takes an empty one to mean that nothing runs.
void DrawView::runTo(size_t prize, std::function<void()> arrived) {
  drawn_ = prize;
  arrived_ = std::move(arrived);
  Node& marker = find("board/marker");
  marker.setVisible(true);
  // Two full rounds and then on to the prize: with 10 prizes and index 3 that makes 23 steps, and
  // 23 % 10 is 3 again.
  const size_t steps = 2 * prizes_.size() + prize;
  running_ = ticker().animate(
      runSeconds,
      [this, &marker, steps](float t) {
        // Adding a half rounds to the nearest step; the limit below keeps the marker from passing
        // the last one.
        const auto step = size_t(easeOut(t) * float(steps) + 0.5f);
        marker.setPosition(prizes_[std::min(step, steps) % prizes_.size()]->position());
      },
      [this] { rest(); });
}

void DrawView::rest() {
  if (!arrived_) return;
  // Stops the animation first, so that it can't move the marker off the prize after a tap has cut
  // the run short.
  running_.end();
  find("board/marker").setPosition(prizes_[drawn_]->position());
  // The callback is taken out before it is called. It may then start another run, and a second tap
  // finds nothing to finish.
  std::exchange(arrived_, {})();
}

void DrawView::showPurse(std::string_view coin, int64_t owned, std::string_view free) {
  Node& purse = find("purse");
  purse.find<ImageView>("coin").setPicture(coin);
  showAmount(purse.find<Text>("owned"), owned);
  purse.find<Text>("free").setText(free);
}

void DrawView::showActions(const Action& one, const Action& ten) {
  for (const auto& [name, action] : {std::pair{"oneBtn", &one}, {"tenBtn", &ten}}) {
    auto& button = find<Button>(name);
    auto& caption = button.find<Text>("caption");
    caption.setMaxWidth(156);
    caption.setText(action->caption);
    Node& coin = button.find("coin");
    coin.setVisible(!action->coin.empty());
    if (!action->coin.empty()) button.find<ImageView>("coin").setPicture(action->coin);
    auto& price = button.find<Text>("price");
    price.setText(action->price);
    // Coin and price stand in the middle together.
    constexpr float kMiddle = 89, kCoin = 40, kGap = 6;
    const float coinWidth = action->coin.empty() ? 0 : kCoin + kGap;
    // Half of the joint width left of the middle. A price 54 wide with its coin takes 40 + 6 + 54
    // = 100, so it begins at 39, with the coin's centre at 59 and the price at 85.
    const float left = kMiddle - (coinWidth + price.size().width) / 2;
    coin.setPosition({left + kCoin / 2, coin.position().y});
    price.setPosition({left + coinWidth, price.position().y});
    // During a run the button only brings the marker to its prize; the next click draws. The click
    // is copied, as the action passed in may be gone by then.
    button.onClick([this, draw = action->click] { arrived_ ? rest() : draw(); });
    button.setEnabled(action->enabled, wordsOf(eventOver));
    setRedDot(button, action->dot && action->enabled);
  }
}

void DrawView::showChoices(const std::vector<Choice>& choices) {
  constexpr float kScale = 0.74f, kRow = 58;
  constexpr Size kRoom{352, 372};
  Node& box = find("ladder/choices");
  box.removeChildren();
  for (size_t i = 0; i < choices.size(); ++i) {
    const auto skin = choices[i].chosen ? StandardButton::Skin::Red : StandardButton::Skin::Blue;
    auto& button = box.make<StandardButton>(skin, choices[i].caption, choices[i].click);
    button.setName("choice" + std::to_string(i + 1));
    button.setScale(kScale);
    // The width is cut in thirds and each button stands in the middle of its own, at about 59, 176
    // and 293.
    button.setPosition({kRoom.width / 3 * (float(i) + 0.5f), 0});
  }
  // The list gives up the height of the row of choices, 58, and gets it back when there are none.
  find<ScrollView>("ladder/list")
      .setSize({kRoom.width, kRoom.height - (choices.empty() ? 0 : kRow)});
}

void DrawView::showTime(std::string_view time) {
  find<Text>("ladder/time").setText(time);
}

void DrawView::showHopes(std::string_view title, const AwardList& awards) {
  constexpr float kScale = 1.1f, kStep = 150;
  Node& box = find("ladder");
  box.setVisible(true);
  box.find<Text>("ladderTitle").setText(title);
  Node& hopes = box.find("hopes");
  hopes.removeChildren();
  for (size_t i = 0; i < awards.size(); ++i) {
    auto& item = hopes.make<AwardItem>(awards[i]);
    item.setScale(kScale);
    // Two columns, 75 to either side of the middle; the whole-number division starts a new row
    // after each pair, so the third stands at -75, -150.
    item.setPosition({kStep * (float(i % 2) - 0.5f), -kStep * float(i / 2)});
  }
}

void DrawView::showLadder(std::string_view name, std::string_view title,
                          std::string_view condition) {
  const AnyLadder& ladder = ladderCalled(name);
  Node& box = find("ladder");
  box.setVisible(true);
  box.find<Text>("ladderTitle").setText(title);
  // Rows are made later, from `rungs_` as it is at that moment. The condition is therefore copied
  // into a string, and the rows share `request_`.
  ladder_.emplace(box.find<ScrollView>("list"), DrawRow::cell,
                  [this, &ladder, condition = std::string(condition)](int row) {
                    return std::make_unique<DrawRow>(ladder, rungs_[size_t(row)], condition,
                                                     request_);
                  });
  // The rungs are renewed before the list is told their number, since its rows index into them.
  const auto show = [this, &ladder] {
    rungs_ = rungsOf(ladder);
    ladder_->show(int(rungs_.size()));
  };
  show();
  // Needs the rungs that show() has just filled. Later changes call only show(), so this code
  // doesn't scroll again.
  ladder_->scrollTo(firstReady(rungs_));
  changed_ = user().onChange(show);
}
