/*
 * Gathers players into teams, which then fight through a scene in one go. Waiting teams lie in the
 * district's Teams: join puts a player into one, and wait, asked again and again, keeps the player
 * there and fills gaps with computer commanders. start takes the team out, fights and settles
 * attempts and awards for each player. The leader gets the result as an answer, while the others
 * have it stored until wait, leave, a mail or the upkeep takes it away.
 */
#include <algorithm>

#include "rules/Unlocks.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/GroupBattle.h"
#include "server/Attempts.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/battle/Fights.h"

namespace {

// To members who have lost their connection: with awards, without as they have them already, or
// because the team hasn't got far enough or nowhere.
constexpr int foughtMail = 6338, foughtAgainMail = 6343, foughtInVainMail = 6344, beatenMail = 6345;

// Teams that are still waiting, by leader. Each member asks for the news every few seconds: only so
// is known who is still there.
struct Teams {
  static constexpr const char* section = "_group_teams";
  // The key is the id of the first member, who is a player: join opens a team that way, and
  // leaveTeam files it anew when the first one goes. As join leaves the old team first, nobody
  // waits in two.
  std::map<PlayerId, GroupTeam> teams;
  // Written by join and wait, erased when a player leaves or the team sets out.
  std::map<PlayerId, Time> heard;  // when each player last asked
  void fields(auto& f) { f("teams", teams), f("heard", heard); }
};

// Serves players and computer commanders alike. Strength and level are those at the time of
// joining and aren't renewed while the team waits.
GroupMember memberOf(Request& request, PlayerId id) {
  const auto& commander = request.player(id).get<Commander>();
  return {id, commander.name, commander.head, commander.level,
          fightPower(formationOf(request.tables(), request.player(id)))};
}

// Looks through the members and not only the keys, so it finds the team of those who don't lead as
// well. Gives end() for somebody without a team.
auto teamOf(Teams& teams, PlayerId id) {
  return std::find_if(teams.teams.begin(), teams.teams.end(), [id](const auto& entry) {
    const auto& members = entry.second.members;
    return std::any_of(members.begin(), members.end(),
                       [id](const GroupMember& member) { return member.player == id; });
  });
}

void tellMembers(Request& request, const GroupTeam& team, const GroupTeam& news) {
  for (const GroupMember& member : team.members) {
    // The player who asks is left out.
    if (member.player != request.playerId()) request.push(member.player, "group.team", news);
  }
}

// The computer commanders leave along with the player. The next player becomes the leader.
void leaveTeam(Request& request, Teams& teams, PlayerId id) {
  const auto entry = teamOf(teams, id);
  if (entry == teams.teams.end()) return;
  // Taken out of the map as a whole, since the key may change. If 7 leads 12 and a computer
  // commander, and 7 leaves, the team comes back under 12 with 12 alone.
  GroupTeam team = std::move(entry->second);
  teams.teams.erase(entry);
  teams.heard.erase(id);
  std::erase_if(team.members, [&](const GroupMember& member) {
    return member.player == id || isComputer(request, member.player);
  });
  // Starts the waits for computer commanders and for the leader anew.
  team.since = request.now();
  // A team without players isn't put back.
  if (team.members.empty()) return;
  tellMembers(request, team, team);
  // Must come after the members are told, as it empties team. The key is still read from the full
  // list, because std::move itself moves nothing before the assignment.
  teams.teams[team.members.front().player] = std::move(team);
}

void dropSilent(Request& request, Teams& teams) {
  // Collected first, because leaveTeam erases and inserts entries in the map that this loop walks
  // through.
  std::vector<PlayerId> silent;
  for (const auto& [leader, team] : teams.teams) {
    for (const GroupMember& member : team.members) {
      const auto heard = teams.heard.find(member.player);
      // Were groupSilence 10, a player last heard at 100 would count as there at 109 and be gone
      // at 110.
      const bool isThere =
          heard != teams.heard.end() && heard->second + groupSilence > request.now();
      // wait adds computer commanders without an entry in heard, so they would all seem silent but
      // for this exception.
      if (!isThere && !isOwnComputer(request, member.player)) silent.push_back(member.player);
    }
  }
  for (const PlayerId id : silent) leaveTeam(request, teams, id);
}

// The result that the player hasn't taken goes with a mail.
void mailResult(Request& request, PlayerId id) {
  // Leaves an empty result behind, so that the same awards can't be mailed or taken twice.
  const GroupResult result = std::exchange(request.player(id).edit<GroupBattles>().result, {});
  // The order matters. Without awards, 0 stages is a plain defeat and 1 is too few, as receive
  // counts in pairs. With 2 or more, the awards due had been received before.
  const int mail = !result.awards.empty() ? foughtMail
                   : result.passed == 0   ? beatenMail
                   : result.passed < 2    ? foughtInVainMail
                                          : foughtAgainMail;
  post(request, id, mail,
       {request.tables().of<GroupScene>().at(result.scene).name, std::to_string(result.passed)},
       result.awards);
}
bool hasResult(Request& request, PlayerId id) {
  // Scene 0 stands for no result.
  return request.player(id).get<GroupBattles>().result.scene != 0;
}
const Upkeep results{[](Request& request) {
  const PlayerId own = request.playerId();
  if (!hasResult(request, own)) return;
  const Time since = request.player().get<GroupBattles>().result.time;
  // Whoever comes back has no page any more that asks for it.
  if (request.hasEntered() || since + resultWait <= request.now()) mailResult(request, own);
}};

Outcome join(Request& request) {
  const auto scene = request.arg<int>("scene");
  const Tables& tables = request.tables();
  if (!tables.of<GroupScene>().find(scene)) return notUnderstood;
  if (const Outcome no = whyNotJoinGroup(tables, request.player(), scene, request.now())) return no;
  auto& teams = request.district().edit<Teams>();
  // Absent players go first, so that nobody joins a team of them. leaveTeam must run before heard
  // is written below, since it erases that entry.
  dropSilent(request, teams);
  leaveTeam(request, teams, request.playerId());
  // Otherwise wait would hand out this old result instead of news of the new team.
  if (hasResult(request, request.playerId())) mailResult(request, request.playerId());
  teams.heard[request.playerId()] = request.now();
  const GroupMember own = memberOf(request, request.playerId());
  for (auto& [leader, team] : teams.teams) {
    if (team.scene != scene) continue;
    // A full team of players only is passed over, and the search goes on. If no team for the scene
    // has room, a new one is opened below.
    if (team.members.size() >= groupSize) {  // a computer commander makes room
      const auto computer = std::ranges::find_if(team.members, [&](const GroupMember& member) {
        return isComputer(request, member.player);
      });
      if (computer == team.members.end()) continue;
      team.members.erase(computer);
    }
    team.members.push_back(own);
    // Each newcomer restarts the waits, so computer commanders hold back while players keep
    // coming.
    team.since = request.now();
    tellMembers(request, team, team);
    request.answer("team", team);
    return done;
  }
  GroupTeam team{.scene = scene, .since = request.now(), .members = {own}};
  request.answer("team", team);
  teams.teams[own.player] = std::move(team);
  return done;
}

void takeResult(Request& request) {
  const GroupResult result = std::exchange(request.player().edit<GroupBattles>().result, {});
  request.grant(result.awards);
  request.answer("result", result);
}

// Gives the news: the team, or the result once it has fought. Computer commanders join one by one
// while no players do. A leader who lets a full team wait loses it to the next player.
Outcome wait(Request& request) {
  if (hasResult(request, request.playerId())) {
    takeResult(request);
    return done;
  }
  auto& teams = request.district().edit<Teams>();
  // Tested before heard is written, so that a player without a team leaves no entry behind.
  if (teamOf(teams, request.playerId()) == teams.teams.end()) return groupGone;
  teams.heard[request.playerId()] = request.now();
  dropSilent(request, teams);
  // Looked up only now, because dropSilent may have moved the team to another key. It is still
  // there: the player was heard just now and so isn't silent.
  auto entry = teamOf(teams, request.playerId());
  const PlayerId leader = entry->first;
  if (leader != request.playerId() && entry->second.members.size() == groupSize &&
      entry->second.since + leaderWait <= request.now()) {
    // Takes the computer commanders out too and restarts since, so the remaining players wait for
    // new members again.
    leaveTeam(request, teams, leader);
    // No longer a member, the old leader gets no news from leaveTeam, hence the empty team.
    request.push(leader, "group.team", GroupTeam{});
    // The team now lies under its new leader, and the old iterator is no longer valid.
    entry = teamOf(teams, request.playerId());
  }
  GroupTeam& team = entry->second;
  if (team.members.size() < groupSize && team.since + groupWait <= request.now()) {
    const int level = request.player().get<Commander>().level;
    // The team has a free place, so among groupSize different candidates at least one isn't in it
    // yet. Only one joins per request, and the new since makes the next one wait for another
    // groupWait.
    for (const PlayerId id : computersNear(request, level, groupSize)) {
      const bool isThere =
          std::any_of(team.members.begin(), team.members.end(),
                      [id](const GroupMember& member) { return member.player == id; });
      if (isThere) continue;
      team.members.push_back(memberOf(request, id));
      team.since = request.now();
      tellMembers(request, team, team);
      break;
    }
  }
  request.answer("team", team);
  return done;
}

// Who leaves just after the team has set out has fought with it.
Outcome leave(Request& request) {
  leaveTeam(request, request.district().edit<Teams>(), request.playerId());
  if (hasResult(request, request.playerId())) takeResult(request);
  return done;
}

// The awards for so many passed stages, without those that the player has received today.
AwardList receive(Player& player, const GroupScene& scene, int passed, Time now) {
  AwardList awards;
  // Every two stages earn one award. With 5 passed, reached is 2; if one was received today, only
  // awards[1] is added and one more is recorded. If before is already 2 or more, nothing happens.
  const int before = groupAwardsReceived(player, scene.id, now), reached = passed / 2;
  for (int next = before; next < reached; ++next) {
    const AwardList& award = scene.awards.at(static_cast<size_t>(next));
    awards.insert(awards.end(), award.begin(), award.end());
  }
  if (reached > before) {
    player.edit<GroupBattles>().received[scene.id].add(now, reached - before);
  }
  return awards;
}

Outcome start(Request& request) {
  const Tables& tables = request.tables();
  const Time now = request.now();
  auto& teams = request.district().edit<Teams>();
  // Searches by key, so only the leader can start.
  const auto entry = teams.teams.find(request.playerId());
  if (entry == teams.teams.end()) return groupGone;
  // A copy, as the entry is erased before the members are done with.
  const GroupTeam team = entry->second;
  // Computer commanders count as members here.
  if (team.members.size() < leastGroup) return groupTooSmall;
  std::vector<FightSide> sides;
  for (const GroupMember& member : team.members) {
    if (!isComputer(request, member.player)) {
      const Player& player = request.player(member.player);
      // All players are checked before anything changes. One refusal, whoever it concerns, goes to
      // the leader and leaves the team waiting.
      if (const Outcome no = whyNotJoinGroup(tables, player, team.scene, now)) return no;
    }
    sides.push_back(sideOf(request, member.player));
  }
  // From here on nothing refuses any more. The team must be gone from the map, or it could set out
  // again.
  teams.teams.erase(entry);
  for (const GroupMember& member : team.members) teams.heard.erase(member.player);

  const GroupScene& scene = tables.of<GroupScene>().at(team.scene);
  const GroupRun run = fightAsGroup(tables, scene, std::move(sides), request.random());
  // Shared by all members: scene, stages and parts are the same for each, only the awards are set
  // anew in the loop below.
  GroupResult result{.scene = team.scene, .passed = run.passed, .time = now};
  for (const GroupFight& fight : run.fights) {
    result.parts.push_back({.stage = fight.stage,
                            .name = fight.record.attacker.name,
                            .won = fight.won,
                            .fight = static_cast<int64_t>(request.keepFight(fight.record))});
  }
  for (const GroupMember& member : team.members) {
    if (isComputer(request, member.player)) continue;
    auto& state = request.player(member.player).edit<GroupBattles>();
    // Each player pays with an attempt, however far the team got.
    state.attempts.spend(groupTerms, now);
    state.attacks[team.scene].add(now);
    request.announce({.player = member.player, .act = Act::FoughtGroupBattle});
    result.awards = receive(request.player(member.player), scene, run.passed, now);
    if (member.player == request.playerId()) {
      request.grant(result.awards);
      request.answer("result", result);
    } else {
      // Whose line is dead doesn't learn of it: the result waits until it is taken.
      if (hasResult(request, member.player)) mailResult(request, member.player);
      // A copy, since the next round of the loop changes the awards.
      request.player(member.player).edit<GroupBattles>().result = result;
      request.push(member.player, "group.fought", team.scene);
    }
  }
  return done;
}

const Feature groups{{"group.join", join},
                     {"group.wait", wait},
                     {"group.leave", leave},
                     {"group.start", start},
                     {"group.buy_attempt", buyAttempt<GroupBattles, groupTerms>}};

}  // namespace
