// Buttons, plates, frames and grounds: everything that is a lit sheet of painted metal.
#include <algorithm>
#include <cmath>
#include <sstream>

#include "tool/Family.h"

namespace {

double edgeOf(const Picture& p) {
  return std::clamp(std::min(p.width, p.height) * 0.05, 1.5, 5.0);
}

std::string rivet(double x, double y, double r) {
  return svg(
      "<circle cx='$' cy='$' r='$' fill='#000' opacity='.5'/><circle cx='$' cy='$' r='$' "
      "fill='url(#brass)'/>"
      "<circle cx='$' cy='$' r='$' fill='#fff3c8' opacity='.8'/>",
      x + r * 0.3, y + r * 0.4, r * 1.15, x, y, r, x - r * 0.3, y - r * 0.35, r * 0.3);
}

// A button: brass rim, enamelled face, a band of light along the top.
std::string enamel(const Picture& p, Colour base, bool isPressed) {
  const double w = p.width, h = p.height, e = edgeOf(p), r = std::min(w, h) * 0.14;
  const double x = e * 2 + 1, inner = std::max(1.0, r - e);
  const Colour face = isPressed ? shade(base, -0.3) : base;
  std::string out = gradient("face", shade(face, isPressed ? -0.25 : 0.22), face,
                             shade(face, isPressed ? -0.1 : -0.42));
  out += svg("<rect x='1' y='2' width='$' height='$' rx='$' fill='#000' opacity='.5'/>", w - 2,
             h - 2, r);
  out += svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#brass)' stroke='#20160a'/>",
             w - 2, h - 4, r);
  out += svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='#1a120a'/>", x - e * 0.7,
             x - e * 0.7, w - 2 * x + e * 1.4, h - 2 * x - 2 + e * 1.4, inner + 1);
  out +=
      svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='url(#face)' filter='url(#grain)'/>",
          x, x, w - 2 * x, h - 2 * x - 2, inner);
  if (!isPressed)
    out +=
        svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='#fff6d8' opacity='.16'/>"
            "<path d='M$ $H$' stroke='#fff2c4' stroke-opacity='.55' stroke-width='1.2'/>",
            x + 1, x + 1, w - 2 * x - 2, (h - 2 * x) * 0.42, inner * 0.8, x + inner, x + 1.2,
            w - x - inner);
  else
    out += svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='#000' opacity='.28'/>", x, x,
               w - 2 * x, e * 1.6, inner);
  return out;
}

std::string drawButton(const Picture& p) {
  const bool isPressed = p.has("pressed");
  std::string out = enamel(p, colour(p.argument(0, "olive")), isPressed);
  const std::string text = p.argument(1, "");
  if (text[0] == '@')
    out += iconIn(text.substr(1), {p.width * 0.1, p.height * 0.2, p.width * 0.8, p.height * 0.56});
  else if (!text.empty() && text != "pressed")
    out += lettering(text, {p.width * 0.14, p.height * 0.22, p.width * 0.72, p.height * 0.5},
                     colour("white"));
  return out;
}
const Family button("button", drawButton);

// A tab leans against the page below it; "on" is the one that is open.
std::string drawTab(const Picture& p) {
  const bool isOn = p.has("on");
  const double w = p.width, h = p.height, cut = h * 0.28;
  const Colour base = isOn ? colour("brass") : colour("steel");
  return gradient("face", shade(base, 0.25), shade(base, isOn ? -0.15 : -0.3), shade(base, -0.55)) +
         svg("<path d='M2 $L$ 3H$L$ $V$H2Z' fill='#000' opacity='.5'/>", cut + 2, cut, w - cut,
             w - 2, cut + 2, h) +
         svg("<path d='M2 $L$ 2H$L$ $V$H2Z' fill='url(#face)' stroke='#17130c' stroke-width='2' "
             "filter='url(#grain)'/>",
             cut, cut, w - cut, w - 2, cut, h - 2) +
         svg("<path d='M4 $L$ 4H$L$ $' fill='none' stroke='#ffeebc' stroke-width='1.5' "
             "opacity='$'/>",
             cut + 1, cut + 1, w - cut - 1, w - 4, cut + 1, isOn ? 0.9 : 0.4) +
         (isOn ? svg("<rect x='4' y='$' width='$' height='3' fill='#ffe7a0'/>", h - 6, w - 8) : "");
}
const Family tab("tab", drawTab);

std::string drawClose(const Picture& p) {
  const double w = p.width, h = p.height, s = std::min(w, h), cx = w / 2, cy = h / 2, r = s * 0.44;
  const Colour red = p.has("pressed") ? shade(colour("red"), -0.35) : colour("red");
  return gradient("face", shade(red, 0.35), red, shade(red, -0.5)) +
         svg("<circle cx='$' cy='$' r='$' opacity='.5'/><circle cx='$' cy='$' r='$' "
             "fill='url(#brass)' stroke='#20160a'/>",
             cx, cy + 2, r, cx, cy, r) +
         svg("<circle cx='$' cy='$' r='$' fill='url(#face)' stroke='#1c0c06' stroke-width='1.5' "
             "filter='url(#grain)'/>",
             cx, cy, r * 0.8) +
         svg("<path d='M$ $l$ $m0 $l$ $' stroke='#2a0f08' stroke-width='$' "
             "stroke-linecap='round'/>",
             cx - r * 0.3, cy - r * 0.26, r * 0.6, r * 0.6, -r * 0.6, -r * 0.6, r * 0.6, r * 0.3) +
         svg("<path d='M$ $l$ $m0 $l$ $' stroke='#fff0cc' stroke-width='$' "
             "stroke-linecap='round'/>",
             cx - r * 0.3, cy - r * 0.3, r * 0.6, r * 0.6, -r * 0.6, -r * 0.6, r * 0.6, r * 0.2);
}
const Family close("close", drawClose);

// A border with an empty middle, riveted at its corners; made to be stretched. With a veil it dims
// what it frames.
std::string drawFrame(const Picture& p) {
  const double w = p.width, h = p.height, t = std::clamp(std::min(w, h) * 0.05, 3.0, 14.0);
  const std::string material = p.argument(0, "brass");
  std::string out =
      p.has("veil") ? svg("<rect x='1' y='1' width='$' height='$' opacity='.45'/>", w - 2, h - 2)
                    : "";
  out +=
      svg("<path fill-rule='evenodd' d='M1 1H$V$H1ZM$ $V$H$V$Z' fill='url(#$)' stroke='#15110a' "
          "filter='url(#grain)'/>",
          w - 1, h - 1, t, t, h - t, w - t, t, material);
  out +=
      svg("<path d='M2.5 $V2.5H$M$ $H$V$' fill='none' stroke='#fff0c0' stroke-opacity='.6' "
          "stroke-width='1.2'/>",
          h - 3, w - 3, t + 1, h - t + 0.8, w - t + 0.8, t + 1);
  out += svg("<path d='M$ $V$H$' fill='none' stroke='#000' stroke-opacity='.45' stroke-width='3'/>",
             t + 1.5, h - t, t + 1.5, w - t);
  if (t > 5)
    for (const double x : {t * 0.55, w - t * 0.55})
      for (const double y : {t * 0.55, h - t * 0.55}) out += rivet(x, y, t * 0.3);
  return out;
}
const Family frame("frame", drawFrame);

// A sheet of one material, such as a name plate or the ground of a row.
std::string drawPlate(const Picture& p) {
  const double w = p.width, h = p.height, r = std::min(w, h) * 0.08;
  const Colour base = colour(p.argument(0, "olive"));
  std::string out = gradient("face", shade(base, 0.12), shade(base, -0.3), shade(base, -0.6)) +
                    svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#face)' "
                        "stroke='#14120c' stroke-width='2' filter='url(#worn)'/>",
                        w - 2, h - 2, r) +
                    svg("<rect x='2.5' y='2.5' width='$' height='$' rx='$' fill='none' "
                        "stroke='#ffe9b0' stroke-opacity='.3'/>",
                        w - 5, h - 5, r * 0.8);
  if (w > 80 && h > 40)
    for (const double x : {8.0, w - 8.0})
      for (const double y : {8.0, h - 8.0}) out += rivet(x, y, 2.6);
  return out;
}
const Family plate("plate", drawPlate);

// The ground of a dialog or a screen: worn painted steel under the lamp.
std::string drawFace(const Picture& p) {
  const Colour base = colour(p.argument(0, "dark"));
  return gradient("face", shade(base, 0.2), shade(base, 0.06), shade(base, -0.25)) +
         svg("<rect width='$' height='$' fill='url(#face)' filter='url(#worn)'/><rect width='$' "
             "height='$' fill='url(#lamp)'/>"
             "<rect width='$' height='$' fill='url(#vignette)'/>",
             p.width, p.height, p.width, p.height, p.width, p.height);
}
const Family face("face", drawFace);

// A dark translucent ground that texts stand on; pressed into the surface.
std::string drawPanel(const Picture& p) {
  const double w = p.width, h = p.height, r = std::clamp(std::min(w, h) * 0.1, 2.0, 10.0);
  const Colour base = colour(p.argument(0, "black"));
  return svg(
      "<rect x='.5' y='.5' width='$' height='$' rx='$' fill='$' fill-opacity='.62'/>"
      "<path d='M1.5 $V$Q1.5 1.5 $ 1.5H$' fill='none' stroke='#000' stroke-opacity='.7' "
      "stroke-width='2'/>"
      "<path d='M$ $V$Q$ $ $ $H$' fill='none' stroke='#ffe9b4' stroke-opacity='.3' "
      "stroke-width='1'/>",
      w - 1, h - 1, r, base, h - r, r + 1, r + 1, w - r, w - 1, r, h - r - 1, w - 1, h - 1,
      w - r - 1, h - 1, r);
}
const Family panel("panel", drawPanel);

// The filling of a progress bar; "ground" is the empty trough.
std::string drawBar(const Picture& p) {
  const double w = p.width, h = p.height, r = std::min(h / 2, 6.0);
  if (p.argument(0, "ground") == "ground")
    return gradient("face", {8, 9, 8}, {34, 36, 30}) +
           svg("<rect x='.5' y='.5' width='$' height='$' rx='$' fill='url(#face)' "
               "stroke='#8d6f3c'/>",
               w - 1, h - 1, r);
  const Colour base = colour(p.argument(0));
  return gradient("face", shade(base, 0.5), base, shade(base, -0.4)) +
         svg("<rect width='$' height='$' rx='$' fill='url(#face)'/>"
             "<rect x='$' y='$' width='$' height='$' rx='$' fill='#fff' opacity='.35'/>",
             w, h, r, r / 2, h * 0.14, std::max(1.0, w - r), h * 0.2, h * 0.1);
}
const Family bar("bar", drawBar);

// A dividing line that fades out at both ends.
std::string drawLine(const Picture& p) {
  const Colour base = colour(p.argument(0, "brass"));
  const bool isUpright = p.height > p.width;
  const double middle = (isUpright ? p.width : p.height) / 2.0;
  return svg("<linearGradient id='face' x2='$' y2='$'><stop stop-color='$' stop-opacity='0'/><stop "
             "offset='.5' stop-color='$'/>"
             "<stop offset='1' stop-color='$' stop-opacity='0'/></linearGradient>",
             isUpright ? 0 : 1, isUpright ? 1 : 0, base, shade(base, 0.4), base) +
         (isUpright
              ? svg("<rect x='$' width='2' height='$' fill='url(#face)'/>", middle - 1, p.height)
              : svg("<rect y='$' width='$' height='2' fill='#000' opacity='.5'/><rect y='$' "
                    "width='$' height='2' fill='url(#face)'/>",
                    middle + 1, p.width, middle - 1, p.width));
}
const Family line("line", drawLine);

std::string drawGlow(const Picture& p) {
  const Colour base = colour(p.argument(0, "gold"));
  return svg(
      "<radialGradient id='face'><stop stop-color='$' stop-opacity='.95'/><stop offset='.35' "
      "stop-color='$' stop-opacity='.55'/>"
      "<stop offset='1' stop-color='$' stop-opacity='0'/></radialGradient><rect width='$' "
      "height='$' fill='url(#face)'/>",
      shade(base, 0.6), base, base, p.width, p.height);
}
const Family glow("glow", drawGlow);

// A round enamel badge, with a text if one is given: badge red 新
std::string drawBadge(const Picture& p) {
  const double w = p.width, h = p.height, r = std::min(w, h) / 2 - 1;
  const Colour base = colour(p.argument(0, "red"));
  std::string out = gradient("face", shade(base, 0.4), base, shade(base, -0.4)) +
                    svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#face)' "
                        "stroke='url(#brass)' stroke-width='$'/>",
                        w - 2, h - 2, r, std::clamp(r * 0.12, 1.0, 4.0));
  if (!p.argument(1, "").empty())
    out += lettering(p.argument(1), {w * 0.12, h * 0.14, w * 0.76, h * 0.72}, colour("white"));
  return out;
}
const Family badge("badge", drawBadge);

// The plate that carries the title of a dialog or a screen: it hangs from the edge above.
std::string drawCrest(const Picture& p) {
  const double w = p.width - (p.has("short") ? 14 : 0), h = p.height, cut = h * 0.42;
  const Colour base = colour(p.argument(0, "olive"));
  const auto shape = [&](double in) {
    return svg("M$ $H$L$ $L$ $H$L$ $Z", cut * 0.5 + in, 1 + in, w - cut * 0.5 - in,
               w - 1 - in * 1.2, h * 0.4, w - cut * 1.4 - in * 0.5, h - 3 - in,
               cut * 1.4 + in * 0.5, 1 + in * 1.2, h * 0.4);
  };
  return gradient("face", shade(base, 0.1), shade(base, -0.2), shade(base, -0.55)) +
         svg("<path d='$' transform='translate(0 3)' opacity='.5'/><path d='$' fill='url(#brass)' "
             "stroke='#1a130a'/>",
             shape(0), shape(0)) +
         svg("<path d='$' fill='url(#face)' stroke='#171108' stroke-width='1.5' "
             "filter='url(#worn)'/>",
             shape(4)) +
         svg("<path d='$' fill='none' stroke='#ffe6a6' stroke-opacity='.35'/>", shape(6)) +
         rivet(cut * 1.3, h * 0.42, h * 0.035 + 1) + rivet(w - cut * 1.3, h * 0.42, h * 0.035 + 1) +
         (p.argument(1, "").empty()
              ? ""
              : lettering(p.argument(1), {w * 0.22, h * 0.12, w * 0.56, h * 0.66}, colour("gold")));
}
const Family crest("crest", drawCrest);

// A great banner with laurels at its sides: banner 恭喜获得
std::string drawBanner(const Picture& p) {
  const double w = p.width, h = p.height, m = w / 2;
  const Colour base = colour(p.argument(1, "red"));
  std::string out = gradient("face", shade(base, 0.15), shade(base, -0.15), shade(base, -0.55)) +
                    gradient("tail", shade(base, -0.35), shade(base, -0.7)) +
                    svg("<ellipse cx='$' cy='$' rx='$' ry='$' fill='#ffca60' opacity='.5' "
                        "filter='url(#softer)'/>",
                        m, h * 0.5, w * 0.3, h * 0.32);
  for (const double side : {-1.0, 1.0})
    out += svg("<path d='M$ $H$L$ $L$ $H$Z' fill='url(#tail)' stroke='#1a0c08' stroke-width='2'/>",
               m + side * w * 0.3, h * 0.42, m + side * w * 0.47, m + side * w * 0.43, h * 0.63,
               m + side * w * 0.47, h * 0.84, m + side * w * 0.3);
  out +=
      svg("<path d='M$ $Q$ $ $ $V$Q$ $ $ $Z' fill='url(#face)' stroke='url(#brass)' "
          "stroke-width='4' filter='url(#grain)'/>",
          m - w * 0.34, h * 0.3, m, h * 0.14, m + w * 0.34, h * 0.3, h * 0.76, m, h * 0.6,
          m - w * 0.34, h * 0.76);
  for (const double side : {-1.0, 1.0})
    for (int i = 0; i < 7; ++i) {
      const double t = i / 6.0, x = m + side * w * (0.37 - 0.06 * (2 * t - 1) * (2 * t - 1)),
                   y = h * (0.88 - 0.78 * t);
      for (const double lean : {-35.0, 35.0})
        out +=
            svg("<ellipse cx='$' cy='$' rx='$' ry='$' fill='url(#brass)' stroke='#3a2408' "
                "transform='rotate($ $ $)'/>",
                x, y - h * 0.06, h * 0.035, h * 0.085, lean - side * (1 - t) * 30, x, y);
    }
  return out +
         lettering(p.argument(0), {m - w * 0.27, h * 0.22, w * 0.54, h * 0.46}, colour("gold"));
}
const Family banner("banner", drawBanner);

// A word that breaks out of a burst of light: burst 暴击
std::string drawBurst(const Picture& p) {
  const double w = p.width, h = p.height;
  std::ostringstream rays;
  for (int i = 0; i < 28; ++i) {
    const double a = i * 0.2244, r = i % 2 ? 0.3 : 0.5 - 0.07 * (i % 3);
    rays << (i ? 'L' : 'M') << w * (0.5 + std::cos(a) * r) << ' ' << h * (0.5 + std::sin(a) * r);
  }
  return gradient("face", {255, 214, 90}, {238, 92, 30}) +
         svg("<path d='$Z' fill='#7a1408' stroke='#3a0a04' stroke-width='3'/><path d='$Z' "
             "fill='url(#face)' transform='translate($ $) scale(.86)'/>",
             rays.str(), rays.str(), w * 0.07, h * 0.07) +
         lettering(p.argument(0), {w * 0.17, h * 0.22, w * 0.66, h * 0.56},
                   colour(p.argument(1, "white")));
}
const Family burst("burst", drawBurst);

// A ribbon over the upper left corner: corner 赠
std::string drawCorner(const Picture& p) {
  const double w = p.width, t = w * 0.46;
  const Colour base = colour(p.argument(1, "red"));
  return gradient("face", shade(base, 0.25), shade(base, -0.4)) +
         svg("<path d='M$ 1H$L1 $V$Z' fill='url(#face)' stroke='url(#brass)' stroke-width='2.5' "
             "filter='url(#grain)'/>",
             t, w - 2, w - 2, t) +
         svg("<g transform='rotate(-45 $ $)'>", w * 0.36, w * 0.36) +
         lettering(p.argument(0), {w * 0.08, w * 0.2, w * 0.56, w * 0.31}, colour("white")) +
         "</g>";
}
const Family corner("corner", drawCorner);

// An upright tag with its signs one below the other: tag 碎片
std::string drawTag(const Picture& p) {
  const double w = p.width, h = p.height;
  const Colour base = colour(p.argument(1, "red"));
  const std::string& text = p.argument(0);
  std::string out = gradient("face", shade(base, 0.2), shade(base, -0.35)) +
                    svg("<path d='M1 1H$V$L$ $L1 $Z' fill='url(#face)' stroke='url(#brass)' "
                        "stroke-width='2' filter='url(#grain)'/>",
                        w - 1, h - 1, w / 2, h - w * 0.28, h - 1);
  const size_t count = text.size() / 3;  // signs of three bytes
  for (size_t i = 0; i < count; ++i)
    out += lettering(text.substr(i * 3, 3),
                     {w * 0.1, h * 0.05 + h * 0.76 / count * i, w * 0.8, h * 0.76 / count},
                     colour("white"));
  return out;
}
const Family tag("tag", drawTag);

// One half of the steel doors that close between two scenes: door up, door down
std::string drawDoor(const Picture& p) {
  const double w = p.width, h = p.height;
  const bool isUpper = p.argument(0) == "up";
  const double seam = isUpper ? h : 0, way = isUpper ? -1 : 1;
  std::string out = gradient("face", {104, 110, 82}, {74, 80, 58}, {50, 55, 42}) +
                    svg("<rect width='$' height='$' fill='url(#face)' filter='url(#worn)'/>", w, h);
  for (double x = 0; x < w; x += 160) {
    out +=
        svg("<path d='M$ 0V$' stroke='#15170f' stroke-width='4'/><path d='M$ 0V$' stroke='#b7b98a' "
            "stroke-opacity='.35' stroke-width='2'/>",
            x, h, x + 3, h);
    for (double y = 26; y < h; y += 44) out += rivet(x + 16, y, 4) + rivet(x + 144, y, 4);
  }
  out +=
      svg("<rect y='$' width='$' height='58' fill='url(#iron)' stroke='#0e0f0c' stroke-width='3' "
          "filter='url(#grain)'/>",
          isUpper ? h - 64 : 6, w);
  for (double x = -40; x < w; x += 72)
    out += svg("<path d='M$ $l36 0l-30 34l-36 0z' fill='#d39b2e' opacity='.9'/>", x + 40,
               isUpper ? h - 52 : 18);
  out +=
      svg("<rect y='$' width='$' height='7' fill='#0a0a08'/><rect width='$' height='$' "
          "fill='url(#vignette)'/>",
          isUpper ? h - 7 : 0, w, w, h);
  return out +
         svg("<circle cx='$' cy='$' r='158' opacity='.5' filter='url(#soft)'/>", w / 2,
             seam + way * 2) +
         iconIn("busy", {w / 2 - 150, seam - 150, 300, 300});
}
const Family door("door", drawDoor);

// A band behind a line of text that fades out at both ends.
std::string drawStrip(const Picture& p) {
  const double w = p.width, h = p.height;
  const Colour base = colour(p.argument(0, "olive"));
  const auto fade = [](std::string_view id, Colour c, double strength) {
    return svg(
        "<linearGradient id='$'><stop stop-color='$' stop-opacity='0'/><stop offset='.22' "
        "stop-color='$' stop-opacity='$'/>"
        "<stop offset='.78' stop-color='$' stop-opacity='$'/><stop offset='1' stop-color='$' "
        "stop-opacity='0'/></linearGradient>",
        id, c, c, strength, c, strength, c);
  };
  return fade("face", shade(base, -0.45), 0.85) + fade("rim", colour("brass"), 0.9) +
         svg("<rect y='1' width='$' height='$' fill='url(#face)'/><rect width='$' height='1.5' "
             "fill='url(#rim)'/>"
             "<rect y='$' width='$' height='1.5' fill='url(#rim)'/>",
             w, h - 2, w, h - 1.5, w);
}
const Family strip("strip", drawStrip);

// A sunken field with a thin brass rim, made to be stretched.
std::string drawBox(const Picture& p) {
  const double w = p.width, h = p.height, r = std::clamp(std::min(w, h) * 0.08, 2.0, 7.0);
  const Colour base = colour(p.argument(0, "black"));
  return gradient("face", shade(base, -0.4), shade(base, 0.05)) +
         svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#face)' fill-opacity='.86' "
             "stroke='#0c0a06' stroke-width='2'/>"
             "<rect x='2.5' y='2.5' width='$' height='$' rx='$' fill='none' stroke='#a57f41' "
             "stroke-width='1.4'/>"
             "<path d='M$ 4.5H$' stroke='#000' stroke-opacity='.6' stroke-width='2.5'/>",
             w - 2, h - 2, r, w - 5, h - 5, r * 0.8, r + 2, w - r - 2);
}
const Family box("box", drawBox);

// The light around what is chosen.
std::string drawHalo(const Picture& p) {
  const double w = p.width, h = p.height;
  return svg(
      "<rect x='9' y='9' width='$' height='$' rx='6' fill='none' stroke='#ffb52e' stroke-width='9' "
      "filter='url(#soft)'/>"
      "<rect x='8' y='8' width='$' height='$' rx='5' fill='none' stroke='#ffe9a8' "
      "stroke-width='3'/>",
      w - 18, h - 18, w - 16, h - 16);
}
const Family halo("halo", drawHalo);

// Darkness over the end of a list. It falls off to the right or, for `shade top`, downwards.
std::string drawShade(const Picture& p) {
  return svg(
      "<linearGradient id='face' $><stop stop-opacity='.85'/><stop offset='1' "
      "stop-opacity='0'/></linearGradient>"
      "<rect width='$' height='$' fill='url(#face)'/>",
      p.argument(0, "") == "top" ? "x2='0' y2='1'" : "", p.width, p.height);
}
const Family shadeFamily("shade", drawShade);

// The line under a link.
const Family underline("underline", [](const Picture& p) {
  return svg("<rect y='$' width='$' height='2' fill='#ffd060'/>", p.height - 3, p.width);
});

// The ground of an icon that has no frame of its own, such as a task's; with a caption if one is
// given.
std::string drawTile(const Picture& p) {
  const Colour base = colour(p.argument(0));
  const double w = p.width, h = p.height;
  const std::string caption = p.argument(2, "");
  const double room = caption.empty() ? 0.84 : 0.64;
  return svg("<radialGradient id='face' cx='.35' cy='.25' r='.9'><stop stop-color='$'/><stop "
             "offset='1' stop-color='$'/></radialGradient>",
             shade(base, 0.2), shade(base, -0.65)) +
         svg("<rect width='$' height='$' fill='url(#face)' filter='url(#worn)'/>", w, h) +
         iconIn(p.argument(1), {w * 0.08, h * 0.08, w * 0.84, h * room}) +
         (caption.empty()
              ? ""
              : lettering(caption, {w * 0.1, h * 0.74, w * 0.8, h * 0.18}, colour("gold")));
}
const Family tile("tile", drawTile);

// A cogwheel with an enamelled hub and perhaps an icon on it: wheel olive flask, wheel red lit
std::string drawWheel(const Picture& p) {
  const double w = p.width, h = p.height, x = w / 2, y = h / 2, r = std::min(w, h) / 2 - 3;
  const int teeth = r > 150 ? 28 : r > 70 ? 16 : 10;
  const Colour base = colour(p.argument(0, "olive"));
  std::ostringstream rim;
  for (int i = 0; i < 4 * teeth; ++i) {
    const double a = (i - 0.5) * std::acos(-1) / 2 / teeth, reach = i % 4 < 2 ? r : r * 0.9;
    rim << (i ? 'L' : 'M') << x + std::cos(a) * reach << ' ' << y + std::sin(a) * reach;
  }
  const auto disc = [&](double radius, const char* look) {
    return svg("<circle cx='$' cy='$' r='$' $/>", x, y, r * radius, look);
  };
  std::string out =
      gradient("face", shade(base, 0.2), shade(base, -0.25), shade(base, -0.6)) +
      svg("<path d='$Z' transform='translate(0 3)' opacity='.5'/><path d='$Z' fill='url(#$)' "
          "stroke='#15110a' stroke-width='1.5' filter='url(#worn)'/>",
          rim.str(), rim.str(), p.has("lit") ? "brass" : "steel") +
      disc(0.8, "fill='url(#iron)' stroke='#0f0e0a' stroke-width='2'") +
      disc(0.74, "fill='none' stroke='url(#brass)' stroke-width='3'") +
      disc(0.68, "fill='url(#face)' stroke='#0f0e0a' stroke-width='2' filter='url(#worn)'");
  for (int i = 0; i < teeth / 2; ++i) {
    const double a = i * 4 * std::acos(-1) / teeth;
    out += rivet(x + std::cos(a) * r * 0.85, y + std::sin(a) * r * 0.85, r * 0.022 + 0.6);
  }
  if (p.has("lit"))
    out += disc(0.71, "fill='none' stroke='#ffd86a' stroke-width='9' filter='url(#soft)'") +
           disc(0.71, "fill='none' stroke='#fff0bd' stroke-width='2'");
  const std::string icon = p.argument(1, "lit");
  if (icon != "lit") out += iconIn(icon, {x - r * 0.46, y - r * 0.46, r * 0.92, r * 0.92});
  return out;
}
const Family wheel("wheel", drawWheel);

// Darkness over what lies behind, to be stretched.
const Family dim("dim", [](const Picture& p) {
  return svg("<rect width='$' height='$' opacity='.75'/>", p.width, p.height);
});

const Family clear("clear", [](const Picture&) { return std::string(); });

}  // namespace
