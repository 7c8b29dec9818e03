#include "engine/Text.h"

#include <algorithm>

namespace {

// A line is a little higher than its letters, whose box hangs in its middle.
constexpr float kLine = 1.2f, kBaseline = 0.98f;

// What may not begin a line stays with the letter before it.
bool staysBehind(char32_t letter) {
  return std::u32string_view(U"，。、！？：；）》」』”’…·,.!?:;)%%]}").find(letter) !=
         std::u32string_view::npos;
}

// Digits and Latin letters are words, broken only between them.
bool inWord(char32_t letter) { return letter > ' ' && letter < 0x2000 && letter != '-'; }

}  // namespace

void Text::setText(std::string_view text) { setRuns({{std::string(text), {}}}); }

void Text::setRuns(std::vector<Run> runs) {
  if (runs == runs_) return;
  runs_ = std::move(runs);
  arrange();
}

std::string Text::text() const {
  std::string all;
  for (const Run& run : runs_) all += run.text;
  return all;
}

void Text::setStyle(const TextStyle& style) {
  if (style == style_) return;
  const bool moves = style.face != style_.face || style.size != style_.size;
  set(style_, style);
  if (moves) arrange();
}

void Text::setTextColor(Color color) { set(style_.color, color); }

void Text::setBox(std::optional<Size> box) {
  if (box == box_) return;
  box_ = box;
  arrange();
}

void Text::setSize(Size size) {
  if (box_) setBox(size);
}

void Text::setAlign(Align horizontal, Align vertical) {
  if (horizontal == horizontal_ && vertical == vertical_) return;
  horizontal_ = horizontal;
  vertical_ = vertical;
  arrange();
}

void Text::setMaxWidth(float width) {
  if (width == maxWidth_) return;
  maxWidth_ = width;
  arrange();
}

void Text::arrange() {
  changed();
  letters_.clear();
  struct Line {
    size_t first, end;
    float width;
  };
  std::vector<Line> lines;
  const float limit = box_ && box_->width > 0 ? box_->width : 0;
  const float height = style_.size * kLine;

  // Letters one after the other; a line that is too long breaks at the last place that allows it.
  Line line{0, 0, 0};
  size_t breakAt = 0;
  const auto close = [&](size_t end) {
    line.end = end;
    line.width = end > line.first ? letters_[end - 1].pen.y + letters_[end - 1].pen.x : 0;
    lines.push_back(line);
    line.first = breakAt = end;
  };
  float x = 0;
  char32_t before = 0;
  for (const Run& run : runs_) {
    std::string_view rest = run.text;
    while (!rest.empty()) {
      const char32_t letter = nextLetter(rest);
      if (letter == '\r') continue;
      if (letter == '\n') {
        close(letters_.size());
        x = 0;
        before = 0;
        continue;
      }
      const float advance = fonts().advance(style_.face, style_.size, letter);
      if (before && !staysBehind(letter) && !(inWord(letter) && inWord(before))) {
        breakAt = letters_.size();
      }
      letters_.push_back({letter, {x, advance}, run.color});  // until placed: x and its width
      x += advance;
      before = letter;
      if (limit == 0 || x <= limit + 0.5f || letter == ' ') continue;
      if (letters_.size() - 1 == line.first) continue;
      if (breakAt <= line.first) breakAt = letters_.size() - 1;  // one endless word
      const size_t next = breakAt;
      const float start = letters_[next].pen.x;
      close(next);
      for (size_t i = next; i < letters_.size(); ++i) letters_[i].pen.x -= start;
      x -= start;
    }
  }
  // A line break at the end begins no line of its own.
  if (lines.empty() || line.first < letters_.size()) close(letters_.size());

  float width = 0;
  for (const Line& l : lines) width = std::max(width, l.width);
  const float total = height * float(lines.size());
  shrink_ = maxWidth_ > 0 && width > maxWidth_ ? maxWidth_ / width : 1;
  const Size size = box_ ? Size{box_->width > 0 ? box_->width : width,
                                box_->height > 0 ? box_->height : total}
                         : Size{width * shrink_, total * shrink_};

  const auto free = [](Align align, float space) {
    return align == Align::Start ? 0 : align == Align::Center ? space / 2 : space;
  };
  const Size area = box_ ? size : Size{width, total};
  float top = area.height - free(vertical_, area.height - total);
  for (const Line& l : lines) {
    const float left = free(horizontal_, area.width - l.width);
    for (size_t i = l.first; i < l.end; ++i) {
      letters_[i].pen = {left + letters_[i].pen.x, top - style_.size * kBaseline};
    }
    top -= height;
  }
  Node::setSize(size);
}

void Text::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  const Transform t =
      shrink_ == 1 ? transform : transform * Transform{shrink_, 0, 0, shrink_, 0, 0};
  const auto pass = [&](Vec2 offset, int outline, std::optional<Color> color) {
    for (const Placed& placed : letters_) {
      canvas.letter(style_.face, style_.size, outline, placed.letter, placed.pen + offset, t,
                    color ? *color * tint : placed.color.value_or(style_.color) * tint);
    }
  };
  const int outline = style_.outline ? style_.outline->width : 0;
  if (style_.shadow) pass(style_.shadow->offset, outline, style_.shadow->color);
  if (outline) pass({}, outline, style_.outline->color);
  pass({}, 0, {});
}
