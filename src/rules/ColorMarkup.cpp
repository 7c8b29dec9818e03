/*
 * Cuts the markup at each '&', splits a trailing "#number" off each piece as its colour, and only
 * then fills in the parameters. Because of this order, a '#' or '&' inside a parameter stays plain
 * text.
 */
#include "rules/ColorMarkup.h"

#include <charconv>

namespace {

ColorSegment parseSegment(std::string_view piece) {
  const size_t hash = piece.rfind('#');
  if (hash == piece.npos) return {std::string(piece)};
  const char* const end = piece.data() + piece.size();
  int color = 0;
  const auto [rest, error] = std::from_chars(piece.data() + hash + 1, end, color);
  // Unless all that follows the last '#' is a number of 0 or more, the whole piece stays text:
  // "A#1b" keeps its '#'.
  if (error != std::errc() || rest != end || color < 0) return {std::string(piece)};
  return {std::string(piece.substr(0, hash)), color};
}

std::string fill(std::string_view text, const std::vector<std::string>& parameters) {
  std::string filled;
  for (size_t i = 0; i < text.size(); ++i) {
    // One digit is read, so "%s12" is parameter 1 and then "2"; "%s4" is copied as it stands.
    if (text.substr(i, 2) == "%s" && i + 2 < text.size() && text[i + 2] >= '0' &&
        text[i + 2] <= '3') {
      const size_t parameter = text[i + 2] - '0';
      // A placeholder without a parameter vanishes.
      if (parameter < parameters.size()) filled += parameters[parameter];
      i += 2;
    } else {
      filled += text[i];
    }
  }
  return filled;
}

}  // namespace

std::vector<ColorSegment> parseColorMarkup(std::string_view markup,
                                           const std::vector<std::string>& parameters) {
  std::vector<ColorSegment> segments;
  while (!markup.empty()) {
    const size_t end = std::min(markup.find('&'), markup.size());
    if (end > 0) {
      segments.push_back(parseSegment(markup.substr(0, end)));
      segments.back().text = fill(segments.back().text, parameters);
    }
    markup.remove_prefix(std::min(end + 1, markup.size()));
  }
  return segments;
}
