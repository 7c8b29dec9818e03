#include "view/BaseView.h"

#include <algorithm>

#include "engine/Canvas.h"
#include "engine/Display.h"
#include "engine/Ticker.h"
#include "view/common/Air.h"
#include "view/scene/MainScene.h"
#include "view/style/DialogBaseStyle.h"
#include "view/style/ViewStyle1.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kBackground{1280, 720};

// A layout of this height fills the screen; a lower one is a window of its own in the middle.
constexpr float kLowestScreen = 600;

// Adds what is drawn below the node, or can be touched there, to the box around it.
void surround(const Node& node, std::optional<Rect>& box) {
  for (const auto& child : node.children()) {
    if (!child->visible()) continue;
    const Size size = child->size();
    const bool veil = size.width >= 1080 && size.height >= 720;
    if (size.width > 0 && size.height > 0 && !veil) {
      const Rect part = child->bounds();
      if (!box) box = part;
      const float right = std::max(box->x + box->width, part.x + part.width);
      const float top = std::max(box->y + box->height, part.y + part.height);
      box->x = std::min(box->x, part.x);
      box->y = std::min(box->y, part.y);
      box->width = right - box->x;
      box->height = top - box->y;
    }
    if (!child->clips()) surround(*child, box);
  }
}

}  // namespace

BaseView::BaseView(std::string_view path, const HandlerProvider& provider)
    : BaseItem(path, provider) {
  for (const auto& child : layout().children()) {
    const Size size = child->size();
    const Vec2 scale = child->scale();
    if (size.width * scale.x >= kBackground.width && size.height * scale.y >= kBackground.height &&
        !dynamic_cast<Text*>(child.get())) {
      backgrounds_.push_back({child.get(), scale});
    }
  }
}

void BaseView::addBackground(std::string_view picture) {
  auto& background = layout().make<ImageView>();
  background.setPicture(picture);
  background.setSize(kBackground);
  background.setPosition({canvas().width / 2, canvas().height / 2});
  background.setZ(-1);
  LayoutRules rules;
  rules.position = background.position();
  rules.size = kBackground;
  rules.parent = canvas();
  rules.x.pin = rules.y.pin = LayoutRules::Pin::Center;
  background.setRules(rules);
  backgrounds_.push_back({&background, {1, 1}});
}

void BaseView::freeBackground(std::string_view name, std::string_view picture) {
  Node& holder = layout().find(name);
  const Size size = holder.size();
  if (auto* sprite = dynamic_cast<Sprite*>(&holder)) {
    sprite->setPicture("");
    sprite->setSize(size);
  } else if (auto* panel = dynamic_cast<Panel*>(&holder)) {
    panel->setPicture("");
  } else {
    layout().find<ImageView>(name).setPicture("");
  }
  std::erase_if(backgrounds_, [&](const Background& other) { return other.node == &holder; });
  addBackground(picture);
}

void BaseView::letWindBlow() {
  letDustDrift(*backgrounds_.at(0).node);
}

void BaseView::close() {
  views().close(*this);
}

void BaseView::useHeader(std::string_view title) {
  header_ = &make<ViewStyle1>(
      title, [this] { back(); }, [] { goHome(); });
}

void BaseView::fit() {
  if (header_) header_->fit();
  const Display& display = Display::get();
  const Size stage = const_cast<Display&>(display).stage().size();
  setSize(stage);
  const Size canvas = this->canvas();
  Node& root = layout();
  if (canvas.height < kLowestScreen) {  // its origin, or its middle, in the middle of the stage
    root.setPosition({(stage.width - canvas.width) / 2, (stage.height - canvas.height) / 2});
    root.setScale(1);
    return;
  }
  const float scale = stage.height / canvas.height;
  root.setPosition({});
  root.setScale(scale);
  root.setSize({stage.width / scale, canvas.height});
  root.layOut();

  // What isn't pinned stays with the middle, where the backgrounds are.
  const float shift = (root.size().width - canvas.width) / 2;
  for (const auto& child : root.children()) {
    const auto& rules = child->rules();
    if (rules && rules->x.pin == LayoutRules::Pin::None && !rules->x.percentPosition &&
        !rules->x.percentSize) {
      child->setPosition({rules->position.x + shift, child->position().y});
    }
  }

  // Longer and higher screens than the stage are filled by larger backgrounds.
  const Rect screen = display.screen();
  const float cover =
      std::max({1.f, screen.width / kBackground.width, screen.height / kBackground.height});
  for (const Background& background : backgrounds_)
    background.node->setScale(background.scale * cover);
}

BaseDialog::BaseDialog(std::string_view layout, const HandlerProvider& provider)
    : BaseView(layout, provider) {
  auto backdrop = std::make_unique<Panel>();
  backdrop->setName("backdrop");
  backdrop->setTouchable(true);
  backdrop->setZ(-2);
  backdrop_ = &add(std::move(backdrop));
  if (const BaseView* opener = views().top()) opener_ = opener->life();

  setAnchor({0.5f, 0.5f});
  growing_ = ticker().animate(0.15f, [this](float t) {
    setScale(0.85f + 0.15f * easeOutBack(t));
    setOpacity(uint8_t(255 * t));
  });
}

BaseDialog::~BaseDialog() {
  if (dimming_ == this) dimming_ = nullptr;
}

void BaseDialog::setTop(bool top) {
  if (top)
    dimming_ = this;
  else if (dimming_ == this)
    dimming_ = nullptr;
  changed();
}

// Of several dialogs only the topmost dims what is behind it. Its veil doesn't fade in where
// another one was: what lies below both would flash.
void BaseDialog::draw(Canvas& canvas, const Transform& parent, Color tint) {
  constexpr int kVeil = 160;
  if (dimming_ == this) {
    const int shown = isDarkBefore_ ? 255 : opacity();
    canvas.fill(Display::get().screen(), parent, Color{0, 0, 0, uint8_t(kVeil * shown / 255)});
  }
  BaseView::draw(canvas, parent, tint);
}

std::function<void()> BaseDialog::forOpener(std::function<void()> action) const {
  return [opener = opener_, action = std::move(action)] {
    if (opener.lock()) action();
  };
}

void BaseDialog::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  setPosition({size().width / 2, size().height / 2});
  // Larger than the screen, which it covers while the dialog still grows.
  backdrop_->setPosition({screen.x - screen.width / 4, screen.y - screen.height / 4});
  backdrop_->setSize({screen.width * 1.5f, screen.height * 1.5f});
  if (frame_) fitFrame();
  if (close_) {
    const Rect box = contentBox();
    close_->setPosition({box.x + box.width + 7, box.y + box.height + 16});
  }
}

float BaseDialog::messageDepth() const {
  constexpr float kHighest = 34;
  const Node* title = front_ ? front_->lookFor("title_bg") : nullptr;
  if (!title) return kHighest;
  const Vec2 middle = (toScreen().inverse())(
      title->toScreen()(Vec2{title->size().width / 2, title->size().height / 2}));
  // Above the title if there is room, else between it and the content.
  constexpr float kMessage = 36;
  const float depth = Display::get().above() + size().height - middle.y;
  const float half = title->size().height / 2, room = depth - half;
  return room < kMessage ? depth + half + kMessage / 2 : std::min(room / 2, kHighest);
}

Rect BaseDialog::contentBox() const {
  std::optional<Rect> box;
  surround(layout(), box);
  if (!box) return {};
  const Transform inside = toScreen().inverse();
  const Vec2 low = inside({box->x, box->y});
  const Vec2 high = inside({box->x + box->width, box->y + box->height});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void BaseDialog::fitFrame() {
  const Rect all = frame_->surround(contentBox());
  // Into the middle of the stage, smaller if it must be.
  const float scale = std::min({1.f, size().width / all.width, size().height / all.height});
  const Vec2 middle{size().width / 2, size().height / 2};
  const Vec2 center{all.x + all.width / 2, all.y + all.height / 2};
  frame_->setPosition({});
  front_->setPosition({});
  frame_->setScale(1);
  front_->setScale(1);
  for (Node* part : {static_cast<Node*>(frame_), front_, &layout()}) {
    part->setPosition(middle + (part->position() - center) * scale);
    part->setScale(part->scale() * scale);
  }
}

void BaseDialog::useFrame(int style, std::string_view title) {
  auto frame = std::make_unique<DialogBaseStyle>(style, title, [this] { back(); });
  frame->setZ(-1);
  front_ = &add(frame->takeFront());
  frame_ = &add(std::move(frame));
}

void BaseDialog::useMaterial(Material material) {
  material_ = material;
  setMaterial(*this, material);
}

void BaseDialog::useCloseControl() {
  auto close = std::make_unique<Button>();
  close->setName("closeBtn");
  close->setPictures("Resources/common/button/guanbi01.png", "Resources/common/button/guanbi02.png",
                     "");
  close->setSize({128, 90});
  close->setAnchor({1, 1});
  close->setScale(0.75f);
  close->onClick([this] { back(); });
  close_ = &add(std::move(close));
}

void BaseDialog::useCloseControl(std::string_view area) {
  auto& place = find<ImageView>(area);
  place.onClick([this] { back(); });
  auto& cross = place.make<Sprite>("Resources/common/button/guanbi01.png");
  const Size room = place.size();
  const float scale = std::min(0.75f, room.height / cross.size().height);
  cross.setScale(scale);
  const float inset = scale * cross.size().height / 2;
  cross.setPosition({room.width - inset, room.height - inset});
}

void BaseDialog::closeAnywhere() {
  std::vector<Node*> parts{this};
  for (size_t i = 0; i < parts.size(); ++i) {
    auto* widget = dynamic_cast<Widget*>(parts[i]);
    if (widget && widget->touchable() && !widget->hasClick()) widget->onClick([this] { back(); });
    for (const auto& child : parts[i]->children()) parts.push_back(child.get());
  }
}

void BaseDialog::stayUntilSeen() {
  constexpr float kGlance = 0.5f;  // seconds
  unseen_ = ticker().after(kGlance, [this] { unseen_.end(); });
}

void BaseDialog::closeOutside() {
  backdrop_->onTouch([this](const Touch& touch) {
    if (touch.phase != Touch::Phase::Ended) return;
    // The face of many a dialog lets touches through.
    const Transform inside = toScreen().inverse();
    const auto beside = [&](Vec2 point) { return !contentBox().contains(inside(point)); };
    if (beside(touch.position) && beside(touch.start)) back();
  });
}
