#include "engine/Text.h"

#include <algorithm>

namespace {

// A line is a little higher than its letters, whose box hangs in its middle.
constexpr float kLine = 1.2f, kBaseline = 0.98f;

bool isOneOf(char32_t letter, std::u32string_view letters) {
  return letters.find(letter) != letters.npos;
}

// Digits, Latin letters and the signs between them are words: "IS-2", "4-6", "-.-".
bool inWord(char32_t letter) {
  return letter > ' ' && letter < 0x2000;
}

bool isOpening(char32_t letter) {
  return isOneOf(letter, U"（《〈「『【“‘([{");
}

// Closing and joining marks belong to what stands before them.
bool isClosing(char32_t letter) {
  return isOneOf(letter, U" ，。、！？：；）》〉」』】”’…·・—～％,.!?:;)%]}");
}

// Chinese may break anywhere but between a mark and what it belongs to.
bool mayBreak(char32_t before, char32_t after) {
  return !isClosing(after) && !isOpening(before) && !(inWord(before) && inWord(after));
}

}  // namespace

void Text::setText(std::string_view text) {
  setRuns({{std::string(text), {}}});
}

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

void Text::setTextColor(Color color) {
  set(style_.color, color);
}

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

void Text::setMaxLines(size_t lines) {
  if (lines == maxLines_) return;
  maxLines_ = lines;
  arrange();
}

// Cuts the letters into lines, at line breaks and where one would be longer than the limit.
std::vector<Text::Line> Text::lines(float limit) {
  std::vector<Line> lines;
  size_t first = 0, cut = 0;      // the line that grows, and the last place where it may break
  float width = 0, cutWidth = 0;  // widths of the line so far, and up to `cut`
  const auto close = [&](size_t end, float lineWidth) {
    lines.push_back({first, end, lineWidth});
    first = cut = end;
    width -= lineWidth;
    cutWidth = 0;
  };
  for (size_t i = 0; i < letters_.size(); ++i) {
    const auto& [letter, advance, color, pen] = letters_[i];
    if (letter == '\n') {
      close(i + 1, width);
      continue;
    }
    if (i > first && mayBreak(letters_[i - 1].letter, letter)) {
      cut = i;
      cutWidth = width;
    }
    const bool tooLong = limit > 0 && width + advance > limit + 0.5f;
    if (tooLong && i > first && letter != ' ') {
      if (cut > first)
        close(cut, cutWidth);
      else
        close(i, width);  // one endless word
    }
    width += advance;
  }
  // A line break at the end begins no line of its own.
  if (lines.empty() || first < letters_.size()) close(letters_.size(), width);
  for (size_t i = 1; i < lines.size(); ++i) fillUp(lines[i - 1], lines[i], limit);
  return lines;
}

// A paragraph's last line, if it's a short one, begins with a clause where that is near: the line
// before it gives some away. Elsewhere it only takes what saves it from being a lone letter.
void Text::fillUp(Line& before, Line& last, float limit) const {
  constexpr size_t kFewest = 4, kMost = 3;  // left to the line before, moved for a whole clause
  constexpr int kWord = 2, kWholeClause = 4, kShort = 6;  // letters, marks aside
  const auto isBreak = [&](size_t i) { return letters_[i].letter == '\n'; };
  const auto isMark = [&](size_t i) {  // blanks count: they leave room for something
    const char32_t letter = letters_[i].letter;
    return letter != ' ' && (isOpening(letter) || isClosing(letter));
  };
  const size_t end = isBreak(last.end - 1) ? last.end - 1 : last.end;
  const bool endsParagraph = end < last.end || end == letters_.size();
  if (!endsParagraph || isBreak(last.first - 1)) return;
  int count = 0;
  for (size_t i = last.first; i < end; ++i) count += !isMark(i);
  if (count > kShort) return;
  const bool isLone = count < kWord;
  size_t cut = last.first;
  float width = last.width;
  for (size_t i = last.first; i > before.first + kFewest; --i) {
    const char32_t ahead = letters_[i - 1].letter;
    if (mayBreak(ahead, letters_[i].letter)) {
      const bool beginsClause =
          last.first - i <= kMost && count >= kWholeClause && isOneOf(ahead, U"，。、！？：；…");
      if (beginsClause || (isLone && cut == last.first && count >= kWord)) cut = i;
      if (beginsClause) break;
    }
    width += letters_[i - 1].advance;
    if (width > limit + 0.5f) break;
    count += !isMark(i - 1);
  }
  for (size_t i = cut; i < last.first; ++i) {
    before.width -= letters_[i].advance;
    last.width += letters_[i].advance;
  }
  before.end = last.first = cut;
}

void Text::shorten(std::vector<Line>& lines) {
  constexpr size_t kClause = 8;  // given up for an end behind a whole one
  constexpr char32_t kDots = U'…';
  if (maxLines_ == 0 || lines.size() <= maxLines_) return;
  lines.resize(maxLines_);
  Line& last = lines.back();
  const float dots = fonts().advance(style_.face, style_.size, kDots);
  size_t end = last.first;
  for (float width = dots; end < letters_.size() && letters_[end].letter != '\n'; ++end) {
    width += letters_[end].advance;
    if (width > box_->width) break;
  }
  size_t cut = end;
  while (cut > last.first && !isOneOf(letters_[cut].letter, U"，。、！？；") && end - cut < kClause)
    --cut;
  if (cut == last.first || end - cut == kClause) {
    cut = end;
    while (cut > last.first && !mayBreak(letters_[cut - 1].letter, letters_[cut].letter)) --cut;
    if (cut == last.first) cut = end;  // one endless word
  }
  while (cut > last.first && letters_[cut - 1].letter == ' ') --cut;
  letters_.resize(cut);
  letters_.push_back({kDots, dots, cut > 0 ? letters_[cut - 1].color : std::nullopt});
  last.end = letters_.size();
  last.width = 0;
  for (size_t i = last.first; i < last.end; ++i) last.width += letters_[i].advance;
}

void Text::arrange() {
  changed();
  letters_.clear();
  for (const Run& run : runs_) {
    for (std::string_view rest = run.text; !rest.empty();) {
      const char32_t letter = nextLetter(rest);
      const float advance = fonts().advance(style_.face, style_.size, letter);
      letters_.push_back({letter, advance, run.color});
    }
  }
  auto lines = this->lines(box_ ? box_->width : 0);
  if (box_) shorten(lines);
  const float lineHeight = style_.size * kLine, height = lineHeight * float(lines.size());
  float width = 0;
  for (const Line& line : lines) width = std::max(width, line.width);
  shrink_ = !box_ && maxWidth_ > 0 && width > maxWidth_ ? maxWidth_ / width : 1;

  Size area{width, height};
  if (box_ && box_->width > 0) area.width = box_->width;
  if (box_ && box_->height > 0) area.height = box_->height;
  const auto before = [](Align align, float free) {
    return align == Align::Start ? 0 : align == Align::Center ? free / 2 : free;
  };
  float top = area.height - before(vertical_, area.height - height);
  for (const Line& line : lines) {
    Vec2 pen{before(horizontal_, area.width - line.width), top - style_.size * kBaseline};
    for (size_t i = line.first; i < line.end; ++i) {
      letters_[i].pen = pen;
      pen.x += letters_[i].advance;
    }
    top -= lineHeight;
  }
  Node::setSize({area.width * shrink_, area.height * shrink_});
}

Vec2 Text::caret(size_t letter) const {
  if (letter < letters_.size()) return letters_[letter].pen * shrink_;
  if (letters_.empty()) return Vec2{0, size().height - style_.size * kBaseline * shrink_};
  const Placed& last = letters_.back();
  const Vec2 next = last.letter == '\n' ? Vec2{0, last.pen.y - style_.size * kLine}
                                        : last.pen + Vec2{last.advance, 0};
  return next * shrink_;
}

size_t Text::letterAt(Vec2 point) const {
  const float line = style_.size * kLine * shrink_;
  size_t nearest = 0;
  float least = INFINITY;
  for (size_t i = 0; i <= letters_.size(); ++i) {
    const Vec2 way = caret(i) + Vec2{0, line * 0.35f} - point;  // from the middle of the line
    const float distance = std::round(std::abs(way.y) / line) * 10'000 + std::abs(way.x);
    if (distance < least) least = distance, nearest = i;
  }
  return nearest;
}

void Text::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  const Transform t =
      shrink_ == 1 ? transform : transform * Transform{shrink_, 0, 0, shrink_, 0, 0};
  const auto draw = [&](Vec2 offset, int outline, const auto& colorOf) {
    for (const Placed& placed : letters_) {
      canvas.letter(style_.face, style_.size, outline, placed.letter, placed.pen + offset, t,
                    colorOf(placed));
    }
  };
  // What lies under the letters of a faded text shines through them, so it fades sooner.
  const Color under = tint * Color{255, 255, 255, tint.a};
  const int outline = style_.outline ? style_.outline->width : 0;
  if (const auto& shadow = style_.shadow) {
    draw(shadow->offset, outline, [&](const Placed&) { return shadow->color * under; });
  }
  if (outline) draw({}, outline, [&](const Placed&) { return style_.outline->color * under; });
  draw({}, 0, [&](const Placed& placed) { return placed.color.value_or(style_.color) * tint; });
}
