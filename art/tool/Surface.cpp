#include "tool/Surface.h"

#include <librsvg/rsvg.h>

#include <cerrno>
#include <cstdint>
#include <stdexcept>
#include <system_error>

namespace {

void check(cairo_status_t status, const std::string& what) {
  if (status != CAIRO_STATUS_SUCCESS)
    throw std::runtime_error(what + ": " + cairo_status_to_string(status));
}

// Runs a call of the graphics libraries that tells its faults by a GError.
template <class Call>
auto checked(const Call& call) {
  GError* error = nullptr;
  const auto result = call(&error);
  if (result) return result;
  const std::string message = error ? error->message : "drawing failed";
  g_clear_error(&error);
  throw std::runtime_error(message);
}

using Pixels = std::unique_ptr<GdkPixbuf, decltype(&g_object_unref)>;

Pixels pixelsOf(const Surface& surface, bool hasCover) {
  const int width = cairo_image_surface_get_width(surface.get()),
            height = cairo_image_surface_get_height(surface.get());
  Pixels pixels(gdk_pixbuf_new(GDK_COLORSPACE_RGB, hasCover, 8, width, height), g_object_unref);
  for (int y = 0; y < height; ++y) {
    const auto* from =
        reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                          y * cairo_image_surface_get_stride(surface.get()));
    guchar* to = gdk_pixbuf_get_pixels(pixels.get()) + y * gdk_pixbuf_get_rowstride(pixels.get());
    for (int x = 0; x < width; ++x) {
      const uint32_t cover = hasCover ? from[x] >> 24 : 255;
      for (const int shift : {16, 8, 0}) {  // colours lie multiplied by their cover
        const uint32_t value = from[x] >> shift & 255;
        *to++ = guchar(cover == 255 || !cover ? value : (value * 255 + cover / 2) / cover);
      }
      if (hasCover) *to++ = guchar(cover);
    }
  }
  return pixels;
}

}  // namespace

Surface emptySurface(int width, int height) {
  Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
  check(cairo_surface_status(surface.get()), "new picture");
  return surface;
}

Surface readPng(const std::string& file) {
  Surface surface(cairo_image_surface_create_from_png(file.c_str()));
  check(cairo_surface_status(surface.get()), file);
  return surface;
}

void calm(const Surface& surface, int bits) {
  cairo_surface_flush(surface.get());
  unsigned char* data = cairo_image_surface_get_data(surface.get());
  const int size =
      cairo_image_surface_get_height(surface.get()) * cairo_image_surface_get_stride(surface.get());
  for (int i = 0; i < size; ++i)
    if (data[i] < 255) data[i] &= 0xff << bits;
  cairo_surface_mark_dirty(surface.get());
}

void writePng(const Surface& surface, const std::string& file) {
  const cairo_status_t status = cairo_surface_write_to_png(surface.get(), file.c_str());
  if (status == CAIRO_STATUS_WRITE_ERROR)  // which doesn't tell that the disk is full
    throw std::system_error(errno, std::generic_category(), file);
  check(status, file);
}

Surface readJpeg(const std::string& file) {
  const Pixels pixels(
      checked([&](GError** error) { return gdk_pixbuf_new_from_file(file.c_str(), error); }),
      g_object_unref);
  Surface surface =
      emptySurface(gdk_pixbuf_get_width(pixels.get()), gdk_pixbuf_get_height(pixels.get()));
  for (int y = 0; y < gdk_pixbuf_get_height(pixels.get()); ++y) {
    const guchar* from =
        gdk_pixbuf_read_pixels(pixels.get()) + y * gdk_pixbuf_get_rowstride(pixels.get());
    auto* to = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                           y * cairo_image_surface_get_stride(surface.get()));
    for (int x = 0; x < gdk_pixbuf_get_width(pixels.get()); ++x, from += 3)
      to[x] = 0xff000000u | uint32_t(from[0]) << 16 | uint32_t(from[1]) << 8 | from[2];
  }
  cairo_surface_mark_dirty(surface.get());
  return surface;
}

void writeJpeg(const Surface& surface, const std::string& file) {
  const Pixels pixels = pixelsOf(surface, false);
  checked([&](GError** error) {
    return gdk_pixbuf_save(pixels.get(), file.c_str(), "jpeg", error, "quality", "90", nullptr);
  });
}

std::string quickPng(const Surface& surface) {
  const Pixels pixels = pixelsOf(surface, true);
  gchar* data = nullptr;
  gsize size = 0;
  checked([&](GError** error) {
    return gdk_pixbuf_save_to_buffer(pixels.get(), &data, &size, "png", error, "compression", "1",
                                     nullptr);
  });
  std::string png(data, size);
  g_free(data);
  return png;
}

Surface render(const std::string& document, int width, int height) {
  Surface surface = emptySurface(width, height);
  const std::unique_ptr<GInputStream, decltype(&g_object_unref)> text(
      g_memory_input_stream_new_from_data(document.data(), gssize(document.size()), nullptr),
      g_object_unref);
  const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
      checked([&](GError** error) {  // without limit: large pictures lie within it
        return rsvg_handle_new_from_stream_sync(text.get(), nullptr, RSVG_HANDLE_FLAG_UNLIMITED,
                                                nullptr, error);
      }),
      g_object_unref);
  const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> context(cairo_create(surface.get()),
                                                                   cairo_destroy);
  const RsvgRectangle whole{0, 0, double(width), double(height)};
  checked([&](GError** error) {
    return rsvg_handle_render_document(handle.get(), context.get(), &whole, error);
  });
  cairo_surface_flush(surface.get());
  return surface;
}
