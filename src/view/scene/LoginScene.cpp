#include "view/scene/LoginScene.h"

#include "manager/Game.h"
#include "view/login/EnterGameCell.h"
#include "view/login/LoginCell.h"

namespace {
constexpr float kLogoHeight = 595, kPanelHeight = 375, kLoginHeight = 358;
}

LoginScene::LoginScene()
    : BaseView("view/login/LoginView"), loggedIn_(loginService().onLogin([this] { showPanel(); })) {
  addBackground("Resources/login/cover_plan.jpg");
  logo_ = &layout().make<Sprite>("Resources/login/cover_logo.png");
  logo_->setScale(0.8f);
  panel_ = &layout().make<EnterGameCell>([this] { showLogin(); });

  // The token tells whether the account may still play, and where it played last.
  if (const RememberedAccount* account = loginModel().account())
    loginService().resume(*account);
  else
    loginService().listDistricts();
}

void LoginScene::back() {
  if (login_) showPanel();
}

void LoginScene::fit() {
  BaseView::fit();
  const float middle = layout().size().width / 2;
  logo_->setPosition({middle, kLogoHeight});
  panel_->setPosition({middle, kPanelHeight});
  if (login_) login_->setPosition({middle, kLoginHeight});
}

void LoginScene::showLogin() {
  if (login_) return;
  panel_->setVisible(false);
  login_ = &layout().make<LoginCell>([this] { showPanel(); });
  fit();
}

void LoginScene::showPanel() {
  if (login_) login_->remove();
  login_ = nullptr;
  panel_->setVisible(true);
}
