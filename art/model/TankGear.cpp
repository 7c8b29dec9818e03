#include "model/TankGear.h"

#include <algorithm>
#include <cmath>

namespace {

const Material kRubber = paint({30, 30, 30}, 0.1f);

std::vector<Wheel> roadWheels(const Tracks& tracks, int count) {
  std::vector<Wheel> wheels;
  const float gap = (tracks.first - tracks.last) / std::max(1, count - 1),
              radius = std::min(tracks.radius, gap * (tracks.isLapped ? 0.9f : 0.485f));
  for (int i = 0; i < count; ++i) wheels.push_back({tracks.first - gap * i, radius + 0.9f, radius});
  return wheels;
}

// Points of the way that the track takes round its wheels, counter-clockwise from the front.
std::vector<Vector> trackWay(const Tracks& tracks, const std::vector<Wheel>& road) {
  constexpr float thick = 0.45f;
  const Wheel* const turns[] = {&tracks.front, &tracks.rear, &road.back(), &road.front()};
  std::vector<Vector> way;
  const Wheel* last = &tracks.front;
  for (int angle = 0; angle < 360; angle += 6) {
    const Vector out{std::cos(angle * 0.0174533f), std::sin(angle * 0.0174533f), 0};
    const auto reach = [&](const Wheel* w) { return w->x * out.x + w->y * out.y + w->radius; };
    const Wheel* const wheel =
        *std::max_element(std::begin(turns), std::end(turns),
                          [&](const Wheel* a, const Wheel* b) { return reach(a) < reach(b); });
    const Vector next = Vector{wheel->x, wheel->y, 0} + out * (wheel->radius + thick);
    if (last == &tracks.front && wheel == &tracks.rear) {
      const Vector from = way.back();
      for (int i = 1; i < 40; ++i) {  // it sags, until it lies on what carries it
        const float t = i / 40.f;
        Vector p = mix(from, next, t);
        if (tracks.rollers) {
          p.y -= std::fabs(std::sin(t * 3.1416f * (tracks.rollers + 1))) * 0.3f;
        } else {
          float ground = 0;
          for (const Wheel& w : road)
            if (const float x = (p.x - w.x) / (w.radius + thick); std::fabs(x) < 1)
              ground = std::max(ground, w.y + std::sqrt(1 - x * x) * (w.radius + thick));
          p.y = std::max(ground, p.y - 14 * t * (1 - t));
        }
        way.push_back(p);
      }
    }
    way.push_back(next);
    last = wheel;
  }
  return way;
}

void addTrack(Model& m, const std::vector<Vector>& way, float pitch, float z, float width) {
  constexpr float thick = 0.75f;
  float left = 0;
  m.use(kTrack);
  for (size_t i = 0; i < way.size(); ++i) {
    const Vector a = way[i], b = way[(i + 1) % way.size()];
    const float l = length(b - a);
    if (l < 0.01f) continue;
    const float angle = std::atan2(b.y - a.y, b.x - a.x) / 0.0174533f;
    for (; left < l; left += pitch) {
      const Vector p = a + (b - a) * (left / l);
      m.place({p.x, p.y, z}, 0, 1, angle);
      m.box({0, 0, 0}, {pitch * 0.86f, thick, width});
      m.box({0, -thick * 0.7f, 0}, {pitch * 0.3f, thick * 0.8f, width * 0.94f});
    }
    left -= l;
  }
  m.place({});
}

void addWheel(Model& m, const Material& coat, Vector middle, float radius, float side,
              float width) {
  m.use(kRubber);
  m.lathe(middle, {0, 0, side}, {{radius, -width}, {radius, 0}, {radius * 0.84f, width * 0.08f}},
          22);
  m.use(coat);
  m.lathe(middle, {0, 0, side},
          {{radius * 0.84f, width * 0.08f},
           {radius * 0.78f, -width * 0.12f},
           {radius * 0.42f, -width * 0.3f},
           {radius * 0.34f, width * 0.1f},
           {radius * 0.26f, width * 0.26f},
           {0, width * 0.28f}},
          22);
  m.use(kOpening);
  for (int i = 0; i < 6; ++i) {
    const float a = i * 1.0472f + 0.3f;
    m.ball(middle + Vector{std::cos(a) * radius * 0.6f, std::sin(a) * radius * 0.6f,
                           -side * width * 0.22f},
           {radius * 0.09f, radius * 0.09f, width * 0.08f}, 6);
  }
}

void addSpokes(Model& m, const Material& coat, const Wheel& wheel, float z, float side) {
  m.use(kOpening);
  m.lathe({wheel.x, wheel.y, z}, {0, 0, side},
          {{wheel.radius * 0.78f, 0}, {wheel.radius * 0.3f, 0}}, 20);
  m.use(coat);
  for (int i = 0; i < 6; ++i) {
    m.place({wheel.x, wheel.y, z}, 0, 1, i * 60 + 20);
    m.box({wheel.radius * 0.5f, 0, side * 0.1f}, {wheel.radius * 0.7f, wheel.radius * 0.2f, 0.3f});
  }
  m.place({});
}

}  // namespace

void addRunningGear(Model& m, const Tracks& tracks, int wheels, const Material& coat) {
  const std::vector<Wheel> road = roadWheels(tracks, wheels);
  const std::vector<Vector> way = trackWay(tracks, road);
  const float belt = tracks.belt, span = tracks.front.x - tracks.rear.x,
              pitch = std::max(1.5f, span / 34);
  for (const float side : {-1.f, 1.f}) {
    const float z = side * (tracks.width - belt) / 2;
    addTrack(m, way, pitch, z, belt);
    for (size_t i = 0; i < road.size(); ++i) {
      const Wheel& w = road[i];
      const float out = z + side * belt * (tracks.isLapped && i % 2 ? 0.05f : 0.34f);
      addWheel(m, coat, {w.x, w.y, out}, w.radius, side, belt * 0.26f);
      if (tracks.isSpoked) addSpokes(m, coat, w, out + side * belt * 0.04f, side);
      if (tracks.isPaired && i % 2) {  // the arm that two wheels hang on
        const float middle = (w.x + road[i - 1].x) / 2, high = tracks.front.y * 0.62f;
        m.use(coat);
        m.block({middle, w.y, z + side * belt * 0.4f},
                {(road[i - 1].x - w.x) * 0.9f, high, belt * 0.3f}, 0.45f, 0.9f);
      }
    }
    for (const Wheel& end : {tracks.front, tracks.rear}) {
      addWheel(m, coat, {end.x, end.y, z + side * belt * 0.36f}, end.radius * 0.86f, side,
               belt * 0.2f);
      m.use(kTrack);
      for (int i = 0; i < 12; ++i) {  // teeth
        const float a = i * 0.5236f, r = end.radius * 0.92f;
        m.place({end.x + std::cos(a) * r, end.y + std::sin(a) * r, z + side * belt * 0.3f}, 0, 1,
                i * 30);
        m.box({}, {end.radius * 0.2f, end.radius * 0.16f, belt * 0.1f});
      }
      m.place({});
    }
    for (int i = 0; i < tracks.rollers; ++i) {
      const float t = (i + 1.f) / (tracks.rollers + 1), r = span * 0.022f;
      const Wheel &a = tracks.front, &b = tracks.rear;
      addWheel(
          m, coat,
          {a.x + (b.x - a.x) * t, a.y + a.radius + (b.y + b.radius - a.y - a.radius) * t - r * 1.1f,
           z + side * belt * 0.34f},
          r, side, belt * 0.2f);
    }
  }
}
