#pragma once
#include <map>
#include <string>
#include <vector>

#include "model/Things.h"

// Forms and materials that things are made of.

inline const Colour kBrass{214, 160, 72}, kGold{230, 162, 46}, kSilver{150, 158, 166},
    kRed{182, 44, 32}, kPaper{226, 208, 166};

inline Material worn(Material m) {
  m.wear = 1.2f;
  return m;
}

inline const Material kGoldMetal = worn(metal(kGold, 0.75f)),
                      kBrassMetal = worn(metal(kBrass, 0.65f)),
                      kSilverMetal = worn(metal(kSilver, 0.8f)),
                      kSteel = worn(metal({118, 126, 130}, 0.55f)),
                      kIron = worn(metal({84, 86, 86}, 0.45f)),
                      kOlive = worn(paint({104, 108, 62}, 0.25f)),
                      kWood = pattern(Pattern::Planks, {164, 112, 62}, {136, 90, 50}, {}, 0.16f),
                      kPage = paint(kPaper, 0.05f), kLeather = worn(paint({118, 66, 36}, 0.3f)),
                      kDark = paint({26, 24, 22}, 0.3f), kRedPaint = worn(paint(kRed, 0.35f));

std::vector<Vector> star(float radius, int points = 5, float inner = 0.42f);
// A star whose points rise to a ridge, as on caps and medals.
void ridgedStar(Model& m, Vector middle, float radius, float depth, int points = 5,
                float inner = 0.42f);
void coin(Model& m, Vector middle, Vector axis, float radius, float thick);
void laurel(Model& m, Vector middle, float radius);
void gearWheel(Model& m, Vector middle, float radius, float thick);

using ThingMakers = std::map<std::string, void (*)(Thing&, Colour)>;
