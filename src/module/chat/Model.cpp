#include "module/chat/Model.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/ColorMapUtil.h"

namespace {

const PlayerCard& partnerOf(const ChatLine& line) {
  return line.from.id == user().commander().id ? line.to : line.from;
}

}  // namespace

ChatModel::ChatModel()
    : arriving_(requests().onPush<ChatLine>("chat.line",
                                            [this](const ChatLine& line) {
                                              take(line);
                                              changed_();
                                            })),
      switched_(user().onSwitch([this] { startAnew(); })),
      joining_(user().onChange([this] { followLegion(); })),
      returning_(requests().onReturn([this] { refresh(); })) {
  legion_ = user().get<Membership>().legion;
  refresh();
}

void ChatModel::refresh() {
  if (user().commander().id == PlayerId{}) return;  // a new commander is still to be created
  opening_ = requests().send("chat.open", {}, [this](const Reply& reply) {
    for (const ChatLine& line : reply.get<std::vector<ChatLine>>("lines")) take(line);
    changed_();
  });
}

void ChatModel::startAnew() {
  channels_.clear();
  partner_.clear();
  read_ = 0;
  refresh();
  changed_();
}

// What the former legion said is no business of those who have left it.
void ChatModel::followLegion() {
  if (std::exchange(legion_, user().get<Membership>().legion) == user().get<Membership>().legion)
    return;
  channels_.erase(Channel::Legion);
  refresh();
  changed_();
}

void ChatModel::take(const ChatLine& line) {
  Lines& lines = channels_[line.channel];
  lines[line.id] = line;
  if (lines.size() > size_t{linesKept}) lines.erase(lines.begin());
}

bool ChatModel::isHeard(const ChatLine& line) const {
  const auto& blocked = user().get<Blacklist>().players;
  return !blocked.contains(line.channel == Channel::Private ? partnerOf(line).id : line.from.id);
}

std::vector<const ChatLine*> ChatModel::lines(Channel channel) const {
  std::vector<const ChatLine*> heard;
  const auto lines = channels_.find(channel);
  if (lines == channels_.end()) return heard;
  for (const auto& [id, line] : lines->second) {
    if (isHeard(line)) heard.push_back(&line);
  }
  return heard;
}

void ChatModel::markWhispersRead() {
  const auto heard = lines(Channel::Private);
  if (heard.empty()) return;
  const int64_t newest = heard.back()->id;
  if (newest <= std::max(read_, user().get<Whispers>().read)) return;
  read_ = newest;
  requests().tell("chat.read", {{"line", newest}});
}

const ChatLine* ChatModel::unreadWhisper() const {
  const auto whispers = lines(Channel::Private);
  const bool waits = !whispers.empty() && whispers.back()->from.id != user().commander().id &&
                     whispers.back()->id > std::max(read_, user().get<Whispers>().read);
  return waits ? whispers.back() : nullptr;
}

const ChatLine* ChatModel::latest() const {
  if (const ChatLine* whisper = unreadWhisper()) return whisper;
  const ChatLine* latest = nullptr;
  for (const auto& [channel, lines] : channels_) {
    for (const auto& [id, line] : lines) {
      if (isHeard(line) && (!latest || line.time >= latest->time)) latest = &line;
    }
  }
  return latest;
}

std::vector<std::string> ChatModel::partners() const {
  std::vector<std::string> names;
  const auto heard = lines(Channel::Private);
  for (const ChatLine* line : std::views::reverse(heard)) {
    const std::string& name = partnerOf(*line).name;
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
  }
  return names;
}

std::shared_ptr<ChatModel> chatModel() {
  static std::weak_ptr<ChatModel> current;
  auto model = current.lock();
  if (!model) current = model = std::make_shared<ChatModel>();
  return model;
}

void showLine(Text& text, const ChatLine& line) {
  if (line.markup.empty())
    text.setText(line.text);
  else
    showMarkup(text, line.markup, line.parameters);
}
