#include "view/mail/MailCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "view/common/RedDot.h"
#include "view/template/Parts.h"

MailCell::MailCell(const MailEntity& mail, bool selected, std::function<void()> select)
    : BaseItem("view/mail/MailCell") {
  find<ImageView>("bg").onClick(std::move(select));
  find("light").setVisible(selected);
  find("more_msg").setVisible(false);  // the whole mailbox is there
  if (mail.mail->hasAwards()) find<Sprite>("icon").setPicture("Resources/mail/gift.png");
  const bool unread = isUnread(*mail.mail, user().now());
  if (!unread) find("icon").setOpacity(150);
  if (unread || mail.mail->hasAwards()) makeRedDot(find("bg"), Vec2{350, 80});
  auto& label = find<Text>("title");
  label.setText(mail.label());
  label.setTextColor(ink::kGold);
  auto& subject = find<Text>("content");
  subject.setBox({});
  subject.setMaxWidth(180);
  subject.setText(mail.subject());
  subject.setPosition({label.position().x + label.size().width + 8, subject.position().y});
}
