#include "utils/ModuleUtil.h"

// A page always has the newest files: there are no packs.

std::vector<std::filesystem::path> ModuleUtil::packs() const {
  return {};
}
void ModuleUtil::update(const std::string&, Progress&) const {}
void ModuleUtil::clear() const {}
