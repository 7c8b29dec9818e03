/*
 * Keeps each section as JSON text until its type is asked for, and from then on as a value. open()
 * makes that switch, after which stored is empty and the value alone counts. Editing puts a copy
 * in before; eachChange() compares against it, so it has to run ahead of keep() or revert(), which
 * drop the copies.
 */
#include "rules/data/Sections.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

// The JSON of a section that was stored with changes is a list: the whole, then a merge patch for
// each. They are put together once somebody asks for the section.

namespace {

// Looks at the first character only, so a stored list must not begin with a space.
bool isList(const std::string& json) {
  return json.starts_with('[');
}

void merge(std::string& list) {
  auto values = nlohmann::json::parse(list, nullptr, false);
  if (values.is_discarded()) throw JsonError("a stored section is no JSON");
  // [{"a":1,"b":2},{"a":null}] becomes {"b":2}.
  for (size_t i = 1; i < values.size(); ++i) values[0].merge_patch(values[i]);
  list = values[0].dump();
}

void readStored(const std::string& stored, AnySection& value) {
  if (isList(stored)) {
    // Reads the whole and then each patch into the same value, in order, so later changes win.
    Json::parse(stored).each([&](auto&, const Json& json) { value.read(json); });
  } else if (!stored.empty()) {
    value.read(Json::parse(stored));
  }
}

}  // namespace

// A static within the function, because Type constructors in several source files use it before
// main() and their order isn't fixed.
std::map<std::string_view, Sections::Make>& Sections::allTypes() {
  static std::map<std::string_view, Make> all;
  return all;
}

Sections::Type::Type(const char* section, Make make) {
  static size_t types = 0;
  number = types++;
  allTypes().emplace(section, make);
}

// The slot is changed only after reading has succeeded, so a throw leaves the stored text in
// place. Pointers to map entries stay valid when others are added, which opened_ and edited_ rely
// on.
Sections::Named& Sections::open(size_t type, const char* section, Make make) const {
  Named& named = *slots_.try_emplace(section).first;
  Slot& slot = named.second;
  if (slot.value) throw std::logic_error(std::string("two types call their section ") + section);
  auto value = make();
  readStored(slot.stored, *value);
  if (type >= opened_.size()) opened_.resize(type + 1);
  opened_[type] = &named;
  slot.value = std::move(value);
  slot.stored = {};
  return named;
}

// A set before means that the slot is in edited_, so edit() enters it just once.
void Sections::beginEditing(Named& slot) {
  auto before = slot.second.value->copy();
  edited_.push_back(&slot);
  slot.second.before = std::move(before);
}

void Sections::mendTimes(const SetBack& clock) {
  for (auto& [section, slot] : slots_) {
    const auto type = allTypes().find(section);
    if (type == allTypes().end() || slot.stored.empty()) continue;
    const auto value = type->second();
    readStored(slot.stored, *value);
    // Without a wrong time the stored text stays as it was.
    if (!value->mendTimes(clock)) continue;
    slot.stored.clear();
    value->append(slot.stored);
  }
}

std::string Sections::rewritten(std::string_view section, const std::string& json) {
  std::string whole;
  if (const auto type = allTypes().find(section); type != allTypes().end()) {
    const auto value = type->second();
    readStored(json, *value);
    value->append(whole);
  }
  return whole;
}

void Sections::apply(const Json& changes) {
  changes.each([this](const std::string& section, const Json& patch) {
    Slot& slot = slots_[section];
    // A patch applies to an object, so the list has to be put together first.
    if (isList(slot.stored)) merge(slot.stored);
    if (slot.value)
      slot.value->read(patch);
    else
      slot.stored = (slot.stored.empty() ? patch : Json::parse(slot.stored).merged(patch)).dump();
  });
}

void Sections::eachChange(const Read& read) const {
  std::string patch;
  patch.reserve(500);
  for (const Named* named : edited_) {
    const auto& [section, slot] = *named;
    // The buffer is used again for the next section; a reader that keeps the text must copy it.
    patch.clear();
    if (slot.value->appendChanges(patch, *slot.before)) read(section, patch);
  }
}

void Sections::eachWhole(const Read& read) const {
  std::string whole;
  for (auto& [section, slot] : slots_) {
    whole.clear();
    if (isList(slot.stored)) merge(slot.stored);
    if (slot.value)
      slot.value->append(whole);
    else
      whole = slot.stored.empty() ? "{}" : slot.stored;
    // Empty sections are left out.
    if (whole != "{}") read(section, whole);
  }
}

void Sections::keep() {
  for (Named* named : edited_) named->second.before.reset();
  edited_.clear();
}

void Sections::revert() {
  // Assigns into the existing value, so references from get() still point at the section.
  for (Named* named : edited_) named->second.value->assign(*named->second.before);
  keep();
}
