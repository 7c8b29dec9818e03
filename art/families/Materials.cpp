// What dialogs of other materials than steel are made of.
#include <algorithm>
#include <map>

#include "tool/Family.h"

namespace {

struct Stuff {
  Colour face, rim;
  // How the face is worn. Each layer: frequencies, seed, share of dark, and what stays free of it.
  std::string filter;
};

// Turbulence as darkness over the painted shape.
std::string layer(const char* frequency, int octaves, int seed, double strength, double free,
                  const char* name) {
  return svg(
      "<feTurbulence type='fractalNoise' baseFrequency='$' numOctaves='$' seed='$'/>"
      "<feColorMatrix values='0 0 0 0 .04  0 0 0 0 .03  0 0 0 0 .02  $ 0 0 0 $'/>"
      "<feComposite in2='SourceAlpha' operator='in' result='$'/>",
      frequency, octaves, seed, strength, -free, name);
}

std::string filterOf(const std::string& layers) {
  return "<filter id='stuff' x='0' y='0' width='1' height='1' color-interpolation-filters='sRGB'>" +
         layers +
         "<feMerge><feMergeNode in='SourceGraphic'/><feMergeNode in='a'/><feMergeNode in='b'/>"
         "<feMergeNode in='c'/></feMerge></filter>";
}

const Stuff& stuff(const std::string& name) {
  static const std::map<std::string, Stuff> all = {
      {"wood",
       {{104, 72, 46},
        {82, 52, 32},
        filterOf(layer(".004 .11", 4, 12, 1.9, 0.72, "a") + layer(".012 .6", 2, 4, 1.1, 0.42, "b") +
                 layer(".9", 1, 5, 0.4, 0.12, "c"))}},
      {"canvas",
       {{94, 92, 62},
        {72, 64, 44},
        filterOf(layer(".05 .62", 1, 3, 1.0, 0.32, "a") + layer(".62 .05", 1, 7, 1.0, 0.32, "b") +
                 layer(".005 .008", 3, 8, 1.5, 0.6, "c"))}},
      {"card",
       {{132, 108, 72},
        {78, 46, 30},
        filterOf(layer(".04 .3", 3, 6, 0.7, 0.3, "a") + layer(".5 .8", 2, 9, 0.6, 0.24, "b") +
                 layer(".003 .005", 2, 2, 0.9, 0.4, "c"))}},
  };
  const auto found = all.find(name);
  if (found == all.end()) throw std::runtime_error("there is no material " + name);
  return found->second;
}

std::string boards(double w, double h, int count) {
  std::string out;
  for (int i = 0; i < count; ++i) {
    const double y = h * i / count, high = h / count;
    out += svg("<rect y='$' width='$' height='$' opacity='$'/>", y, w, high, 0.05 * (i * 7 % 4));
    if (i)
      out +=
          svg("<path d='M0 $H$' stroke='#0d0805' stroke-width='3' opacity='.8'/>"
              "<path d='M0 $H$' stroke='#f4d9a6' stroke-width='1.2' opacity='.22'/>",
              y, w, y + 2.4, w);
  }
  return out;
}

std::string seam(double x, double y, double w, double h) {
  return svg(
      "<rect x='$' y='$' width='$' height='$' fill='none' stroke='#0f0d08' "
      "stroke-width='2.6' opacity='.45'/>"
      "<rect x='$' y='$' width='$' height='$' fill='none' stroke='#d8cb98' "
      "stroke-width='1.6' stroke-dasharray='7 4' opacity='.6'/>",
      x, y + 1, w, h, x, y, w, h);
}

std::string drawFace(const std::string& name, double w, double h) {
  const Stuff& s = stuff(name);
  std::string out =
      gradient("face", shade(s.face, 0.08), s.face, shade(s.face, -0.25)) +
      svg("<rect width='$' height='$' fill='url(#face)' filter='url(#stuff)'/>", w, h);
  if (name == "wood") out += boards(w, h, 7);
  return out + svg("<rect width='$' height='$' fill='url(#lamp)' opacity='.7'/>"
                   "<rect width='$' height='$' fill='url(#vignette)'/>",
                   w, h, w, h);
}

std::string drawRow(const std::string& name, double w, double h) {
  const Stuff& s = stuff(name);
  const Colour base = mix(s.face, s.rim, 0.25);
  std::string out =
      gradient("face", shade(base, 0.14), base, shade(base, -0.3)) +
      svg("<rect x='2' y='4' width='$' height='$' rx='4' opacity='.5'/>"
          "<rect x='1' y='1' width='$' height='$' rx='4' fill='url(#face)' stroke='#14100a' "
          "stroke-width='2' filter='url(#stuff)'/>",
          w - 3, h - 5, w - 2, h - 5);
  if (name == "wood")
    out +=
        svg("<path d='M2 $H$' stroke='#0d0805' stroke-width='2.5' opacity='.6'/><path d='M2 $H$' "
            "stroke='#f4d9a6' opacity='.16'/>",
            h * 0.5, w - 2, h * 0.5 + 2, w - 2);
  if (name == "canvas") out += seam(7, 7, w - 14, h - 17);
  return out + svg("<path d='M4 3H$' stroke='#fff0c4' stroke-width='1.4' opacity='.45'/>", w - 4);
}

std::string drawFrame(const std::string& name, double w, double h) {
  const Stuff& s = stuff(name);
  const double t = std::clamp(std::min(w, h) * 0.05, 3.0, 14.0);
  std::string out =
      gradient("face", shade(s.rim, 0.25), s.rim, shade(s.rim, -0.35)) +
      svg("<path fill-rule='evenodd' d='M1 1H$V$H1ZM$ $V$H$V$Z' fill='url(#face)' stroke='#100b06' "
          "stroke-width='1.6' filter='url(#stuff)'/>",
          w - 1, h - 1, t, t, h - t, w - t, t) +
      svg("<path d='M3 $V3H$' fill='none' stroke='#ffe7b4' stroke-opacity='.45' "
          "stroke-width='1.4'/><path d='M$ $V$H$' fill='none' stroke='#000' stroke-opacity='.5' "
          "stroke-width='3'/>",
          h - 3, w - 3, t + 1.5, h - t, t + 1.5, w - t);
  if (name != "wood") out += seam(t * 0.5, t * 0.5, w - t, h - t);
  // Brass fittings hold the corners.
  const double a = t * 2.6;
  for (const double x : {0.0, 1.0})
    for (const double y : {0.0, 1.0}) {
      out +=
          svg("<g transform='translate($ $) scale($ $)'><path d='M1 1H$L$ $H$V$L1 $Z' "
              "fill='url(#brass)' stroke='#1a1208' stroke-width='1.4'/>",
              x * w, y * h, 1 - 2 * x, 1 - 2 * y, a, a - t * 0.5, t, t, a - t * 0.5, a);
      for (const auto& [rx, ry] :
           {std::pair{t * 0.55, t * 0.55}, {a * 0.72, t * 0.5}, {t * 0.5, a * 0.72}})
        out +=
            svg("<circle cx='$' cy='$' r='$' fill='#4b3212'/><circle cx='$' cy='$' r='$' "
                "fill='#f6dc98'/>",
                rx, ry, t * 0.17, rx - 0.4, ry - 0.4, t * 0.1);
      out += "</g>";
    }
  return out;
}

// A part of a dialog: cover wood face, cover canvas row, cover card frame; a board has both face
// and frame
std::string drawCover(const Picture& p) {
  const std::string name = p.argument(0), &part = p.argument(1);
  const double w = p.width, h = p.height;
  return stuff(name).filter + (part == "face"    ? drawFace(name, w, h)
                               : part == "row"   ? drawRow(name, w, h)
                               : part == "frame" ? drawFrame(name, w, h)
                                                 : drawFace(name, w, h) + drawFrame(name, w, h));
}
const Family cover("cover", drawCover);

// A painted place in the frame of a dialog: framed wood vip_5
std::string drawFramed(const Picture& p) {
  Picture place = p;
  place.family = "scene";
  place.arguments = {p.argument(1)};
  return drawn(place) + stuff(p.argument(0)).filter + drawFrame(p.argument(0), p.width, p.height);
}
const Family framed("framed", drawFramed);

}  // namespace
