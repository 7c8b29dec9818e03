#include "rules/garage/Armament.h"

#include <algorithm>

#include "server/Request.h"

namespace {

ArmamentKind kindIn(const Request& request) {
  const int kind = request.arg<int>("kind");
  if (kind < 1 || kind > armamentKinds) throw Refused{notUnderstood};
  return ArmamentKind{kind};
}

ArmamentState& edit(Request& request, ArmamentKind kind) {
  return request.player().edit<Armaments>().kinds.at(static_cast<size_t>(kind) - 1);
}

Outcome arm(Request& request) {
  const ArmamentKind kind = kindIn(request);
  const int mode = request.arg<int>("mode"), count = request.arg<int>("count");
  const bool isOffered =
      std::find(armingCounts.begin(), armingCounts.end(), count) != armingCounts.end();
  if (mode < 1 || mode > 3 || !isOffered) return notUnderstood;
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotArm(tables, request.player(), kind, mode, count, request.now())) {
    return no;
  }

  ArmamentState& state = edit(request, kind);
  const ArmamentPrice& price = priceOf(tables, kind, state.level);
  request.askIfLarge(armingPrice(price, mode, count));  // the caps may be reached before
  const Arming arming =
      arm(levelOf(tables, kind, state.level), state.values, count, request.random());
  if (const Outcome no = request.pay(armingPrice(price, mode, arming.count))) return no;
  state.change = arming.change;
  request.answer("count", arming.count);
  return done;
}

Outcome replace(Request& request) {
  const ArmamentKind kind = kindIn(request);
  if (const Outcome no = whyNotReplace(armamentOf(request.player(), kind))) return no;
  replaceArmament(request.tables(), kind, edit(request, kind));
  return done;
}

Outcome place(Request& request) {
  const int slot = request.arg<int>("slot");
  if (slot < 1 || slot > 6) return notUnderstood;
  request.player().edit<Armaments>().slot = slot;
  return done;
}

const Feature armament{
    {"armament.arm", arm}, {"armament.replace", replace}, {"armament.place", place}};

}  // namespace
