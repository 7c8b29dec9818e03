#include "rules/Mail.h"

#include "rules/Texts.h"

template struct SectionOf<Mailbox>;

std::string titleOf(const Tables& tables, const Mail& mail) {
  return mail.body ? mailTitle(tables, mail.body, mail.parameters) : mail.ownTitle;
}

std::string bodyOf(const Tables& tables, const Mail& mail) {
  return mail.body ? mailText(tables, mail.body, mail.parameters) : mail.ownBody;
}
