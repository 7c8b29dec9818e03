#pragma once

#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Subscription.h"

class Canvas;
class Node;
class Timeline;

// How a node keeps its place when its parent's size differs from the design. Fractions and margins
// follow from the design's numbers, which are kept instead.
struct LayoutRules {
  enum class Pin : uint8_t { None, Near, Far, Center };  // near: left or bottom
  struct Axis {
    Pin pin = Pin::None;
    bool percentPosition = false, percentSize = false, stretch = false;
  };
  Axis x, y;
  Vec2 position;
  Size size, parent;
};

struct LayoutError : std::runtime_error {
  using runtime_error::runtime_error;
};

// A group of nodes, and the base of everything that is drawn.
class Node {
 public:
  explicit Node(std::string name = {}) : name_(std::move(name)) {}
  virtual ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  // The tree
  template <class N>
  N& add(std::unique_ptr<N> child) {
    N& node = *child;
    adopt(std::move(child));
    return node;
  }
  template <class N, class... Args>
  N& make(Args&&... args) {
    return add(std::make_unique<N>(std::forward<Args>(args)...));
  }
  std::unique_ptr<Node> detach();  // removes it from its parent and hands it to the caller
  void remove();                   // removes it from its parent; destroyed after the current frame
  void removeChildren();
  Node* parent() const { return parent_; }
  std::span<const std::unique_ptr<Node>> children() const { return children_; }
  // The parent for added rows: a scroll view has a container for them.
  virtual Node& content() { return *this; }

  // The node of that name nearest to this one, or null. A path names nodes from the outside in:
  // "Item2/name".
  Node* lookFor(std::string_view path);
  // The same, for a node that must be there and of that kind: throws LayoutError with its name.
  template <class N = Node>
  N& find(std::string_view path) {
    Node* node = lookFor(path);
    N* typed = dynamic_cast<N*>(node);
    if (!typed) throwNotFound(path, node != nullptr);
    return *typed;
  }

  const std::string& name() const { return name_; }
  void setName(std::string name) { name_ = std::move(name); }
  std::string path() const;  // names from the root, for error messages

  int tag() const { return tag_; }
  void setTag(int tag) { tag_ = tag; }
  int z() const { return z_; }
  void setZ(int z);
  bool visible() const { return visible_; }
  void setVisible(bool visible) { set(visible_, visible); }
  bool shown() const;                     // visible, and all its ancestors too
  bool standsIn(const Node& tree) const;  // shown, and `tree` itself or one of its descendants

  Vec2 position() const { return position_; }
  void setPosition(Vec2 position) { set(position_, position); }
  Vec2 anchor() const { return anchor_; }
  void setAnchor(Vec2 anchor) { set(anchor_, anchor); }
  Size size() const { return size_; }
  virtual void setSize(Size size) { set(size_, size); }
  Vec2 scale() const { return scale_; }
  void setScale(Vec2 scale) { set(scale_, scale); }
  void setScale(float scale) { set(scale_, Vec2{scale, scale}); }
  // Degrees, clockwise. x turns the vertical axis, y the horizontal one.
  Vec2 skew() const { return skew_; }
  void setSkew(Vec2 skew) { set(skew_, skew); }
  void setRotation(float degrees) { set(skew_, Vec2{degrees, degrees}); }
  uint8_t opacity() const { return color_.a; }
  void setOpacity(uint8_t opacity) { set(color_.a, opacity); }
  // Multiplied with the children's colours, like the opacity.
  Color color() const { return color_; }
  void setColor(Color color) { set(color_, Color{color.r, color.g, color.b, color_.a}); }
  // The look of what can't be used yet or any more, where no picture of its own shows it.
  void setDimmed(bool isDimmed) { setColor(isDimmed ? dimmed : Color{}); }
  static constexpr Color dimmed{120, 120, 120};

  Transform toParent() const;
  Transform toScreen() const;  // transform to the root's space
  Rect bounds() const;         // bounding box in the root's space

  // Layout rules
  void setRules(std::optional<LayoutRules> rules) { rules_ = rules; }
  const std::optional<LayoutRules>& rules() const { return rules_; }
  void layOut();  // applies the layout rules of all descendants to the current sizes

  // Animation of a nested layout
  void setAnimation(std::shared_ptr<Timeline> animation) { animation_ = std::move(animation); }
  Timeline* animation() const { return animation_.get(); }

  // Ends the subscription when the node is destroyed.
  void keep(Subscription subscription);

  virtual void draw(Canvas& canvas, const Transform& parent, Color tint);
  virtual bool clips() const { return false; }  // whether children are clipped to its box

  // Counts visible changes: a frame is drawn only if there was one.
  static uint64_t changes() { return changes_; }
  static void changed() { ++changes_; }

  // Destroys what was removed; called between frames.
  static void clearRemoved();

 protected:
  virtual void drawSelf(Canvas&, const Transform&, Color) {}
  template <class T>
  static void set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    changed();
  }

 private:
  void adopt(std::unique_ptr<Node> child);
  void place(Size parent);
  [[noreturn]] void throwNotFound(std::string_view path, bool otherKind) const;

  static inline uint64_t changes_ = 0;

  std::string name_;
  Node* parent_ = nullptr;
  std::vector<std::unique_ptr<Node>> children_;
  int tag_ = 0, z_ = 0;
  bool visible_ = true;
  Vec2 position_, anchor_, scale_{1, 1}, skew_;
  Size size_;
  Color color_;
  std::optional<LayoutRules> rules_;
  std::shared_ptr<Timeline> animation_;
  std::vector<Subscription> kept_;
};
