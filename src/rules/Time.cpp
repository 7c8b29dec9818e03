#include "rules/Time.h"

#include <chrono>

Time startOfMonth(Time time, int hour) {
  using namespace std::chrono;
  const year_month_day date{sys_days{std::chrono::days{dayOf(time, hour)}}};
  const sys_days first = date.year() / date.month() / 1;
  return startOfDay(first.time_since_epoch().count(), hour);
}
