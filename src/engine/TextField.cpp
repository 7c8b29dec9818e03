#include "engine/TextField.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/Ticker.h"

namespace {

constexpr float kMargin = 2;
constexpr float kLine = 1.2f;  // line height, relative to the font size

Color faded(Color color) {
  const auto half = [](uint8_t part) { return uint8_t(part / 2 + 60); };
  return {half(color.r), half(color.g), half(color.b), color.a};
}

}  // namespace

TextField::TextField() {
  setAnchor({0.5f, 0.5f});
  setTouchable(true);
}

TextField::~TextField() {
  if (focused_ == this) focused_ = nullptr;
}

bool TextField::multiline() const {
  return size().height >= 3 * kLine * shown_.style().size;
}

void TextField::setText(std::string_view text) {
  isAllChosen_ = true;
  dropChosen();
  insert(text);
}

void TextField::setPlaceholder(std::string placeholder) {
  placeholder_ = std::move(placeholder);
  refresh();
}

void TextField::setPassword(bool password) {
  password_ = password;
  refresh();
}

void TextField::setStyle(const TextStyle& style) {
  shown_.setStyle(style);
  color_ = style.color;
  refresh();
}

void TextField::setSize(Size size) {
  Node::setSize(size);
  refresh();
}

void TextField::focus() {
  if (focused_ == this) return;
  unfocus();
  focused_ = this;
  refresh();
}

void TextField::unfocus() {
  TextField* field = std::exchange(focused_, nullptr);
  if (!field) return;
  field->composed_.clear();
  field->chosenFirst_ = field->chosenEnd_ = 0;
  field->isAllChosen_ = false;
  field->dropUnseenSpaces();
  field->refresh();
}

void TextField::focusNext(Node& stage) {
  std::vector<TextField*> fields;
  std::vector<Node*> nodes{&stage};
  for (size_t i = 0; i < nodes.size(); ++i) {
    auto* field = dynamic_cast<TextField*>(nodes[i]);
    if (field && TouchRouter::at(stage, field->middle()) == field) fields.push_back(field);
    for (const auto& child : nodes[i]->children()) nodes.push_back(child.get());
  }
  std::ranges::sort(fields, {}, [](const TextField* field) {
    const Vec2 place = field->middle();
    return std::pair(-place.y, place.x);
  });
  const auto now = std::ranges::find(fields, focused_);
  if (now == fields.end()) return;
  (now + 1 == fields.end() ? fields.front() : now[1])->focus();
}

Vec2 TextField::middle() const {
  return toScreen()(Vec2{size().width / 2, size().height / 2});
}

void TextField::chooseAll() {
  isAllChosen_ = true;
  refresh();
}

std::string TextField::chosen() const {
  return isAllChosen_ && !password_ ? text() : "";
}

void TextField::dropChosen() {
  if (!std::exchange(isAllChosen_, false)) return;
  typed_.clear();
  caret_ = 0;
}

// Keyboards put a space behind a word they suggest, and copied text brings some along: a name or
// code would then be another than the one that is read. What stays hidden is as it was typed.
void TextField::dropUnseenSpaces() {
  if (password_ || multiline()) return;
  constexpr std::u32string_view kSpaces = U" \u00A0\u3000";
  typed_.erase(typed_.find_last_not_of(kSpaces) + 1);
  typed_.erase(0, typed_.find_first_not_of(kSpaces));
  caret_ = std::min(caret_, typed_.size());
}

void TextField::insert(std::string_view text) {
  for (const char32_t letter : letters(text)) {
    if (maxLength_ > 0 && typed_.size() >= size_t(maxLength_)) break;
    const bool allowed = letter == '\n' ? multiline() : letter >= ' ' && letter != 0x7F;
    if (allowed) typed_.insert(typed_.begin() + ptrdiff_t(caret_++), letter);
  }
  composed_.clear();
  refresh();
}

void TextField::type(std::string_view text) {
  dropChosen();
  insert(text);
  if (const auto change = change_) change();
}

void TextField::compose(std::string_view text, int first, int count) {
  if (!text.empty()) dropChosen();
  composed_ = letters(text);
  chosenFirst_ = std::min(size_t(std::max(first, 0)), composed_.size());
  chosenEnd_ = std::min(chosenFirst_ + size_t(std::max(count, 0)), composed_.size());
  refresh();
}

void TextField::erase(int letters) {
  if (isAllChosen_) {
    caret_ = typed_.size();
    letters = int(caret_);
  }
  const size_t from = caret_;
  moveCaret(-letters);
  const auto [first, end] = std::minmax(from, caret_);
  if (first == end) return;
  typed_.erase(first, end - first);
  caret_ = first;
  refresh();
  if (const auto change = change_) change();
}

void TextField::moveCaret(int letters) {
  isAllChosen_ = false;
  caret_ = size_t(std::clamp<int64_t>(int64_t(caret_) + letters, 0, int64_t(typed_.size())));
  refresh();
}

void TextField::enter() {
  if (multiline()) return type("\n");
  const auto enter = enter_;
  unfocus();
  if (enter) enter();
}

void TextField::touched(const Touch& touch) {
  if (touch.phase != Touch::Phase::Ended || !touch.inside) return;
  focus();
  isAllChosen_ = false;
  if (typed_.empty()) return;
  const Transform line = toScreen() * shown_.toParent();
  caret_ = std::min(shown_.letterAt(line.inverse()(touch.position)), typed_.size());
  refresh();
}

void TextField::refresh() {
  std::u32string all = typed_;
  all.insert(caret_, composed_);
  const bool hint = all.empty();
  if (password_) all.assign(all.size(), '*');
  const float width = size().width - 2 * kMargin;
  shown_.setBox(multiline() ? std::optional(Size{width, 0}) : std::nullopt);
  shown_.setMaxWidth(hint ? width : 0);
  shown_.setText(hint ? placeholder_ : utf8(all));
  shown_.setTextColor(hint ? faded(color_) : color_);
  if (focused_ == this) {  // the caret shows at once, and blinks while nothing is typed
    blinks_ = false;
    blinking_ = ticker().every(0.5f, [this] {
      blinks_ = !blinks_;
      changed();
    });
  } else {
    blinking_.end();
  }
  showCaret();
  changed();
}

// Moves a text that is too long for the field so that its caret is in sight.
void TextField::showCaret() {
  const bool lines = multiline();
  shown_.setAnchor({0, lines ? 1 : 0.5f});
  Vec2 position{kMargin, lines ? size().height : size().height / 2};
  shown_.setPosition(position);
  const Rect caret = caretBox();
  position.x -= std::max(0.f, caret.x + caret.width - size().width);
  if (lines) position.y += std::max(0.f, -caret.y);
  shown_.setPosition(position);
}

Rect TextField::caretBox() const {
  const float letter = shown_.style().size;
  const size_t at = typed_.empty() && composed_.empty() ? 0 : caret_ + composed_.size();
  const Vec2 place = shown_.toParent()(shown_.caret(at));
  return {place.x, place.y - letter * 0.15f, 2, letter};
}

void TextField::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  if (!canvas.pushClip(transform, size())) return;
  const Color ink = color_ * tint;
  const float letter = shown_.style().size;
  const auto mark = [&](size_t first, size_t end, float height, Color color) {
    const Transform inside = transform * shown_.toParent();
    for (size_t i = first; i < end; ++i) {
      const Vec2 from = shown_.caret(i), to = shown_.caret(i + 1);
      const float width = from.y == to.y ? to.x - from.x : letter;  // the last one of a line
      canvas.fill({from.x, from.y - 5, width + 1, height}, inside, color);  // without gaps
    }
  };
  if (isAllChosen_) mark(0, typed_.size(), kLine * letter, Color{70, 110, 170});
  shown_.draw(canvas, transform, tint);
  mark(caret_, caret_ + composed_.size(), 1, ink);
  mark(caret_ + chosenFirst_, caret_ + chosenEnd_, 3, ink);
  if (focused_ == this && !blinks_) canvas.fill(caretBox(), transform, ink);
  canvas.popClip();
}
