#include "server/Request.h"

namespace {

// Brings a player up to the time: all that upkeeps do goes into the answer. After a lost connection
// the client asks for the whole state, since it may have missed changes.
const Feature refresh{{"state.refresh", [](Request& request) {
                         request.playerId();
                         if (request.arg<bool>("whole", false)) request.answerWhole();
                         return Outcome{};
                       }}};

}  // namespace
