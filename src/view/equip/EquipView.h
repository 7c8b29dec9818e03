#pragma once

#include "engine/Button.h"
#include "rules/garage/Equipment.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"
#include "widget/Repeater.h"

// All equipment, or what fits one slot of a tank: to be mounted, strengthened and put together.
class EquipView : public BaseView {
 public:
  EquipView();
  EquipView(TankId tank, EquipPartType part);
  // What advice means: a piece, the level that it should reach, and the tank that should get it.
  void choose(PieceId piece, int goal, TankId wearer = {});

 private:
  // A piece, or the fragments of one.
  struct Row {
    PieceId piece;
    EquipId kind;
    bool operator==(const Row&) const = default;
  };

  EquipView(TankId tank, std::optional<EquipPartType> part);
  std::vector<Row> rows() const;
  void showAll();
  void select(const Row& row);
  bool isWaiting(const Row& row) const;
  bool isBetter(const Row& row) const;  // than what the chosen tank carries there
  std::vector<TankId> meantFor(PieceId piece) const;
  void showSelected();
  void showDetails(const OwnedEquip& piece);
  void mount();
  void mountOn(TankId tank);
  void mountOn(TankId tank, PieceId piece);
  // The level at which a finger that stays on the button rests: the advised one, then what doesn't
  // lag behind, the commander's, and every tenth one.
  int restAfter(int level) const;
  void strengthen();
  void showGain(const std::string& gain);
  void merge();

  const TankId tank_;  // TankId{}: the player chooses one when mounting
  const std::optional<EquipPartType> part_;
  std::vector<Row> rows_;
  Row selected_{};
  std::pair<PieceId, TankId> advised_{};  // a piece, and the tank that should get it
  int goal_ = 0;
  ScrollView* details_;
  std::unique_ptr<ListView> list_;
  PendingReply request_;
  Repeater strengthening_{find<Button>("strength_btn"), [this] { strengthen(); }};
  Subscription changed_;
};
