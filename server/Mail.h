#pragma once

#include "rules/Mail.h"
#include "server/Request.h"

// Puts a mail into anybody's mailbox, from a request or a daily job. Its attachment is credited
// once: when the player collects it, or else before the mail makes room or grows too old. The
// computer's commanders get none.
void deliver(Request& request, PlayerId to, Mail mail);

// A mail whose body is a row of `langmail`. Its "%s", and those of the title, take the parameters
// in order. A kept fight can be watched.
void post(Request& request, PlayerId to, int body, std::vector<std::string> parameters = {},
          AwardList awards = {}, FightId fight = {});
void postText(Request& request, PlayerId to, std::string title, std::string body,
              AwardList awards = {});
