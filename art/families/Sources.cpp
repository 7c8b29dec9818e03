// Pictures that are drawn by hand, as SVG sources in art/svg/.
#include <algorithm>

#include "tool/Family.h"

namespace {

// The picture of a source, fitted into a box. Sources are 100 wide and high unless they say else.
std::string placed(const std::string& path, Box box, double width = 100, double height = 100) {
    const double scale = std::min(box.width / width, box.height / height);
    return svg("<g transform='translate($ $) scale($)'>", box.x + (box.width - width * scale) / 2,
               box.y + (box.height - height * scale) / 2, scale) +
           source(path) + "</g>";
}

std::string drawIcon(const Picture& p) {
    return placed("svg/icon/" + p.argument(0) + ".svg", {0, 0, double(p.width), double(p.height)});
}
const Family icon("icon", drawIcon);

// A painted background; its source is 1280x720 and covers the whole picture.
std::string drawScene(const Picture& p) {
    const double scale = std::max(p.width / 1280.0, p.height / 720.0);
    return svg("<g transform='translate($ $) scale($)'>", (p.width - 1280 * scale) / 2, (p.height - 720 * scale) / 2, scale) +
           source("svg/scene/" + p.argument(0) + ".svg") + "</g>";
}
const Family scene("scene", drawScene);

// The ground of an item icon, in the colour of its quality from 1 to 6.
std::string drawItem(const Picture& p) {
    static const char* const colours[] = {"grey", "green", "blue", "purple", "orange", "red"};
    const int quality = std::stoi(p.argument(0, "1"));
    if (quality < 1 || quality > 6) throw std::runtime_error("quality is 1 to 6");
    const Colour base = colour(colours[quality - 1]);
    const double w = p.width, h = p.height, t = w * 0.06;
    std::string out = gradient("face", shade(base, -0.1), shade(base, -0.45), shade(base, -0.72)) + gradient("rim", shade(base, 0.6), base, shade(base, -0.4)) +
                      svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#rim)' stroke='#0f0d08' stroke-width='1.5'/>",
                          w - 2, h - 2, t) +
                      svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='url(#face)' stroke='#0f0d08' filter='url(#grain)'/>", t, t,
                          w - 2 * t, h - 2 * t, t / 2);
    if (!p.argument(1, "").empty())
        out += placed("svg/icon/" + p.argument(1) + ".svg", {w * 0.12, h * 0.12, w * 0.76, h * 0.76});
    return out;
}
const Family item("item", drawItem);

// A plain stand-in that names what belongs here.
std::string drawPlain(const Picture& p) {
    std::string out = svg("<rect x='1' y='1' width='$' height='$' rx='4' fill='url(#olive)' stroke='#c69848' stroke-width='2'/>",
                          p.width - 2, p.height - 2);
    if (!p.argument(0, "").empty())
        out += lettering(p.argument(0), {p.width * 0.15, p.height * 0.3, p.width * 0.7, p.height * 0.4}, colour("white"));
    return out;
}
const Family plain("plain", drawPlain);

}  // namespace
