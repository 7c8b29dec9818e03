/*
 * Collects the awards of mails that have some and marks the others read.
 */
#include "rules/Mail.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void readAll(Life& life) {
  // A copy, because the requests change the mailbox during the loop.
  const auto mails = life.player().get<Mailbox>().mails;
  for (const auto& [id, mail] : mails) {
    if (mail.hasAwards())
      life.request("mail.collect", {{"mail", id}});
    else if (!mail.read)
      life.request("mail.read", {{"mail", id}});
  }
}

const Habit mail{"mail", When::Gather, readAll};

}  // namespace
