#pragma once

#include <vector>

#include "rules/legion/LegionEscort.h"
#include "service/Requests.h"
#include "view/template/FieldView.h"
#include "view/template/ListDialog.h"

// The player's own convoy on its road, and the ways to load, guard and rob.
class EscortView : public FieldView {
 public:
  EscortView();
  void resumed() override;

 private:
  void show();
  void drive();
  void choosePartner();
  void start(PlayerId partner);

  BaseItem& convoy_;
  PendingReply request_;
  Subscription following_;
};

// Other legions' convoys that are on the road now.
class ConvoyList : public ListDialog {
 public:
  ConvoyList();
  void resumed() override;

 private:
  std::vector<Convoy> convoys_;
  PendingReply request_;
};

// Chooses a member who guards the convoy together with the player.
class PartnerList : public ListDialog {
 public:
  explicit PartnerList(std::function<void(PlayerId)> chosen);

 private:
  std::vector<LegionPerson> members_;
  PendingReply request_;
};
