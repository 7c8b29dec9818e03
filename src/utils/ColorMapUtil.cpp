#include "utils/ColorMapUtil.h"

#include "engine/Text.h"
#include "rules/ColorMarkup.h"

Color colorOf(QualityType quality) {
  switch (quality) {
    case QualityType::Green:
      return {96, 214, 92};
    case QualityType::Blue:
      return {86, 170, 255};
    case QualityType::Purple:
      return {206, 122, 255};
    case QualityType::Orange:
      return {255, 160, 40};
    case QualityType::Red:
      return {255, 92, 78};
    default:
      return {236, 236, 228};
  }
}

void showMarkup(Text& text, std::string_view markup, const std::vector<std::string>& parameters) {
  // 4 and 5 are the grades of what is named.
  const auto colorOfCode = [](int code) -> std::optional<Color> {
    switch (code) {
      case 1:
        return Color{255, 236, 196};
      case 2:
        return Color{126, 232, 112};
      case 4:
        return colorOf(QualityType::Purple);
      case 5:
        return colorOf(QualityType::Orange);
      case 10:
        return Color{110, 208, 255};
      default:
        return {};
    }
  };
  std::vector<Text::Run> runs;
  for (const ColorSegment& segment : parseColorMarkup(markup, parameters)) {
    runs.push_back({segment.text, colorOfCode(segment.color)});
  }
  text.setRuns(std::move(runs));
}
