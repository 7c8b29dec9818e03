#pragma once

#include "service/Requests.h"
#include "view/template/FieldView.h"

// The mess hall: the guests sit around the table, and once enough have come the party begins.
class PartyView : public FieldView {
 public:
  PartyView();

 private:
  void show();
  void invite(int kind);
  void ask(const std::string& request, int party);

  BaseItem& seats_;
  int shown_ = 0;  // index among the waiting parties
  PendingReply request_;
  Subscription changed_, userChanged_;
};
