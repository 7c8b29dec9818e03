#pragma once

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>

#include "rules/Fields.h"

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
    return valueOf<S>();
  }

  // The same section, to be changed. What changed is found by itself.
  template <class S>
  S& edit() {
    S& value = valueOf<S>();
    Slot& slot = slots_.find(S::section)->second;
    if (!slot.before) slot.before = slot.value->copy();
    return value;
  }

  // Takes in merge patches by section name.
  void apply(const Json& changes);

  using Read = std::function<void(const std::string& section, const std::string& json)>;
  // Each section that was edited, with its merge patch.
  void eachChange(const Read& read) const;
  void eachWhole(const Read& read) const;
  // Both end the editing.
  void keep();
  void revert();

 private:
  struct Value {
    virtual ~Value() = default;
    virtual std::unique_ptr<Value> copy() const = 0;
    virtual void assign(const Value& other) = 0;
    virtual void read(const Json& json) = 0;
    virtual bool appendChanges(std::string& out, const Value& before) const = 0;
    virtual void append(std::string& out) const = 0;
  };

  template <class S>
  struct ValueOf : Value {
    S section{};
    std::unique_ptr<Value> copy() const override { return std::make_unique<ValueOf>(*this); }
    void assign(const Value& other) override { section = static_cast<const ValueOf&>(other).section; }
    void read(const Json& json) override { Fields::read(json, section); }
    bool appendChanges(std::string& out, const Value& before) const override {
      return Fields::appendChanges(out, static_cast<const ValueOf&>(before).section, section);
    }
    void append(std::string& out) const override { Fields::append(out, section); }
  };

  struct Slot {
    Json stored;                    // until a value is asked for
    std::unique_ptr<Value> value;
    std::unique_ptr<Value> before;  // while it is being edited
  };

  template <class S>
  S& valueOf() const {
    Slot& slot = slots_[S::section];
    if (!slot.value) {
      auto value = std::make_unique<ValueOf<S>>();
      if (slot.stored.exists()) value->read(slot.stored);
      slot.value = std::move(value);
      slot.stored = {};
    }
    if (typeid(*slot.value) != typeid(ValueOf<S>)) {
      throw std::logic_error(std::string("two types call their section ") + S::section);
    }
    return static_cast<ValueOf<S>&>(*slot.value).section;
  }

  mutable std::map<std::string, Slot, std::less<>> slots_;
};
