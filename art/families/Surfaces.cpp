// Buttons, plates, frames and grounds: everything that is a lit sheet of painted metal.
#include <algorithm>

#include "tool/Family.h"

namespace {

double edgeOf(const Picture& p) { return std::clamp(std::min(p.width, p.height) * 0.05, 1.5, 5.0); }

std::string rivet(double x, double y, double r) {
    return svg("<circle cx='$' cy='$' r='$' fill='#000' opacity='.5'/><circle cx='$' cy='$' r='$' fill='url(#brass)'/>"
               "<circle cx='$' cy='$' r='$' fill='#fff3c8' opacity='.8'/>",
               x + r * 0.3, y + r * 0.4, r * 1.15, x, y, r, x - r * 0.3, y - r * 0.35, r * 0.3);
}

// A button: brass rim, enamelled face, a band of light along the top.
std::string enamel(const Picture& p, Colour base, bool isPressed) {
    const double w = p.width, h = p.height, e = edgeOf(p), r = std::min(w, h) * 0.14;
    const double x = e * 2 + 1, inner = std::max(1.0, r - e);
    const Colour face = isPressed ? shade(base, -0.3) : base;
    std::string out = gradient("face", shade(face, isPressed ? -0.25 : 0.22), face, shade(face, isPressed ? -0.1 : -0.42));
    out += svg("<rect x='1' y='2' width='$' height='$' rx='$' fill='#000' opacity='.5'/>", w - 2, h - 2, r);
    out += svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#brass)' stroke='#20160a'/>", w - 2, h - 4, r);
    out += svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='#1a120a'/>", x - e * 0.7, x - e * 0.7,
               w - 2 * x + e * 1.4, h - 2 * x - 2 + e * 1.4, inner + 1);
    out += svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='url(#face)' filter='url(#grain)'/>", x, x,
               w - 2 * x, h - 2 * x - 2, inner);
    if (!isPressed)
        out += svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='#fff6d8' opacity='.16'/>"
                   "<path d='M$ $H$' stroke='#fff2c4' stroke-opacity='.55' stroke-width='1.2'/>",
                   x + 1, x + 1, w - 2 * x - 2, (h - 2 * x) * 0.42, inner * 0.8, x + inner, x + 1.2, w - x - inner);
    else
        out += svg("<rect x='$' y='$' width='$' height='$' rx='$' fill='#000' opacity='.28'/>", x, x, w - 2 * x, e * 1.6, inner);
    return out;
}

std::string drawButton(const Picture& p) {
    const bool isPressed = p.has("pressed");
    std::string out = enamel(p, colour(p.argument(0, "olive")), isPressed);
    const std::string text = p.argument(1, "");
    if (text[0] == '@')
        out += iconIn(text.substr(1), {p.width * 0.1, p.height * 0.2, p.width * 0.8, p.height * 0.56});
    else if (!text.empty() && text != "pressed")
        out += lettering(text, {p.width * 0.14, p.height * 0.22, p.width * 0.72, p.height * 0.5}, colour("white"));
    return out;
}
const Family button("button", drawButton);

// A tab leans against the page below it; "on" is the one that is open.
std::string drawTab(const Picture& p) {
    const bool isOn = p.has("on");
    const double w = p.width, h = p.height, cut = h * 0.28;
    const Colour base = isOn ? colour("brass") : colour("steel");
    return gradient("face", shade(base, 0.25), shade(base, isOn ? -0.15 : -0.3), shade(base, -0.55)) +
           svg("<path d='M2 $L$ 3H$L$ $V$H2Z' fill='#000' opacity='.5'/>", cut + 2, cut, w - cut, w - 2, cut + 2, h) +
           svg("<path d='M2 $L$ 2H$L$ $V$H2Z' fill='url(#face)' stroke='#17130c' stroke-width='2' filter='url(#grain)'/>",
               cut, cut, w - cut, w - 2, cut, h - 2) +
           svg("<path d='M4 $L$ 4H$L$ $' fill='none' stroke='#ffeebc' stroke-width='1.5' opacity='$'/>", cut + 1,
               cut + 1, w - cut - 1, w - 4, cut + 1, isOn ? 0.9 : 0.4) +
           (isOn ? svg("<rect x='4' y='$' width='$' height='3' fill='#ffe7a0'/>", h - 6, w - 8) : "");
}
const Family tab("tab", drawTab);

std::string drawClose(const Picture& p) {
    const double w = p.width, h = p.height, s = std::min(w, h), cx = w / 2, cy = h / 2, r = s * 0.44;
    const Colour red = p.has("pressed") ? shade(colour("red"), -0.35) : colour("red");
    return gradient("face", shade(red, 0.35), red, shade(red, -0.5)) +
           svg("<circle cx='$' cy='$' r='$' opacity='.5'/><circle cx='$' cy='$' r='$' fill='url(#brass)' stroke='#20160a'/>",
               cx, cy + 2, r, cx, cy, r) +
           svg("<circle cx='$' cy='$' r='$' fill='url(#face)' stroke='#1c0c06' stroke-width='1.5' filter='url(#grain)'/>", cx, cy, r * 0.8) +
           svg("<path d='M$ $l$ $m0 $l$ $' stroke='#2a0f08' stroke-width='$' stroke-linecap='round'/>", cx - r * 0.3,
               cy - r * 0.26, r * 0.6, r * 0.6, -r * 0.6, -r * 0.6, r * 0.6, r * 0.3) +
           svg("<path d='M$ $l$ $m0 $l$ $' stroke='#fff0cc' stroke-width='$' stroke-linecap='round'/>", cx - r * 0.3,
               cy - r * 0.3, r * 0.6, r * 0.6, -r * 0.6, -r * 0.6, r * 0.6, r * 0.2);
}
const Family close("close", drawClose);

// A border with an empty middle, riveted at its corners; made to be stretched.
std::string drawFrame(const Picture& p) {
    const double w = p.width, h = p.height, t = std::clamp(std::min(w, h) * 0.05, 3.0, 14.0);
    const std::string material = p.argument(0, "brass");
    std::string out = svg(
        "<path fill-rule='evenodd' d='M1 1H$V$H1ZM$ $V$H$V$Z' fill='url(#$)' stroke='#15110a' filter='url(#grain)'/>",
        w - 1, h - 1, t, t, h - t, w - t, t, material);
    out += svg("<path d='M2.5 $V2.5H$M$ $H$V$' fill='none' stroke='#fff0c0' stroke-opacity='.6' stroke-width='1.2'/>",
               h - 3, w - 3, t + 1, h - t + 0.8, w - t + 0.8, t + 1);
    out += svg("<path d='M$ $V$H$' fill='none' stroke='#000' stroke-opacity='.45' stroke-width='3'/>", t + 1.5,
               h - t, t + 1.5, w - t);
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
                      svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#face)' stroke='#14120c' stroke-width='2' filter='url(#worn)'/>",
                          w - 2, h - 2, r) +
                      svg("<rect x='2.5' y='2.5' width='$' height='$' rx='$' fill='none' stroke='#ffe9b0' stroke-opacity='.3'/>",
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
           svg("<rect width='$' height='$' fill='url(#face)' filter='url(#worn)'/><rect width='$' height='$' fill='url(#lamp)'/>"
               "<rect width='$' height='$' fill='url(#vignette)'/>",
               p.width, p.height, p.width, p.height, p.width, p.height);
}
const Family face("face", drawFace);

// A dark translucent ground that texts stand on; pressed into the surface.
std::string drawPanel(const Picture& p) {
    const double w = p.width, h = p.height, r = std::clamp(std::min(w, h) * 0.1, 2.0, 10.0);
    const Colour base = colour(p.argument(0, "black"));
    return svg("<rect x='.5' y='.5' width='$' height='$' rx='$' fill='$' fill-opacity='.62'/>"
               "<path d='M1.5 $V$Q1.5 1.5 $ 1.5H$' fill='none' stroke='#000' stroke-opacity='.7' stroke-width='2'/>"
               "<path d='M$ $V$Q$ $ $ $H$' fill='none' stroke='#ffe9b4' stroke-opacity='.3' stroke-width='1'/>",
               w - 1, h - 1, r, base, h - r, r + 1, r + 1, w - r, w - 1, r, h - r - 1, w - 1, h - 1, w - r - 1, h - 1, r);
}
const Family panel("panel", drawPanel);

// The filling of a progress bar; "ground" is the empty trough.
std::string drawBar(const Picture& p) {
    const double w = p.width, h = p.height, r = std::min(h / 2, 6.0);
    if (p.argument(0, "ground") == "ground")
        return gradient("face", {8, 9, 8}, {34, 36, 30}) +
               svg("<rect x='.5' y='.5' width='$' height='$' rx='$' fill='url(#face)' stroke='#8d6f3c'/>", w - 1, h - 1, r);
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
    return svg("<linearGradient id='face' x2='$' y2='$'><stop stop-color='$' stop-opacity='0'/><stop offset='.5' stop-color='$'/>"
               "<stop offset='1' stop-color='$' stop-opacity='0'/></linearGradient>",
               isUpright ? 0 : 1, isUpright ? 1 : 0, base, shade(base, 0.4), base) +
           (isUpright ? svg("<rect x='$' width='2' height='$' fill='url(#face)'/>", middle - 1, p.height)
                      : svg("<rect y='$' width='$' height='2' fill='#000' opacity='.5'/><rect y='$' width='$' height='2' fill='url(#face)'/>",
                            middle + 1, p.width, middle - 1, p.width));
}
const Family line("line", drawLine);

std::string drawGlow(const Picture& p) {
    const Colour base = colour(p.argument(0, "gold"));
    return svg("<radialGradient id='face'><stop stop-color='$' stop-opacity='.95'/><stop offset='.35' stop-color='$' stop-opacity='.55'/>"
               "<stop offset='1' stop-color='$' stop-opacity='0'/></radialGradient><rect width='$' height='$' fill='url(#face)'/>",
               shade(base, 0.6), base, base, p.width, p.height);
}
const Family glow("glow", drawGlow);

// A round enamel badge, with a text if one is given: badge red 新
std::string drawBadge(const Picture& p) {
    const double w = p.width, h = p.height, r = std::min(w, h) / 2 - 1;
    const Colour base = colour(p.argument(0, "red"));
    std::string out = gradient("face", shade(base, 0.4), base, shade(base, -0.4)) +
                      svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#face)' stroke='url(#brass)' stroke-width='$'/>",
                          w - 2, h - 2, r, std::clamp(r * 0.12, 1.0, 4.0));
    if (!p.argument(1, "").empty())
        out += lettering(p.argument(1), {w * 0.12, h * 0.14, w * 0.76, h * 0.72}, colour("white"));
    return out;
}
const Family badge("badge", drawBadge);

// The plate that carries the title of a dialog or a screen: it hangs from the edge above.
std::string drawCrest(const Picture& p) {
    const double w = p.width, h = p.height, cut = h * 0.42;
    const Colour base = colour(p.argument(0, "olive"));
    const auto shape = [&](double in) {
        return svg("M$ $H$L$ $L$ $H$L$ $Z", cut * 0.5 + in, 1 + in, w - cut * 0.5 - in, w - 1 - in * 1.2, h * 0.4,
                   w - cut * 1.4 - in * 0.5, h - 3 - in, cut * 1.4 + in * 0.5, 1 + in * 1.2, h * 0.4);
    };
    return gradient("face", shade(base, 0.1), shade(base, -0.2), shade(base, -0.55)) +
           svg("<path d='$' transform='translate(0 3)' opacity='.5'/><path d='$' fill='url(#brass)' stroke='#1a130a'/>",
               shape(0), shape(0)) +
           svg("<path d='$' fill='url(#face)' stroke='#171108' stroke-width='1.5' filter='url(#worn)'/>", shape(4)) +
           svg("<path d='$' fill='none' stroke='#ffe6a6' stroke-opacity='.35'/>", shape(6)) +
           rivet(cut * 1.3, h * 0.42, h * 0.035 + 1) + rivet(w - cut * 1.3, h * 0.42, h * 0.035 + 1);
}
const Family crest("crest", drawCrest);

// A band behind a line of text that fades out at both ends.
std::string drawStrip(const Picture& p) {
    const double w = p.width, h = p.height;
    const Colour base = colour(p.argument(0, "olive"));
    const auto fade = [](std::string_view id, Colour c, double strength) {
        return svg("<linearGradient id='$'><stop stop-color='$' stop-opacity='0'/><stop offset='.22' stop-color='$' stop-opacity='$'/>"
                   "<stop offset='.78' stop-color='$' stop-opacity='$'/><stop offset='1' stop-color='$' stop-opacity='0'/></linearGradient>",
                   id, c, c, strength, c, strength, c);
    };
    return fade("face", shade(base, -0.45), 0.85) + fade("rim", colour("brass"), 0.9) +
           svg("<rect y='1' width='$' height='$' fill='url(#face)'/><rect width='$' height='1.5' fill='url(#rim)'/>"
               "<rect y='$' width='$' height='1.5' fill='url(#rim)'/>",
               w, h - 2, w, h - 1.5, w);
}
const Family strip("strip", drawStrip);

// A sunken field with a thin brass rim, made to be stretched.
std::string drawBox(const Picture& p) {
    const double w = p.width, h = p.height, r = std::clamp(std::min(w, h) * 0.08, 2.0, 7.0);
    const Colour base = colour(p.argument(0, "black"));
    return gradient("face", shade(base, -0.4), shade(base, 0.05)) +
           svg("<rect x='1' y='1' width='$' height='$' rx='$' fill='url(#face)' fill-opacity='.86' stroke='#0c0a06' stroke-width='2'/>"
               "<rect x='2.5' y='2.5' width='$' height='$' rx='$' fill='none' stroke='#a57f41' stroke-width='1.4'/>"
               "<path d='M$ 4.5H$' stroke='#000' stroke-opacity='.6' stroke-width='2.5'/>",
               w - 2, h - 2, r, w - 5, h - 5, r * 0.8, r + 2, w - r - 2);
}
const Family box("box", drawBox);

// The light around what is chosen.
std::string drawHalo(const Picture& p) {
    const double w = p.width, h = p.height;
    return svg("<rect x='9' y='9' width='$' height='$' rx='6' fill='none' stroke='#ffb52e' stroke-width='9' filter='url(#soft)'/>"
               "<rect x='8' y='8' width='$' height='$' rx='5' fill='none' stroke='#ffe9a8' stroke-width='3'/>",
               w - 18, h - 18, w - 16, h - 16);
}
const Family halo("halo", drawHalo);

// Darkness that falls off to the right, over the end of a list.
std::string drawShade(const Picture& p) {
    return svg("<linearGradient id='face'><stop stop-opacity='.85'/><stop offset='1' stop-opacity='0'/></linearGradient>"
               "<rect width='$' height='$' fill='url(#face)'/>", p.width, p.height);
}
const Family shadeFamily("shade", drawShade);

// The line under a link.
const Family underline("underline", [](const Picture& p) {
    return svg("<rect y='$' width='$' height='2' fill='#ffd060'/>", p.height - 3, p.width);
});

// The ground of an icon that has no frame of its own, such as a task's; with a caption if one is given.
std::string drawTile(const Picture& p) {
    const Colour base = colour(p.argument(0));
    const double w = p.width, h = p.height;
    const std::string caption = p.argument(2, "");
    const double room = caption.empty() ? 0.84 : 0.64;
    return svg("<radialGradient id='face' cx='.35' cy='.25' r='.9'><stop stop-color='$'/><stop offset='1' stop-color='$'/></radialGradient>",
               shade(base, 0.2), shade(base, -0.65)) +
           svg("<rect width='$' height='$' fill='url(#face)' filter='url(#worn)'/>", w, h) +
           iconIn(p.argument(1), {w * 0.08, h * 0.08, w * 0.84, h * room}) +
           (caption.empty() ? "" : lettering(caption, {w * 0.1, h * 0.74, w * 0.8, h * 0.18}, colour("gold")));
}
const Family tile("tile", drawTile);

const Family clear("clear", [](const Picture&) { return std::string(); });

}  // namespace
