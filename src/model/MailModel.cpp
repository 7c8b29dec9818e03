#include "model/MailModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/ClockModel.h"
#include "model/RedDotModel.h"
#include "rules/Account.h"
#include "rules/battle/FightSupplies.h"
#include "rules/talk/Announcement.h"
#include "rules/talk/HeadquartersMail.h"

namespace {

bool mailsWait() {
  return unreadMails(user().player(), user().now()) > 0 || mailAwardsWait(user().player());
}

const Wait forgottenSupplies{[](const Player& player, Time now) {
  return std::ranges::any_of(player.get<FightSupplies>().waiting, [now](const auto& fight) {
    return fight.second.time + suppliesWait <= now;
  });
}};

const RedDotRule city{"mv_mail", {"mail_tab_1", "mail_tab_4"}};
const RedDotRule box{"mail_tab_1", mailsWait};
const RedDotRule news{"mail_tab_4", [] {
                        for (const auto& announcement : tables().of<Announcement>()) {
                          if (announcement.id > settings().seenAnnouncement()) return true;
                        }
                        return false;
                      }};

const HeadquartersMail* ofHeadquarters(const Mail& mail) {
  return mail.headquarters ? tables().of<HeadquartersMail>().find(mail.headquarters) : nullptr;
}

}  // namespace

MailEntity::Kind MailEntity::kind() const {
  if (mail->sender != PlayerId{}) return Kind::Player;
  return mail->headquarters ? Kind::Headquarters : Kind::System;
}

std::string MailEntity::label() const {
  switch (kind()) {
    case Kind::Player:
      return mail->ownTitle.empty() ? "[来信]" : "[军团]";  // to all of the sender's legion
    case Kind::Headquarters:
      return "[总部]";
    case Kind::System:
      break;
  }
  return "[系统]";
}

std::string MailEntity::subject() const {
  if (kind() == Kind::Player) return mail->senderName;
  if (kind() == Kind::Headquarters) return "嘉奖与贺信";
  const std::string title = titleOf(tables(), *mail);
  return title.empty() ? "系统通知" : title;
}

std::string MailEntity::sender() const {
  return mail->senderName.empty() ? headquartersName : mail->senderName;
}

std::string MailEntity::text() const {
  const auto* letter = ofHeadquarters(*mail);
  return letter ? letter->content : bodyOf(tables(), *mail);
}

std::vector<MailEntity> mailsOf(bool (*wanted)(const MailEntity&)) {
  std::vector<MailEntity> mails;
  const auto& all = user().get<Mailbox>().mails;
  for (auto entry = all.rbegin(); entry != all.rend(); ++entry) {
    const MailEntity mail{entry->first, &entry->second};
    if (!wanted || wanted(mail)) mails.push_back(mail);
  }
  return mails;
}
