#include "server/Request.h"

namespace {

// Lets a test give a player anything.
const Feature gifts{
    {"test.gift", [](Request& request) -> Outcome {
       request.grant({{request.arg<int64_t>("num"), request.arg<AwardType>("type"),
                       request.arg<int>("what", 0)}});
       return done;
     }}};

}  // namespace
