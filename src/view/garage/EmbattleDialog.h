#pragma once

#include <functional>

#include "rules/Holdings.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// The six places of the formation, and the tanks that wait beside them. A tap on a tank and then on
// a place moves it there, and so does a drag.
class EmbattleDialog : public BaseDialog {
 public:
  // The next battle, if the dialog opens on the way into one.
  struct Battle {
    std::string title;  // path of a picture
    std::function<void()> go;
  };
  explicit EmbattleDialog(Battle battle = {});

  void fit() override;

 private:
  static constexpr int kNone = -1;

  void show();
  int placeOf(TankId tank) const;
  int placeAt(Vec2 position);
  void tapPlace(int place);
  void tapReserve(TankId tank);
  void follow(TankId tank, const Touch& touch, const std::function<void()>& tap);
  void put(TankId tank, int place);  // kNone: out of the field
  void order(const TankPlaces& places);

  BaseItem* board_;
  TankPlaces places_;
  std::vector<TankId> reserves_;
  std::unique_ptr<ListView> list_;
  TankId chosen_{};         // selected by a tap; the next tap chooses its place
  Sprite* held_ = nullptr;  // picture of the tank being dragged
  PendingReply sending_;
  Subscription changed_;
};
