#include "rules/event/EventStock.h"

#include "server/Request.h"

namespace {

// Before ended events are settled, since their awards may go by it.
const Upkeep copy{[](Request& request) {
                    const auto& counts = request.district().get<EventStock>().counts;
                    if (request.player().get<EventStock>().counts != counts) {
                      request.player().edit<EventStock>().counts = counts;
                    }
                  },
                  Turn::First};

}  // namespace
