#pragma once

#include <string>

#include "TestServer.h"
#include "rules/Ladder.h"

// Somebody who plays all events for a year.
struct EventYear {
  EventYear() { client.play(), refresh(); }

  int request(const std::string& name, const std::string& arguments = "");
  void refresh() { request("district.enter", R"("district":1)"); }
  void nextDay();

  TestServer test;
  TestClient client{test};
  const Player& player = client.player;
};

// Lets time pass until noon of the next day on which that event runs.
EventRun waitFor(std::string_view event, TestServer& test, TestClient& client);

// What an event asks for is done by itself where its ladders follow the acts that it counts. One
// that wants more tells it here, beside its other tests; it is called on each day of a run:
//
//   const EventPlay hunt{"search_treasure", [](EventYear& year) {
//     year.request("search_treasure.draw", R"("count":10)");
//   }};
struct EventPlay {
  using Play = void (*)(EventYear& year);
  EventPlay(const char* event, Play play);
};
