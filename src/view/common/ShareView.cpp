#include "view/common/ShareView.h"

ShareView::ShareView(std::function<void()> go) : BaseDialog("view/common/ShareView") {
  layout().find<ImageView>("close_btn").onClick([this] { close(); });
  layout().find<Button>("go_btn").onClick([this, go = forOpener(std::move(go))] {
    close();
    go();
  });
  closeOutside();
}
