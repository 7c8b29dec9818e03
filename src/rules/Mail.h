#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Tables;

enum class MailId : int64_t {};

// One mail of a player's mailbox. Its text is a row of `langmail`, or its own.
struct Mail {
  Time time = 0;
  PlayerId sender{};  // 0 for the game's own mails, which can't be answered
  std::string senderName;
  int body = 0;  // a row of `langmail`, which also names the title
  std::vector<std::string> parameters;
  int headquarters = 0;  // a row of `headquarters_mail`, 0 for all other mails
  std::string ownTitle;
  std::string ownBody;
  AwardList awards;
  int64_t fight = 0;  // the one it tells of, to be watched
  bool collected = false;
  bool read = false;
  Time met = 0;  // when its player was there for the first time after it came

  bool hasAwards() const { return !awards.empty() && !collected; }
  void fields(auto& f) {
    f("time", time), f("sender", sender), f("senderName", senderName), f("body", body);
    f("parameters", parameters), f("headquarters", headquarters), f("ownTitle", ownTitle);
    f("ownBody", ownBody), f("awards", awards), f("collected", collected), f("read", read),
        f("fight", fight), f("met", met);
  }
};

struct Mailbox {
  static constexpr const char* section = "mailbox";
  std::map<MailId, Mail> mails;  // the newest last
  int64_t lastMail = 0;
  void fields(auto& f) { f("mails", mails), f("lastMail", lastMail); }
};
extern template struct SectionOf<Mailbox>;

// A full mailbox loses an old mail of the same sort, so that players' letters never push out the
// game's awards.
constexpr int mostGameMails = 200;
constexpr int mostPlayerMails = 50;
constexpr Time mailLife = days(30);
// A notice without an award is no news any more then. A player who was away first has to come back.
constexpr Time noticeLife = days(7);

constexpr Refusal mailGone{2101};
constexpr Refusal nothingToCollect{2102};
constexpr Refusal mailNotDeleted{2107};

// Both are empty for a mail of headquarters, whose table holds its text.
std::string titleOf(const Tables& tables, const Mail& mail);
std::string bodyOf(const Tables& tables, const Mail& mail);

inline bool isUnread(const Mail& mail, Time now) {
  const bool isNotice = mail.sender == PlayerId{} && !mail.hasAwards();
  return !mail.read && !(isNotice && mail.met && mail.met + noticeLife <= now);
}
inline int64_t unreadMails(const Player& player, Time now) {
  const auto& mails = player.get<Mailbox>().mails;
  return std::count_if(mails.begin(), mails.end(),
                       [now](auto& entry) { return isUnread(entry.second, now); });
}
inline bool mailAwardsWait(const Player& player) {
  const auto& mails = player.get<Mailbox>().mails;
  return std::any_of(mails.begin(), mails.end(),
                     [](auto& entry) { return entry.second.hasAwards(); });
}
