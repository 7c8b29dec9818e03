#include "engine/Node.h"

#include <algorithm>
#include <numbers>

#include "engine/Canvas.h"

namespace {

std::vector<std::unique_ptr<Node>>& removed() {
  static std::vector<std::unique_ptr<Node>> nodes;
  return nodes;
}

// Breadth first, so that the nearest node of a name is found.
Node* nearest(Node& from, std::string_view name) {
  std::vector<Node*> level{&from};
  while (!level.empty()) {
    std::vector<Node*> next;
    for (Node* node : level) {
      for (const auto& child : node->children()) {
        if (child->name() == name) return child.get();
        next.push_back(child.get());
      }
    }
    level.swap(next);
  }
  return nullptr;
}

// Place and size along one axis.
struct Extent {
  float position, size;
};

Extent place(const LayoutRules::Axis& rule, Extent design, float designParent, Extent now,
             float anchor, float parent) {
  const float near = design.position - anchor * design.size;
  const float far = designParent - near - design.size;
  if (rule.stretch) return {near + anchor * (parent - near - far), parent - near - far};

  const float grown = designParent > 0 ? parent / designParent : 1;
  // A node that got another size since keeps its anchor in place, not its edge.
  const float size = rule.percentSize ? design.size * grown : design.size;
  Extent placed{now.position, rule.percentSize ? size : now.size};
  using Pin = LayoutRules::Pin;
  switch (rule.pin) {
    case Pin::Near:
      placed.position = near + anchor * size;
      break;
    case Pin::Far:
      placed.position = parent - far - (1 - anchor) * size;
      break;
    case Pin::Center:
      placed.position = design.position * grown;
      break;
    case Pin::None:
      if (rule.percentPosition) placed.position = design.position * grown;
  }
  return placed;
}

}  // namespace

Node::~Node() = default;

void Node::adopt(std::unique_ptr<Node> child) {
  child->parent_ = this;
  // Behind all siblings of the same or a lower z.
  const auto place =
      std::upper_bound(children_.begin(), children_.end(), child->z_,
                       [](int z, const std::unique_ptr<Node>& other) { return z < other->z_; });
  children_.insert(place, std::move(child));
  changed();
}

std::unique_ptr<Node> Node::detach() {
  if (!parent_) return nullptr;
  auto& siblings = parent_->children_;
  const auto self = std::find_if(siblings.begin(), siblings.end(),
                                 [this](const auto& node) { return node.get() == this; });
  auto owned = std::move(*self);
  siblings.erase(self);
  parent_ = nullptr;
  changed();
  return owned;
}

void Node::remove() {
  if (auto owned = detach()) removed().push_back(std::move(owned));
}

void Node::removeChildren() {
  while (!children_.empty()) children_.back()->remove();
}

void Node::clearRemoved() {
  while (!removed().empty()) {  // a destructor may remove others
    const auto nodes = std::exchange(removed(), {});
  }
}

void Node::setZ(int z) {
  if (z == z_) return;
  z_ = z;
  if (Node* parent = parent_) parent->adopt(detach());
}

Node* Node::lookFor(std::string_view path) {
  Node* node = this;
  while (node && !path.empty()) {
    const size_t slash = std::min(path.find('/'), path.size());
    node = nearest(*node, path.substr(0, slash));
    path.remove_prefix(std::min(slash + 1, path.size()));
  }
  return node == this ? nullptr : node;
}

void Node::throwNotFound(std::string_view path, bool otherKind) const {
  throw LayoutError(this->path() + " has no node \"" + std::string(path) + "\"" +
                    (otherKind ? " of that kind" : ""));
}

std::string Node::path() const {
  return parent_ ? parent_->path() + "/" + name_ : name_;
}

bool Node::shown() const {
  return visible_ && (!parent_ || parent_->shown());
}

bool Node::standsIn(const Node& tree) const {
  return visible_ && (this == &tree || (parent_ && parent_->standsIn(tree)));
}

Transform Node::toParent() const {
  Transform t{scale_.x, 0, 0, scale_.y, 0, 0};
  if (skew_.x != 0 || skew_.y != 0) {
    constexpr float radians = std::numbers::pi_v<float> / 180;
    t.a = scale_.x * std::cos(skew_.y * radians);
    t.b = -scale_.x * std::sin(skew_.y * radians);
    t.c = scale_.y * std::sin(skew_.x * radians);
    t.d = scale_.y * std::cos(skew_.x * radians);
  }
  const Vec2 anchor = t({anchor_.x * size_.width, anchor_.y * size_.height});
  t.tx = position_.x - anchor.x;
  t.ty = position_.y - anchor.y;
  return t;
}

Transform Node::toScreen() const {
  return parent_ ? parent_->toScreen() * toParent() : toParent();
}

Rect Node::bounds() const {
  const Transform t = toScreen();
  const Vec2 corners[] = {t({0, 0}), t({size_.width, 0}), t({0, size_.height}),
                          t({size_.width, size_.height})};
  Vec2 low = corners[0], high = corners[0];
  for (const Vec2 corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Node::place(Size parent) {
  if (!rules_) return;
  const LayoutRules& rules = *rules_;
  const Extent x = ::place(rules.x, {rules.position.x, rules.size.width}, rules.parent.width,
                           {position_.x, size_.width}, anchor_.x, parent.width);
  const Extent y = ::place(rules.y, {rules.position.y, rules.size.height}, rules.parent.height,
                           {position_.y, size_.height}, anchor_.y, parent.height);
  if (const Size size{x.size, y.size}; size != size_) setSize(size);
  setPosition({x.position, y.position});
}

void Node::layOut() {
  for (const auto& child : children_) {
    child->place(size_);
    child->layOut();
  }
}

void Node::keep(Subscription subscription) {
  kept_.push_back(std::move(subscription));
}

void Node::draw(Canvas& canvas, const Transform& parent, Color tint) {
  if (!visible_ || color_.a == 0) return;
  const Transform self = parent * toParent();
  const Color own = tint * color_;
  drawSelf(canvas, self, own);
  if (children_.empty()) return;
  const bool clip = clips();
  if (clip && !canvas.pushClip(self, size_)) return;
  for (const auto& child : children_) child->draw(canvas, self, own);
  if (clip) canvas.popClip();
}
