/*
 * Signs in while gathering, unless the day already counts as done.
 */
#include "rules/daily/SignIn.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void sign(Life& life) {
  if (!life.player().get<SignIns>().isDone(life.now())) life.request("sign.sign");
}

const Habit signIn{"sign-in", When::Gather, sign};

}  // namespace
