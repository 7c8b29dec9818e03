#include "view/template/StoreList.h"

#include <algorithm>

#include "engine/Text.h"
#include "view/BaseItem.h"
#include "view/template/Parts.h"

namespace {

constexpr float kList = 300, kSlack = 12;
constexpr Size kReach{560, 520};  // area around the figure and its slots that takes a drop

class Cell : public BaseItem {
 public:
  explicit Cell(const StoreList::Thing& thing) : BaseItem("view/template/StoreRow") {
    fitPicture(find<ImageView>("icon"), thing.picture);
    auto& name = find<Text>("name");
    name.setMaxWidth(136);
    name.setText(thing.name);
    name.setTextColor(thing.color);
    auto& line = find<Text>("line");
    line.setMaxWidth(136);
    line.setText(thing.line);
  }
};

ScrollView& shorten(ScrollView& facts) {
  const Size size = facts.size();
  facts.setSize({size.width, size.height - kList - 8});
  facts.setPosition(facts.position() + Vec2{0, kList + 8});
  return facts;
}

Node& noteIn(Node& panel, std::string_view words) {
  auto& note = panel.make<Text>(words, 20);
  note.setName("none");
  note.setBox(Size{200, 0});
  note.setAlign(Align::Center, Align::Center);
  note.setPosition({panel.size().width / 2, 16 + kList / 2});
  return note;
}

}  // namespace

StoreList::StoreList(Node& view, std::string_view noneText)
    : view_(view),
      none_(noteIn(view.find("info"), noneText)),
      list_(view.find("info"),
            {shorten(view.find<ScrollView>("info/facts")).position().x, 16, 226, kList},
            {.size = {226, 86}}, [this](int row) {
              auto cell = std::make_unique<Cell>(things_[size_t(row)]);
              cell->find<Widget>("ground").onTouch(
                  [this, row](const Touch& touch) { follow(size_t(row), touch); }, true);
              return cell;
            }) {}

void StoreList::show(std::vector<Thing> things) {
  things_ = std::move(things);
  none_.setVisible(things_.empty());
  list_.show(int(things_.size()));
}

void StoreList::follow(size_t thing, const Touch& touch) {
  if (touch.phase == Touch::Phase::Moved) {
    if (!held_ && (touch.position - touch.start).length() > kSlack) {
      held_ = &view_.make<ImageView>();
      held_->setSize({90, 90});
      fitPicture(*held_, things_[thing].picture);
    }
    if (held_) held_->setPosition(view_.toScreen().inverse()(touch.position));
    return;
  }
  if (touch.phase == Touch::Phase::Began) return;
  const bool ended = touch.phase == Touch::Phase::Ended;
  bool put = ended && !held_ && touch.inside;
  if (held_) {
    held_->remove();
    held_ = nullptr;
    const Vec2 away = view_.find("figure").toScreen().inverse()(touch.position);
    put = ended && std::abs(away.x) < kReach.width / 2 && std::abs(away.y) < kReach.height / 2;
  }
  if (put) std::function<void()>(things_[thing].put)();
}
