#include "view/signIn/SignInDialog.h"

#include <utility>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/daily/SignIn.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/HelpDialog.h"
#include "view/common/StandardButton.h"
#include "view/style/Type.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kInRow = 5, kHelp = 70;
constexpr float kRowHeight = 108, kIcon = 90;

bool mayBeSigned() {
  return !user().get<SignIns>().isDone(user().now());
}

const Entrance entrance{ModuleType::SignIn, [] { openView<SignInDialog>(); }};
const RedDotRule waits{"sign_in", mayBeSigned};

class Row : public BaseItem {
 public:
  Row() : BaseItem("view/signIn/ItemView") {}
};

class Day : public BaseItem {
 public:
  Day(const AwardEntry& award, bool isReceived, bool isNext)
      : BaseItem("view/signIn/ItemNodeView") {
    const AwardLook look = lookOf(award);
    // The frame lies over the icon, but its ground isn't clear: it goes below instead.
    auto& icon = find<Sprite>("daoju");
    auto& frame = find<Sprite>("daojuBox");
    icon.setPicture("");
    icon.setSize({kIcon, kIcon});
    frame.setPicture(look.frame);
    frame.setScale(98 / frame.size().width);
    auto& picture = icon.make<Sprite>(look.picture);
    picture.setPosition({kIcon / 2, kIcon / 2});
    picture.setScale(std::min(1.f, 84 / std::max(picture.size().width, picture.size().height)));
    auto& count = find<Text>("daojuNumStr");
    count.setText(shortNumber(look.count));
    count.setStyle(type::onPicture(type::small()));
    count.setZ(1);
    auto& tick = find<Sprite>("isGou");
    tick.setPicture("Resources/common/img/2.png");
    tick.setScale(0.6f);
    tick.setPosition(tick.position() + Vec2{0, 22});  // as designed it covers the amount
    tick.setZ(2);
    tick.setVisible(isReceived);
    if (isReceived) picture.setColor({130, 130, 130});
    auto& glow = find<Sprite>("isShow");
    glow.setPicture("Resources/signIn/next.png");
    glow.setPosition({frame.size().width / 2, frame.size().height / 2});
    glow.setScale(1.02f * frame.size().width / glow.size().width);
    glow.setVisible(isNext);
  }
};

}  // namespace

SignInDialog::SignInDialog() : BaseDialog("view/signIn/MainView") {
  setName("SignInDialog");  // its layout is called as the city's
  find<ImageView>("Image_2").setPicture("Resources/common/bg/di2.jpg");
  auto& ground = find("Image_2").make<ImageView>();  // as far as the frame reaches
  ground.setPicture("Resources/common/bg/di2.jpg");
  ground.setPosition(find("Image_1").position());
  ground.setSize({620, 520});
  ground.setZ(-1);
  auto& frame = find<ImageView>("Image_1");
  frame.setPicture("Resources/common/frame/kuang01.png");
  frame.setSlice(Rect{179, 70, 185, 263});
  find<Sprite>("titleBg").setPicture("Resources/signIn/bar.png");
  find<Sprite>("Sprite_4").setPicture("Resources/signIn/plate.png");
  find<Sprite>("Sprite_3").setPicture("Resources/signIn/title.png");
  find("Sprite_3").setScale(0.8f);
  auto& exit = find<Button>("close");
  exit.setPictures("Resources/common/button/guanbi01.png", "Resources/common/button/guanbi02.png",
                   "");
  exit.setSize({91, 64});
  exit.onClick([this] { back(); });
  closeOutside();
  find<Sprite>("Sprite_5").setPicture("");
  find<Sprite>("Sprite_5").setSize({120, 40});
  auto& rules = find<Button>("Button_2");
  rules.setPictures("Resources/common/button/BUT_11.png", "Resources/common/button/BUT_12.png", "");
  rules.onClick([] { openHelp(kHelp); });
  auto& slip = find("Image_2").make<Sprite>("Resources/signIn/slip.png");  // for black letters
  slip.setPosition(find("Text_1").position());
  find("Text_1").setZ(1);

  auto& table = find<ImageView>("tableNode");
  table.setPicture("Resources/common/img/XL_21.png");
  table.setSlice(Rect{15, 15, 105, 105});
  list_ = std::make_unique<ListView>(table, Rect{6, 18, 544, 336},
                                     ListView::Cell{.size = {544, kRowHeight}},
                                     [this](int row) { return rowOf(row); });
  find<Sprite>("Sprite_10").setPicture("");
  show();
  changed_ = user().onChange([this] { show(); });
}

std::unique_ptr<Node> SignInDialog::rowOf(int row) {
  const SignIns& signIns = user().get<SignIns>();
  const Time now = user().now();
  const int count = signIns.thisMonth(now), days = daysInMonth(now);
  auto line = std::make_unique<Row>();
  for (int i = 0; i < kInRow && row * kInRow + i < days; ++i) {
    const int day = row * kInRow + i + 1;
    const auto& award = tables().of<SignInAward>().at(day).award.front();
    line->find("Node_" + std::to_string(i + 1))
        .make<Day>(award, day <= count, day == count + 1 && mayBeSigned());
  }
  return line;
}

void SignInDialog::show() {
  const int count = user().get<SignIns>().thisMonth(user().now());
  find<Text>("Text_1").setText("本月已累计签到" + std::to_string(count) + "次");
  list_->show((daysInMonth(user().now()) + kInRow - 1) / kInRow);
  const Time month = startOfMonth(user().now());
  if (std::exchange(month_, month) != month) list_->scrollTo(count / kInRow);
  auto& button = putButton(find("Sprite_10"), StandardButton::Skin::Red,
                           mayBeSigned() ? "签到" : "明天再来", [this] { sign(); });
  button.setName("signBtn");
  button.setEnabled(mayBeSigned(), wordsOf(signedInAlready));
  button.setRedDot(mayBeSigned());
}

void SignInDialog::sign() {
  if (request_) return;
  request_ =
      requests().send("sign.sign", {}, [](const Reply& reply) { showAwards(reply.awards()); });
}
