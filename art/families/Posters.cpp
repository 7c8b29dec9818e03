// What sells and rewards: one thing in the light, before a ground that leaves texts alone.
#include <algorithm>
#include <cmath>
#include <sstream>

#include "tool/Family.h"

namespace {

// A dark painted wall and a lamp that hangs before it, perhaps from beyond the edge. Its light
// falls on a stand, which may hold an icon: lit olive 170 240 150 gold_bar (colour of the wall,
// middle of the stand, half its width)
std::string drawLit(const Picture& p) {
  const double w = p.width, h = p.height;
  const Colour wall = colour(p.argument(0));
  const double x = std::stod(p.argument(1)), y = std::stod(p.argument(2)),
               r = std::stod(p.argument(3)), lamp = y - r * 2.7;
  std::string out =
      gradient("face", shade(wall, -0.52), shade(wall, -0.62), shade(wall, -0.78)) +
      svg("<radialGradient id='pool' gradientUnits='userSpaceOnUse' cx='$' cy='$' r='$'>"
          "<stop stop-color='#ffdd9a' stop-opacity='.5'/><stop offset='.45' stop-color='#f3c67c' "
          "stop-opacity='.2'/><stop offset='1' stop-color='#f3c67c' stop-opacity='0'/>"
          "</radialGradient><linearGradient id='beam' x2='0' y2='1'><stop stop-color='#ffe6b0' "
          "stop-opacity='.5'/><stop offset='1' stop-color='#ffe6b0' stop-opacity='.06'/>"
          "</linearGradient>",
          x, y - r * 0.6, r * 2.1) +
      svg("<rect width='$' height='$' fill='url(#face)' filter='url(#grain)'/>"
          "<rect width='$' height='$' fill='url(#pool)'/>",
          w, h, w, h) +
      svg("<path d='M$ $H$L$ $H$Z' fill='url(#beam)' filter='url(#softer)'/>", x - r * 0.22, lamp,
          x + r * 0.22, x + r * 1.05, y, x - r * 1.05) +
      svg("<path d='M$ 0V$' stroke='#0d0d0a' stroke-width='3'/><path d='M$ $Q$ $ $ $H$Q$ $ $ $Z' "
          "fill='url(#olive)' stroke='#12120c' stroke-width='2'/><ellipse cx='$' cy='$' rx='$' "
          "ry='$' fill='#fff0c8' stroke='#6e5526' stroke-width='2'/>",
          x, lamp - r * 0.2, x - r * 0.07, lamp - r * 0.26, x - r * 0.1, lamp - r * 0.1,
          x - r * 0.34, lamp, x + r * 0.34, x + r * 0.1, lamp - r * 0.1, x + r * 0.07,
          lamp - r * 0.26, x, lamp, r * 0.34, r * 0.06) +
      svg("<rect width='$' height='$' fill='url(#vignette)' opacity='.8'/>", w, h);
  // The stand: a round steel plate with a brass edge.
  const double flat = r * 0.17, high = std::max(6.0, r * 0.1);
  const auto disc = [&](double down, double size, const char* look) {
    return svg("<ellipse cx='$' cy='$' rx='$' ry='$' $/>", x, y + down, r * size, flat * size,
               look);
  };
  out += disc(high * 2, 1.12, "opacity='.55' filter='url(#soft)'") +
         disc(high, 1, "fill='url(#brass)' stroke='#171008' stroke-width='2'") +
         disc(0, 1, "fill='#59625c' stroke='#e9c878' stroke-width='2.5'") +
         disc(0, 0.8, "fill='#ffe3a4' opacity='.38' filter='url(#soft)'");
  if (!p.argument(4, "").empty())
    out += iconIn(p.argument(4), {x - r * 0.85, y - r * 1.42, r * 1.7, r * 1.7});
  return out;
}
const Family lit("lit", drawLit);

// An enamelled card with a metal rim and an emblem at its left: pass blue steel medal
std::string drawPass(const Picture& p) {
  const double w = p.width, h = p.height, t = 9, x = h * 0.33, y = h * 0.42, r = h * 0.26;
  const Colour base = colour(p.argument(0)), metal = colour(p.argument(1));
  std::ostringstream rays;
  for (int i = 0; i < 24; ++i) {
    const double a = i * std::acos(-1) / 12, b = a + std::acos(-1) / 24;
    rays << 'M' << x << ' ' << y << 'L' << x + std::cos(a) * w << ' ' << y + std::sin(a) * w << 'L'
         << x + std::cos(b) * w << ' ' << y + std::sin(b) * w << 'Z';
  }
  const auto sheet = [&](double in, const char* look) {
    return svg("<rect x='$' y='$' width='$' height='$' rx='$' $/>", in, in, w - 2 * in - 4,
               h - 2 * in - 6, std::max(4.0, 20 - in), look);
  };
  return gradient("face", shade(base, 0.12), shade(base, -0.22), shade(base, -0.6)) +
         svg("<linearGradient id='metal' x2='.35' y2='1'><stop stop-color='$'/><stop offset='.3' "
             "stop-color='$'/><stop offset='.55' stop-color='$'/><stop offset='.72' "
             "stop-color='$'/><stop offset='1' stop-color='$'/></linearGradient>",
             shade(metal, 0.75), metal, shade(metal, -0.4), shade(metal, 0.35),
             shade(metal, -0.6)) +
         "<clipPath id='enamel'>" + sheet(t, "") + "</clipPath>" +
         svg("<g transform='translate(3 5)'>$</g>", sheet(1, "opacity='.6' filter='url(#soft)'")) +
         sheet(1, "fill='url(#metal)' stroke='#14100a' stroke-width='1.5'") +
         sheet(t, "fill='url(#face)' stroke='#14100a' stroke-width='2' filter='url(#grain)'") +
         svg("<g clip-path='url(#enamel)'><path d='$' fill='#fff2cc' opacity='.075'/>"
             "<ellipse cx='$' cy='$' rx='$' ry='$' fill='#fff6dc' opacity='.1'/></g>",
             rays.str(), w * 0.4, 0, w * 0.8, h * 0.34) +
         sheet(t + 6, "fill='none' stroke='url(#metal)' stroke-width='1.6' opacity='.8'") +
         svg("<circle cx='$' cy='$' r='$' opacity='.5' filter='url(#soft)'/>"
             "<circle cx='$' cy='$' r='$' fill='url(#metal)' stroke='#14100a' stroke-width='1.5'/>"
             "<circle cx='$' cy='$' r='$' fill='$' stroke='#14100a' stroke-width='2'/>",
             x + 2, y + 5, r, x, y, r, x, y, r * 0.87, shade(base, -0.68)) +
         iconIn(p.argument(2), {x - r * 0.74, y - r * 0.74, r * 1.48, r * 1.48});
}
const Family pass("pass", drawPass);

}  // namespace
