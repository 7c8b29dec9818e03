#include "tool/Svg.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <stdexcept>

std::ostream& operator<<(std::ostream& out, Colour colour) {
  char text[8];
  std::snprintf(text, sizeof text, "#%02x%02x%02x", colour.red & 255, colour.green & 255,
                colour.blue & 255);
  return out << text;
}

Colour colour(const std::string& name) {
  static const std::map<std::string, Colour> palette = {
      {"olive", {98, 104, 58}},   {"steel", {96, 108, 114}},  {"brass", {198, 152, 72}},
      {"red", {176, 48, 34}},     {"blue", {44, 96, 146}},    {"green", {82, 128, 50}},
      {"grey", {112, 114, 110}},  {"yellow", {222, 168, 48}}, {"orange", {206, 104, 34}},
      {"purple", {124, 66, 150}}, {"dark", {38, 42, 36}},     {"paper", {222, 204, 162}},
      {"white", {244, 238, 222}}, {"gold", {255, 208, 96}},   {"brown", {104, 74, 46}},
      {"black", {18, 18, 16}},    {"cyan", {72, 168, 178}},
  };
  if (const auto found = palette.find(name); found != palette.end()) return found->second;
  Colour result;
  char end;
  if (std::sscanf(name.c_str(), "#%2x%2x%2x%c", reinterpret_cast<unsigned*>(&result.red),
                  reinterpret_cast<unsigned*>(&result.green),
                  reinterpret_cast<unsigned*>(&result.blue), &end) != 3)
    throw std::runtime_error("unknown colour " + name);
  return result;
}

Colour mix(Colour from, Colour to, double amount) {
  const auto part = [&](int a, int b) {
    return static_cast<int>(std::lround(a + (b - a) * amount));
  };
  return {part(from.red, to.red), part(from.green, to.green), part(from.blue, to.blue)};
}

Colour shade(Colour colour, double amount) {
  // Light is warm, shadow is cool.
  return amount > 0 ? mix(colour, {255, 246, 218}, amount) : mix(colour, {8, 10, 14}, -amount);
}

std::string gradient(std::string_view id, Colour top, Colour middle, Colour bottom) {
  return svg(
      "<linearGradient id='$' x1='0' y1='0' x2='0' y2='1'><stop stop-color='$'/>"
      "<stop offset='.5' stop-color='$'/><stop offset='1' stop-color='$'/></linearGradient>",
      id, top, middle, bottom);
}

std::string gradient(std::string_view id, Colour top, Colour bottom) {
  return gradient(id, top, mix(top, bottom, 0.5), bottom);
}

std::string outlines(const std::string& text, Box box) {
  constexpr double size = 100;
  const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
      cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr), cairo_surface_destroy);
  const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> context(cairo_create(surface.get()),
                                                                   cairo_destroy);
  const std::unique_ptr<PangoLayout, decltype(&g_object_unref)> layout(
      pango_cairo_create_layout(context.get()), g_object_unref);
  const std::unique_ptr<PangoFontDescription, decltype(&pango_font_description_free)> font(
      pango_font_description_from_string("Noto Sans CJK SC Bold"), pango_font_description_free);
  pango_font_description_set_absolute_size(font.get(), size * PANGO_SCALE);
  pango_layout_set_font_description(layout.get(), font.get());
  pango_layout_set_text(layout.get(), text.c_str(), -1);
  pango_cairo_layout_path(context.get(), layout.get());

  double left, top, right, bottom;
  cairo_path_extents(context.get(), &left, &top, &right, &bottom);
  if (right <= left || bottom <= top) return "";
  // Letters of one family keep one height, whether or not a sign fills it.
  const double height = std::max(bottom - top, size * 0.9);
  const double scale = std::min(box.width / (right - left), box.height / height);
  const double x = box.x + box.width / 2 - (left + right) / 2 * scale;
  const double y = box.y + box.height / 2 - (top + bottom) / 2 * scale;

  const std::unique_ptr<cairo_path_t, decltype(&cairo_path_destroy)> path(
      cairo_copy_path(context.get()), cairo_path_destroy);
  std::ostringstream out;
  out.precision(5);
  for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
    const cairo_path_data_t* data = &path->data[i];
    constexpr const char* letters = "MLCZ";
    out << letters[data->header.type];
    for (int point = 1; point < data->header.length; ++point)
      out << x + data[point].point.x * scale << ' ' << y + data[point].point.y * scale << ' ';
  }
  return out.str();
}

std::string lettering(const std::string& text, Box box, Colour fill) {
  const double line = std::clamp(box.height * 0.07, 1.0, 4.0);
  const Box inner{box.x + line, box.y + line * 0.8, box.width - 2 * line, box.height - 2.6 * line};
  const std::string path = outlines(text, inner);
  const Colour edge = shade(mix(fill, {24, 16, 8}, 0.8), -0.3);
  return gradient("letters", shade(fill, 0.55), shade(fill, 0.1), shade(fill, -0.22)) +
         svg("<g stroke-linejoin='round'><path d='$' transform='translate($ $)' fill='#000'"
             " fill-opacity='.45' stroke='#000' stroke-opacity='.45' stroke-width='$'/>"
             "<path d='$' fill='$' stroke='$' stroke-width='$'/><path d='$' "
             "fill='url(#letters)'/></g>",
             path, line * 0.35, line * 0.9, line * 1.6, path, edge, edge, line * 2, path);
}
