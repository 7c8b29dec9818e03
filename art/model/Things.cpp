#include "model/Things.h"

#include <stdexcept>

#include "model/Emblems.h"
#include "model/Equipment.h"
#include "model/Goods.h"
#include "model/RankBoards.h"
#include "model/TankParts.h"

namespace {

auto maker(const std::string& name) -> ThingMakers::mapped_type {
  for (const ThingMakers* makers :
       {&goods(), &emblems(), &equipment(), &tankParts(), &rankBoards()})
    if (const auto found = makers->find(name); found != makers->end()) return found->second;
  return nullptr;
}

}  // namespace

bool hasThing(const std::string& name) {
  return maker(name) != nullptr;
}

Thing thing(const std::string& name, Colour colour) {
  const auto make = maker(name);
  if (!make) throw std::runtime_error("there is no thing " + name);
  Thing result;
  make(result, colour);
  return result;
}
