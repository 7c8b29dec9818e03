#pragma once

#include "view/BaseView.h"

class EnterGameCell;
class LoginCell;

// Where the game starts, and where it returns to when the login isn't valid any more.
class LoginScene : public BaseView {
 public:
  LoginScene();

  void back() override;
  // Until somebody plays, only the commander played before could be spoken of.
  bool interruptible() const override { return false; }
  void fit() override;

 private:
  void showLogin();
  void showPanel();

  Sprite* logo_;
  EnterGameCell* panel_;
  LoginCell* login_ = nullptr;
  Subscription loggedIn_;
};
