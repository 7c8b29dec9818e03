#include <algorithm>

#include "rules/Account.h"
#include "rules/Unlocks.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/talk/Chat.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/Names.h"
#include "server/Notice.h"
#include "server/Outline.h"
#include "server/battle/Fights.h"
#include "server/legion/Legion.h"

// The legion's hall: who belongs to it, who holds which post, and what its officers may do.

namespace {

constexpr int64_t legionsListed = 20;
constexpr size_t mostApplicants = 50;       // a further one takes the place of the longest waiting
constexpr int applicationsPerAddress = 20;  // to one legion: they can't push out all others
constexpr int appointmentsOfMember = 6;     // within the period of the rate limits
constexpr int postGround = 4;
constexpr int postLostNotice = 6325;
constexpr double challengeChance = .25;  // each day, for a player's post

const LegionMember& memberOf(Request& request, LegionId id, PlayerId player) {
  const auto& members = legionState(request, id).members;
  const auto member = members.find(player);
  if (member == members.end()) throw Refused{notAMember};
  return member->second;
}

LegionId officersLegion(Request& request) {
  const LegionId id = ownLegion(request);
  if (!isOfficer(request.player().get<Membership>())) throw Refused{notAllowedInLegion};
  return id;
}

LegionId commandersLegion(Request& request) {
  const LegionId id = ownLegion(request);
  if (request.player().get<Membership>().post != legionCommander) throw Refused{notAllowedInLegion};
  return id;
}

std::vector<LegionPerson> peopleOf(Request& request, const auto& players) {
  std::vector<PlayerId> ids;
  for (const auto& [id, about] : players) ids.push_back(id);
  std::vector<LegionPerson> people;
  for (Outline& player : outlinesOf(request, ids)) {
    people.push_back({.id = player.id,
                      .name = std::move(player.name),
                      .head = player.head,
                      .level = player.level,
                      .power = player.power});
  }
  return people;
}

Outcome view(Request& request) {
  ownLegion(request);
  answerLegion(request);
  return done;
}

// The largest legions, or those that follow after `from` of them. A player without one sees only
// those with room.
Outcome list(Request& request) {
  const auto from = request.arg<int64_t>("from", 0);
  if (from < 0) return notUnderstood;
  // Officers may have admitted the player meanwhile.
  const auto applications = request.player().get<Membership>().applications;
  for (const LegionId id : applications) {
    live(request, id);
    const Legion& legion = legionState(request, id);
    if (legion.isOpen && legion.applicants.contains(request.playerId())) {
      decide(request, id, request.playerId());
    }
  }
  const bool looks = !inLegion(request.player());
  std::vector<LegionCard> cards;
  int64_t place = 0;
  for (const LegionId id : legionsOf(request)) {
    if (looks && request.district().get<LegionsOfDistrict>().full.contains(id)) continue;
    if (place++ < from) continue;
    if (cards.size() == legionsListed) {
      request.answer("more", true);
      break;
    }
    cards.push_back(legionCard(request, id));
  }
  request.answer("legions", cards);
  return done;
}

Outcome found(Request& request) {
  const auto name = request.arg<std::string>("name");
  const int emblem = request.arg<int>("emblem", 1);
  if (emblem < 1 || emblem > legionEmblems) return notUnderstood;
  const Time now = request.now();
  if (const Outcome no = whyNotFound(request.tables(), request.player(), name, now)) return no;
  legionsOf(request);  // founds the district's first legions, whose names are taken too
  if (!isNameFree(request, Named::Legion, name)) return legionNameTaken;
  if (const Outcome no = request.pay(AwardType::Diamond, foundingPrice)) return no;
  const LegionId id = foundLegion(request, name, emblem);
  enroll(request, id, request.playerId(), legionCommander);
  // A few computer commanders join at once, others in the following hours.
  constexpr size_t founders = 4;
  auto recruits = recruitsNear(request, id, request.player().get<Commander>().level);
  recruits.resize(std::min(recruits.size(), founders));
  for (const PlayerId next : recruits) enroll(request, id, next, privatePost);
  answerLegion(request);
  return done;
}

Outcome apply(Request& request) {
  const auto id = request.arg<LegionId>("legion");
  if (static_cast<int64_t>(id) < 1 ||
      !request.storage().find("SELECT id FROM legion WHERE id = ? AND district = ?",
                              {static_cast<int64_t>(id), int64_t{request.districtNumber()}})) {
    return noSuchLegion;
  }
  live(request, id);  // an earlier application may be accepted by now
  if (const Outcome no = whyNotJoin(request.tables(), request.player(), request.now())) return no;
  const Legion& legion = legionState(request, id);
  if (legion.members.size() >= mostMembers) return legionFull;
  if (legion.isOpen) {
    enroll(request, id, request.playerId(), privatePost);
    answerLegion(request);
    return done;
  }
  const auto& waiting = request.player().get<Membership>().applications;
  if (std::find(waiting.begin(), waiting.end(), id) != waiting.end()) return done;
  if (waiting.size() >= mostApplications) return tooManyApplications;
  const std::string key = "applications to " + std::to_string(static_cast<int64_t>(id));
  if (!request.rateLimits().allows(key, request.origin(), applicationsPerAddress, request.now())) {
    return tooOften;
  }
  request.rateLimits().add(key, request.origin(), request.now());
  if (legion.applicants.size() >= mostApplicants) {
    const auto longest = std::ranges::min_element(
        legion.applicants, {}, [](const auto& application) { return application.second; });
    turnDown(request, id, longest->first);
  }
  request.player().edit<Membership>().applications.push_back(id);
  editLegion(request, id).applicants[request.playerId()] = request.now();
  showApplicants(request, id);
  return done;
}

Outcome members(Request& request) {
  const LegionId id = ownLegion(request);
  const auto& members = legionState(request, id).members;
  std::vector<LegionPerson> people = peopleOf(request, members);
  for (LegionPerson& person : people) {
    const LegionMember& member = members.at(person.id);
    person.post = member.post;
    person.merit = member.merit;
  }
  std::stable_sort(people.begin(), people.end(), [](auto& a, auto& b) { return a.post < b.post; });
  request.answer("members", people);
  if (request.player().get<Membership>().post == legionCommander) {
    if (const auto heir = heirOf(request, id, true)) request.answer("heir", *heir);
  }
  return done;
}

Outcome applicants(Request& request) {
  request.answer("applicants",
                 peopleOf(request, legionState(request, officersLegion(request)).applicants));
  return done;
}

// Computer commanders take a no for an answer. Players may think better of it.
void noteUnwanted(Request& request, LegionId id, PlayerId player) {
  if (isComputer(request, player)) editLegion(request, id).unwanted.insert(player);
}

Outcome review(Request& request) {
  const LegionId id = officersLegion(request);
  const auto player = request.arg<PlayerId>("player");
  const bool accepted = request.arg<bool>("accept");
  if (!legionState(request, id).applicants.contains(player)) return applicantGone;
  if (accepted && legionState(request, id).members.size() >= mostMembers) return legionFull;
  if (accepted && legionOf(request, player)) return applicantGone;
  if (accepted) {
    admit(request, id, player);
  } else {
    turnDown(request, id, player);
    noteUnwanted(request, id, player);
  }
  showApplicants(request, id);
  answerLegion(request);
  return done;
}

Outcome dismiss(Request& request) {
  const LegionId id = officersLegion(request);
  const auto player = request.arg<PlayerId>("player");
  const int post = memberOf(request, id, player).post;
  if (player == request.playerId() || post <= request.player().get<Membership>().post) {
    return notAllowedInLegion;
  }
  const std::string name = legionState(request, id).name;
  discharge(request, id, player);
  noteUnwanted(request, id, player);
  postText(request, player, "军团通知",
           "您已被请出军团“" + name + "”。已获得的收益仍可领取，随时可以加入其他军团。");
  answerLegion(request);
  return done;
}

// Gives a member one of the two posts below the commander's, or takes it back.
Outcome choose(Request& request) {
  const LegionId id = commandersLegion(request);
  const auto player = request.arg<PlayerId>("player");
  const int post = request.arg<int>("post");
  if (player == request.playerId() || (post != 2 && post != 3 && post != privatePost)) {
    return notAllowedInLegion;
  }
  if (memberOf(request, id, player).post == post) return members(request);  // pays as before
  const std::string key = "appointments of " + std::to_string(static_cast<int64_t>(player));
  if (!request.rateLimits().allows(key, appointmentsOfMember, request.now())) return tooOften;
  request.rateLimits().add(key, request.now());
  if (post != privatePost) {
    if (const auto holder = holderOf(legionState(request, id), post)) {
      setPost(request, id, *holder, privatePost);
    }
    tellLegion(request, id, {},
               memberOf(request, id, player).name + "出任" +
                   request.tables().of<LegionPost>().at(post).name);
  }
  if (post == privatePost)
    setPost(request, id, player, post);
  else
    appoint(request, id, player, post);
  return members(request);
}

Outcome transfer(Request& request) {
  const LegionId id = commandersLegion(request);
  const auto player = request.arg<PlayerId>("player");
  memberOf(request, id, player);  // or the request is refused
  if (player == request.playerId()) return notAllowedInLegion;
  passCommand(request, id, player);
  answerLegion(request);
  return done;
}

Outcome leave(Request& request) {
  const LegionId id = ownLegion(request);
  discharge(request, id, request.playerId());
  request.player().edit<Membership>().left = request.now();
  return done;
}

Outcome announceToAll(Request& request) {
  const LegionId id = officersLegion(request);
  const std::string text = plainText(request.arg<std::string>("text"));
  if (whyNotSay(text, longestAnnouncement)) return badAnnouncement;
  editLegion(request, id).announcement = text;
  answerLegion(request);
  return done;
}

Outcome setOpen(Request& request) {
  const LegionId id = officersLegion(request);
  Legion& legion = editLegion(request, id);
  legion.isOpen = request.arg<bool>("open");
  if (legion.isOpen) admitWaiting(request, id, request.now());
  answerLegion(request);
  return done;
}

Outcome write(Request& request) {
  const LegionId id = officersLegion(request);
  const std::string text = plainText(request.arg<std::string>("text"), true);
  if (whyNotSay(text, longestLegionMail)) return badAnnouncement;
  if (legionState(request, id).members.size() == 1) return nobodyToWriteTo;
  auto& mails = request.player().edit<Membership>().mails;
  if (mails.today(request.now()) >= legionMailsADay) return noLegionMailsLeft;
  mails.add(request.now());
  for (const auto& [player, member] : legionState(request, id).members) {
    if (player == request.playerId()) continue;
    deliver(request, player,
            {.sender = request.playerId(),
             .senderName = request.player().get<Commander>().name,
             .ownTitle = "军团邮件",
             .ownBody = text});
  }
  return done;
}

// The day's salary, which counts as taken.
AwardList drawSalary(Request& request, LegionId id, PlayerId player) {
  auto& member = request.player(player).edit<Membership>();
  member.salary.add(request.now());
  const int post = paidPost(member, request.now());
  return salaryOf(request.tables(), legionState(request, id).exp, post);
}

Outcome takeSalary(Request& request) {
  const LegionId id = ownLegion(request);
  if (const Outcome no = whyNotTakeSalary(request.player(), request.now())) return no;
  request.grant(drawSalary(request, id, request.playerId()));
  return done;
}

void paySalaryOfLeaver(Request& request, LegionId id, PlayerId player) {
  if (legionState(request, id).members.at(player).isComputer) return;
  if (whyNotTakeSalary(request.player(player), request.now())) return;
  earn(request, player, "军团工资", drawSalary(request, id, player));
}

// The opponent for a vacant post; higher posts have stronger ones.
FightSide examinerOf(Request& request, int post) {
  const int own = request.player().get<Commander>().level;
  const int level = std::max(20, own - 8 + (privatePost - post) / 5);
  return {.name = "考官",
          .level = level,
          .formation = modelFormation(request.tables(), level, Care::Careless)};
}

void changePosts(Request& request, LegionId id, PlayerId winner, int post, FightId fight) {
  const int old = legionState(request, id).members.at(winner).post;
  if (const auto holder = holderOf(legionState(request, id), post)) {
    setPost(request, id, *holder, old);
    notify(request, *holder, NoticeKind::Legion, postLostNotice,
           {legionState(request, id).members.at(winner).name,
            request.tables().of<LegionPost>().at(post).name},
           ModuleType::Legion, fight);
  }
  setPost(request, id, winner, post);
  tellLegion(request, id, {},
             legionState(request, id).members.at(winner).name + "在晋升战中赢得" +
                 request.tables().of<LegionPost>().at(post).name + "之职");
}

// "holder" is the opponent whom the client shows, none for a vacant post.
Outcome challengePost(Request& request) {
  const LegionId id = ownLegion(request);
  const int post = request.arg<int>("post");
  if (const Outcome no =
          whyNotChallengePost(request.tables(), request.player(), post, request.now())) {
    return no;
  }
  const auto holder = holderOf(legionState(request, id), post);
  const PlayerId opponent = holder.value_or(PlayerId{});
  if (request.arg("holder", opponent) != opponent) return postHolderChanged;
  if (holder) needAsShown(request, outlinesOf(request, {opponent}).front().power);
  request.player().edit<Membership>().postFights.add(request.now());
  FightRecord record{.type = BattleType::LegionBattle,
                     .place = request.tables().of<LegionPost>().at(post).name,
                     .gain = request.tables().of<LegionPost>().at(post).name,
                     .background = postGround,
                     .attacker = sideOf(request, request.playerId()),
                     .defender = holder ? sideOf(request, *holder) : examinerOf(request, post)};
  FightId number{};
  if (fightOut(request, record, &number).winner == Side::Attacker) {
    changePosts(request, id, request.playerId(), post, number);
  }
  return done;
}

// Now and then a computer commander challenges a player for a higher post.
void strive(Request& request, LegionId id, int64_t) {
  const Legion& legion = legionState(request, id);
  for (int post = lastTrustedPost + 1; post < privatePost; ++post) {
    const auto holder = holderOf(legion, post);
    if (!holder || legion.members.at(*holder).isComputer) continue;
    if (!request.random().chance(challengeChance)) continue;
    for (int below = post + 1; below < privatePost; ++below) {
      const auto rival = holderOf(legion, below);
      if (!rival || !legion.members.at(*rival).isComputer) continue;
      FightRecord record{.type = BattleType::LegionBattle,
                         .background = postGround,
                         .seed = request.random().next() >> 1,
                         .attacker = sideOf(request, *rival),
                         .defender = sideOf(request, *holder)};
      if (fight(request.tables(), record).winner == Side::Attacker) {
        changePosts(request, id, *rival, post, request.keepFight(record));
      }
      break;
    }
  }
}

Outcome collect(Request& request) {
  auto& member = request.player().edit<Membership>();
  if (member.gains.empty()) return nothingEarned;
  AwardList all;
  for (const LegionGain& gain : member.gains) add(all, gain.awards);
  member.gains.clear();
  request.grant(all);
  return done;
}

const LegionLife posts{{.day = strive, .leave = paySalaryOfLeaver}};

const Feature legionHall{{"legion.view", view},
                         {"legion.list", list},
                         {"legion.found", found},
                         {"legion.apply", apply},
                         {"legion.members", members},
                         {"legion.applicants", applicants},
                         {"legion.review", review},
                         {"legion.dismiss", dismiss},
                         {"legion.appoint", choose},
                         {"legion.transfer", transfer},
                         {"legion.leave", leave},
                         {"legion.announce", announceToAll},
                         {"legion.set_open", setOpen},
                         {"legion.write", write},
                         {"legion.take_salary", takeSalary},
                         {"legion.challenge_post", challengePost},
                         {"legion.collect", collect}};

}  // namespace
