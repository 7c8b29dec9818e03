#pragma once
#include <sstream>
#include <string>
#include <string_view>

// Text with each '$' replaced by the next value: svg("<rect width='$'/>", 12).
template <class... Values>
std::string svg(std::string_view text, const Values&... values) {
  std::ostringstream out;
  const auto copyToNext = [&] {
    const size_t end = text.find('$');
    out << text.substr(0, end);
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
  };
  ((copyToNext(), out << values), ...);
  out << text;
  return out.str();
}

struct Colour {
  int red = 0, green = 0, blue = 0;
};
std::ostream& operator<<(std::ostream& out, Colour colour);

// "#a1b2c3" or a name of the palette, such as olive, steel, brass, red.
Colour colour(const std::string& name);
// Towards white for a positive amount up to 1, towards black for a negative one.
Colour shade(Colour colour, double amount);
Colour mix(Colour from, Colour to, double amount);

// A gradient from top to bottom for use as fill="url(#id)".
std::string gradient(std::string_view id, Colour top, Colour bottom);
std::string gradient(std::string_view id, Colour top, Colour middle, Colour bottom);

struct Box {
  double x = 0, y = 0, width = 0, height = 0;
};

// The outlines of a text as path data, as large as fits into the middle of the box.
std::string outlines(const std::string& text, Box box);
// The same as painted lettering: outline, shadow and a fill that is lit from above.
std::string lettering(const std::string& text, Box box, Colour fill);
