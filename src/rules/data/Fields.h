#pragma once

#include <algorithm>
#include <array>
#include <cassert>
#include <concepts>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "rules/Time.h"
#include "rules/data/Json.h"

struct FieldProbe {
  void operator()(const char*, auto&) {}
};

// A plain struct that names its fields, once for storage, messages and comparison:
//
//   struct Tank {
//     int level = 1;
//     std::optional<CrewId> driver;
//     void fields(auto& f) { f("level", level), f("driver", driver); }
//   };
//
// A field may be a whole number, a bool, an enum, a text, a deadline, a day, an optional, a vector,
// a set, an array, a map or another such struct.
template <class T>
concept HasFields = requires(T value, FieldProbe probe) {
  value.fields(probe);
};

// Values as JSON and back. A struct's field that still has its first value isn't written: what
// fields start with must never change once players have been stored.
class Fields {
 public:
  template <class T>
  static bool same(const T& a, const T& b) {
    if constexpr (HasFields<T>) {
      bool equal = true;
      pairs(a, b, [&](auto, auto& left, auto& right) { equal = equal && same(left, right); });
      return equal;
    } else if constexpr (plain<T> || dayNumber<T>) {
      return a == b;
    } else if constexpr (optional<T>) {
      return a.has_value() == b.has_value() && (!a || same(*a, *b));
    } else {
      return a.size() == b.size() &&
             std::equal(a.begin(), a.end(), b.begin(), [](auto& x, auto& y) {
               if constexpr (map<T>)
                 return x.first == y.first && same(x.second, y.second);
               else
                 return same(x, y);
             });
    }
  }

  template <class T>
  static void append(std::string& out, const T& value) {
    if constexpr (std::same_as<T, std::string>) {
      appendQuoted(out, value);
    } else if constexpr (std::same_as<T, Deadline>) {
      append(out, std::array{value.time, value.set});
    } else if constexpr (dayNumber<T>) {
      appendNumber(out, value.number);
    } else if constexpr (plain<T>) {
      appendNumber(out, value);
    } else if constexpr (optional<T>) {
      if (value)
        append(out, *value);
      else
        out += "null";
    } else if constexpr (HasFields<T> || map<T>) {
      static const T blank{};
      if (!appendChanges(out, blank, value)) out += "{}";
    } else {
      out += '[';
      bool first = true;
      for (const auto& element : value) {
        if (!std::exchange(first, false)) out += ',';
        append(out, element);
      }
      out += ']';
    }
  }

  // Appends the merge patch that leads from `before` to `now`; nothing, and false, if they agree.
  template <class T>
  static bool appendChanges(std::string& out, const T& before, const T& now) {
    if constexpr (HasFields<T>) {
      ObjectText object(out);
      pairs(before, now, [&](const char* name, auto& old, auto& value) {
        if (!same(old, value)) appendChanges(object.at(name), old, value);
      });
      return object.end();
    } else if constexpr (map<T>) {
      ObjectText object(out);
      auto old = before.begin();
      const auto remove = [&] { object.at(keyText((old++)->first)) += "null"; };
      for (const auto& [key, value] : now) {
        while (old != before.end() && old->first < key) remove();
        if (old == before.end() || key < old->first) {
          append(object.at(keyText(key)), value);
        } else {
          if (!same(old->second, value)) appendChanges(object.at(keyText(key)), old->second, value);
          ++old;
        }
      }
      while (old != before.end()) remove();
      return object.end();
    } else {
      if (same(before, now)) return false;
      if constexpr (optional<T>) {
        if (before && now) return appendChanges(out, *before, *now);
      }
      append(out, now);
      return true;
    }
  }

  // Puts what the JSON holds into the value. Fields that it doesn't name stay as they are, so a
  // merge patch is read in the same way as a whole.
  template <class T>
  static void read(const Json& json, T& value) {
    if constexpr (std::same_as<T, std::string>) {
      value = json.text();
    } else if constexpr (std::same_as<T, bool>) {
      value = json.truth();
    } else if constexpr (std::same_as<T, Deadline>) {
      std::array<Time, 2> times{};
      if (json.isList()) {
        read(json, times);
      } else {  // of an earlier version
        times[0] = json.integer();
      }
      value = {times[0], times[1]};
    } else if constexpr (dayNumber<T>) {
      value = json.integer();
    } else if constexpr (plain<T>) {
      value = narrow<T>(json.integer());
    } else if constexpr (optional<T>) {
      if (json.isNull()) return value.reset();
      if (!value) value.emplace();
      read(json, *value);
    } else if constexpr (HasFields<T>) {
      if (!json.isObject()) throw JsonError("an object is missing");
      auto visit = [&](const char* name, auto& field) {
        if (const Json part = json[name]; part.exists()) read(part, field);
      };
      value.fields(visit);
    } else if constexpr (map<T>) {
      if (!json.isObject()) throw JsonError("an object is missing");
      json.each([&](const std::string& name, const Json& part) {
        const auto key = readKey<typename T::key_type>(name);
        if (part.isNull())
          value.erase(key);
        else
          read(part, value[key]);
      });
    } else if constexpr (requires { value.clear(); }) {
      value.clear();
      json.each([&](auto&, const Json& part) {
        typename T::value_type element{};
        read(part, element);
        value.insert(value.end(), std::move(element));
      });
    } else {  // an array
      if (json.size() != value.size()) throw JsonError("a list has another length");
      auto place = value.begin();
      json.each([&](auto&, const Json& part) {
        typename T::value_type element{};
        read(part, element);
        *place++ = std::move(element);
      });
    }
  }

  // Calls with each `Time`, `Deadline` and noted day in the value that can be changed.
  template <class T>
  static void eachTime(T& value, const auto& visit) {
    if constexpr (std::is_const_v<T>) {  // in a set
    } else if constexpr (std::same_as<T, Time> || std::same_as<T, Deadline> || dayNumber<T>) {
      visit(value);
    } else if constexpr (plain<T>) {
    } else if constexpr (optional<T>) {
      if (value) eachTime(*value, visit);
    } else if constexpr (HasFields<T>) {
      auto inside = [&](const char*, auto& field) { eachTime(field, visit); };
      value.fields(inside);
    } else if constexpr (map<T>) {
      for (auto& [key, element] : value) eachTime(element, visit);
    } else if constexpr (!std::same_as<typename T::value_type, bool>) {
      for (auto& element : value) eachTime(element, visit);
    }
  }

 private:
  template <class T>
  static constexpr bool plain = std::integral<T> || std::is_enum_v<T> ||
                                std::same_as<T, std::string> || std::same_as<T, Deadline>;
  template <class T>
  static constexpr bool dayNumber = requires {
    T::turnsAt;
  };
  template <class T>
  static constexpr bool map = requires {
    typename T::mapped_type;
  };
  template <class T>
  static constexpr bool optional = requires(T value) {
    value.has_value();
  };

  // An object's text as it grows; without any field it leaves no trace.
  class ObjectText {
   public:
    explicit ObjectText(std::string& out) : out_(out) {}
    std::string& at(std::string_view field);
    bool end();

   private:
    std::string& out_;
    bool empty_ = true;
  };

  // Calls with each field's name and the field of both objects.
  template <class T, class Each>
  static void pairs(const T& a, const T& b, Each each) {
    auto visit = [&](const char* name, auto& field) {
      using Field = std::remove_reference_t<decltype(field)>;
      // fields() names members only, so the other object has this one at the same distance.
      const auto distance =
          reinterpret_cast<const char*>(&field) - reinterpret_cast<const char*>(&b);
      assert(distance >= 0 && static_cast<size_t>(distance) < sizeof(T));
      const auto other = reinterpret_cast<const char*>(&a) + distance;
      each(name, *reinterpret_cast<const Field*>(other), std::as_const(field));
    };
    const_cast<T&>(b).fields(visit);
  }

  template <class T>
  static void appendNumber(std::string& out, T value) {
    if constexpr (std::same_as<T, bool>) {
      out += value ? "true" : "false";
    } else if constexpr (std::is_enum_v<T>) {
      appendNumber(out, static_cast<std::underlying_type_t<T>>(value));
    } else if constexpr (std::is_signed_v<T>) {
      appendWhole(out, int64_t{value});
    } else {
      appendWhole(out, uint64_t{value});
    }
  }

  // No templates: every file would compile them anew.
  static void appendWhole(std::string& out, int64_t value);
  static void appendWhole(std::string& out, uint64_t value);
  static int64_t keyNumber(const std::string& name);

  template <class T>
  static T narrow(int64_t number) {
    if constexpr (std::is_enum_v<T>) {
      return T{narrow<std::underlying_type_t<T>>(number)};
    } else {
      if (!std::in_range<T>(number)) throw JsonError("a number is out of range");
      return static_cast<T>(number);
    }
  }

  template <class K>
  static std::string keyText(const K& key) {
    if constexpr (std::same_as<K, std::string>) {
      return key;
    } else {
      std::string digits;
      appendNumber(digits, key);
      return digits;
    }
  }

  template <class K>
  static K readKey(const std::string& name) {
    if constexpr (std::same_as<K, std::string>) {
      return name;
    } else {
      return narrow<K>(keyNumber(name));
    }
  }
};
