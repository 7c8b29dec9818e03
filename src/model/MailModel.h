#pragma once

#include <string>
#include <vector>

#include "rules/Mail.h"

// What the mail screens show of a mail.
struct MailEntity {
  enum class Kind { System, Headquarters, Player };

  MailId id{};
  const Mail* mail = nullptr;
  Kind kind() const;
  std::string label() const;  // "[系统]"
  std::string subject() const;
  std::string sender() const;
  std::string text() const;
};

// The player's mails, the newest first.
std::vector<MailEntity> mailsOf(bool (*wanted)(const MailEntity&) = nullptr);
