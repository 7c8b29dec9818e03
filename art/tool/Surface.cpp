#include "tool/Surface.h"

#include <librsvg/rsvg.h>

#include <stdexcept>

namespace {

void check(cairo_status_t status, const std::string& what) {
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(what + ": " + cairo_status_to_string(status));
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

void writePng(const Surface& surface, const std::string& file) {
    check(cairo_surface_write_to_png(surface.get(), file.c_str()), file);
}

Surface render(const std::string& document, int width, int height) {
    Surface surface = emptySurface(width, height);
    GError* error = nullptr;
    const auto succeeded = [&](bool good) {
        if (good) return;
        const std::string message = error ? error->message : "cannot draw this SVG";
        g_clear_error(&error);
        throw std::runtime_error(message);
    };
    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(document.data()), document.size(),
                                  &error),
        g_object_unref);
    succeeded(handle != nullptr);
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> context(cairo_create(surface.get()),
                                                                     cairo_destroy);
    const RsvgRectangle whole{0, 0, double(width), double(height)};
    succeeded(rsvg_handle_render_document(handle.get(), context.get(), &whole, &error));
    cairo_surface_flush(surface.get());
    return surface;
}
