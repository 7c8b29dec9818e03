#pragma once

#include <map>
#include <string>
#include <utility>

#include "server/ComputerCommanders.h"
#include "server/Request.h"

// What many players get is left for those who aren't in memory: loading them takes a hundred times
// as long. They take it in before their next request.
//
//   struct Letters : Parcels<Mail> {
//     static constexpr const char* section = "_letters";
//     static void put(Request& request, PlayerId player, Mail mail);  // into the player's state
//   };
//   hand<Letters>(request, player, mail);
//   const Upkeep letters{takeIn<Letters>, Turn::First};
template <class Content>
struct Parcels {
  using Parcel = Content;
  std::map<int64_t, Content> waiting;  // by the rows of `parcel`
  void fields(auto& f) { f("waiting", waiting); }
};

template <class Section>
void takeInFor(Request& request, PlayerId player) {
  if (request.player(player).get<Section>().waiting.empty()) return;
  for (auto& [id, parcel] : std::exchange(request.player(player).edit<Section>().waiting, {})) {
    request.storage().writeLater("DELETE FROM parcel WHERE id = ?", {id});
    Section::put(request, player, std::move(parcel));
  }
}

template <class Section>
void takeIn(Request& request) {
  takeInFor<Section>(request, request.playerId());
}

// Computer commanders get nothing.
template <class Section>
void hand(Request& request, PlayerId to, typename Section::Parcel parcel) {
  constexpr int64_t mostWaiting = 512;  // on average
  if (isOwnComputer(request, to)) return;
  if (request.isLoaded(to)) {
    if (isComputer(request, to)) return;
    takeInFor<Section>(request, to);
    return Section::put(request, to, std::move(parcel));
  }
  const int64_t id = request.storage().nextId("parcel");
  Section left;
  left.waiting[id] = std::move(parcel);
  std::string json = std::string("{\"") + Section::section + "\":";
  Fields::append(json, left);
  request.storage().writeLater("INSERT INTO parcel (id, owner, json) VALUES (?, ?, ?)",
                               {id, static_cast<int64_t>(to), json + '}'});
  if (id % mostWaiting == 0) takeInFor<Section>(request, to);
}
