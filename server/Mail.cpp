#include "server/Mail.h"

#include "rules/Texts.h"
#include "server/Parcels.h"

namespace {

struct Letters : Parcels<Mail> {
  static constexpr const char* section = "_letters";
  static void put(Request& request, PlayerId to, Mail mail);
};

using Entry = std::map<MailId, Mail>::value_type;

constexpr int leftAwardsMail = 6342;

// Takes a mail away, and gives what is still attached to it. To be credited only then: awards may
// bring further mails.
AwardList takeAway(Player& player, MailId id) {
  const auto mail = player.edit<Mailbox>().mails.extract(id);
  return mail.mapped().hasAwards() ? mail.mapped().awards : AwardList{};
}

// Credits what was still attached to mails that had to go. One mail lists all of it, until it is
// read.
void creditLeft(Request& request, PlayerId to, const AwardList& left) {
  const AwardList came = request.credit(to, left);
  if (came.empty()) return;
  Mail list{.time = request.now(), .body = leftAwardsMail, .collected = true};
  auto& mails = request.player(to).edit<Mailbox>().mails;
  const auto before = std::ranges::find_if(mails, [](const Entry& entry) {
    return entry.second.body == leftAwardsMail && !entry.second.read;
  });
  if (before != mails.end()) {
    list.awards = before->second.awards;
    mails.erase(before);
  }
  add(list.awards, came);
  Letters::put(request, to, std::move(list));
}

void dropOverdue(Request& request) {
  std::vector<MailId> overdue;
  for (const auto& [id, mail] : request.player().get<Mailbox>().mails) {
    if (mail.time + mailLife <= request.now()) overdue.push_back(id);
  }
  AwardList left;
  for (const MailId id : overdue) add(left, takeAway(request.player(), id));
  creditLeft(request, request.playerId(), left);
}

const Upkeep overdueMails{dropOverdue};

const Upkeep newMails{[](Request& request) {
  const auto isNew = [](const Entry& entry) { return !entry.second.met; };
  const auto& mails = request.player().get<Mailbox>().mails;
  if (std::ranges::none_of(mails, isNew)) return;
  for (auto& [id, mail] : request.player().edit<Mailbox>().mails) {
    if (!mail.met) mail.met = request.now();
  }
}};

Mail* find(Request& request) {
  const auto id = request.arg<MailId>("mail");
  if (!request.player().get<Mailbox>().mails.contains(id)) return nullptr;
  return &request.player().edit<Mailbox>().mails.at(id);
}

void collect(Request& request, Mail& mail) {
  mail.read = mail.collected = true;
  const AwardList awards = mail.awards;  // they may bring a mail that takes this one's place
  request.grant(awards);
}

Outcome read(Request& request) {
  Mail* mail = find(request);
  if (!mail) return mailGone;
  mail->read = true;
  return done;
}

Outcome collectOne(Request& request) {
  Mail* mail = find(request);
  if (!mail) return mailGone;
  if (!mail->hasAwards()) return nothingToCollect;
  collect(request, *mail);
  return done;
}

// The game's other mails are done with it, too. What players have written still wants to be read.
Outcome collectAll(Request& request) {
  if (!mailAwardsWait(request.player())) return nothingToCollect;
  AwardList awards;
  for (auto& [id, mail] : request.player().edit<Mailbox>().mails) {
    if (mail.sender == PlayerId{}) mail.read = true;
    if (!mail.hasAwards()) continue;
    add(awards, mail.awards);
    mail.read = mail.collected = true;
  }
  request.grant(awards);
  return done;
}

Outcome remove(Request& request) {
  if (!find(request)) return mailNotDeleted;
  request.grant(takeAway(request.player(), request.arg<MailId>("mail")));
  return done;
}

const Feature mails{{"mail.read", read},
                    {"mail.collect", collectOne},
                    {"mail.collect_all", collectAll},
                    {"mail.delete", remove}};

// Which of a full mailbox's letters makes room: the oldest from where most have come. Else somebody
// with many roles could push out what friends have written.
MailId leastMissed(Request& request, const std::vector<const Entry*>& letters) {
  std::vector<int64_t> senders;
  for (const Entry* letter : letters)
    senders.push_back(static_cast<int64_t>(letter->second.sender));
  std::map<int64_t, std::string> networks;
  request.storage().readEach(
      "SELECT id, address FROM player JOIN known_address ON known_address.account = player.account "
      "WHERE id = ? ORDER BY used",
      senders, [&](auto& row) { networks[row.integer(0)] = originOf(row.text(1)).network(); });
  std::map<std::string, int> counts;
  for (const int64_t sender : senders) ++counts[networks[sender]];
  const auto countOf = [&](const Entry* letter) {
    return counts[networks[static_cast<int64_t>(letter->second.sender)]];
  };
  return (*std::ranges::max_element(letters, {}, countOf))->first;
}

void Letters::put(Request& request, PlayerId to, Mail mail) {
  const auto byPlayer = [](const Mail& mail) { return mail.sender != PlayerId{}; };
  const bool letter = byPlayer(mail);
  auto& box = request.player(to).edit<Mailbox>();
  box.mails.emplace(MailId{++box.lastMail}, std::move(mail));

  std::vector<const Entry*> sameSort;
  for (const Entry& entry : box.mails) {
    if (byPlayer(entry.second) == letter) sameSort.push_back(&entry);
  }
  if (std::ssize(sameSort) > (letter ? mostPlayerMails : mostGameMails)) {
    const MailId leaves = letter ? leastMissed(request, sameSort) : sameSort.front()->first;
    creditLeft(request, to, takeAway(request.player(to), leaves));
  }
}

const Upkeep letters{takeIn<Letters>, Turn::First};

}  // namespace

void deliver(Request& request, PlayerId to, Mail mail) {
  if (!mail.time) mail.time = request.now();
  hand<Letters>(request, to, std::move(mail));
}

void post(Request& request, PlayerId to, int body, std::vector<std::string> parameters,
          AwardList awards, FightId fight) {
  deliver(request, to,
          {.body = body,
           .parameters = std::move(parameters),
           .awards = std::move(awards),
           .fight = static_cast<int64_t>(fight)});
}

void postText(Request& request, PlayerId to, std::string title, std::string body,
              AwardList awards) {
  deliver(request, to,
          {.ownTitle = std::move(title), .ownBody = std::move(body), .awards = std::move(awards)});
}
