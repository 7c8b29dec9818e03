#include "tool/Atlas.h"

#include <algorithm>
#include <cstring>
#include <numeric>
#include <stdexcept>

#include "tool/Surface.h"

namespace {
constexpr int kLargest = 4096;  // what every phone of the last years takes
constexpr int kPadding = 2;
}  // namespace

std::vector<Page> layOut(std::vector<Frame>& frames) {
  // Rows of falling height.
  std::vector<size_t> order(frames.size());
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(),
                   [&](size_t a, size_t b) { return frames[a].height > frames[b].height; });
  double area = 0;
  int widest = 0;
  for (const Frame& frame : frames) {
    area += double(frame.width + 2 * kPadding) * (frame.height + 2 * kPadding);
    widest = std::max(widest, frame.width + 2 * kPadding);
  }
  int width = 64;
  while (width < kLargest && (width < widest || double(width) * width < area)) width *= 2;

  std::vector<Page> pages(1);
  int x = 0, y = 0, rowHeight = 0;
  for (const size_t index : order) {
    Frame& frame = frames[index];
    const int frameWidth = frame.width + 2 * kPadding, frameHeight = frame.height + 2 * kPadding;
    if (frameWidth > kLargest || frameHeight > kLargest)
      throw std::runtime_error("a frame is too large for an atlas; list it under [files]");
    if (x + frameWidth > width) {
      y += rowHeight;
      x = rowHeight = 0;
    }
    if (y + frameHeight > kLargest) {
      pages.emplace_back();
      x = y = rowHeight = 0;
    }
    frame.page = int(pages.size()) - 1;
    frame.x = x + kPadding;
    frame.y = y + kPadding;
    x += frameWidth;
    rowHeight = std::max(rowHeight, frameHeight);
    pages.back().width = std::max(pages.back().width, x);
    pages.back().height = std::max(pages.back().height, y + frameHeight);
  }
  return pages;
}

void drawPage(const std::vector<Frame>& frames, int page, Page size, const std::string& file) {
  const Surface sheet = emptySurface(size.width, size.height);
  unsigned char* target = cairo_image_surface_get_data(sheet.get());
  const int targetStride = cairo_image_surface_get_stride(sheet.get());
  for (const Frame& frame : frames) {
    if (frame.page != page) continue;
    const Surface picture = readPng(frame.file);
    const unsigned char* pixels = cairo_image_surface_get_data(picture.get());
    const int stride = cairo_image_surface_get_stride(picture.get());
    const bool hasAlpha = cairo_image_surface_get_format(picture.get()) == CAIRO_FORMAT_ARGB32;
    for (int y = -kPadding; y < frame.height + kPadding; ++y)
      for (int x = -kPadding; x < frame.width + kPadding; ++x) {
        uint32_t pixel;
        std::memcpy(&pixel,
                    pixels + std::clamp(y, 0, frame.height - 1) * stride +
                        std::clamp(x, 0, frame.width - 1) * 4,
                    4);
        if (!hasAlpha) pixel |= 0xff000000;
        std::memcpy(target + (frame.y + y) * targetStride + (frame.x + x) * 4, &pixel, 4);
      }
  }
  cairo_surface_mark_dirty(sheet.get());
  writePng(sheet, file);
}
