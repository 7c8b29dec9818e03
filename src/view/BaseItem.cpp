#include "view/BaseItem.h"

BaseItem::BaseItem(std::string_view path, const HandlerProvider& provider)
    : Node(std::string(path.substr(path.rfind('/') + 1))) {
  LayoutResult built = createLayout(path, provider);
  canvas_ = built.canvas;
  layout_ = &add(std::move(built.root));
}
