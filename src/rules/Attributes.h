#pragma once

#include <array>
#include <cstdint>
#include <string>

// The kinds of combat attribute. In tables the amount that goes with a kind is read in its unit.
enum class AttributeType : int {
  None,
  Attack,
  Defence,
  Hp,
  Penetration,  // this and the resistance against it in per cent
  PenetrationResistance,
  Hit,  // this and all further rates in thousandths
  Dodge,
  Critical,
  StarUp,  // no amount: a tank gains a star
  Morale,  // at the start of a battle, in points
  CriticalDamage,
  AttackPercent,
  DefencePercent,
  HpPercent,
  Resistance,      // takes away from the enemy's critical rate
  CriticalArmour,  // takes away from critical damage; no table uses it
};

// An amount of each kind: what a tank has, or what something adds to it.
class Attributes {
 public:
  Attributes() = default;
  Attributes(AttributeType type, int64_t amount) { (*this)[type] = amount; }
  Attributes(int64_t attack, int64_t defence, int64_t hp);

  int64_t& operator[](AttributeType type) { return amounts_[static_cast<size_t>(type)]; }
  int64_t operator[](AttributeType type) const { return amounts_[static_cast<size_t>(type)]; }

  Attributes& operator+=(const Attributes& more);
  friend Attributes operator+(Attributes a, const Attributes& b) { return a += b; }
  friend Attributes operator-(Attributes a, const Attributes& b);  // the gain from b to a
  bool operator==(const Attributes&) const = default;

  // Works the percentages into attack, defence and hit points.
  Attributes total() const;

  void fields(auto& f) { f("amounts", amounts_); }

 private:
  std::array<int64_t, 17> amounts_{};
};

// How players read an attribute: "攻击" and "1200", "命中" and "12.5%".
const char* nameOf(AttributeType type);
std::string amountText(AttributeType type, int64_t amount);
std::string gainText(AttributeType type, int64_t amount);  // "攻击+1200"
