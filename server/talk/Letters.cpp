#include "server/Mail.h"
#include "server/talk/Chat.h"

// Letters from players to each other and to the customer service.

namespace {

constexpr int lettersAtOnce = 10;  // within the window of the rate limits
constexpr int lettersPerAddress = 50;
constexpr int serviceReceipt = 6302;

Outcome frank(Request& request, const char* kind) {
  const std::string key =
      std::string(kind) + std::to_string(static_cast<int64_t>(request.playerId()));
  if (!request.rateLimits().allows(key, lettersAtOnce, request.now()) ||
      !request.rateLimits().allows(kind, request.origin(), lettersPerAddress, request.now())) {
    return tooOften;
  }
  request.rateLimits().add(key, request.now());
  request.rateLimits().add(kind, request.origin(), request.now());
  return done;
}

Outcome write(Request& request) {
  const std::string text = plainText(request.arg<std::string>("text"), true);
  if (const Outcome no = whyNotSay(text, longestLetter)) return no;
  const auto to = request.findPlayer(request.arg<std::string>("to"));
  if (!to) return unknownPlayer;
  if (const Outcome no = whyNotWrite(request, *to)) return no;
  if (const Outcome no = frank(request, "letter ")) return no;
  deliver(request, *to,
          {.sender = request.playerId(),
           .senderName = request.player().get<Commander>().name,
           .ownBody = text});
  return done;
}

// Stored for the game's operators. The player gets a receipt by mail.
Outcome writeToService(Request& request) {
  const std::string text = plainText(request.arg<std::string>("text"), true);
  if (const Outcome no = whyNotSay(text, longestLetter)) return no;
  if (const Outcome no = frank(request, "service ")) return no;
  request.storage().write("INSERT INTO service_letter (player, time, text) VALUES (?, ?, ?)",
                          {static_cast<int64_t>(request.playerId()), request.now(), text});
  post(request, request.playerId(), serviceReceipt);
  request.announce(Act::WroteToService);
  return done;
}

const Feature letters{{"mail.write", write}, {"service.write", writeToService}};

}  // namespace
