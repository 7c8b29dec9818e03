#pragma once

#include <functional>

#include "engine/Subscription.h"

// Keeps what a screen shows true while it is open:
//
//   Subscription following_ = followTime([this] { show(); }, [this] { showTimeLeft(); });
//
// `show` is called when the player's state changes and every ten seconds, since time alone finishes
// many things; never by time alone while a finger presses something, which may be made anew.
// `count` is for texts and bars that count, each second.
[[nodiscard]] Subscription followTime(std::function<void()> show, std::function<void()> count = {});
