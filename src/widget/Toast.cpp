#include "widget/Toast.h"

#include <algorithm>

#include "engine/Display.h"
#include "engine/Fonts.h"
#include "engine/Log.h"
#include "engine/Ticker.h"
#include "utils/NumberText.h"
#include "utils/VxPlaySound.h"
#include "view/BaseItem.h"
#include "widget/Attribute.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kBarWidth = 700;  // room for a line within the bar
constexpr float kSize = 0.75f;    // a title's height
constexpr float kHeight = 36;     // of its bar: as much as there is between a title and the content
constexpr float kStay = 1.6f;     // seconds at least
constexpr float kRead = 0.14f;    // seconds for each letter of a message
constexpr float kLongestWait = 20;  // more than all before it take
constexpr float kMoment = 0.1f;     // what comes within it has come together
constexpr const char* kPower = "战力 ";
constexpr Color kGained{120, 230, 90};
constexpr size_t kTogether = 4;  // with more toasts, the oldest leaves at once
constexpr size_t kGainsInLine = 3;

std::string times(int64_t amount) {
  return "x " + shortNumber(amount);
}

void showIcon(Sprite& icon, std::string_view picture) {
  icon.setPicture(picture);
  // Of whatever size it is, it fits into the bar; a word is wider.
  constexpr float kRoom = kHeight / kSize;
  const Size size = icon.size();
  icon.setScale(
      std::min(kRoom / std::max(size.height, 1.f), 1.6f * kRoom / std::max(size.width, 1.f)));
}

float widthOf(const Node& node) {
  return node.size().width * node.scale().x;
}

bool othersWait();
void takeTurns();

class Toast : public BaseItem {
 public:
  // Further gains of the same are added to what it tells.
  Toast(std::string_view layout, std::string about) : BaseItem(layout), about_(std::move(about)) {
    setName("toast");
    new_ = ticker().every(kMoment, [this] { new_.end(); });
    constexpr const char* kBar = "Resources/common/img/tip_detail.png";
    auto* designed = dynamic_cast<Sprite*>(lookFor("bg"));
    Sprite& bar = designed ? *designed : make<Sprite>(kBar);
    bar_ = &bar;
    bar.setZ(-1);
    bar.setScale({1, kHeight / kSize / bar.size().height});
    // Twice as dark, or what is below would shine through.
    bar.make<Sprite>(kBar).setPosition({bar.size().width / 2, bar.size().height / 2});
  }
  const std::string& about() const { return about_; }
  void add(int64_t amount) {
    isSum_ = amount_ != 0;
    amount_ += amount;
  }
  int64_t amount() const { return amount_; }
  // "+500", or "共+1000" for several gains, which would read as the last one alone.
  std::string gained() const { return (isSum_ ? "共+" : "+") + shortNumber(amount_); }

  Text& line(std::string_view name, std::string_view text) {
    Text& node = layout().find<Text>(name);
    node.setText(text);
    return node;
  }
  // The bar fades at its ends: a tab would shine through a long line.
  void cover(const Text& line) {
    constexpr float kFading = 260;
    const float width = std::max(1.f, (line.size().width + kFading) / bar_->size().width);
    bar_->setScale({width, bar_->scale().y});
  }
  void icon(std::string_view picture) { showIcon(layout().find<Sprite>("icon"), picture); }
  void setCritical(bool critical) {
    critical_ = critical;
    layout().find("crit").setVisible(critical);
    layout().find("crit").setScale(0.6f);  // little higher than the bar
  }
  bool isCritical() const { return critical_; }
  // Sets the parts of the line one after the other, with its middle in the middle of the bar.
  void setInRow(std::initializer_list<std::string_view> names) {
    std::vector<Node*> nodes;
    for (const auto name : names) nodes.push_back(&layout().find(name));
    setInRow(nodes);
  }
  static void setInRow(const std::vector<Node*>& nodes) {
    constexpr float kGap = 10;
    float width = -kGap;
    for (const Node* node : nodes) width += widthOf(*node) + kGap;
    float x = -width / 2;
    for (Node* node : nodes) {
      node->setPosition({x + node->anchor().x * widthOf(*node), node->position().y});
      x += widthOf(*node) + kGap;
    }
  }

  // Until those before it have been read.
  void wait() {
    setVisible(false);
    waiting_ = ticker().after(kLongestWait, [] {});  // scripts wait as well
  }
  void appear() {
    waiting_.end();
    setVisible(true);
    place();
    resized_ = Display::get().resized.listen([this] { place(); });
    topChanged_ = views().onTopChange([this] { place(); });
    fading_ = ticker().animate(0.12f, [this](float t) {
      setOpacity(uint8_t(255 * t));
      setScale(kSize * (0.8f + 0.2f * easeOutBack(t)));
    });
    seen_ = ticker().every(0.3f, [this] {
      seen_.end();
      // It belongs to the screen on which it was read.
      topChanged_ = views().onTopChange([this] {
        if (!isLeaving()) leave();
      });
    });
    turn_ = ticker().every(stay_ / 2, [this] {
      turn_.end();
      if (othersWait()) leave();
    });
    stay();
  }
  void stay() {
    if (waiting_) return;
    // Not a one-time call, which a script would wait for.
    staying_ = ticker().every(stay_, [this] { leave(); });
  }
  void giveTimeToRead(std::string_view message) {
    stay_ = std::max(kStay, kRead * float(letters(message).size()));
  }
  bool isWaiting() const { return bool(waiting_); }
  bool hadItsTurn() const { return !waiting_ && !turn_; }
  bool isLeaving() const { return !waiting_ && !staying_; }
  bool isNew() const { return bool(new_); }
  void leave() {
    staying_.end();
    turn_.end();
    fading_ = ticker().animate(
        othersWait() ? 0.1f : 0.25f, [this](float t) { setOpacity(uint8_t(255 * (1 - t))); },
        [this] {
          remove();
          takeTurns();
        });
  }

 private:
  float height() const {
    const BaseView* top = views().top();
    const float depth = top ? top->messageDepth() : 0;
    Display& display = Display::get();
    return display.stage().size().height + display.above() - depth;
  }
  void place() { setPosition({Display::get().stage().size().width / 2, height()}); }

  Sprite* bar_;
  float stay_ = kStay;
  std::string about_;
  int64_t amount_ = 0;
  bool isSum_ = false, critical_ = false;
  Subscription new_, waiting_, turn_, fading_, staying_, resized_, seen_, topChanged_;
};

std::vector<Toast*> openToasts() {
  std::vector<Toast*> all;
  for (const auto& node : views().notices().children()) {
    if (auto* toast = dynamic_cast<Toast*>(node.get())) all.push_back(toast);
  }
  return all;
}

bool othersWait() {
  return std::ranges::any_of(openToasts(), &Toast::isWaiting);
}

// There is room for one line between a title and the content: others wait for it.
void takeTurns() {
  const auto open = openToasts();
  if (!open.empty() && std::ranges::all_of(open, &Toast::isWaiting)) open.front()->appear();
}

// "获得 [icon] x 1000". Gains that come together share a line, or they would cover a list's rows.
class GainToast : public Toast {
 public:
  explicit GainToast(bool critical) : Toast("view/common/Toast2", "") { setCritical(critical); }
  bool hasRoom(bool critical) const {
    return !critical && !isCritical() && gains_.size() < kGainsInLine;
  }
  // Whether it tells of that picture already, so that the amount was added.
  bool addTo(std::string_view picture, int64_t amount, bool critical) {
    if (critical != isCritical()) return false;
    for (Gain& gain : gains_) {
      if (gain.picture != picture) continue;
      gain.amount += amount;
      layout().find<Text>("tipLabel").setText("共获得");
      show(gain);
      return true;
    }
    return false;
  }
  void addGain(std::string_view picture, int64_t amount) {
    Node* icon = &layout().find("icon");
    Node* number = &layout().find("num");
    if (!gains_.empty()) {
      const LayoutResult other = createLayout("view/common/Toast2");
      icon = &layout().add(other.root->find("icon").detach());
      number = &layout().add(other.root->find("num").detach());
    }
    showIcon(dynamic_cast<Sprite&>(*icon), picture);
    gains_.push_back({std::string(picture), amount, icon, dynamic_cast<Text*>(number)});
    show(gains_.back());
  }

 private:
  struct Gain {
    std::string picture;
    int64_t amount;
    Node* icon;
    Text* number;
  };
  void show(const Gain& gain) {
    gain.number->setText(times(gain.amount));
    if (gains_.size() == 1) return;  // as designed
    std::vector<Node*> row{&layout().find("tipLabel")};
    for (const Gain& each : gains_) row.insert(row.end(), {each.icon, each.number});
    setInRow(row);
  }

  std::vector<Gain> gains_;
};

class BonusToast : public Toast {
 public:
  BonusToast(AttributeType type, int64_t gain) : Toast("widget/Toast", "") {
    constexpr float kLabelEnds = 60;
    layout().make<Attribute>(type, true).setPosition({kLabelEnds, 0});
    Text& amount = line("Text_title", "+" + amountText(type, gain));
    amount.setTextColor(kGained);
    amount.setAnchor({0, 0.5f});
    amount.setPosition({kLabelEnds + 10, 0});
  }
};

class NewTankToast : public Toast {
 public:
  explicit NewTankToast(std::string_view names) : Toast("view/achievement/PicAddTips", "") {
    constexpr float kLarger = 1.25f;  // its letters are smaller than those of the others
    layout().setScale(kLarger);
    line("Name", names).setMaxWidth(kBarWidth / kLarger - 144);
    setInRow({"icon", "Name"});
  }
};

class PowerToast : public Toast {
 public:
  explicit PowerToast(int64_t before)
      : Toast("view/common/Toast3", "power"), before_(before), now_(before) {
    setName("powerToast");
    setCritical(false);
    find<Text>("text").setMaxWidth(kBarWidth);
  }
  void countTo(int64_t power) {
    counting_ = ticker().animate(0.7f, [this, from = now_, power](float t) {
      now_ = t < 1 ? from + int64_t(double(power - from) * easeOut(t)) : power;
      show();
    });
  }
  // What has raised the power shares its line: a message, or points.
  bool addCause(std::string_view cause, int64_t points) {
    if (!cause_.empty() && cause_ != cause) return false;
    cause_ = cause;
    if (points != 0) add(points);
    giveTimeToRead(cause_ + kPower);
    show();
    return true;
  }

 private:
  void show() {
    std::vector<Text::Run> runs;
    if (!cause_.empty())
      runs.push_back({cause_ + (amount() == 0 ? "" : " " + gained()) + "  ", {}});
    runs.push_back({kPower + shortNumber(now_) + "  ", {}});
    runs.push_back({"+" + shortNumber(now_ - before_), kGained});
    find<Text>("text").setRuns(std::move(runs));
    cover(find<Text>("text"));
  }

  std::string cause_;
  int64_t before_, now_;
  Subscription counting_;
};

Toast& show(std::unique_ptr<Toast> toast) {
  const auto others = openToasts();
  Toast& shown = views().notices().add(std::move(toast));
  shown.wait();
  if (others.size() >= kTogether) others.front()->remove();
  for (Toast* other : others) {
    if (other->hadItsTurn() && !other->isLeaving()) other->leave();
  }
  takeTurns();
  return shown;
}

// The open toast about the same, which stays for longer, or null.
Toast* openToast(std::string_view about) {
  for (const auto& node : views().notices().children()) {
    auto* open = dynamic_cast<Toast*>(node.get());
    if (!open || open->isLeaving() || open->about() != about) continue;
    open->stay();
    return open;
  }
  return nullptr;
}

}  // namespace

void toast(std::string_view message) {
  if (message.empty()) return warn("an empty message");
  if (openToast(message)) return;  // repeated taps on a closed entry
  auto toast = std::make_unique<Toast>("widget/Toast", std::string(message));
  Text& line = toast->line("Text_title", message);
  line.setMaxWidth(kBarWidth);
  toast->cover(line);
  toast->giveTimeToRead(message);
  show(std::move(toast));
}

void toastGain(std::string_view picture, int64_t amount, bool critical) {
  playSound(SoundType::Coin);
  GainToast* withRoom = nullptr;
  for (const auto& node : views().notices().children()) {
    auto* open = dynamic_cast<GainToast*>(node.get());
    if (!open || open->isLeaving()) continue;
    if (open->addTo(picture, amount, critical)) return open->stay();
    if (open->hasRoom(critical)) withRoom = open;
  }
  if (withRoom) {
    withRoom->addGain(picture, amount);
    return withRoom->stay();
  }
  auto toast = std::make_unique<GainToast>(critical);
  toast->addGain(picture, amount);
  show(std::move(toast));
}

void toastPoints(std::string_view name, int64_t points, bool critical) {
  auto* power = dynamic_cast<PowerToast*>(openToast("power"));
  if (power && !critical && power->addCause(name, points)) return;
  const std::string about = std::string(name) + (critical ? "!" : "");
  Toast* toast = openToast(about);
  if (!toast) {
    toast = &show(std::make_unique<Toast>("view/common/Toast3", about));
    toast->setCritical(critical);
  }
  toast->add(points);
  // A long line ends where the mark begins.
  toast->line("text", std::string(name) + " " + toast->gained())
      .setMaxWidth(critical ? 284 : kBarWidth);
}

void toastReputation(int64_t amount) {
  auto toast = std::make_unique<Toast>("view/common/Toast4", "");
  playSound(SoundType::Coin);
  toast->line("text", shortNumber(amount));
  toast->setInRow({"text_0", "text", "text_0_0"});
  // In the gap between the two letters and the sign.
  toast->find("crit").setScale(0.5f);
  toast->find("crit").setPosition({toast->find("text_0").position().x + 18, 2});
  show(std::move(toast));
}

void toastMedals(int64_t exploits, std::string_view picture, int64_t amount) {
  auto toast = std::make_unique<Toast>("view/common/Toast5", "");
  playSound(SoundType::Coin);
  toast->line("s_num", times(exploits));
  toast->icon(picture);
  toast->line("num", times(amount));
  toast->setInRow({"text", "Sprite_13", "s_num", "icon", "num"});
  show(std::move(toast));
}

void toastBonus(AttributeType type, int64_t gain) {
  show(std::make_unique<BonusToast>(type, gain));
}

void toastNewTank(std::string_view names) {
  show(std::make_unique<NewTankToast>(names));
}

void toastPower(int64_t before, int64_t now) {
  auto* power = dynamic_cast<PowerToast*>(openToast("power"));
  std::unique_ptr<PowerToast> fresh;
  if (!power) {
    fresh = std::make_unique<PowerToast>(before);
    power = fresh.get();
  }
  std::vector<Toast*> told;
  for (Toast* other : openToasts()) {
    if (other == power || !other->isNew() || other->about().empty() || other->isCritical())
      continue;
    if (power->addCause(other->about(), other->amount())) told.push_back(other);
  }
  for (Toast* other : told) other->remove();
  power->countTo(now);
  if (fresh) show(std::move(fresh));
  takeTurns();
}

bool toastsShow() {
  const auto& notices = views().notices().children();
  return std::any_of(notices.begin(), notices.end(), [](const auto& node) {
    return dynamic_cast<const Toast*>(node.get()) != nullptr;
  });
}
