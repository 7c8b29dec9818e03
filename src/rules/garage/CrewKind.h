#pragma once

#include <array>
#include <string>

#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/QualityType.h"
#include "rules/data/Table.h"

class Record;
class Tables;

enum class CrewPosition : int { General = 1, Gunner, ChiefDriver, Loader, Driver, Trainee };
const char* nameOf(CrewPosition position);

// A row of `passenger`.
struct CrewKind {
  static constexpr const char* table = "passenger";

  CrewId id;
  std::string name;
  CrewPosition position;
  QualityType quality;
  Attributes initial;
  int64_t exp;                  // given to another member when it is spent
  AttributeType catalogueType;  // bonus for all tanks once this one was obtained
  int catalogueAmount;

  static CrewKind read(const Record& record);
};
extern template class Table<CrewKind>;

// A row of `passenger_level`.
struct CrewLevel {
  static constexpr const char* table = "passenger_level";

  // By quality, generals apart from all others.
  struct Scale {
    std::array<int64_t, 5> next;   // from this level to the next
    std::array<int64_t, 5> total;  // gathered on reaching this level
  };

  int id;
  Scale generals;
  Scale others;

  static CrewLevel read(const Record& record);

  int64_t next(const CrewKind& kind) const { return of(kind).next[place(kind)]; }
  int64_t total(const CrewKind& kind) const { return of(kind).total[place(kind)]; }

 private:
  const Scale& of(const CrewKind& kind) const {
    return kind.position == CrewPosition::General ? generals : others;
  }
  static size_t place(const CrewKind& kind) { return static_cast<size_t>(kind.quality) - 1; }
};

// The level that all the experience gathered so far stands for.
const CrewLevel& crewLevel(const Tables& tables, const CrewKind& kind, int64_t exp);
