#pragma once

#include <functional>

#include "engine/TextField.h"
#include "view/BaseItem.h"

class AccountList;

// The account login panel: a name and a password, or one of the accounts that the device remembers.
class LoginCell : public BaseItem {
 public:
  explicit LoginCell(std::function<void()> leave);

 private:
  void toggleList();
  void logIn();

  TextField& account_;
  TextField& password_;
  AccountList* list_ = nullptr;
  std::string token_;  // token of the selected remembered account
};
