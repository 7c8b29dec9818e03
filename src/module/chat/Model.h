#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "rules/legion/Legion.h"
#include "rules/talk/Chat.h"
#include "service/Requests.h"

class Text;

// The last lines of all channels, as far as the player wants to hear them.
class ChatModel {
 public:
  ChatModel();

  void refresh();  // asks the server anew

  std::vector<const ChatLine*> lines(Channel channel) const;
  // What the city shows: a private line until it has been read, or else the newest of all channels.
  // Null if there is none.
  const ChatLine* latest() const;
  const ChatLine* unreadWhisper() const;  // the newest private line, or null once it has been read
  void markWhispersRead();

  // The partner of the private channel; empty at first.
  const std::string& partner() const { return partner_; }
  void setPartner(const std::string& name) { partner_ = name; }
  // All whom the player has talked to in private, the latest first.
  std::vector<std::string> partners() const;

  [[nodiscard]] Subscription onChange(std::function<void()> listener) {
    return changed_.listen(std::move(listener));
  }

 private:
  using Lines = std::map<int64_t, ChatLine>;

  void take(const ChatLine& line);
  void startAnew();
  void followLegion();
  bool isHeard(const ChatLine& line) const;

  std::map<Channel, Lines> channels_;
  LegionId legion_{};  // whose lines are kept
  std::string partner_;
  int64_t read_ = 0;  // the newest private line that the server has been told of
  Subscription arriving_, switched_, joining_, returning_;
  PendingReply opening_;
  Signal<> changed_;
};

// The instance that the city and the chat share. The application holds it as long as the game runs.
std::shared_ptr<ChatModel> chatModel();

// The text of a line, or the report of a shared fight in its colours.
void showLine(Text& text, const ChatLine& line);
