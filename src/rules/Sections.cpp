/*
 * Keeps a state's sections as packed JSON text until their value is asked for, and typed from then
 * on. A slot's copy from before its first edit is what eachChange compares with, so changes have
 * to be read before keep() or revert() drops it.
 */
#include "rules/Sections.h"

// What was stored and never asked for stays a text within its Json: as a tree it takes ten times
// the room.

namespace {

Json packed(const Json& section) {
  std::string text;
  appendQuoted(text, section.dump());
  return Json::parse(text);
}

Json unpacked(const Json& stored) {
  return stored.exists() ? Json::parse(stored.text()) : stored;
}

}  // namespace

void Sections::open(Slot& slot, std::unique_ptr<AnySection> value) {
  if (slot.stored.exists()) value->read(unpacked(slot.stored));
  slot.value = std::move(value);
  slot.stored = {};
}

void Sections::apply(const Json& changes) {
  changes.each([this](const std::string& section, const Json& patch) {
    Slot& slot = slots_[section];
    // A typed value reads the patch in place. A stored text is unpacked, merged and packed again,
    // and a section met for the first time takes the patch as its whole.
    if (slot.value)
      slot.value->read(patch);
    else
      slot.stored = packed(slot.stored.exists() ? unpacked(slot.stored).merged(patch) : patch);
  });
}

void Sections::eachChange(const Read& read) const {
  std::string patch;
  for (const auto& [section, slot] : slots_) {
    patch.clear();
    // Only edit() makes this copy, and it creates the value first, so a slot with `before` has a
    // value to compare.
    if (slot.before && slot.value->appendChanges(patch, *slot.before)) read(section, patch);
  }
}

void Sections::eachWhole(const Read& read) const {
  std::string whole;
  for (const auto& [section, slot] : slots_) {
    whole.clear();
    if (slot.value)
      slot.value->append(whole);
    else
      whole = slot.stored.exists() ? slot.stored.text() : "{}";
    if (whole != "{}") read(section, whole);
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
