#pragma once

#include "engine/Sprite.h"
#include "rules/AwardEntry.h"
#include "rules/QualityType.h"

// A card that brings one award. It is dealt face down and then turns; the better what it bears, the
// more light breaks out behind it. A tap tells what it is.
class DrawnCard : public Widget {
 public:
  static constexpr Size size{184, 212};

  // `lights` lies behind all cards.
  DrawnCard(const AwardEntry& award, bool isNew, Node& lights);

  // Comes from there to its place at `dealt` seconds, and turns at `turned`.
  void play(Vec2 from, float dealt, float turned);
  void finish();

  // Whether it's worth a moment of suspense.
  bool isRare() const;

 private:
  void makeFace(const AwardEntry& award, bool isNew);
  void pose(float time);
  void shine(float time);

  QualityType quality_;
  Sprite& light_;
  Node& card_;
  Sprite& back_;
  Node& face_;
  Vec2 from_, place_;
  float dealt_ = 0, turned_ = 0, end_ = 0;
  Subscription playing_;
};
