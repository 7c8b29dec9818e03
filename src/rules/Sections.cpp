#include "rules/Sections.h"

void Sections::apply(const Json& changes) {
  changes.each([this](const std::string& section, const Json& patch) {
    Slot& slot = slots_[section];
    if (slot.value) slot.value->read(patch);
    else slot.stored = slot.stored.exists() ? slot.stored.merged(patch) : patch;
  });
}

void Sections::eachChange(const std::function<void(const std::string&, const std::string&,
                                                   const std::string&)>& read) const {
  std::string patch, whole;
  for (const auto& [section, slot] : slots_) {
    patch.clear();
    if (!slot.before || !slot.value->appendChanges(patch, *slot.before)) continue;
    whole.clear();
    slot.value->append(whole);
    read(section, patch, whole);
  }
}

void Sections::keep() {
  for (auto& [section, slot] : slots_) slot.before.reset();
}

void Sections::revert() {
  for (auto& [section, slot] : slots_) {
    if (slot.before) slot.value->assign(*slot.before);
    slot.before.reset();
  }
}
