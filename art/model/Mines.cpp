#include "model/Mines.h"

#include <cmath>

#include "model/Forms.h"
#include "model/Houses.h"
#include "model/Props.h"

namespace {

const Colour kRock{134, 116, 94};

void addOre(Model& m, Vector foot, float size, Colour ore) {
  m.use(worn(metal(ore, 0.5f)));
  for (int i = 0; i < 46; ++i) {
    const float out = std::sqrt((i + 0.5f) / 46), a = i * 2.4f,
                lump = size * (0.13f + 0.08f * random(i, 1));
    m.place(foot + Vector{std::cos(a) * out * size, (1 - out) * size * 0.62f,
                          std::sin(a) * out * size * 0.8f},
            i * 50.f, 1, i * 31.f);
    m.block({0, -lump * 0.6f, 0}, {lump * 1.7f, lump * 1.3f, lump * 1.4f}, 0.6f, 0.7f);
  }
  m.place({});
}

// From there towards us, with a cart on them.
void addRails(Model& m, Vector from, float l, Colour ore) {
  m.use(paint({92, 68, 44}));
  for (float z = 0.4f; z < l; z += 0.9f) m.box(from + Vector{0, 0.08f, z}, {2.1f, 0.16f, 0.4f});
  m.use(kSteel);
  for (const float x : {-0.65f, 0.65f}) m.box(from + Vector{x, 0.24f, l / 2}, {0.14f, 0.18f, l});
  const Vector cart = from + Vector{0, 0.4f, l * 0.62f};
  m.use(kIron);
  m.block(cart + Vector{0, 0.3f, 0}, {1.4f, 1.1f, 1.9f}, 1.25f, 1.2f);
  for (const float z : {-0.6f, 0.6f})
    m.tube(cart + Vector{-0.8f, 0.2f, z}, cart + Vector{0.8f, 0.2f, z}, 0.32f, 12);
  addOre(m, cart + Vector{0, 1.25f, 0}, 0.85f, ore);
}

}  // namespace

void addGallery(Model& m, Vector p, Colour ore) {
  for (int i = 0; i < 20; ++i) {
    const float a = 3.14159f * (i % 10) / 9, out = i < 10 ? 6 : 3;
    addRock(m,
            p + Vector{std::cos(a) * out * 1.15f, i < 10 ? -0.3f : 2.2f,
                       -2.6f - std::sin(a) * out * 0.6f},
            (i < 10 ? 5.2f : 6.2f) * (0.8f + 0.4f * random(i, 3)), i,
            shade(kRock, 0.1 * random(i, 8) - 0.05));
  }
  m.use(paint({10, 9, 8}));
  m.box(p + Vector{0, 1.9f, 0.2f}, {3.4f, 3.8f, 0.6f});
  m.use(kWood);
  for (const float x : {-1.9f, 1.9f}) m.box(p + Vector{x, 2.1f, 0.6f}, {0.6f, 4.2f, 0.7f});
  m.box(p + Vector{0, 4.3f, 0.6f}, {5.4f, 0.7f, 0.9f});
  addRails(m, p + Vector{0, 0, 0.6f}, 6, ore);
  addOre(m, p + Vector{5, 0, 3.4f}, 1.9f, ore);
}

void addShaft(Model& m, Vector p, Colour ore) {
  constexpr float high = 9.5f;
  m.use(kWood);
  for (const float x : {-1.f, 1.f}) {
    for (const float z : {-1.f, 1.f})
      m.tube(p + Vector{x * 2, 0, z * 1.7f}, p + Vector{x * 0.9f, high, z * 0.9f}, 0.22f, 6);
    m.tube(p + Vector{-6.4f, 0, x * 1.3f}, p + Vector{-0.4f, high, x * 0.9f}, 0.22f, 6);
  }
  for (int i = 0; i < 3; ++i) {
    const auto leg = [&](float side, int k) {
      const float t = k / 3.f;
      return p + Vector{side * (2 - 1.1f * t), high * t, 1.7f - 0.8f * t};
    };
    m.tube(leg(-1, i), leg(1, i + 1), 0.12f, 5);
    m.tube(leg(1, i), leg(-1, i + 1), 0.12f, 5);
    m.tube(leg(-1, i + 1), leg(1, i + 1), 0.16f, 5);
  }
  m.box(p + Vector{0, high, 0}, {3, 0.4f, 2.8f});
  m.use(kIron);
  const Vector hub = p + Vector{0, high + 1.6f, 0};
  for (int i = 0; i < 18; ++i) {
    const auto rim = [&](int k) {
      return hub + Vector{std::cos(k * 0.349f), std::sin(k * 0.349f), 0} * 1.5f;
    };
    m.tube(rim(i), rim(i + 1), 0.17f, 6);
    if (i % 3 == 0) m.tube(hub, rim(i), 0.08f, 5);
  }
  m.tube(hub - Vector{0, 0, 0.8f}, hub + Vector{0, 0, 0.8f}, 0.2f, 8);
  m.tube(hub + Vector{-0.6f, 1.35f, 0}, p + Vector{-7.6f, 2.6f, 0}, 0.06f, 4);
  HouseStyle shed;
  shed.wall = {150, 112, 82}, shed.roof = {112, 66, 50};
  addHouse(m, p + Vector{-8.4f, 0, -0.4f}, {4.6f, 3, 4.4f}, 0, shed, 31);
  addRails(m, p + Vector{0, 0, 1}, 4.6f, ore);
  addOre(m, p + Vector{4.7f, 0, 1}, 2.5f, ore);
}

void addPit(Model& m, Vector p, Colour ore) {
  for (int i = 0; i < 9; ++i)
    addRock(m, p + Vector{-7.2f + 1.8f * i, -0.4f, -4.4f + 0.1f * (i - 4) * (i - 4)},
            3.4f + 1.6f * random(i, 3), i + 3, kRock);
  addOre(m, p + Vector{-2, 0, -1.2f}, 4.2f, ore);
  // Larger than life, or nobody would tell them apart on a phone.
  Model machines;
  addCrane(machines, {-4.6f, 0, 0.6f}, 6, -12);
  addTruck(machines, {3, 0, 1.4f}, -24, {104, 108, 66});
  m.join(machines, p, 0, 1.5f);
}
