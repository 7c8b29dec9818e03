#include "view/garage/TankSelectDialog.h"

#include "manager/Game.h"
#include "view/common/EmptyNote.h"
#include "view/garage/TankSelectCell.h"

namespace {
constexpr Size kList{TankSelectCell::cell.width, 3.2f * TankSelectCell::cell.height};
}

TankSelectDialog::TankSelectDialog(std::string_view title, std::string_view action,
                                   std::vector<TankId> tanks, std::function<void(TankId)> picked,
                                   std::function<void(Node& row, TankId tank)> dress)
    : BaseDialog("view/garage/TankSelectDialog"), tanks_(std::move(tanks)) {
  Node& middle = find("panel");
  auto& scroll = middle.make<ScrollView>();
  scroll.setName("tankList");
  scroll.setSize(kList);
  scroll.setAnchor({0.5f, 0.5f});
  scroll.setPosition({middle.size().width / 2, middle.size().height / 2});
  auto rowFor = [this, action = std::string(action), picked = std::move(picked),
                 dress = std::move(dress)](int row) {
    auto cell = std::make_unique<TankSelectCell>(tanks_[row], [this, picked, tank = tanks_[row]] {
      close();
      picked(tank);
    });
    cell->find<Button>("btn").setTitle(action);
    if (dress) dress(*cell, tanks_[row]);
    return cell;
  };
  list_ =
      std::make_unique<ListView>(scroll, ListView::Cell{TankSelectCell::cell}, std::move(rowFor));
  list_->show(int(tanks_.size()));
  if (tanks_.empty()) {
    middle.make<EmptyNote>(scroll.position())
        .say("没有其他战车了，招募后再来", ModuleType::Recruitment);
  }
  changed_ = user().onChange([this] { list_->refresh(); });
  useFrame(1, title);
  closeOutside();
}
