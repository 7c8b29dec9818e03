#pragma once

#include <functional>

#include "engine/Subscription.h"

class BaseView;

// Keeps what a screen shows true while it is open:
//
//   Subscription following_ = followTime([this] { show(); }, [this] { showTimeLeft(); });
//
// `show` is called when the player's state changes and every ten seconds, since time alone finishes
// many things; never by time alone while a finger presses something, which may be made anew.
// `count` is for texts and bars that count, each second.
[[nodiscard]] Subscription followTime(std::function<void()> show, std::function<void()> count = {});

// For what other players do, of which nobody tells: asks for it anew twice a minute, as long as
// nothing lies over the screen.
[[nodiscard]] Subscription followOthers(const BaseView& screen, std::function<void()> load);
