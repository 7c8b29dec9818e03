#include "view/shop/MenuCell.h"

#include "view/style/Type.h"
#include "view/template/Parts.h"

MenuCell::MenuCell(std::string_view picture, std::string_view name, std::function<void()> open)
    : BaseItem("view/shop/MenuCell") {
  auto& face = find<ImageView>("bg");
  face.setPicture(picture);
  face.setTouchable(true);
  face.onClick(std::move(open));

  auto& ground = face.make<Panel>();
  ground.setFill(Color{0, 0, 0, 150});
  ground.setPosition({0, 24});
  ground.setSize({face.size().width, 64});
  auto& title = ground.make<Text>();
  title.setName("name");
  title.setStyle(type::title(ink::kGold));
  title.setText(name);
  title.setPosition({ground.size().width / 2, ground.size().height / 2});
}
