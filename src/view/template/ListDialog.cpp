#include "view/template/ListDialog.h"

#include <utility>

#include "engine/Text.h"

ListDialog::ListDialog(std::string_view title, ListView::Make row, float rowHeight)
    : BaseDialog("view/template/ListDialog"),
      list_(find<ScrollView>("list"), {.size = {920, rowHeight}, .origin = {0, 2}},
            [this, make = std::move(row)](int index) {
              auto item = make(index);
              setMaterial(*item, material());
              return item;
            }),
      empty_(find("panel").make<EmptyNote>(find("ground").position())) {
  note("");
  makeRoom(false);
  useFrame(1, title);
  closeOutside();
}

void ListDialog::makeRoom(bool below) {
  constexpr float kFoot = 94, kMargin = 8;
  const float kTop = bare_ ? 556 : 508;
  find("foot").setVisible(false);
  find("own").setVisible(false);
  const float bottom = below ? kFoot : 0;
  if (list_.scroll().position().y == bottom + kMargin) return;
  Node& ground = find("ground");
  ground.setSize({ground.size().width, kTop - bottom});
  ground.setPosition({ground.position().x, (kTop + bottom) / 2});
  empty_.setPosition(ground.position());
  ScrollView& scroll = list_.scroll();
  scroll.setPosition({scroll.position().x, bottom + kMargin});
  scroll.setSize({scroll.size().width, kTop - bottom - 2 * kMargin});
  list_.clear();  // its rows may belong to another tab
}

void ListDialog::tabs(std::vector<std::string> titles, std::function<void(int)> selected) {
  selected_ = std::move(selected);
  spread(false);
  // Six of them still leave the dialog's width.
  const auto width = titles.size() > 4   ? TabButton::Width::Narrow
                     : titles.size() > 2 ? TabButton::Width::Medium
                                         : TabButton::Width::Wide;
  tabs_.makeRow(find("tabs"), width, std::move(titles));
  tabs_.select(0);
}

// Without tabs and a note the list begins below the title.
void ListDialog::spread(bool bare) {
  if (std::exchange(bare_, bare) == bare) return;
  const bool below = find("foot").visible(), own = find("own").visible();
  list_.scroll().setPosition({list_.scroll().position().x, -1});
  makeRoom(below || own);
  find("foot").setVisible(below);
  find("own").setVisible(own);
}

void ListDialog::note(std::string_view text) {
  spread(text.empty() && !selected_);
  find<Text>("note").setText(text);
}

Node& ListDialog::foot(std::string_view hint) {
  makeRoom(true);
  Node& foot = find("foot");
  foot.setVisible(true);
  foot.find<Text>("hint").setText(hint);
  return foot;
}

void ListDialog::own(std::unique_ptr<Node> row) {
  makeRoom(row != nullptr);
  Node& own = find("own");
  own.removeChildren();
  own.setVisible(row != nullptr);
  if (row) own.add(std::move(row));
}

void ListDialog::showRows(int count, std::string_view noneText, ModuleType way) {
  if (list_.waits([this, count, text = std::string(noneText), way] { showRows(count, text, way); }))
    return;
  empty_.setVisible(count == 0);
  if (count == 0) empty_.say(noneText, way);
  list_.show(count);
}
