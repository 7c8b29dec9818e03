#pragma once

#include <string>
#include <string_view>
#include <vector>

// A stretch of text in one colour.
struct ColorSegment {
  std::string text;
  int color = 0;  // a code of ColorMapUtil, 0 for the label's own colour

  bool operator==(const ColorSegment&) const = default;
};

// Cuts "&%s0#10&获得了#1&虎王#5" into its segments. "%s0" to "%s3" stand for the parameters, whose
// own text is never read as markup.
std::vector<ColorSegment> parseColorMarkup(std::string_view markup,
                                           const std::vector<std::string>& parameters = {});
