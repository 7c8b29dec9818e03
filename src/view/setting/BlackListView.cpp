#include "view/setting/BlackListView.h"

#include "engine/Sprite.h"
#include "manager/Game.h"
#include "view/setting/BlackListItem.h"

BlackListView::BlackListView()
    : BaseDialog("view/setting/BlackListView"),
      list_(find("Panel_1"), {0, 0, 525, 474}, {.size = {525, 120}, .origin = {0, 7}},
            [this](int row) { return makeRow(row); }),
      changed_(user().onChange([this] { show(); })) {
  empty_.make<Sprite>("Resources/common/img/deserted.png")
      .setPosition({empty_.size().width / 2, 120});
  show();
  useFrame(1, "Resources/setting/blacklist.png");
  closeOutside();
}

void BlackListView::show() {
  const auto& players = user().get<Blacklist>().players;
  players_.assign(players.begin(), players.end());
  empty_.setVisible(players_.empty());
  list_.show(int(players_.size()));
}

std::unique_ptr<Node> BlackListView::makeRow(int row) {
  const auto& [id, player] = players_[size_t(row)];
  return std::make_unique<BlackListItem>(player, [this, id = id] {
    if (request_) return;
    request_ = requests().send("blacklist.remove", {{"player", id}}, [](const Reply&) {});
  });
}
