#include "view/template/RoadView.h"

#include <algorithm>

#include "engine/Display.h"
#include "engine/Text.h"
#include "view/common/AwardRow.h"

namespace {

constexpr Size kCard{214, 406};
constexpr float kTurn = 3 * kCard.width;  // by one tap of an arrow

void showStrip(Node& ground, Text& text, std::string_view words) {
  ground.setVisible(!words.empty());
  text.setMaxWidth(ground.size().width - 32);
  text.setText(words);
}

}  // namespace

RoadCard::RoadCard(const Content& content, bool chosen, std::function<void()> click)
    : BaseItem("view/template/RoadCard") {
  find("chosen").setVisible(chosen);
  auto& picture = find<Sprite>("window/picture");
  fillPicture(picture, content.picture);
  if (content.whole) picture.setScale(0.95f * find("window").size().width / picture.size().width);
  find("glow").setVisible(content.whole);  // it has no ground of its own
  find("glow").setScale({0.34f, 0.52f});
  for (const auto& [node, text] :
       {std::pair{"number", &content.number}, {"name", &content.name}, {"state", &content.state}}) {
    auto& words = find<Text>(node);
    words.setMaxWidth(180);
    words.setText(*text);
  }
  find<Text>("state").setTextColor(
      content.odds.value_or(content.ready ? ink::kGreen : ink::kQuiet));
  if (content.numberColor) find<Text>("number").setTextColor(*content.numberColor);
  find("veil").setVisible(content.closed);
  setRedDot(find("frame"), content.dot);
  find<Widget>("frame").onClick(std::move(click));
}

RoadView::RoadView(std::string_view title, std::string_view background,
                   std::function<RoadCard::Content(int)> card)
    : BaseView("view/template/RoadView"),
      card_(std::move(card)),
      list_(find<ScrollView>("cards"), {.size = kCard}, [this](int row) {
        const RoadCard::Content card = card_(row);
        return std::make_unique<RoadCard>(card, row == chosen_, [this, row, title = card.number] {
          // Under the finger it may have gone, or others may have come.
          if (row < count_ && card_(row).number == title) choose(row);
        });
      }) {
  addBackground(background);
  useHeader(title);
  const auto addArrow = [this](const char* name, float way) {
    constexpr const char* kArrow = "Resources/common/button/jiantou.png";
    auto& arrow = layout().make<Button>();
    arrow.setName(name);
    arrow.setPictures(kArrow, kArrow, "");
    arrow.setSize({48, 148});
    arrow.setFlip(way > 0, false);
    arrow.onClick([this, way] { list_.scroll().scrollBy({way, 0}); });
  };
  addArrow("backArrow", -kTurn);
  addArrow("onArrow", kTurn);
  scrolled_ = list_.scroll().onScroll([this] { showArrows(); });
  line("");
  note("");
  tell({});
}

void RoadView::line(std::string_view text) {
  showStrip(find("lineBg"), find<Text>("line"), text);
}

void RoadView::note(std::string_view text) {
  showStrip(find("noteBg"), find<Text>("note"), text);
}

StandardButton& RoadView::above(int number, std::string_view caption, std::function<void()> click) {
  const std::string name = "above" + std::to_string(number);
  if (auto* earlier = dynamic_cast<StandardButton*>(lookFor(name))) {
    earlier->change(caption, std::move(click));  // made anew it would lose the finger
    return *earlier;
  }
  auto& button =
      layout().make<StandardButton>(StandardButton::Skin::Blue, caption, std::move(click));
  button.setName(name);
  button.setScale(0.85f);
  button.setPosition({407 + 133 * float(number - 1), 604});
  return button;
}

void RoadView::showCards(int count, int chosen) {
  changeCards(count, chosen);
  if (count == 0) return;
  list_.scrollTo(std::min(count - 1, chosen + 1));  // with the next one in sight
  list_.scrollTo(chosen);
}

void RoadView::changeCards(int count, int chosen) {
  count_ = count;
  chosen_ = chosen;
  fit();
  if (count > 0) showChosen();
}

void RoadView::refresh() {
  list_.refresh();
  if (count_ > 0) showChosen();
}

void RoadView::choose(int card) {
  chosen_ = card;
  list_.scrollTo(card);
  refresh();
}

void RoadView::tell(const Telling& telling) {
  Node& foot = this->foot();
  for (const auto& [node, text] :
       {std::pair{"name", &telling.name}, {"power", &telling.power}, {"advice", &telling.advice}}) {
    auto& words = foot.find<Text>(node);
    words.setMaxWidth(telling.awards.empty() ? 480 : 305);
    words.setText(*text);
  }
  foot.find<Text>("advice").setTextColor(telling.color);
  showAwardRow(foot.find("awards"), telling.awards, 3);
}

Button& RoadView::act(std::string_view caption, std::function<void()> click) {
  auto& button = foot().find<Button>("redBtn");
  button.enable();  // the card chosen before may have dimmed it
  button.setBright(true);
  button.setTitle(caption);
  button.onClick(std::move(click));
  return button;
}

// Many cards run from edge to edge of the screen, few stand in its middle.
void RoadView::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  const float scale = layout().scale().x;
  const float left = screen.x / scale, right = left + screen.width / scale;
  const float width = std::min(right - left, kCard.width * float(count_));
  ScrollView& cards = list_.scroll();
  cards.setPosition({(left + right - width) / 2, cards.position().y});
  cards.setSize({width, cards.size().height});
  list_.show(count_);
  constexpr float kEdge = 28;
  const float middle = cards.position().y + kCard.height / 2;
  find("backArrow").setPosition({left + kEdge, middle});
  find("onArrow").setPosition({right - kEdge, middle});
  showArrows();
}

void RoadView::showArrows() {
  constexpr float kHidden = 20;  // less of a card isn't worth an arrow
  const ScrollView& cards = list_.scroll();
  const float before = cards.offset().x;
  find("backArrow").setVisible(before > kHidden);
  find("onArrow").setVisible(cards.innerSize().width - cards.size().width - before > kHidden);
}
