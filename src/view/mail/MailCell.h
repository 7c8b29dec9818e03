#pragma once

#include "model/MailModel.h"
#include "view/BaseItem.h"

// A row of the mailbox.
class MailCell : public BaseItem {
 public:
  MailCell(const MailEntity& mail, bool selected, std::function<void()> select);
};
