#include "module/chat/BlockDialog.h"

#include "manager/Game.h"
#include "view/common/StandardButton.h"
#include "widget/Toast.h"

BlockDialog::BlockDialog(const PlayerCard& player) : BaseDialog("view/chat/BlockDialog") {
  useFrame(5);
  find("chakanxinxi_1").setScale(1);  // as large as its neighbour's
  orderAnswers(find<Button>("Btn_ok"), find<Button>("Btn_close"));
  find<Button>("Btn_close").onClick([this] { close(); });
  find<Button>("Btn_ok").onClick([this, player] {
    if (blocking_) return;
    blocking_ = requests().send("blacklist.add", {{"player", player.id}}, [=, this](const Reply&) {
      toast("已屏蔽 " + player.name);
      close();
    });
  });
}
