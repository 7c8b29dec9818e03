#include "model/TankTurrets.h"

#include <map>
#include <stdexcept>

namespace {

const std::vector<Corner> kCircle = {{1, 0.2},      {0.82, 0.57},  {0.48, 0.88}, {0, 1},
                                     {-0.48, 0.88}, {-0.82, 0.57}, {-1, 0.2}};
const std::vector<Corner> kEgg = {{1, 0.4},      {0.82, 0.76},  {0.42, 0.98}, {-0.1, 1},
                                  {-0.56, 0.86}, {-0.88, 0.62}, {-1, 0.34}};
const std::vector<Corner> kFacets = {{1, 0.6}, {0.45, 1}, {-0.5, 1}, {-1, 0.6}};
const std::vector<Level> kSoft = {
    {0, 0, 0.92}, {0, 0.28, 1}, {0, 0.6, 0.95}, {-0.02, 0.86, 0.8}, {-0.04, 1, 0.52}};
const std::vector<Level> kUpright = {{0, 0, 1}, {0, 1, 0.97}};

// clang-format off
const std::map<std::string, TankTurret> kTurrets = {
    {"t34",
     {.width = 0.98, .plan = {{1, 0.5}, {0.42, 1}, {-0.5, 1}, {-1, 0.55}},
      .levels = {{0, 0, 1}, {-0.04, 1, 0.74}}, .mantlet = Mantlet::Plate, .mantletWidth = 0.36}},
    {"t34_85",
     {.width = 0.88, .plan = kEgg, .levels = kSoft, .mantlet = Mantlet::Roll,
      .mantletWidth = 0.42, .cupola = {-0.2, -0.42, 0.22}, .isCast = true}},
    {"kv",
     {.width = 0.84, .plan = {{1, 0.5}, {0.78, 0.84}, {0.3, 1}, {-0.7, 0.96}, {-1, 0.7}},
      .levels = {{0, 0, 1}, {0, 0.9, 0.88}, {0, 1, 0.78}}, .mantlet = Mantlet::Ball,
      .mantletWidth = 0.4, .isCast = true}},
    {"kv2",
     {.width = 0.84, .plan = {{1, 0.8}, {0.84, 1}, {-1, 1}}, .levels = {{0, 0, 1}, {0, 1, 0.93}},
      .mantlet = Mantlet::Ball, .mantletWidth = 0.52, .cupola = {-0.3, -0.4, 0.14}}},
    {"is",
     {.width = 0.8,
      .plan = {{1, 0.6}, {0.66, 0.94}, {0.2, 1}, {-0.4, 0.84}, {-0.84, 0.62}, {-1, 0.36}},
      .levels = kSoft, .mantlet = Mantlet::Plate, .mantletWidth = 0.56,
      .cupola = {-0.25, -0.4, 0.2}, .isCast = true}},
    {"is3",
     {.width = 0.98, .plan = kEgg,
      .levels = {{0, 0, 1}, {0, 0.4, 0.88}, {-0.02, 0.8, 0.62}, {-0.04, 1, 0.36}},
      .mantlet = Mantlet::Ball, .mantletWidth = 0.34, .isCast = true}},
    {"cylinder",
     {.width = 0.96, .plan = kCircle, .levels = kUpright, .mantlet = Mantlet::Plate,
      .mantletWidth = 0.5, .isCast = true, .hasBin = true}},
    {"cone",
     {.width = 0.96, .plan = kCircle, .levels = {{0, 0, 1}, {-0.04, 1, 0.74}},
      .mantlet = Mantlet::Roll, .mantletWidth = 0.4, .cupola = {-0.2, 0.3, 0.24},
      .isCast = true}},
    {"sherman",
     {.width = 0.92, .plan = kEgg, .levels = kSoft, .mantlet = Mantlet::Plate,
      .mantletWidth = 0.46, .cupola = {-0.2, 0.42, 0.22}, .isCast = true}},
    {"pershing",
     {.width = 0.74,
      .plan = {{1, 0.62}, {0.7, 0.92}, {0.2, 1}, {-0.5, 0.82}, {-0.92, 0.7}, {-1, 0.5}},
      .levels = kSoft, .mantlet = Mantlet::Plate, .mantletWidth = 0.62,
      .cupola = {-0.1, 0.44, 0.17}, .isCast = true}},
    {"m6",
     {.width = 0.9,
      .plan = {{1, 0.56}, {0.8, 0.84}, {0.4, 1}, {-0.2, 1}, {-0.7, 0.86}, {-1, 0.56}},
      .levels = {{0, 0, 0.96}, {0, 0.24, 1}, {0, 0.72, 0.97}, {0, 0.92, 0.88}, {0, 1, 0.72}},
      .mantlet = Mantlet::Plate, .mantletWidth = 0.64, .cupola = {-0.2, 0.4, 0.22},
      .isCast = true}},
    {"t29",  // long behind, to balance its gun
     {.width = 0.7,
      .plan = {{1, 0.5}, {0.78, 0.8}, {0.3, 1}, {-0.4, 1}, {-1.1, 0.86}, {-1.3, 0.6}},
      .levels = {{0, 0, 0.84}, {-0.02, 0.3, 1}, {-0.03, 0.8, 0.92}, {-0.05, 1, 0.74}},
      .mantlet = Mantlet::Plate, .mantletWidth = 0.8, .cupola = {-0.1, 0.5, 0.16},
      .isCast = true}},
    {"prince",
     {.width = 0.84, .plan = {{1, 0.62}, {0.55, 0.96}, {-0.55, 1}, {-1, 0.74}},
      .levels = {{0, 0, 0.92}, {0, 0.25, 1}, {-0.03, 1, 0.8}}, .mantlet = Mantlet::Ball,
      .mantletWidth = 0.42, .cupola = {-0.35, 0.4, 0.2}}},
    {"hellcat",
     {.width = 0.74, .plan = {{1, 0.44}, {0.5, 0.92}, {-0.3, 1}, {-1, 0.66}},
      .levels = {{0, 0, 0.94}, {0, 1, 0.86}}, .mantlet = Mantlet::Plate, .mantletWidth = 0.4,
      .isOpen = true}},
    {"lee",
     {.width = 0.96, .plan = kEgg, .levels = kUpright, .mantlet = Mantlet::Roll,
      .mantletWidth = 0.5, .cupola = {-0.2, 0, 0.42}, .isCast = true}},
    {"stuart",
     {.width = 0.96, .plan = kFacets, .levels = kUpright, .mantlet = Mantlet::Roll,
      .mantletWidth = 0.5, .cupola = {-0.2, -0.4, 0.28}}},
    {"churchill",
     {.width = 0.96, .plan = {{1, 0.86}, {0.84, 1}, {-0.84, 1}, {-1, 0.8}}, .levels = kUpright,
      .mantlet = Mantlet::Slot, .mantletWidth = 0.5, .cupola = {-0.3, 0.4, 0.2}, .hasBin = true}},
    {"matilda",
     {.width = 1, .plan = kEgg, .levels = {{0, 0, 0.94}, {0, 0.3, 1}, {-0.03, 1, 0.8}},
      .mantlet = Mantlet::Plate, .mantletWidth = 0.44, .cupola = {-0.25, -0.38, 0.3},
      .isCast = true}},
    {"cromwell",
     {.width = 0.94, .plan = {{1, 0.9}, {0.5, 1}, {-0.8, 1}, {-1, 0.84}}, .levels = kUpright,
      .mantlet = Mantlet::Slot, .mantletWidth = 0.56, .cupola = {-0.25, 0.4, 0.2},
      .hasBin = true}},
    {"panzer",
     {.width = 0.92, .plan = kFacets, .levels = {{0, 0, 1}, {-0.04, 1, 0.82}},
      .mantlet = Mantlet::Plate, .mantletWidth = 0.62, .cupola = {-0.5, 0, 0.24},
      .hasBin = true}},
    {"panther",
     {.width = 0.86, .plan = {{1, 0.7}, {0.1, 0.98}, {-0.6, 1}, {-1, 0.74}},
      .levels = {{0, 0, 1}, {-0.02, 1, 0.78}}, .mantlet = Mantlet::Roll, .mantletWidth = 0.72,
      .cupola = {-0.45, -0.34, 0.2}}},
    {"tiger",
     {.width = 0.86,
      .plan = {{1, 0.84}, {0.6, 0.95}, {0.1, 1}, {-0.4, 0.92}, {-0.78, 0.68}, {-1, 0.3}},
      .levels = kUpright, .mantlet = Mantlet::Plate, .mantletWidth = 0.76,
      .cupola = {-0.35, -0.44, 0.2}, .isCast = true, .hasBin = true}},
    {"king_tiger",
     {.width = 0.66, .plan = {{1, 0.66}, {0.3, 0.92}, {-0.45, 1}, {-1, 0.8}},
      .levels = {{0, 0, 1}, {-0.01, 1, 0.86}}, .mantlet = Mantlet::Collar, .mantletWidth = 0.46,
      .cupola = {-0.3, -0.44, 0.17}}},
    {"schmal",
     {.width = 0.74, .plan = {{1, 0.4}, {0.2, 0.84}, {-0.6, 1}, {-1, 0.84}},
      .levels = {{0, 0, 1}, {-0.01, 1, 0.78}}, .mantlet = Mantlet::Collar, .mantletWidth = 0.46,
      .cupola = {-0.45, -0.34, 0.18}}},
    {"jackson",
     {.width = 0.8, .plan = kEgg, .levels = {{0, 0, 0.9}, {0, 0.4, 1}, {0, 1, 0.92}},
      .mantlet = Mantlet::Plate, .mantletWidth = 0.56, .isCast = true, .isOpen = true,
      .hasBin = true}},
    {"jumbo",
     {.width = 0.82, .plan = {{1, 0.74}, {0.7, 0.96}, {-0.3, 1}, {-0.8, 0.8}, {-1, 0.5}},
      .levels = {{0, 0, 1}, {0, 0.82, 0.94}, {0, 1, 0.8}}, .mantlet = Mantlet::Plate,
      .mantletWidth = 0.74, .cupola = {-0.2, 0.42, 0.2}, .isCast = true}},
    {"avenger",
     {.width = 0.86, .plan = {{1, 0.7}, {0.6, 1}, {-0.8, 1}, {-1, 0.84}}, .levels = kUpright,
      .mantlet = Mantlet::Roll, .mantletWidth = 0.5, .isOpen = true, .hasBin = true}},
    {"maus",
     {.width = 0.78, .plan = {{1, 0.6}, {0.8, 0.86}, {0.5, 1}, {-0.9, 1}, {-1, 0.9}},
      .levels = {{0, 0, 1}, {-0.05, 1, 0.74}}, .mantlet = Mantlet::Ball, .mantletWidth = 0.34}},
};
// clang-format on

}  // namespace

const TankTurret& tankTurret(const std::string& name) {
  const auto found = kTurrets.find(name);
  if (found == kTurrets.end()) throw std::runtime_error("tanks have no turret " + name);
  return found->second;
}

Mantlet mantlet(const std::string& name) {
  static const std::map<std::string, Mantlet> all = {
      {"plate", Mantlet::Plate}, {"ball", Mantlet::Ball}, {"collar", Mantlet::Collar}};
  const auto found = all.find(name);
  if (found == all.end()) throw std::runtime_error("tanks have no mantlet " + name);
  return found->second;
}
