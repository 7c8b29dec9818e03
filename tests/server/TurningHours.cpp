#include "rules/TurningHours.h"

#include <gtest/gtest.h>

#include "rules/Ladder.h"
#include "rules/Offer.h"
#include "server/Feature.h"

namespace {

TEST(TurningHours, AreAllAtWhichSomethingIsPaidOrBeginsAnew) {
  const auto expect = [](int hour, std::string_view what) {
    EXPECT_NE(std::ranges::find(turningHours, hour), std::end(turningHours)) << what;
  };
  for (const Job& job : DailyJob::all()) expect(job.hour, job.name);
  for (const AnyLadder* ladder : AnyLadder::all())
    expect(ladder->terms().hour, ladder->terms().name);
  for (const Shop* shop : Shop::all()) expect(shop->terms().hour, shop->terms().name);
}

}  // namespace
