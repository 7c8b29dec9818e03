/*
 * Turns each row of the generals' table into an offer paid in diamonds.
 */
#include "rules/event/VisitGeneral.h"

#include "rules/data/Tables.h"

const TimedEvent visitGeneral{"visit_general"};

const Shop generals{{.name = "visit_general", .title = "拜访将军", .event = &visitGeneral},
                    [](const ShopVisit& visit) {
                      std::vector<Offer> offers;
                      for (const General& general : visit.tables.of<General>()) {
                        // The limit is meant for one day, which is why it renews daily; with
                        // EachRun the same number would have to last for the whole event.
                        offers.push_back({.id = general.id,
                                          .award = general.award,
                                          .price = {{general.price, AwardType::Diamond, 0}},
                                          .most = general.limit,
                                          .renewal = Renewal::Daily});
                      }
                      return offers;
                    }};
