// Pictures that are drawn by hand, as SVG sources in art/svg/, and their grounds.
#include <algorithm>

#include "tool/Family.h"

namespace {

Box whole(const Picture& p) {
  return {0, 0, double(p.width), double(p.height)};
}

// A drawing in the picture's own coordinates.
const Family drawing("drawing", [](const Picture& p) {
  return sourceIn(p.argument(0), whole(p), p.width, p.height);
});

Colour quality(const Picture& p) {
  static const char* const colours[] = {"grey", "green", "blue", "purple", "orange", "red"};
  const int grade = std::stoi(p.argument(0, "1"));
  if (grade < 1 || grade > 6) throw std::runtime_error("quality is 1 to 6");
  return colour(colours[grade - 1]);
}

// The ground of an item or a tank card, in the colour of its quality from 1 to 6.
std::string drawItem(const Picture& p) {
  const Colour base = quality(p);
  const double w = p.width, h = p.height, t = std::min(w, h) * 0.06;
  std::string out = gradient("face", shade(base, -0.1), shade(base, -0.45), shade(base, -0.72)) +
                    gradient("rim", shade(base, 0.6), base, shade(base, -0.4)) +
                    svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#rim)' "
                        "stroke='#0f0d08' stroke-width='1.5'/>",
                        w - 2, h - 2, t) +
                    svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='url(#face)' "
                        "stroke='#0f0d08' filter='url(#grain)'/>",
                        t, t, w - 2 * t, h - 2 * t, t / 2);
  if (!p.argument(1, "").empty())
    out += iconIn(p.argument(1), {w * 0.12, h * 0.12, w * 0.76, h * 0.76});
  return out;
}
const Family item("item", drawItem);

// What belongs into an empty place: outline armour
const Family outline("outline", [](const Picture& p) {
  return "<filter id='pale'><feColorMatrix type='saturate' values='0'/></filter>"
         "<g filter='url(#pale)' opacity='.32'>" +
         iconIn(p.argument(0), whole(p)) + "</g>";
});

// The frame over an officer's portrait, in the colour of his quality.
std::string drawPortraitFrame(const Picture& p) {
  const Colour base = quality(p);
  const double w = p.width, h = p.height, t = 11;
  return gradient("rim", shade(base, 0.6), base, shade(base, -0.45)) +
         svg("<path fill-rule='evenodd' d='M1 1H$V$H1ZM$ $V$H$V$Z' fill='url(#rim)' "
             "stroke='#100d08' stroke-width='2' filter='url(#grain)'/>",
             w - 1, h - 1, t, t, h - t, w - t, t) +
         svg("<rect x='$' y='$' width='$' height='$' fill='none' stroke='#fff3cc' "
             "stroke-opacity='.5'/>",
             3, 3, w - 6, h - 6);
}
const Family portraitFrame("portrait_frame", drawPortraitFrame);

// A rubber stamp, set askew.
std::string drawStamp(const Picture& p) {
  const double w = p.width, h = p.height;
  const Colour ink = colour(p.argument(1, "#e0573c"));
  return svg("<g transform='rotate(-12 $ $)' filter='url(#grain)'><rect x='$' y='$' width='$' "
             "height='$' rx='6' fill='$' fill-opacity='.14' stroke='$' stroke-width='4'/>",
             w / 2, h / 2, w * 0.08, h * 0.24, w * 0.84, h * 0.52, ink, ink) +
         svg("<path d='$' fill='$'/></g>",
             outlines(p.argument(0), {w * 0.15, h * 0.3, w * 0.7, h * 0.4}), ink);
}
const Family stamp("stamp", drawStamp);

}  // namespace
