#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "rules/talk/Chat.h"
#include "service/Requests.h"

class Text;

// The last lines of all channels, as far as the player wants to hear them.
class ChatModel {
 public:
  ChatModel();

  // Asks the server anew: the player may have joined a legion meanwhile.
  void refresh();

  std::vector<const ChatLine*> lines(Channel channel) const;
  const ChatLine* latest() const;  // newest line of all channels; null if there is none
  bool inLegion() const { return inLegion_; }

  // The partner of the private channel; empty at first.
  const std::string& partner() const { return partner_; }
  void setPartner(const std::string& name) { partner_ = name; }

  [[nodiscard]] Subscription onChange(std::function<void()> listener) {
    return changed_.listen(std::move(listener));
  }

 private:
  using Lines = std::map<int64_t, ChatLine>;

  void take(const ChatLine& line);
  bool isHeard(const ChatLine& line) const;

  std::map<Channel, Lines> channels_;
  bool inLegion_ = false;
  std::string partner_;
  Subscription arriving_;
  PendingReply opening_;
  Signal<> changed_;
};

// The instance that the city and the chat share. It listens as long as either holds it.
std::shared_ptr<ChatModel> chatModel();

// The text of a line, or the report of a shared fight in its colours.
void showLine(Text& text, const ChatLine& line);
