#pragma once

#include <cmath>
#include <cstdint>

// The display's measures. The origin is at the bottom left, y grows upwards.

struct Vec2 {
  float x = 0, y = 0;
  friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
  friend bool operator==(const Vec2&, const Vec2&) = default;
  float length() const { return std::hypot(x, y); }
};

struct Size {
  float width = 0, height = 0;
  friend bool operator==(const Size&, const Size&) = default;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  friend bool operator==(const Rect&, const Rect&) = default;
  bool contains(Vec2 p) const {
    return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
  }
};

struct Color {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  friend bool operator==(const Color&, const Color&) = default;
  friend Color operator*(Color a, Color b) {
    const auto times = [](int x, int y) { return uint8_t((x * y + 127) / 255); };
    return {times(a.r, b.r), times(a.g, b.g), times(a.b, b.b), times(a.a, b.a)};
  }
};

// x' = a x + c y + tx, y' = b x + d y + ty
struct Transform {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

  // Applies `inner` first.
  friend Transform operator*(const Transform& outer, const Transform& inner) {
    const Vec2 origin = outer({inner.tx, inner.ty});
    return {outer.a * inner.a + outer.c * inner.b,
            outer.b * inner.a + outer.d * inner.b,
            outer.a * inner.c + outer.c * inner.d,
            outer.b * inner.c + outer.d * inner.d,
            origin.x,
            origin.y};
  }

  Transform inverse() const {
    const float det = a * d - b * c;
    if (det == 0) return {0, 0, 0, 0, -1e9f, -1e9f};  // a node scaled to nothing is hit by no touch
    const Transform turned{d / det, -b / det, -c / det, a / det, 0, 0};
    const Vec2 origin = turned({tx, ty});
    return {turned.a, turned.b, turned.c, turned.d, -origin.x, -origin.y};
  }
};
