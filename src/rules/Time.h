#pragma once

#include <cstdint>

// Seconds since 1970, by the server's clock. Unlike int64_t, of which amounts are: so the times
// among all that is stored can be told from them (`SetBack`).
using Time = long long;

// When something ends that takes a while, such as a training. Of all stored times, only these may
// lie in the future.
struct Deadline {
  Time time = 0;
  Time set = 0;  // when it was decided

  constexpr operator Time() const { return time; }
  bool operator==(const Deadline&) const = default;
};

// The month or run of an event that something was noted for, by its start. One that a wrong clock
// has noted is another than the present one, and counts no more than any other.
using Period = int64_t;

constexpr Time smallCorrection = 60;  // which any clock needs now and then, and nobody notices

constexpr Time minutes(int64_t count) {
  return count * 60;
}
constexpr Time hours(int64_t count) {
  return count * 3600;
}
constexpr Time days(int64_t count) {
  return count * 86400;
}

// The number of the game's day, which turns at this hour, Chinese time.
constexpr int64_t dayOf(Time time, int hour = 0) {
  return (time + hours(8 - hour)) / days(1);
}
constexpr Time startOfDay(int64_t day, int hour = 0) {
  return days(day) - hours(8 - hour);
}

// A day that something was noted for. The hour at which it turns is part of the type: a day can't
// be written by one hour and read by another.
template <int hour>
struct DayNumberFrom {
  static constexpr int turnsAt = hour;
  int64_t number = 0;

  constexpr DayNumberFrom() = default;
  constexpr DayNumberFrom(int64_t day) : number(day) {}
  constexpr operator int64_t() const { return number; }
};
using DayNumber = DayNumberFrom<0>;

// Whether what was noted for that day counts now. A clock that was set back a little across
// midnight has noted tomorrow: nothing is given anew, neither now nor when the day turns again.
constexpr bool isNoted(int64_t day, Time now, int hour) {
  const int64_t today = dayOf(now, hour);
  return day == today || day == today + 1;
}
template <int hour>
constexpr bool isToday(DayNumberFrom<hour> noted, Time now) {
  return isNoted(noted, now, hour);
}
// The same for a moment.
constexpr bool wasToday(Time noted, Time now, int hour = 0) {
  return isNoted(dayOf(noted, hour), now, hour);
}

// The server's clock was ahead by so much until this moment, and is right again. What it had noted
// happened earlier by as much, and deadlines keep what was left of them.
struct SetBack {
  Time at = 0, by = 0;

  // All tell whether there was something to mend.
  bool mend(Time& time) const;
  bool mend(Deadline& deadline) const;
  // Some time of that day: in doubt it was the day before, so that nobody loses one.
  template <int hour>
  bool mend(DayNumberFrom<hour>& day) const {
    Time start = startOfDay(day, hour);
    if (!mend(start)) return false;
    day = dayOf(start, hour);
    return true;
  }
};

Time startOfMonth(Time time, int hour = 0);
// 0 to 23, Chinese time.
constexpr int hourOf(Time time) {
  return static_cast<int>((time + hours(8)) % days(1) / hours(1));
}

// Counts what may be done so many times a day.
template <int hour>
struct DailyCountFrom {
  DayNumberFrom<hour> day;
  int count = 0;

  int today(Time now) const { return isToday(day, now) ? count : 0; }
  void add(Time now, int more = 1) {
    count = today(now) + more;
    if (!isToday(day, now)) day = dayOf(now, hour);
  }
  void fields(auto& f) { f("day", day), f("count", count); }
};
using DailyCount = DailyCountFrom<0>;
