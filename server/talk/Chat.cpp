/*
 * Takes in chat lines, keeps them in rooms and passes them on. There is a room for the world, one
 * for each legion and one for each player, and a private line is kept in the rooms of both sides.
 * Typed lines come through send(), shared fights through shareInChat(), and both end in say(),
 * which applies the rate limits, adds time and sender, stores and pushes. open() answers with the
 * lines of the player's rooms, after filling a long silence in the world's room.
 */
#include "server/talk/Chat.h"

#include <algorithm>

#include "rules/battle/FightReport.h"
#include "server/ComputerCommanders.h"
#include "server/legion/Legion.h"
#include "server/talk/Drill.h"

namespace {

constexpr int linesPerWindow = 5;
constexpr Time rateWindow = 15;
// Of those who share an address, within the period of the rate limits. So nobody can push out what
// others say to one player, nor whoever makes new roles, which are free, what others say to all.
constexpr int linesToAll = linesKept / 2;
// Lines that may go to one player from one network while that player hasn't written back.
constexpr int unansweredLines = 10;
// Who has come as far as this counts alone when speaking to all.
constexpr int provenLevel = 10;
constexpr Time provenAge = days(1);
constexpr Time quietTime = hours(2);
constexpr int drillsTold = 3;

// When the player's last lines were sent, for the rate limit.
struct ChatTimes {
  static constexpr const char* section = "_speech";
  std::vector<Time> times;
  void fields(auto& f) { f("times", times); }
};

Outcome limitRate(Request& request) {
  auto& times = request.player().edit<ChatTimes>().times;
  // A line sent at 100 stops counting at 115. Refused lines add no time, so trying again doesn't
  // lengthen the wait.
  std::erase_if(times, [&](Time time) { return time + rateWindow <= request.now(); });
  if (times.size() >= linesPerWindow) return tooOften;
  times.push_back(request.now());
  return done;
}

std::string worldRoom(const Request& request) {
  return "world " + std::to_string(request.districtNumber());
}
std::string legionRoom(LegionId legion) {
  return "legion " + std::to_string(static_cast<int64_t>(legion));
}
std::string ownRoom(PlayerId player) {
  return "player " + std::to_string(static_cast<int64_t>(player));
}

// The direction matters: limitNeighbours() counts the lines from the other player to find out
// whether they have written back.
std::string linesBetween(PlayerId from, PlayerId to) {
  return "lines from " + std::to_string(static_cast<int64_t>(from)) + " to " +
         std::to_string(static_cast<int64_t>(to));
}

bool isProven(Request& request) {
  const auto& commander = request.player().get<Commander>();
  return commander.level >= provenLevel && commander.created + provenAge <= request.now();
}

// Lines to a legion pass freely. For the others the key names the room and the sender's network,
// so several roles behind one network share a limit; only a proven player who speaks to all gets a
// key of their own.
Outcome limitNeighbours(Request& request, const ChatLine& line) {
  auto& limits = request.rateLimits();
  if (line.channel == Channel::Legion) return done;
  const bool toAll = line.channel == Channel::World;
  const PlayerId own = request.playerId(), other = line.to.id;
  // A private line skips the limit if the other player's lines to this one are still counted.
  if (toAll || !limits.count(linesBetween(other, own), request.now())) {
    const std::string room = toAll ? worldRoom(request) : ownRoom(other);
    const bool isAlone = toAll && isProven(request);
    const std::string key =
        "lines in " + room + " from " + (isAlone ? ownRoom(own) : request.origin().network());
    if (!limits.allows(key, toAll ? linesToAll : unansweredLines, request.now())) return tooOften;
    limits.add(key, request.now());
  }
  // Noted for lines within an answered conversation too, so that the partner can go on answering
  // without the limit. It comes after the check, so a refused line doesn't open the way for
  // replies.
  if (!toAll) limits.add(linesBetween(own, other), request.now());
  return done;
}

int64_t keep(Request& request, const std::string& room, const ChatLine& line) {
  std::string text;
  Fields::append(text, line);
  const int64_t id =
      request.storage().add("INSERT INTO chat (room, json) VALUES (?, ?)", {room, text});
  // The subquery finds the newest line that is one too many. Were linesKept 3 and the ids 4, 6, 7
  // and 9, it would give 4, and only that line would go. With no more than linesKept lines it
  // gives NULL, and nothing is deleted.
  request.storage().write(
      "DELETE FROM chat WHERE room = ?1 AND id <= "
      "(SELECT id FROM chat WHERE room = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
      {room, int64_t{linesKept}});
  return id;
}

void read(Request& request, const std::string& room, std::vector<ChatLine>& lines) {
  request.storage().read("SELECT id, json FROM chat WHERE room = ? ORDER BY id", {room},
                         [&](auto& row) {
                           Fields::read(Json::parse(row.text(1)), lines.emplace_back());
                           // The text was stored before the line had its id, so the id comes from
                           // the row.
                           lines.back().id = row.integer(0);
                         });
}

// Stores the line and sends it to its readers, including the writer.
Outcome say(Request& request, ChatLine line) {
  // Both limits come before anything is stored or pushed. An Outcome counts as true here when it
  // is a refusal.
  if (const Outcome no = limitRate(request)) return no;
  if (const Outcome no = limitNeighbours(request, line)) return no;
  line.time = request.now();
  line.from = cardOf(request, request.playerId());
  if (line.channel == Channel::World) {
    line.id = keep(request, worldRoom(request), line);
    request.pushToAll("chat.line", line);
  } else if (line.channel == Channel::Legion) {
    const auto legion = legionOf(request, request.playerId());
    if (!legion) return noLegion;
    line.id = keep(request, legionRoom(*legion), line);
    for (const auto& [member, role] : legionState(request, *legion).members) {
      request.push(member, "chat.line", line);
    }
  } else {
    // Each side has its own copy, pushed with the id it got in that reader's room, so the two ids
    // differ.
    for (const PlayerId reader : {line.from.id, line.to.id}) {
      line.id = keep(request, ownRoom(reader), line);
      request.push(reader, "chat.line", line);
    }
  }
  request.announce(Act::Chatted);
  return done;
}

PlayerId partner(Request& request) {
  const auto found = request.findPlayer(request.arg<std::string>("to"));
  // Thrown because the return value is a player; callers can use the result without a check.
  if (!found) throw Refused{unknownPlayer};
  return *found;
}

Outcome send(Request& request) {
  ChatLine line{.channel = request.arg<Channel>("channel"),
                .text = plainText(request.arg<std::string>("text"))};
  // The channel comes from the client as a plain value and may lie outside the enum.
  if (line.channel < Channel::World || line.channel > Channel::Private) return notUnderstood;
  if (const Outcome no = whyNotSay(line.text, longestLine)) return no;
  if (line.channel == Channel::Private) {
    const PlayerId to = partner(request);
    if (const Outcome no = whyNotWrite(request, to)) return no;
    line.to = cardOf(request, to);
  }
  return say(request, std::move(line));
}

// After hours of silence, computer commanders share their practice fights.
void breakSilence(Request& request, std::vector<ChatLine>& world) {
  const Time silence = request.now() - (world.empty() ? 0 : world.back().time);
  const int level = request.player().get<Commander>().level;
  // After five hours of silence told starts at 2, which gives lines dated two hours and one hour
  // ago. They are thus in order and later than the last real line. In an empty room silence counts
  // from time 0, and drillsTold is the bound.
  for (Time told = std::min<Time>(silence / quietTime, drillsTold); told > 0; --told) {
    const auto pair = computersNear(request, level, 2);
    if (pair.size() < 2) return;
    FightRecord fight = drillOf(request, pair[0], pair[1]);
    // The :: is needed because the local variable fight hides the function.
    const bool won = ::fight(request.tables(), fight).winner == Side::Attacker;
    const auto report = reportOf(request.tables(), fight, won);
    if (!report) return;
    ChatLine line{.time = request.now() - told * quietTime / 2,
                  .from = cardOf(request, pair[0]),
                  .fight = static_cast<int64_t>(request.keepFight(fight)),
                  .markup = report->markup,
                  .parameters = report->parameters};
    // Stored like any other line, so the next player to open the chat finds the newest one an hour
    // old and the silence broken.
    line.id = keep(request, worldRoom(request), line);
    world.push_back(std::move(line));
  }
}

// Answers the last lines of all channels.
Outcome open(Request& request) {
  std::vector<ChatLine> lines;
  read(request, worldRoom(request), lines);
  // Must follow the world's lines directly, as it takes the last element for the newest line there
  // and appends to the same list.
  breakSilence(request, lines);
  read(request, ownRoom(request.playerId()), lines);
  if (const auto legion = legionOf(request, request.playerId()))
    read(request, legionRoom(*legion), lines);
  request.answer("lines", lines);
  return done;
}

// Checks whether the player may write to another, before the client opens the conversation.
Outcome meet(Request& request) {
  const PlayerId to = partner(request);
  if (const Outcome no = whyNotWrite(request, to)) return no;
  request.answer("player", cardOf(request, to));
  return done;
}

Outcome markRead(Request& request) {
  auto& whispers = request.player().edit<Whispers>();
  // A request that arrives late with a lower id doesn't make read lines unread again.
  whispers.read = std::max(whispers.read, request.arg<int64_t>("line"));
  return done;
}

Outcome block(Request& request) {
  const auto id = request.arg<PlayerId>("player");
  if (id == request.playerId()) return isYourself;
  if (!request.exists(id)) return unknownPlayer;
  auto& players = request.player().edit<Blacklist>().players;
  // Someone already on the list passes even when it is full, which renews the name and level kept
  // for them.
  if (!players.contains(id) && players.size() >= mostBlocked) return blacklistFull;
  const auto& commander = request.player(id).get<Commander>();
  players[id] = {commander.name, commander.level};
  return done;
}

Outcome release(Request& request) {
  // Erasing a player who isn't on the list changes nothing and still counts as done.
  request.player().edit<Blacklist>().players.erase(request.arg<PlayerId>("player"));
  return done;
}

const Feature chat{{"chat.open", open},      {"chat.meet", meet},
                   {"chat.send", send},      {"chat.read", markRead},
                   {"blacklist.add", block}, {"blacklist.remove", release}};

}  // namespace

// A stored line contains this card as it was then, so a later name or level doesn't show in old
// lines.
PlayerCard cardOf(Request& request, PlayerId player) {
  const auto& commander = request.player(player).get<Commander>();
  return {player, commander.name, commander.head, commander.level, legionNameOf(request, player)};
}

Outcome whyNotWrite(Request& request, PlayerId to) {
  if (to == request.playerId()) return isYourself;
  // Has to precede the look at the other player's blacklist, which needs a player who exists.
  if (!request.exists(to)) return unknownPlayer;
  if (request.player(to).get<Blacklist>().players.contains(request.playerId()))
    return blockedByThem;
  if (request.player().get<Blacklist>().players.contains(to)) return blockedByYou;
  return done;
}

// Goes straight to say(), so shared fights count against the same rate limits as typed lines.
Outcome shareInChat(Request& request, Channel channel, FightId fight, const std::string& markup,
                    std::vector<std::string> parameters) {
  return say(request, {.channel = channel,
                       .fight = static_cast<int64_t>(fight),
                       .markup = markup,
                       .parameters = std::move(parameters)});
}
