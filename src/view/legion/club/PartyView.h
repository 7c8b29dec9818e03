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
  void join(int party);
  void start(int party);
  void announceFeast();

  BaseItem& seats_;
  int shown_ = 0;   // the number of a waiting party
  int joined_ = 0;  // and of the one where the player sits
  PendingReply request_;
  Subscription changed_, userChanged_;
};
