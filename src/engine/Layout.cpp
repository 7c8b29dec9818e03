#include "engine/Layout.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <initializer_list>
#include <iterator>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "engine/Pictures.h"
#include "engine/ScrollView.h"
#include "engine/TextField.h"

namespace {

using Element = pugi::xml_node;

constexpr const char* kExtension = ".xml";

std::filesystem::path folder = "res/csd";
std::function<std::string(std::string_view)> completeText;

// A parsed design. It is kept, so that a list of a hundred rows parses once.
struct Design {
  std::string path, source;
  pugi::xml_document document;

  [[noreturn]] void fail(ptrdiff_t offset, const std::string& what) const {
    const auto end = source.begin() + std::clamp<ptrdiff_t>(offset, 0, ptrdiff_t(source.size()));
    const auto line = 1 + std::count(source.begin(), end, '\n');
    throw LayoutError(path + kExtension + ":" + std::to_string(line) + ": " + what);
  }
  [[noreturn]] void fail(Element element, const std::string& what) const {
    fail(element.offset_debug(), what);
  }
};

// Which attributes each element takes, beside those that all take.
const std::set<std::string_view> kCommon{"name",    "pos",     "anchor",  "size",        "z",
                                         "tag",     "visible", "scale",   "rotation",    "skew",
                                         "opacity", "color",   "flip",    "touch",       "tracks",
                                         "pinX",    "pinY",    "percent", "percentSize", "stretch"};
const std::map<std::string_view, std::set<std::string_view>> kElements{
    {"Node", {}},
    {"Nested", {"src"}},
    {"Sprite", {"picture"}},
    {"Image", {"picture", "slice"}},
    {"Button",
     {"picture", "pressed", "disabled", "slice", "text", "font", "fontSize", "textColor",
      "handler"}},
    {"Panel", {"fill", "picture", "slice", "clip"}},
    {"Scroll", {"fill", "picture", "slice", "clip", "inner", "direction", "bounce"}},
    {"Bar", {"picture", "value"}},
    {"Text", {"text", "font", "fontSize", "align", "valign", "shadow", "outline"}},
    {"Field", {"placeholder", "font", "fontSize", "maxLength", "password"}},
};

void check(const Design& design, Element parent) {
  std::set<std::string_view> names;
  for (const Element element : parent.children()) {
    if (element.type() != pugi::node_element) continue;
    const auto kind = kElements.find(element.name());
    if (kind == kElements.end())
      design.fail(element, "unknown element " + std::string(element.name()));
    for (const auto attribute : element.attributes()) {
      if (!kCommon.contains(attribute.name()) && !kind->second.contains(attribute.name())) {
        design.fail(element, "unknown attribute " + std::string(attribute.name()));
      }
    }
    const std::string_view name = element.attribute("name").value();
    if (name.empty()) design.fail(element, "a node without a name");
    if (!names.insert(name).second)
      design.fail(element, "a second \"" + std::string(name) + "\" among its siblings");
    check(design, element);
  }
}

const Design& designOf(std::string_view path) {
  static std::map<std::string, Design, std::less<>> designs;
  if (const auto known = designs.find(path); known != designs.end()) return known->second;
  const auto file = folder / (std::string(path) + kExtension);
  std::ifstream in(file, std::ios::binary);
  if (!in) throw LayoutError("no layout " + file.string());
  Design design;
  design.path = path;
  design.source.assign(std::istreambuf_iterator<char>(in), {});
  const auto result = design.document.load_buffer(design.source.data(), design.source.size());
  if (!result) design.fail(result.offset, result.description());
  const Element root = design.document.document_element();
  if (std::string_view(root.name()) != "Layout") design.fail(root, "the root must be a Layout");
  check(design, root);
  return designs.emplace(design.path, std::move(design)).first->second;
}

// Builds the nodes of one design.
class Builder {
 public:
  Builder(const Design& design, const HandlerProvider& provider)
      : design_(design), provider_(provider) {}

  LayoutResult build() {
    const Element layout = design_.document.document_element();
    LayoutResult result;
    result.canvas = size(layout, "canvas", {});
    const char* shape = layout.attribute("canvas") ? "Layer" : "Node";
    result.root = std::make_unique<Node>(layout.attribute("name").as_string(shape));
    timeline_ = std::make_shared<Timeline>();
    children(layout, *result.root, result.canvas);
    result.animation = std::move(timeline_);
    return result;
  }

 private:
  void children(Element element, Node& parent, Size designed) {
    for (const Element child : element.children()) {
      if (child.type() == pugi::node_element) make(child, parent, designed);
    }
  }

  void make(Element element, Node& parent, Size designed) {
    const std::string_view kind = element.name();
    std::unique_ptr<Node> node = kind == "Node"     ? std::make_unique<Node>()
                                 : kind == "Nested" ? nested(element)
                                 : kind == "Sprite" ? sprite(element)
                                 : kind == "Image"  ? image(element)
                                 : kind == "Button" ? button(element)
                                 : kind == "Panel"  ? panel<Panel>(element)
                                 : kind == "Scroll" ? scroll(element)
                                 : kind == "Bar"    ? bar(element)
                                 : kind == "Text"   ? text(element)
                                                    : field(element);
    common(element, *node);
    if (auto* pressed = dynamic_cast<Button*>(node.get())) bind(element, *pressed);
    node->setRules(rules(element, *node, designed));
    tracks(element, *node);
    Node& added = parent.content().add(std::move(node));
    if (added.animation()) added.animation()->play();

    const bool point = kind == "Node" || kind == "Nested";  // its children were laid out around it
    children(element, added, point ? Size{} : added.content().size());
  }

  void common(Element element, Node& node) {
    node.setName(element.attribute("name").value());
    node.setZ(int(number(element, "z", 0)));
    node.setTag(int(number(element, "tag", 0)));
    node.setVisible(flag(element, "visible", true));
    if (element.attribute("anchor")) node.setAnchor(point(element, "anchor"));
    node.setPosition(point(element, "pos"));
    if (const auto scale = numbers<2>(element, "scale"); scale.count) {
      node.setScale({scale.value[0], scale.count == 2 ? scale.value[1] : scale.value[0]});
    }
    node.setRotation(number(element, "rotation", 0));
    if (element.attribute("skew")) node.setSkew(point(element, "skew"));
    node.setOpacity(uint8_t(number(element, "opacity", 255)));
    if (element.attribute("color") && !dynamic_cast<Text*>(&node) &&
        !dynamic_cast<TextField*>(&node)) {
      node.setColor(color(element, "color", {}));
    }
    if (auto* widget = dynamic_cast<Widget*>(&node)) {
      widget->setTouchable(flag(element, "touch", widget->touchable()));
    }
    if (const std::string_view flip = element.attribute("flip").value(); !flip.empty()) {
      const bool x = flip.find('x') != flip.npos, y = flip.find('y') != flip.npos;
      if (auto* sprite = dynamic_cast<Sprite*>(&node)) sprite->setFlip(x, y);
      if (auto* image = dynamic_cast<ImageView*>(&node)) image->setFlip(x, y);
      if (auto* button = dynamic_cast<Button*>(&node)) button->setFlip(x, y);
    }
  }

  void bind(Element element, Button& button) {
    const char* handler = element.attribute("handler").value();
    if (!*handler || !provider_) return;
    const std::string file = design_.path.substr(design_.path.rfind('/') + 1) + kExtension;
    if (auto click = provider_(file, button, handler)) button.onClick(std::move(click));
  }

  std::optional<LayoutRules> rules(Element element, const Node& node, Size designed) {
    using Pin = LayoutRules::Pin;
    LayoutRules rules;
    rules.position = node.position();
    rules.size = node.size();
    rules.parent = designed;
    const auto axes = [&](const char* name, bool LayoutRules::Axis::*rule) {
      const std::string_view value = element.attribute(name).value();
      rules.x.*rule = value.find('x') != value.npos;
      rules.y.*rule = value.find('y') != value.npos;
    };
    rules.x.pin = choice(element, "pinX", Pin::None,
                         {{"left", Pin::Near}, {"right", Pin::Far}, {"center", Pin::Center}});
    rules.y.pin = choice(element, "pinY", Pin::None,
                         {{"bottom", Pin::Near}, {"top", Pin::Far}, {"center", Pin::Center}});
    axes("percent", &LayoutRules::Axis::percentPosition);
    axes("percentSize", &LayoutRules::Axis::percentSize);
    axes("stretch", &LayoutRules::Axis::stretch);
    return rules;
  }

  void tracks(Element element, Node& node) {
    const std::string_view names = element.attribute("tracks").value();
    const auto has = [&](std::string_view name) { return names.find(name) != names.npos; };
    if (has("position")) timeline_->add({&node, Timeline::Position{node.position()}});
    if (has("scale")) timeline_->add({&node, Timeline::Scale{node.scale()}});
    if (has("skew")) timeline_->add({&node, Timeline::Skew{node.skew()}});
    if (has("picture")) {
      timeline_->add({&node, Timeline::PictureName{
                                 pictures().get(element.attribute("picture").value()).path}});
    }
  }

  // The kinds

  std::unique_ptr<Node> nested(Element element) {
    LayoutResult inner = createLayout(element.attribute("src").value(), provider_);
    inner.root->setAnimation(std::move(inner.animation));
    return std::move(inner.root);
  }

  std::unique_ptr<Node> sprite(Element element) {
    auto node = std::make_unique<Sprite>(element.attribute("picture").value());
    if (element.attribute("size")) node->setSize(size(element, "size", {}));
    return node;
  }

  std::unique_ptr<Node> image(Element element) {
    auto node = std::make_unique<ImageView>();
    node->setPicture(element.attribute("picture").value());
    node->setSlice(slice(element));
    node->setSize(sizeOr(element, node->picture()));
    return node;
  }

  std::unique_ptr<Node> button(Element element) {
    auto node = std::make_unique<Button>();
    const std::string_view normal = element.attribute("picture").value();
    node->setPictures(normal, element.attribute("pressed").value(),
                      element.attribute("disabled").value());
    node->setSlice(slice(element));
    node->setSize(sizeOr(element, normal.empty() ? nullptr : &pictures().get(normal)));
    TextStyle title = style(element);
    title.color = color(element, "textColor", {});
    node->setTitleStyle(title);
    if (element.attribute("text")) node->setTitle(words(element));
    return node;
  }

  template <class N>
  std::unique_ptr<N> panel(Element element) {
    auto node = std::make_unique<N>();
    node->setSize(size(element, "size", {}));
    if (element.attribute("fill")) node->setFill(color(element, "fill", {}));
    node->setPicture(element.attribute("picture").value());
    node->setSlice(slice(element));
    node->setClipping(flag(element, "clip", node->clips()));
    return node;
  }

  std::unique_ptr<Node> scroll(Element element) {
    auto node = panel<ScrollView>(element);
    using Direction = ScrollView::Direction;
    node->setDirection(choice(element, "direction", Direction::Vertical,
                              {{"vertical", Direction::Vertical},
                               {"horizontal", Direction::Horizontal},
                               {"both", Direction::Both}}));
    node->setBounce(flag(element, "bounce", false));
    node->setInnerSize(size(element, "inner", node->size()));
    return node;
  }

  std::unique_ptr<Node> bar(Element element) {
    auto node = std::make_unique<LoadingBar>();
    const char* picture = element.attribute("picture").value();
    node->setPicture(picture);
    node->setSize(sizeOr(element, *picture ? &pictures().get(picture) : nullptr));
    node->setPercent(number(element, "value", 100));
    return node;
  }

  std::unique_ptr<Node> text(Element element) {
    auto node = std::make_unique<Text>();
    TextStyle look = style(element);
    look.color = color(element, "color", {});
    if (const auto offset = numbers<2>(element, "shadow", 1); offset.count) {
      look.shadow = {color(element, "shadow", {}), {offset.value[0], offset.value[1]}};
    }
    if (const auto width = numbers<1>(element, "outline", 1); width.count) {
      look.outline = {color(element, "outline", {}), int(width.value[0])};
    }
    node->setStyle(look);
    if (element.attribute("size")) node->setBox(size(element, "size", {}));
    node->setAlign(
        choice(element, "align", Align::Start,
               {{"left", Align::Start}, {"center", Align::Center}, {"right", Align::End}}),
        choice(element, "valign", Align::Start,
               {{"top", Align::Start}, {"center", Align::Center}, {"bottom", Align::End}}));
    node->setText(words(element));
    return node;
  }

  std::unique_ptr<Node> field(Element element) {
    auto node = std::make_unique<TextField>();
    node->setSize(size(element, "size", {}));
    TextStyle look = style(element);
    look.color = color(element, "color", {});
    node->setStyle(look);
    node->setPlaceholder(element.attribute("placeholder").value());
    node->setMaxLength(int(number(element, "maxLength", 0)));
    node->setPassword(flag(element, "password", false));
    return node;
  }

  // Values

  template <int N>
  struct Numbers {
    float value[N] = {};
    int count = 0;
  };
  // Up to N numbers, behind `skip` other words.
  template <int N>
  Numbers<N> numbers(Element element, const char* name, int skip = 0) {
    Numbers<N> result;
    std::string_view rest = element.attribute(name).value();
    while (!rest.empty()) {
      const size_t end = std::min(rest.find(' '), rest.size());
      const std::string_view word = rest.substr(0, end);
      rest.remove_prefix(std::min(end + 1, rest.size()));
      if (word.empty() || skip-- > 0) continue;
      if (result.count == N) design_.fail(element, "too many numbers in " + std::string(name));
      const auto read =
          std::from_chars(word.data(), word.data() + word.size(), result.value[result.count++]);
      if (read.ec != std::errc() || read.ptr != word.data() + word.size()) {
        design_.fail(element, "not a number in " + std::string(name));
      }
    }
    return result;
  }

  float number(Element element, const char* name, float otherwise) {
    const auto read = numbers<1>(element, name);
    return read.count ? read.value[0] : otherwise;
  }

  Vec2 point(Element element, const char* name) {
    const auto read = numbers<2>(element, name);
    if (read.count == 1) design_.fail(element, "two numbers are needed in " + std::string(name));
    return {read.value[0], read.value[1]};
  }

  Size size(Element element, const char* name, Size otherwise) {
    if (!element.attribute(name)) return otherwise;
    const Vec2 read = point(element, name);
    return {read.x, read.y};
  }

  Size sizeOr(Element element, const Picture* picture) {
    return size(element, "size", picture ? picture->size : Size{});
  }

  Slice slice(Element element) {
    const auto read = numbers<4>(element, "slice");
    if (read.count == 0) return {};
    if (read.count != 4) design_.fail(element, "four numbers are needed in slice");
    return Rect{read.value[0], read.value[1], read.value[2], read.value[3]};
  }

  template <class T>
  T choice(Element element, const char* name, T otherwise,
           std::initializer_list<std::pair<std::string_view, T>> choices) {
    const std::string_view value = element.attribute(name).value();
    if (value.empty()) return otherwise;
    for (const auto& [word, meaning] : choices) {
      if (word == value) return meaning;
    }
    design_.fail(element, name + (" can't be " + std::string(value)));
  }

  bool flag(Element element, const char* name, bool otherwise) {
    return choice(element, name, otherwise, {{"yes", true}, {"no", false}});
  }

  Color color(Element element, const char* name, Color otherwise) {
    std::string_view value = element.attribute(name).value();
    if (value.empty()) return otherwise;
    value = value.substr(0, value.find(' '));
    uint32_t bits = 0;
    const auto read = std::from_chars(value.data() + 1, value.data() + value.size(), bits, 16);
    const bool alpha = value.size() == 9;
    if (value[0] != '#' || read.ptr != value.data() + value.size() ||
        (!alpha && value.size() != 7)) {
      design_.fail(element, "not a colour in " + std::string(name));
    }
    if (!alpha) bits = bits << 8 | 0xFF;
    return {uint8_t(bits >> 24), uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits)};
  }

  std::string words(Element element) {
    const char* text = element.attribute("text").value();
    return completeText ? completeText(text) : text;
  }

  TextStyle style(Element element) {
    TextStyle style;
    style.size = number(element, "fontSize", 20);
    style.face = choice(element, "font", usualFace(style.size),
                        {{"black_body", FontFace::Bold}, {"black_body_2", FontFace::Regular}});
    return style;
  }

  const Design& design_;
  const HandlerProvider& provider_;
  std::shared_ptr<Timeline> timeline_;
};

}  // namespace

LayoutResult createLayout(std::string_view path, const HandlerProvider& provider) {
  return Builder(designOf(path), provider).build();
}

void setLayoutTexts(std::function<std::string(std::string_view text)> complete) {
  completeText = std::move(complete);
}

void setLayoutFolder(std::filesystem::path path) {
  folder = std::move(path);
}
const std::filesystem::path& layoutFolder() {
  return folder;
}
