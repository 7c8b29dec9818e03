#include "rules/EventStock.h"

#include "server/Request.h"

namespace {

// Copies the district's counts into the player's state. Runs early: the awards of ended events may
// depend on them.
const Upkeep copy{[](Request& request) {
                    const auto& counts = request.district().get<EventStock>().counts;
                    if (request.player().get<EventStock>().counts != counts) {
                      request.player().edit<EventStock>().counts = counts;
                    }
                  },
                  Turn::First};

}  // namespace
