#include "module/chat/MainView.h"

#include <algorithm>

#include "engine/Touch.h"
#include "manager/Game.h"
#include "module/chat/InputNameDialog.h"
#include "module/chat/UserInfoDialog.h"
#include "rules/battle/FightRecord.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/common/EmptyNote.h"
#include "view/common/RedDot.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/InputBox.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Chat, [] { openView<ChatView>(); }};

constexpr Rect kLines{16, 122, 966, 434};
constexpr float kHead = 60, kGap = 8, kMargin = 14, kWatch = 150;

const char* wordOf(Channel channel) {
  return channel == Channel::World    ? "Resources/chat/shijie.png"
         : channel == Channel::Legion ? "Resources/chat/juntuan.png"
                                      : "Resources/chat/siliao.png";
}

// A line of the chat: its sender, time and text. Around its bottom left corner.
class Row : public Node {
 public:
  Row(const ChatLine& line, float width, const std::function<void()>& watch) {
    const bool own = line.from.id == user().commander().id;
    const bool toWatch = line.fight && mayWatch(line.time, user().now());
    auto& words = make<Text>();
    words.setName("text");
    words.setStyle(type::text());
    words.setBox(Size{width - kHead - 3 * kMargin, 0});
    showLine(words, line);
    const float height = std::max(kHead, words.size().height + 46);
    setSize({width, height});

    auto& face = make<ImageView>();
    face.setName("line_bg");
    face.setPicture(own ? "Resources/chat/own.png" : "Resources/chat/line.png");
    face.setSlice(Rect{20, 20, 60, 20});
    face.setAnchor({0, 0});
    face.setPosition({kHead + kGap, 0});
    face.setSize({width - kHead - kGap, height});
    face.setZ(-1);
    if (toWatch) {
      // As high as the row: the word alone is hard to hit.
      auto& play = make<Panel>();
      play.setName("watch");
      play.setSize({kWatch, height});
      play.setPosition({width - kWatch, 0});
      play.onClick(watch);
      if (own) face.onClick(watch);
      auto& word = play.make<Text>("点击观看", 20);
      word.setTextColor(ink::kGreen);
      word.setAnchor({1, 0.5f});
      word.setPosition({kWatch - kMargin, height - 18});
    }
    words.setAnchor({0, 1});
    words.setPosition({kHead + kGap + kMargin, height - 34});

    auto& head = make<ImageView>();
    head.setName("head");
    head.setPicture(headPicture(line.from.head));
    head.setSize({kHead, kHead});
    head.setAnchor({0, 1});
    head.setPosition({0, height});
    if (!own) {
      const auto meet = [card = line.from] { openView<UserInfoDialog>(card); };
      head.onClick(meet);
      face.onClick(meet);
    }

    std::string title = line.from.name + "  Lv." + std::to_string(line.from.level);
    if (line.channel == Channel::Private)
      title += own ? "  对 " + line.to.name + " 说" : "  对您说";
    auto& name = make<Text>(title, 20);
    name.setName("name");
    name.setTextColor(own ? ink::kGreen : ink::kGold);
    name.setAnchor({0, 0.5f});
    name.setPosition({kHead + kGap + kMargin, height - 18});
    auto& time = make<Text>(momentText(line.time, user().now()), 20);
    time.setName("time");
    time.setTextColor(ink::kQuiet);
    time.setAnchor({0, 0.5f});
    time.setPosition({name.position().x + name.size().width + 16, height - 18});
  }
};

}  // namespace

ChatView::ChatView(std::string partner)
    : BaseView(
          "view/chat/MainView",
          [this](std::string_view, Button&, std::string_view handler) -> std::function<void()> {
            if (handler == "onWorld") return [this] { choose(Channel::World); };
            if (handler == "onCorps") return [this] { choose(Channel::Legion); };
            if (handler == "onPrivate") return [this] { choosePrivate(); };
            if (handler == "onSend") return [this] { send(); };
            if (handler == "onBack") return [this] { close(); };
            return [this] {
              Node& list = find("Node_channel");
              list.setVisible(!list.visible());
            };
          }),
      lines_(find("Node_Container").make<ScrollView>()),
      input_(addInput(find("Sprite_12"), "请输入内容", int(longestLine))),
      changed_(model_->onChange([this] { showLines(); })),
      blocked_(user().onChange([this] { showLines(); })) {
  find("Button_5").setName("closeBtn");
  hangFromTop({"closeBtn"});
  lines_.setName("lines");
  lines_.setPosition({kLines.x, kLines.y});
  lines_.setSize({kLines.width, kLines.height});
  lines_.setBounce(true);
  auto& ground = find("Node_Container").make<Panel>();
  ground.setFill(Color{10, 12, 10, 205});
  ground.setPosition({2, 106});
  ground.setSize({994, 508});
  ground.setZ(-2);
  lines_.setZ(-1);
  // The words alone are hard to hit.
  float y = 0;
  for (const Channel channel : {Channel::World, Channel::Legion, Channel::Private}) {
    auto& area = find("Node_channel").make<Panel>();
    area.setPosition({0, y});
    area.setSize({131, 71});
    area.setZ(-1);
    area.onClick(
        [this, channel] { channel == Channel::Private ? choosePrivate() : choose(channel); });
    y += 71;
  }
  input_.onEnter([this] {
    send();
    if (views().top() == this) input_.focus();  // it may have asked to whom
  });
  model_->refresh();
  if (partner.empty())
    choose(Channel::World);
  else
    talkTo(partner);
}

// In the private channel already, the button asks for another partner.
void ChatView::choosePrivate() {
  const bool isThere = channel_ == Channel::Private;
  choose(Channel::Private);
  if (isThere || model_->partner().empty()) askPartner();
}

void ChatView::askPartner() {
  openView<InputNameDialog>(model_->partners(), [this](const std::string& name) { talkTo(name); });
}

void ChatView::choose(Channel channel) {
  channel_ = channel;
  find("Node_channel").setVisible(false);
  find<Sprite>("channel_name").setPicture(wordOf(channel));
  draft_.takeAlong(channel == Channel::Private ? "to " + model_->partner() : wordOf(channel));
  input_.setPlaceholder(channel == Channel::Private && !model_->partner().empty()
                            ? "对 " + model_->partner() + " 说"
                            : "请输入内容");
  showLines();
  lines_.scrollTo({0, lines_.innerSize().height});
}

void ChatView::talkTo(const std::string& partner) {
  model_->setPartner(partner);
  choose(Channel::Private);
}

// The newest at the bottom, where the view stays unless the player reads further up.
void ChatView::showLines() {
  if (touches().holds(lines_.content())) {  // made anew, they would lose the finger
    released_ = touches().released.listen([this] {
      const Subscription done = std::exchange(released_, {});  // holds what runs
      showLines();
    });
    return;
  }
  if (channel_ == Channel::Private) model_->markWhispersRead();
  const bool waits = model_->unreadWhisper();
  setRedDot(find("Button_3"), waits);
  setRedDot(find("Node_channel"), waits);  // beside its first entry, the private one
  const auto lines = model_->lines(channel_);
  const float below = lines_.innerSize().height - lines_.size().height - lines_.offset().y;
  lines_.content().removeChildren();
  float height = 0;
  std::vector<Row*> rows;
  for (const ChatLine* line : lines) {
    const auto watch = [this, fight = line->fight] { watching_ = watchFight(fight); };
    rows.push_back(&lines_.content().make<Row>(*line, kLines.width, watch));
    rows.back()->setName("row" + std::to_string(rows.size()));
    height += rows.back()->size().height + kGap;
  }
  lines_.setInnerSize({kLines.width, height});
  float top = lines_.innerSize().height;
  for (Row* row : rows) {
    top -= row->size().height + kGap;
    row->setPosition({0, top});
  }
  if (lines.empty()) {
    const bool closed = channel_ == Channel::Legion && !inLegion(user().player());
    auto& none = lines_.content().make<EmptyNote>(Vec2{kLines.width / 2, kLines.height / 2});
    none.setName("none");
    if (closed) {
      none.say("加入军团后，就能与战友在这里交流", ModuleType::Legion);
    } else {
      none.say("还没有人发言，来打个招呼吧");
    }
  }
  if (below < kHead) lines_.scrollTo({0, lines_.innerSize().height});
}

void ChatView::send() {
  if (sending_) return;
  if (channel_ == Channel::Private && model_->partner().empty()) return askPartner();
  // The next line can be begun at once.
  const std::string text = input_.text();
  input_.setText("");
  sending_ = requests().send(
      "chat.send", {{"channel", channel_}, {"text", text}, {"to", model_->partner()}},
      [this](const Reply&) {
        if (input_.text().empty()) draft_.drop();
        lines_.scrollTo({0, lines_.innerSize().height});
      },
      [this, text](Refusal) {
        if (input_.text().empty()) input_.setText(text);
      });
}

void openPrivateChat(const std::string& partner) {
  if (auto* chat = dynamic_cast<ChatView*>(views().top())) return chat->talkTo(partner);
  openView<ChatView>(partner);
}
