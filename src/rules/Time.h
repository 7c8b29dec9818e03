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

// The day, month or run of an event that something was noted for, by its start. One that a wrong
// clock has noted is another than the present one, and counts no more than any other.
using Period = int64_t;

// The server's clock was ahead by so much and is right again. What it has noted meanwhile happened
// earlier by as much, and deadlines keep what was left of them.
struct SetBack {
  Time now = 0, by = 0;

  // Both tell whether there was something to mend.
  bool mend(Time& time) const;
  bool mend(Deadline& deadline) const;
};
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
// Whether what was noted for that day counts now. A clock that was set back across midnight has
// noted tomorrow: nothing is given anew, neither now nor when the day turns again. What was noted
// further ahead, by a clock that was wrong, doesn't count.
constexpr bool isToday(int64_t noted, Time now, int hour = 0) {
  const int64_t today = dayOf(now, hour);
  return noted == today || noted == today + 1;
}
// The same for what is noted by the start of its day: the start of the day that counts now.
constexpr Time startOfToday(Time noted, Time now, int hour = 0) {
  return isToday(dayOf(noted, hour), now, hour) ? noted : startOfDay(dayOf(now, hour), hour);
}

Time startOfMonth(Time time, int hour = 0);
// 0 to 23, Chinese time.
constexpr int hourOf(Time time) {
  return static_cast<int>((time + hours(8)) % days(1) / hours(1));
}

// Counts what may be done so many times a day. The hour at which the day turns is part of the type:
// a count can't be written by one hour and read by another.
template <int hour>
struct DailyCountFrom {
  int64_t day = 0;
  int count = 0;

  int today(Time now) const { return isToday(day, now, hour) ? count : 0; }
  void add(Time now, int more = 1) {
    count = today(now) + more;
    if (!isToday(day, now, hour)) day = dayOf(now, hour);
  }
  void fields(auto& f) { f("day", day), f("count", count); }
};
using DailyCount = DailyCountFrom<0>;
