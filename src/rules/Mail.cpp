/*
 * Gives a mail's title and text: from the `langmail` row `body` with the mail's parameters, or its
 * own when `body` is 0.
 */
#include "rules/Mail.h"

#include "rules/TextValues.h"
#include "rules/Texts.h"

template struct SectionOf<Mailbox>;

namespace {
const TextValue lifeText{"mail_days", mailLife / days(1)};
}

std::string titleOf(const Tables& tables, const Mail& mail) {
  return mail.body ? mailTitle(tables, mail.body, mail.parameters) : mail.ownTitle;
}

std::string bodyOf(const Tables& tables, const Mail& mail) {
  return mail.body ? mailText(tables, mail.body, mail.parameters) : mail.ownBody;
}
