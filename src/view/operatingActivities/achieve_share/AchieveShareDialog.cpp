#include "view/operatingActivities/achieve_share/AchieveShareDialog.h"

#include "command/AwardCommand.h"
#include "engine/Clipboard.h"
#include "manager/Game.h"
#include "model/GuideModel.h"
#include "model/RedDotModel.h"
#include "rules/talk/Chat.h"
#include "view/Entrance.h"
#include "view/common/ShareView.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/LadderRow.h"
#include "view/template/ListRow.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::AchieveShare, [] { openView<AchieveShareDialog>(); }};
const RedDotRule waits{
    "achieve_share",
    [] { return awardWaits(tables(), user().player(), shareMilestones, user().now()); }};

int64_t invited = 0;  // day of the last invitation

}  // namespace

bool inviteToShare() {
  const int64_t today = dayOf(user().now());
  if (invited == today || !townShows(ModuleType::AchieveShare)) return false;
  for (const Rung& rung : shareMilestones.rungs(tables(), user().player(), user().now())) {
    if (!rung.isReady()) continue;
    invited = today;
    openView<ShareView>(tables().of<ShareMilestone>().at(rung.id).desc,
                        [] { openModule(ModuleType::AchieveShare); });
    return true;
  }
  return false;
}

AchieveShareDialog::AchieveShareDialog()
    : ListDialog(eventTitle("achieve_share"), [this](int row) {
        return rowOf(tables().of<ShareMilestone>().rows()[size_t(row)]);
      }) {
  invited = dayOf(user().now());
  show();
  list().scrollTo(firstReady(rungsOf(shareMilestones)));
  following_ = followTime([this] { show(); });
}

void AchieveShareDialog::show() {
  note("分享战绩领钻石  " + timeNoteOf(achieveShare));
  showRows(int(tables().of<ShareMilestone>().size()));
}

std::unique_ptr<Node> AchieveShareDialog::rowOf(const ShareMilestone& milestone) {
  const Rung rung =
      shareMilestones.rung(tables(), user().player(), milestone.id, user().now()).value();
  auto row = std::make_unique<ListRow>(ListRow::Content{.name = milestone.title,
                                                        .line = rung.claimed     ? "奖励已领取"
                                                                : rung.isReady() ? milestone.desc
                                                                                 : "尚未达成",
                                                        .awards = milestone.award,
                                                        .isWordy = true});
  if (rung.claimed) {
    row->stamp();
    return row;
  }
  auto& share = redButton(*row, "分享", [this, &milestone] {
    openView<ChooseShare>(milestone.message, forOpener([this, &milestone] {
                            request_ = claimAward(shareMilestones, milestone.id);
                          }));
  });
  share.setEnabled(rung.isReady(), "达成后可以分享");
  share.setRedDot(rung.isReady());
  return row;
}

ChooseShare::ChooseShare(std::string message, std::function<void()> shared)
    : ListDialog(
          eventTitle("achieve_share"),
          [this](int row) {
            auto item = std::make_unique<ListRow>(
                row == 0
                    ? ListRow::Content{.name = "世界频道", .line = "告诉所有并肩作战的指挥官"}
                    : ListRow::Content{.name = "其他好友", .line = "复制消息，粘贴到别的应用"});
            redButton(*item, row == 0 ? "发送" : "复制", [this, row] {
              const auto finish = [this] {
                close();
                shared_();
              };
              if (row == 0) {
                request_ =
                    requests().send("chat.send", {{"channel", Channel::World}, {"text", message_}},
                                    [finish](const Reply&) { finish(); });
              } else if (copyText(message_)) {
                toast("消息已复制");
                finish();
              } else {
                toast("复制失败");
              }
            });
            return item;
          }),
      message_(std::move(message)),
      shared_(std::move(shared)) {
  foot(message_);
  showRows(2);
}
