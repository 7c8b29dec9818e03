#pragma once

#include <functional>
#include <string>

#include "rules/legion/LegionClub.h"
#include "service/Requests.h"

// The legion as the server last told it. Every request of the legion brings it up to date, and so
// does what others do while a screen shows it.
class LegionModel {
 public:
  // Empty before the first answer, and for players without a legion.
  const LegionState& state() const;
  int level() const;
  // Asks for it if nothing has lately: the city's red dots need it before the legion is opened.
  void learn();
  bool isOpen(LegionPart part) const;
  std::string whenOpen(LegionPart part) const;  // "军团10级开启"

  // After a refusal it asks for the present state: what the player saw was out of date.
  PendingReply ask(const std::string& request, Requests::Arguments arguments = {},
                   Requests::Done done = {}, Requests::Refused refused = {});
  [[nodiscard]] Subscription onChange(std::function<void()> listener);

 private:
  void follow();
  void load();

  LegionState state_;
  LegionId asked_{};  // for which legion, and when
  Time askedAt_ = 0;
  Signal<> changed_;
  PendingReply following_;
  Subscription told_, returned_, timePassed_;
};

LegionModel& legionModel();

const Membership& membership();  // the player's own
std::string emblemPicture(int emblem);
std::string postName(int post);
