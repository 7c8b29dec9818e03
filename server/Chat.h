#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/Chat.h"
#include "server/Request.h"

// What others see of a player.
PlayerCard cardOf(Request& request, PlayerId player);

// Why the player who asks can't write to this one.
Outcome whyNotWrite(Request& request, PlayerId to);

// A fight that the player has fought, as a line that plays it again. The markup is a row of
// `fight_report_share`.
[[nodiscard]] Outcome shareInChat(Request& request, Channel channel, FightId fight,
                                  const std::string& markup, std::vector<std::string> parameters);

// The legion's channel reaches its members. Legions tell who they are:
//   const ChatLegions legions{[](Request& request, PlayerId player) {
//     return std::optional<ChatLegion>{...};
//   }};
struct ChatLegion {
  int64_t number = 0;
  std::string name;
  std::vector<PlayerId> members;
};
class ChatLegions {
 public:
  using Find = std::optional<ChatLegion> (*)(Request& request, PlayerId player);
  explicit ChatLegions(Find find);
};
