#pragma once
#include <cairo.h>

#include <memory>
#include <string>

struct SurfaceEnd {
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using Surface = std::unique_ptr<cairo_surface_t, SurfaceEnd>;

Surface emptySurface(int width, int height);
Surface readPng(const std::string& file);
// Clears the last bits of each colour, which nobody sees: each makes the file a fifth smaller.
void calm(const Surface& surface, int bits);
void writePng(const Surface& surface, const std::string& file);
std::string quickPng(
    const Surface& surface);  // hardly packed, for a document that is drawn at once
// For large pictures without clear places.
Surface readJpeg(const std::string& file);
void writeJpeg(const Surface& surface, const std::string& file);
// Draws an SVG document over the whole of a new surface.
Surface render(const std::string& document, int width, int height);
