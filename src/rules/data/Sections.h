#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "rules/data/Fields.h"

// One section's value, whatever its type.
struct AnySection {
  virtual ~AnySection() = default;
  virtual std::unique_ptr<AnySection> copy() const = 0;
  virtual void assign(const AnySection& other) = 0;
  virtual void read(const Json& json) = 0;
  virtual bool appendChanges(std::string& out, const AnySection& before) const = 0;
  virtual void append(std::string& out) const = 0;
  virtual bool mendTimes(const SetBack& clock) = 0;  // false if all were right
};

// Every file that asks for a section compiles all of this for it, which takes about a second. The
// sections that many files use are compiled once instead: `extern template` beside the section,
// `template` in a source file.
template <class S>
struct SectionOf : AnySection {
  S section{};
  static std::unique_ptr<AnySection> make();
  std::unique_ptr<AnySection> copy() const override;
  void assign(const AnySection& other) override;
  void read(const Json& json) override;
  bool appendChanges(std::string& out, const AnySection& before) const override;
  void append(std::string& out) const override;
  bool mendTimes(const SetBack& clock) override;
};

template <class S>
std::unique_ptr<AnySection> SectionOf<S>::make() {
  return std::make_unique<SectionOf>();
}
template <class S>
std::unique_ptr<AnySection> SectionOf<S>::copy() const {
  return std::make_unique<SectionOf>(*this);
}
template <class S>
void SectionOf<S>::assign(const AnySection& other) {
  section = static_cast<const SectionOf&>(other).section;
}
template <class S>
void SectionOf<S>::read(const Json& json) {
  Fields::read(json, section);
}
template <class S>
bool SectionOf<S>::appendChanges(std::string& out, const AnySection& before) const {
  return Fields::appendChanges(out, static_cast<const SectionOf&>(before).section, section);
}
template <class S>
void SectionOf<S>::append(std::string& out) const {
  Fields::append(out, section);
}
template <class S>
bool SectionOf<S>::mendTimes(const SetBack& clock) {
  bool isMended = false;
  Fields::eachTime(section, [&](auto& time) { isMended = clock.mend(time) || isMended; });
  return isMended;
}

// A state in parts: plain structs with fields() and a name, each belonging to one feature.
//
//   struct Depot {
//     static constexpr const char* section = "depot";
//     std::map<ItemId, int> items;
//     void fields(auto& f) { f("items", items); }
//   };
//   player.get<Depot>().items
//
// The server edits them and sends what changed; the client's copy follows. A section whose name
// begins with "_" stays on the server.
class Sections {
 public:
  template <class S>
  const S& get() const {
    return valueOf<S>(*slotOf<S>().second.value);
  }

  // Gives the section to be changed. What changed is found by itself.
  template <class S>
  S& edit() {
    Named& slot = slotOf<S>();
    if (!slot.second.before) beginEditing(slot);
    return valueOf<S>(*slot.second.value);
  }

  // Takes in a section that was written as a whole, before anybody has asked for it.
  void load(std::string_view section, std::string json) {
    slots_[std::string(section)].stored = std::move(json);
  }
  // Mends the times in all sections that were taken in so, whatever their types.
  void mendTimes(const SetBack& clock);
  // Takes in merge patches by section name.
  void apply(const Json& changes);

  // A stored section as this program reads and writes it; empty if it knows none of that name.
  static std::string rewritten(std::string_view section, const std::string& json);

  using Read = std::function<void(const std::string& section, const std::string& json)>;
  // Tells each section that was edited, with its merge patch.
  void eachChange(const Read& read) const;
  void eachWhole(const Read& read) const;
  // Both end the editing.
  void keep();
  void revert();

 private:
  struct Slot {
    std::string stored;  // JSON, until a value is asked for
    std::unique_ptr<AnySection> value;
    std::unique_ptr<AnySection> before;  // while it is being edited
  };

  using Named = std::pair<const std::string, Slot>;
  using Make = std::unique_ptr<AnySection> (*)();

  // Each section that the program asks for is known before main() begins. They are asked for all
  // the time: by the number of its type a slot is found again.
  struct Type {
    Type(const char* section, Make make);
    size_t number;
  };
  template <class S>
  static inline const Type type{S::section, SectionOf<S>::make};
  static std::map<std::string_view, Make>& allTypes();

  template <class S>
  Named& slotOf() const {
    const size_t number = type<S>.number;
    if (number < opened_.size() && opened_[number]) return *opened_[number];
    return open(number, S::section, SectionOf<S>::make);
  }
  template <class S>
  static S& valueOf(AnySection& value) {
    return static_cast<SectionOf<S>&>(value).section;
  }
  Named& open(size_t type, const char* section, Make make) const;
  void beginEditing(Named& slot);

  mutable std::map<std::string, Slot, std::less<>> slots_;
  mutable std::vector<Named*> opened_;  // by type
  std::vector<Named*> edited_;
};
