#include "module/chat/Model.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/ColorMapUtil.h"

ChatModel::ChatModel()
    : arriving_(requests().onPush<ChatLine>("chat.line", [this](const ChatLine& line) {
        take(line);
        changed_();
      })) {
  refresh();
}

void ChatModel::refresh() {
  opening_ = requests().send("chat.open", {}, [this](const Reply& reply) {
    for (const ChatLine& line : reply.get<std::vector<ChatLine>>("lines")) take(line);
    inLegion_ = reply.get<bool>("legion");
    changed_();
  });
}

void ChatModel::take(const ChatLine& line) {
  Lines& lines = channels_[line.channel];
  lines[line.id] = line;
  if (lines.size() > size_t{linesKept}) lines.erase(lines.begin());
}

bool ChatModel::isHeard(const ChatLine& line) const {
  return !user().get<Blacklist>().players.contains(line.from.id);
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

const ChatLine* ChatModel::latest() const {
  const ChatLine* latest = nullptr;
  for (const auto& [channel, lines] : channels_) {
    for (const auto& [id, line] : lines) {
      if (isHeard(line) && (!latest || line.time >= latest->time)) latest = &line;
    }
  }
  return latest;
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
