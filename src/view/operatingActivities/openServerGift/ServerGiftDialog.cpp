#include "view/operatingActivities/openServerGift/ServerGiftDialog.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "view/Entrance.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/openServerGift/ServerGiftCell.h"
#include "view/template/LadderRow.h"
#include "widget/ViewStack.h"

namespace {

constexpr Rect kDays{-320, -246, ServerGiftCell::size.width, 430};

const Entrance entrance{ModuleType::ServerGift, [] { openView<ServerGiftDialog>(); }};

}  // namespace

ServerGiftDialog::ServerGiftDialog()
    : BaseDialog("view/operatingActivities/openServerGift/ServerGiftDialog"),
      days_(find("container"), kDays, {.size = ServerGiftCell::size}, [this](int row) {
        const Rung& rung = rungs_[size_t(row)];
        return std::make_unique<ServerGiftCell>(
            tables().of<LoginGift>("open_server_gift_bag").at(rung.id), rung,
            [this, id = rung.id] { claim_ = claimAward(serverGifts, id); });
      }) {
  useFrame(1, "Resources/operatingActivities/title/open_server_gift.png");
  closeOutside();
  show();
  days_.scrollTo(firstReady(rungs_));
  changed_ = user().onChange([this] {
    const int before = firstReady(rungs_);
    show();
    if (const int next = firstReady(rungs_); next != before) days_.scrollTo(next);
  });
}

void ServerGiftDialog::show() {
  rungs_ = rungsOf(serverGifts);
  days_.show(int(rungs_.size()));
}
