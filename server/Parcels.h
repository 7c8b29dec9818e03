#pragma once

#include <map>
#include <string>
#include <utility>

#include "server/Request.h"

// What is left for players who aren't in memory: loading them takes a hundred times as long. They
// take it in before their next request.
//
//   struct Letters : Parcels<Mail> {
//     static constexpr const char* section = "_letters";
//   };
//   if (leave<Letters>(request, player, mail)) ...
//   for (auto& [id, mail] : takeParcels<Letters>(request, player)) ...
template <class Content>
struct Parcels {
  using Parcel = Content;
  std::map<int64_t, Content> waiting;  // by the rows of `parcel`
  void fields(auto& f) { f("waiting", waiting); }
};

// For a player who isn't in memory. Gives whether many may be waiting by now: then the caller
// should take them in.
template <class Section>
bool leave(Request& request, PlayerId to, const typename Section::Parcel& parcel) {
  constexpr int64_t mostWaiting = 512;  // on average
  const int64_t id = request.storage().nextId("parcel");
  Section left;
  left.waiting[id] = parcel;
  std::string json = std::string("{\"") + Section::section + "\":";
  Fields::append(json, left);
  request.storage().writeLater("INSERT INTO parcel (id, owner, json) VALUES (?, ?, ?)",
                               {id, static_cast<int64_t>(to), json + '}'});
  return id % mostWaiting == 0;
}

template <class Section>
auto takeParcels(Request& request, PlayerId player) {
  decltype(Section::waiting) taken;
  if (request.player(player).get<Section>().waiting.empty()) return taken;
  std::swap(taken, request.player(player).edit<Section>().waiting);
  for (const auto& [id, parcel] : taken) {
    request.storage().writeLater("DELETE FROM parcel WHERE id = ?", {id});
  }
  return taken;
}
