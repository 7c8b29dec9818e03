#include "rules/Mail.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void collect(Life& life) {
  const auto mails = life.player().get<Mailbox>().mails;
  for (const auto& [id, mail] : mails) {
    if (mail.hasAwards()) life.request("mail.collect", {{"mail", id}});
  }
}

const Habit mail{"mail", When::Gather, collect};

}  // namespace
