#include "rules/Account.h"
#include "rules/Name.h"
#include "rules/TimedEvent.h"
#include "server/DistrictRow.h"
#include "server/Names.h"
#include "server/Request.h"

namespace {

std::optional<int64_t> roleIn(Request& request, int district) {
  return request.storage().find("SELECT id FROM player WHERE account = ? AND district = ?",
                                {request.session().account, int64_t{district}});
}

Outcome list(Request& request) {
  std::vector<DistrictInfo> districts;
  const auto addresses = request.storage().addresses();
  for (const auto& row : request.tables().of<DistrictRow>()) {
    const auto role = roleIn(request, row.id);
    const int head = role ? request.player(PlayerId{*role}).get<Commander>().head : 0;
    districts.push_back({row.id, row.name, row.status, head});
    if (!request.serves(row.id) && !addresses.contains(row.id)) districts.back().status = "维护";
  }
  request.answer("districts", districts);
  return done;
}

// Where the account finds its way back to. A look at a district doesn't count once it has a role.
// Holds the account's row in any case, as a login does.
void rememberDistrict(Request& request) {
  const auto& session = request.session();
  request.storage().write(
      "UPDATE account SET district = CASE WHEN EXISTS "
      "(SELECT 1 FROM player WHERE account = ?2 AND district = ?1) OR NOT EXISTS "
      "(SELECT 1 FROM player WHERE account = ?2) THEN ?1 ELSE district END WHERE id = ?2",
      {int64_t{session.district}, session.account});
}

void play(Request& request, int64_t role) {
  request.enter(PlayerId{role});
  Time& last = request.player().edit<Commander>().lastLogin;
  last = std::max(last, request.now());  // the clock may have been set back
}

// Events count from these.
void noteBeginnings(Request& request) {
  if (request.player().get<Commander>().created) return;
  if (!request.district().get<DistrictAge>().opened) {
    request.district().edit<DistrictAge>().opened = request.now();
  }
  auto& commander = request.player().edit<Commander>();
  commander.created = request.now();
  commander.districtOpened = request.district().get<DistrictAge>().opened;
  commander.lastLogin = 0;  // today counts for them as well
}

// Playing past midnight counts as a login of the new day.
void countLogin(Request& request) {
  noteBeginnings(request);
  if (wasToday(request.player().get<Commander>().lastLogin, request.now())) return;
  request.player().edit<Commander>().lastLogin = request.now();
  request.announce(Act::LoggedIn);
}

// The answer's "state" holds all that the role has, or is missing if there is none yet. If another
// process plays the district, "address" says where to ask again.
Outcome enter(Request& request) {
  auto& session = request.session();
  if (!session.account) return loginRejected;
  const int district = request.arg<int>("district");
  if (!request.tables().of<DistrictRow>().find(district)) return unknownDistrict;
  session.player = {};
  session.district = district;
  rememberDistrict(request);
  if (!request.serves(district)) {
    const auto addresses = request.storage().addresses();
    if (!addresses.contains(district)) return unknownDistrict;
    request.answer("address", addresses.at(district));
    return done;
  }
  if (const auto role = roleIn(request, district)) play(request, *role);
  return done;
}

Outcome whyNotBegin(Request& request) {
  const auto& session = request.session();
  if (!session.account || !session.district) return loginRejected;
  return request.serves(session.district) ? done : Outcome{unknownDistrict};
}

// The client draws a name for a newcomer. Many may be about to begin: each is offered another one.
Outcome offerName(Request& request) {
  if (const Outcome no = whyNotBegin(request)) return no;
  const auto name = request.arg<std::string>("name");
  if (const Outcome no = whyNotRoleName(name)) return no;
  const bool free = isNameFree(request, Named::Player, name) && !request.isOfferedToOther(name);
  if (free) request.session().offeredLook = lookOf(name);
  request.answer("free", free);
  return done;
}

Outcome createRole(Request& request) {
  auto& session = request.session();
  if (const Outcome no = whyNotBegin(request)) return no;
  const auto name = request.arg<std::string>("name");
  const int head = request.arg<int>("head");
  if (head < 1 || head > 4) return notUnderstood;
  if (const Outcome no = whyNotRoleName(name)) return no;
  if (roleIn(request, session.district)) return roleExists;
  if (!isNameFree(request, Named::Player, name)) return roleNameTaken;

  // The first player of a district also creates its computer commanders, which locks this table.
  // Locking it only then, after other writes, could deadlock with another process.
  request.storage().lock("player");
  const int64_t role =
      request.storage().add("INSERT INTO player (account, district, name) VALUES (?, ?, ?)",
                            {session.account, int64_t{session.district}, name});
  takeName(request.storage(), Named::Player, session.district, name);
  rememberDistrict(request);
  auto& commander = request.player(PlayerId{role}).edit<Commander>();
  commander.id = PlayerId{role};
  commander.name = name;
  commander.head = head;
  session.offeredLook.clear();
  play(request, role);
  return done;
}

const Upkeep logins{countLogin};
const Feature districts{{"district.list", list},
                        {"district.enter", enter},
                        {"role.offer_name", offerName},
                        {"role.create", createRole}};

}  // namespace
