#include "view/warPicture/WarPictureView.h"

#include <algorithm>
#include <utility>

#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/battle/Defeats.h"
#include "rules/modes/WarPicture.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/common/HelpDialog.h"
#include "view/warPicture/PictureTroopsView.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 26;

const WarPicture& state() {
  return user().get<WarPicture>();
}

const Entrance entrance{ModuleType::WarPicture, [] { openView<WarPictureView>(); }, nullptr,
                        [] { return state().attempts.left(pictureTerms, user().now()); }};
// An open picture, unless it has beaten the player today, or a new one.
const RedDotRule waits{"warfarejigsaws", [] {
                         if (!state().open) return hasAttempt(state().attempts, pictureTerms);
                         return !hasLostToday(user().player(), BattleType::WarPicture,
                                              user().now());
                       }};

// Its troops with the most stars tell what it may bring.
const PictureTroop& bestOf(int picture) {
  const PictureTroop* best = nullptr;
  for (const PictureTroop& troop : tables().of<PictureTroop>()) {
    if (troop.picture == picture && (!best || troop.stars > best->stars)) best = &troop;
  }
  return *best;
}

RoadCard::Content cardFor(int card) {
  const int picture = card + 1;
  const bool isOpen = picture == state().open, closed = picture > state().completed + 1;
  const bool isNext = picture == state().completed + 1;
  const bool isReady = isNext && !state().open && hasAttempt(state().attempts, pictureTerms);
  return {.picture = "Resources/warPicture/" + std::to_string(picture) + ".jpg",
          .number = "第" + std::to_string(picture) + "图",
          .name = bestOf(picture).pictureName,
          .state = isOpen         ? "进行中"
                   : closed       ? "完成上一图开启"
                   : !isNext      ? "已完成"
                   : isReady      ? "可挑战"
                   : state().open ? "未展开"
                                  : "今日次数已用完",
          .ready = isOpen || isReady,
          .closed = closed};
}

// The first that isn't complete.
int nextPicture() {
  return std::min(state().completed, warPictures - 1);
}

}  // namespace

WarPictureView::WarPictureView()
    : RoadView("Resources/warPicture/title.png", "Resources/warPicture/bg.jpg", cardFor),
      changed_(user().onChange([this] { show(); })) {
  blueButton(foot(), "布阵", [] { openModule(ModuleType::Formation); });
  above(2, "玩法", [] { openHelp(kHelp); });
  showCards(warPictures, state().open ? state().open - 1 : nextPicture());
  show();
}

void WarPictureView::show() {
  const int left = state().attempts.left(pictureTerms, user().now());
  line("今日剩余次数 " + std::to_string(left) + "次");
  note("已完成 " + std::to_string(state().completed) + "/" + std::to_string(warPictures));
  if (std::exchange(open_, state().open) != 0 && open_ == 0) choose(nextPicture());
  refresh();
}

void WarPictureView::showChosen() {
  const int picture = chosen() + 1;
  const PictureTroop& best = bestOf(picture);
  AwardList awards;
  for (const PictureTroop& troop : tables().of<PictureTroop>()) {
    if (troop.picture == picture && troop.stars > 3) ::add(awards, troop.award);
  }
  tell({.name = best.pictureName,
        .power = "敌军等级 " + std::to_string(best.level) + "级",
        .advice = "四星以上的敌军带着这些物资",
        .awards = awards});
  const bool isOpen = state().open == picture;
  const bool isReached = picture <= state().completed + 1;
  auto& button = act(isOpen ? "进入" : "展开", [this] { open(); });
  // It looks closed, yet tells why when it is pressed.
  button.setBright(isOpen || (isReached && mayPlay(state().attempts, pictureTerms)));
  setRedDot(button, (state().open ? isOpen : isReached) && isLit("warfarejigsaws"));
}

void WarPictureView::open() {
  const int picture = chosen() + 1;
  if (state().open == picture) return void(openView<PictureTroopsView>());
  if (state().open) return showRefusal(pictureIsOpen);
  if (picture > state().completed + 1) return showRefusal(pictureClosed);
  useAttempt(state().attempts, pictureTerms, "war_picture.buy_attempt", [this, picture] {
    request_ = requests().send("war_picture.open", {{"picture", picture}},
                               [](const Reply&) { openView<PictureTroopsView>(); });
  });
}
