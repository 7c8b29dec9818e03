#include "view/template/LadderDialog.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/NumberText.h"
#include "view/common/AwardRow.h"
#include "view/common/followTime.h"

LadderDialog::LadderDialog(Look look)
    : BaseDialog("view/template/LadderDialog"),
      look_(std::move(look)),
      ladder_(ladderCalled(look_.ladder)) {
  find<ImageView>("banner").setPicture(look_.banner);
  find<Text>("headline").setText(look_.headline);
  find<Text>("rule").setText(look_.rule);
  if (!look_.own) showLastAward();
  useFrame(1, look_.title);
  closeOutside();
  show();
  list_.scrollTo(firstReady(rungs_));
  following_ = followTime([this] { show(); });
}

void LadderDialog::showLastAward() {
  look_.own = [] { return Own{"最终大奖", ""}; };
  find("ownTitle").setPosition({712, 58});
  Node& place = find("banner").make<Node>("prize");
  place.setPosition({768, 58});
  place.setScale(0.76f);
  const int last = ladder_.rungs(tables(), user().player(), user().now()).back().id;
  showAwardRow(place, ladder_.awardOf(tables(), user().player(), last), 2);
}

void LadderDialog::show() {
  const Own own = look_.own ? look_.own() : Own{};
  find<Text>("ownTitle").setText(own.title);
  find<Text>("own").setText(own.value);
  const TimedEvent* event = ladder_.terms().event;
  const auto run = event ? event->run(tables(), user().player(), user().now()) : std::nullopt;
  find<Text>("time").setText(!event ? ""
                             : run  ? "剩余 " + timeLeftText(run->end - user().now())
                                    : "活动已结束");
  rungs_ = rungsOf(ladder_);
  list_.show(int(rungs_.size()));
}
