#pragma once

#include <optional>
#include <utility>

#include "rules/Time.h"

// A state that begins anew with each run of an event, or each month, and names it as its `run`. The
// one before is kept: a clock that is ahead begins the next too early.
template <class State>
struct EachRun : State {
  std::optional<State> before;

  const State& in(Period run) const {
    static const State blank{};
    if (this->run == run) return *this;
    return before && before->run == run ? *before : blank;
  }
  State& edit(Period run) {
    if (this->run == run) return *this;
    State next = in(run);
    next.run = run;
    State last = std::exchange(static_cast<State&>(*this), std::move(next));
    if (last.run != 0) before = std::move(last);
    return *this;
  }
  bool operator==(const EachRun&) const = default;
  void fields(auto& f) {
    State::fields(f);
    f("before", before);
  }
};
