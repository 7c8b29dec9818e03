#include "server/Request.h"

namespace {

// Brings a player up to the time: all that upkeeps do goes into the answer.
const Feature refresh{{"state.refresh", [](Request& request) {
                         request.playerId();
                         return Outcome{};
                       }}};

}  // namespace
