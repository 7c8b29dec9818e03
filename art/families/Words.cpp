// Texts that are pictures.
#include "tool/Family.h"

namespace {

std::string drawWord(const Picture& p) {
  return lettering(p.argument(0), {0, 0, double(p.width), double(p.height)},
                   colour(p.argument(1, "white")));
}
const Family word("word", drawWord);

// The title of a dialog: gold letters.
std::string drawTitle(const Picture& p) {
  // The box leaves 2 units free at either side and 8% of the height above and below: at a height
  // of 50 the letters get y 4 to 46.
  const double h = p.height;
  return lettering(p.argument(0), {2, h * 0.08, p.width - 4.0, h * 0.84},
                   colour(p.argument(1, "gold")));
}
const Family title("title", drawTitle);

// The name of the game in heavy metal letters before its emblem: logo 钢铁先锋 FERROVANT
std::string drawLogo(const Picture& p) {
  const double w = p.width, h = p.height;
  // Outlined once and used again for shadow, sides, rims and face, so that these layers lie
  // exactly over one another.
  const std::string name = outlines(p.argument(0), {w * 0.06, h * 0.27, w * 0.88, h * 0.5});
  const double depth = h * 0.045;
  std::string out = svg(
      "<ellipse cx='$' cy='$' rx='$' ry='$' fill='#ff9a3c' opacity='.35' filter='url(#softer)'/>",
      w / 2, h * 0.45, w * 0.36, h * 0.32);
  out += iconIn("busy", {w / 2 - h * 0.42, 0, h * 0.84, h * 0.84});
  // The factor side mirrors the blades about the middle. Each further blade sits 0.1 h lower and
  // its outer corner 0.06 w nearer: 0.43 w, 0.37 w, then 0.31 w from the centre.
  for (const double side : {-1.0, 1.0})  // wings of three blades
    for (int i = 0; i < 3; ++i)
      out += svg(
          "<path d='M$ $L$ $L$ $L$ $Z' fill='url(#steel)' stroke='#120e08' stroke-width='2.5'/>",
          w / 2 + side * h * 0.36, h * (0.24 + 0.1 * i), w / 2 + side * w * (0.43 - 0.06 * i),
          h * (0.1 + 0.1 * i), w / 2 + side * w * (0.4 - 0.06 * i), h * (0.18 + 0.1 * i),
          w / 2 + side * h * 0.36, h * (0.33 + 0.1 * i));
  // The group opened here is closed only after the golden face, so what is added in between must
  // stay between.
  out +=
      svg("<g stroke-linejoin='round'><path d='$' transform='translate($ $)' stroke='#000' "
          "stroke-width='$' opacity='.5' filter='url(#soft)'/>",
          name, depth * 0.6, depth * 1.5, h * 0.03);
  // SVG paints later shapes over earlier ones, so the count runs down: copy 8, shifted by the full
  // depth, comes first, and copy 0 ends up unshifted right under the face.
  for (int i = 8; i >= 0; --i)  // the letters' sides
    out += svg("<path d='$' transform='translate($ $)' fill='$' stroke='$' stroke-width='$'/>",
               name, i * depth * 0.05, i * depth / 8, mix({58, 30, 14}, {24, 12, 6}, i / 8.0),
               mix({70, 38, 18}, {18, 9, 5}, i / 8.0), h * 0.045);
  // A stroke lies half outside its outline: the light one reaches 0.02 h beyond the letter, the
  // dark one over it 0.012 h, which leaves a light rim of 0.008 h.
  out +=
      svg("<linearGradient id='gold' x1='0' y1='0' x2='0' y2='1'><stop stop-color='#fff6cf'/><stop "
          "offset='.36' stop-color='#f6c65a'/><stop offset='.5' stop-color='#a8641c'/>"
          "<stop offset='.56' stop-color='#e8ac46'/><stop offset='1' "
          "stop-color='#8a4a12'/></linearGradient>"
          "<path d='$' fill='none' stroke='#f3d184' stroke-width='$'/><path d='$' fill='none' "
          "stroke='#2c1608' stroke-width='$'/>"
          "<path d='$' fill='url(#gold)' filter='url(#grain)'/></g>",
          name, h * 0.04, name, h * 0.024, name);
  out +=
      svg("<path d='M$ $H$L$ $L$ $H$L$ $Z' fill='url(#olive)' stroke='url(#brass)' "
          "stroke-width='3' filter='url(#grain)'/>",
          w * 0.26, h * 0.82, w * 0.74, w * 0.77, h * 0.895, w * 0.74, h * 0.97, w * 0.26, w * 0.23,
          h * 0.895);
  return out + lettering(p.argument(1), {w * 0.3, h * 0.84, w * 0.4, h * 0.115}, colour("gold"));
}
const Family logo("logo", drawLogo);

// Lines of small print, one below the other.
std::string drawNotice(const Picture& p) {
  const double height = double(p.height) / p.arguments.size();
  std::string out;
  // Each argument gets an equal row: three in a height of 60 make rows of 20, with letters from
  // 3.2 to 16.8 in the first. Without arguments the result is empty.
  for (size_t i = 0; i < p.arguments.size(); ++i)
    out += svg(
        "<path d='$' fill='#000' stroke='#000' stroke-width='2.4' opacity='.6'/><path d='$' "
        "fill='#e9dfc4'/>",
        outlines(p.arguments[i], {3, i * height + height * 0.16, p.width - 6.0, height * 0.68}),
        outlines(p.arguments[i], {3, i * height + height * 0.16, p.width - 6.0, height * 0.68}));
  return out;
}
const Family notice("notice", drawNotice);

}  // namespace
