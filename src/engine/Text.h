#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Canvas.h"
#include "engine/Node.h"
#include "engine/Widget.h"

enum class Align : uint8_t { Start, Center, End };  // left or top, centre, right or bottom

struct TextShadow {
  Color color;
  Vec2 offset;
  friend bool operator==(const TextShadow&, const TextShadow&) = default;
};

struct TextOutline {
  Color color;
  int width = 0;
  friend bool operator==(const TextOutline&, const TextOutline&) = default;
};

struct TextStyle {
  FontFace face = FontFace::Regular;
  float size = 20;
  Color color = {};
  std::optional<TextShadow> shadow = {};
  std::optional<TextOutline> outline = {};
  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// Headings are bold.
constexpr FontFace usualFace(float size) {
  return size < 28 ? FontFace::Regular : FontFace::Bold;
}

// A string in one colour, or in runs of several.
class Text : public Widget {
 public:
  struct Run {
    std::string text;
    std::optional<Color> color;  // none: the text's own
    friend bool operator==(const Run&, const Run&) = default;
  };

  Text() { setAnchor({0.5f, 0.5f}); }
  explicit Text(std::string_view text, float fontSize = 20) : Text() {
    style_.size = fontSize;
    style_.face = usualFace(fontSize);
    setText(text);
  }

  void setText(std::string_view text);
  void setRuns(std::vector<Run> runs);
  std::string text() const;

  const TextStyle& style() const { return style_; }
  void setStyle(const TextStyle& style);
  void setTextColor(Color color);
  // Use setTextColor(): this one would only darken the letters and their outline.
  void setColor(Color) = delete;

  // A text takes the size of its string, unless it has a box: then it wraps inside it.
  void setBox(std::optional<Size> box);
  void setSize(Size size) override;  // size of the box
  void setAlign(Align horizontal, Align vertical);

  // A longer string is drawn smaller, so that it is never wider than this.
  void setMaxWidth(float width);

  // A text in a box that needs more lines ends in "…", if possible behind a clause or a word.
  void setMaxLines(size_t lines);

  // The caret's place before a letter, or after the last one; and the letter whose place is nearest
  // to a point.
  Vec2 caret(size_t letter) const;
  size_t letterAt(Vec2 point) const;

 protected:
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  struct Placed {
    char32_t letter;
    float advance;
    std::optional<Color> color;
    Vec2 pen = {};
  };
  struct Line {
    size_t first, end;  // letters from `first` up to `end`
    float width;
  };
  void fillUp(Line& before, Line& last, float limit) const;
  void shorten(std::vector<Line>& lines);
  void arrange();
  std::vector<Line> lines(float limit);

  std::vector<Run> runs_;
  TextStyle style_;
  std::optional<Size> box_;
  Align horizontal_ = Align::Start, vertical_ = Align::Start;
  float maxWidth_ = 0, shrink_ = 1;
  size_t maxLines_ = 0;  // 0: any number
  std::vector<Placed> letters_;
};
