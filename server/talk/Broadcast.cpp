/*
 * Looks up the table's row for an event and an object and pushes its id with the parameters to all
 * players; without such a row nothing is sent. A listener uses this to announce recruited tanks.
 */
#include "server/talk/Broadcast.h"

#include <algorithm>

#include "rules/TankModel.h"
#include "server/Request.h"

void broadcast(Request& request, BroadcastModel::Event event, int object,
               std::vector<std::string> parameters) {
  const auto& rows = request.tables().of<BroadcastModel>().rows();
  const auto row = std::find_if(rows.begin(), rows.end(), [&](const BroadcastModel& row) {
    return row.event == event && row.object == object;
  });
  if (row == rows.end()) return;
  request.pushToAll(Broadcast::channel, Broadcast{row->id, std::move(parameters)});
}

namespace {

const ActListener recruited{[](Request& request, const Deed& deed) {
  // Must come first: deed.what is taken for a tank's id below.
  if (deed.act != Act::RecruitedTank) return;
  broadcast(request, BroadcastModel::Event::RecruitedTank, deed.what,
            {request.player(deed.player).get<Commander>().name,
             request.tables().of<TankModel>().at(TankId{deed.what}).name});
}};

}  // namespace
