#include "view/mail/MailDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/Account.h"
#include "rules/Lengths.h"
#include "rules/talk/Announcement.h"
#include "rules/talk/Chat.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/common/AwardRow.h"
#include "view/common/Draft.h"
#include "view/common/RedDot.h"
#include "view/common/StandardButton.h"
#include "view/login/AnnouncementDialog.h"
#include "view/mail/MailCell.h"
#include "view/style/Type.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Mail, [] { openView<MailDialog>(); }};

constexpr int kNews = 3;
constexpr Vec2 kTabs{10, 503};
constexpr Vec2 kAwards{100, 56};  // in the read pane, below the text

bool hasGift(const MailEntity& mail) {
  return mail.mail->hasAwards();
}
bool isLetter(const MailEntity& mail) {
  return mail.kind() == MailEntity::Kind::Player;
}
bool waits(const MailEntity& mail) {
  return hasGift(mail) || isUnread(*mail.mail, user().now());
}

// Among all that is begun, letters have names with a number.
constexpr std::string_view kLetter = "letter ";

std::vector<BegunText> begunLetters() {
  auto texts = begunTexts();
  std::erase_if(texts, [](const BegunText& text) { return !text.name.starts_with(kLetter); });
  return texts;
}

std::string newLetter() {
  const auto letters = begunLetters();
  for (int number = 1;; ++number) {
    std::string name = std::string(kLetter) + std::to_string(number);
    if (std::ranges::find(letters, name, &BegunText::name) == letters.end()) return name;
  }
}

}  // namespace

MailDialog::MailDialog(const std::optional<std::string>& recipient)
    : BaseDialog("view/mail/MailDialog"),
      list_(find("bg2"), {8, 10, 387, 302}, {.size = {387, 98}, .origin = {9, 2}},
            [this](int row) { return makeRow(row); }),
      awards_(find("readBg").make<Node>("awards")),
      claim_(find("btnList").make<Node>("claim")),
      watch_(find("btnList").make<Node>("watch")),
      recipient_(find("wirteBg").make<TextField>()),
      letter_(find<TextField>("receiveContent")),
      changed_(user().onChange([this] {
        if (tab_ != kNews) showMails();
      })) {
  awards_.setPosition(kAwards);
  awards_.setScale(0.7f);
  claim_.setPosition(find("replyBtn").position());
  claim_.make<Node>("redBtn");
  redButton(claim_, "领取", [this] {
    if (request_) return;
    request_ = requests().send("mail.collect", {{"mail", chosen_}},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  });
  watch_.setPosition(claim_.position());
  watch_.make<Node>("blueBtn");
  blueButton(watch_, "观看战斗", [this] {
    const auto mail = std::ranges::find(mails_, chosen_, &MailEntity::id);
    if (mail != mails_.end()) request_ = watchFight(mail->mail->fight);
  });
  recipient_.setName("recipient");
  recipient_.setStyle(type::text());
  recipient_.setPlaceholder("指挥官的名字");
  recipient_.setMaxLength(int(longestRoleName));
  recipient_.setPosition({290, 310});
  recipient_.setSize({270, 40});
  letter_.setPlaceholder("请输入内容，最多" + std::to_string(longestLetter) + "字");
  letter_.setMaxLength(int(longestLetter));
  recipient_.onChange([this] { keepDraft(); });
  letter_.onChange([this] { keepDraft(); });
  auto& none = find<Text>("listEmptyTips");
  none.setZ(1);
  none.setPosition(none.position() - Vec2{0, 85});  // room for the picture above it
  none.make<Sprite>("Resources/common/img/deserted.png").setPosition({none.size().width / 2, 112});

  find<Button>("newMessageBtn").onClick([this] { write(""); });
  find<Button>("allOperationBtn").onClick([this] {
    if (request_) return;
    request_ = requests().send("mail.collect_all", {},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  });
  find<Button>("delteleBtn").onClick([this] {
    if (request_) return;
    request_ = requests().send("mail.delete", {{"mail", chosen_}},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  });
  find<Button>("replyBtn").onClick([this] {
    if (writing_) return send();
    const auto mail = std::ranges::find(mails_, chosen_, &MailEntity::id);
    if (mail != mails_.end()) write(mail->mail->senderName);
  });

  Node& tabs = find("panel").make<Node>("tabs");
  tabs.setPosition(kTabs);
  tabs_.makeRow(tabs, TabButton::Width::Medium, {"全部邮件", "待领奖励", "玩家来信", "游戏公告"});
  addRedDot(find("tab1"), "mail_tab_1");
  // At the same place as on the first tab.
  showRedDot(makeRedDot(find("tab2"), "mail_tab_1"),
             [] { return mailAwardsWait(user().player()); });
  showRedDot(makeRedDot(find("tab3"), "mail_tab_1"),
             [] { return std::ranges::any_of(mailsOf(isLetter), waits); });
  addRedDot(find("tab4"), "mail_tab_4");
  useFrame(1, "Resources/mail/title.png");
  useMaterial(Material::Card);
  writing_ = recipient.has_value();
  tabs_.select(0);
  if (recipient) write(*recipient);
}

void MailDialog::showTab(int tab) {
  if (std::exchange(tab_, tab) != tab) writing_ = false;
  find("message").setVisible(tab != kNews);
  find("notice").setVisible(tab == kNews);
  if (tab == kNews) return showAnnouncements();
  chosen_ = {};
  list_.clear();
  showMails();
}

void MailDialog::showMails() {
  mails_ = mailsOf(tab_ == 1 ? hasGift : tab_ == 2 ? isLetter : nullptr);
  find("listEmptyTips").setVisible(mails_.empty());
  find<Button>("allOperationBtn")
      .setEnabled(mailAwardsWait(user().player()), wordsOf(nothingToCollect));
  const bool chosenIsThere = std::ranges::find(mails_, chosen_, &MailEntity::id) != mails_.end();
  const auto waiting = std::ranges::find_if(mails_, waits);
  const int first = waiting == mails_.end() ? 0 : int(waiting - mails_.begin());
  if (!chosenIsThere) chosen_ = mails_.empty() ? MailId{} : mails_[size_t(first)].id;
  list_.show(int(mails_.size()));
  if (!chosenIsThere && !mails_.empty()) list_.scrollTo(first);
  showMail();
}

std::unique_ptr<Node> MailDialog::makeRow(int row) {
  const MailEntity& mail = mails_[size_t(row)];
  auto item = std::make_unique<MailCell>(mail, !writing_ && mail.id == chosen_,
                                         [this, id = mail.id] { choose(id); });
  setMaterial(*item, material());
  return item;
}

void MailDialog::choose(MailId mail) {
  writing_ = false;
  chosen_ = mail;
  showMails();
}

void MailDialog::showMail() {
  const auto found = std::ranges::find(mails_, chosen_, &MailEntity::id);
  const MailEntity* mail = found == mails_.end() || writing_ ? nullptr : &*found;
  const bool letter = mail && isLetter(*mail);
  find("readBg").setVisible(!writing_);
  find("wirteBg").setVisible(writing_);
  find("readList").setVisible(mail != nullptr);
  find("delteleBtn").setVisible(mail != nullptr);
  find("replyBtn").setVisible(writing_ || letter);
  find<Sprite>("reply_title")
      .setPicture(writing_ ? "Resources/mail/fasong.png" : "Resources/mail/huifu.png");
  find("hasReceiveTip").setVisible(mail && mail->mail->collected);
  claim_.setVisible(mail && mail->mail->hasAwards());
  watch_.setVisible(mail && mail->mail->fight);
  awards_.setVisible(mail != nullptr);
  if (!mail) return;

  find<Text>("senderName").setText(mail->sender());
  auto& scroll = find<ScrollView>("sendContent");
  scroll.content().removeChildren();
  auto& text = scroll.content().make<Text>();
  text.setName("mailText");
  text.setStyle(type::text());
  text.setBox(Size{scroll.size().width, 0});
  text.setText(mail->text());
  text.setAnchor({0, 1});
  scroll.setInnerSize({scroll.size().width, text.size().height});
  text.setPosition({0, scroll.innerSize().height});
  scroll.scrollTo({});
  showAwardRow(awards_, mail->mail->awards, 4);
  awards_.setOpacity(mail->mail->collected ? 130 : 255);
  if (!mail->mail->read && !reading_) {
    reading_ = requests().send("mail.read", {{"mail", mail->id}}, [](const Reply&) {});
  }
}

// Goes on with what was begun for the recipient. Without one it is the latest letter, or a new one
// if that is open already.
void MailDialog::write(const std::string& recipient) {
  const auto isWanted = [&](const BegunText& letter) {
    return recipient.empty() ? !writing_ || draft_.empty() : letter.recipient == recipient;
  };
  const auto letters = begunLetters();
  const auto begun = std::find_if(letters.rbegin(), letters.rend(), isWanted);
  const BegunText letter = begun == letters.rend() ? BegunText{.recipient = recipient} : *begun;
  draft_ = letter.name;
  addressee_ = recipient;
  recipient_.setText(letter.recipient);
  letter_.setText(letter.text);
  writing_ = true;
  showMails();
}

void MailDialog::keepDraft() {
  if (letter_.text().empty() && recipient_.text() == addressee_) {
    dropText(std::exchange(draft_, {}));
    return;
  }
  if (draft_.empty()) draft_ = newLetter();
  keepText({.name = draft_, .recipient = recipient_.text(), .text = letter_.text()});
}

void MailDialog::send() {
  if (request_) return;
  const auto sent = [this, draft = draft_](const Reply&) {
    toast("信件已寄出");
    dropText(draft);
    if (draft != draft_) return;  // the player writes another one
    draft_.clear();
    writing_ = false;
    showMails();
  };
  if (recipient_.text() == serviceName)
    request_ = requests().send("service.write", {{"text", letter_.text()}}, sent);
  else
    request_ =
        requests().send("mail.write", {{"to", recipient_.text()}, {"text", letter_.text()}}, sent);
}

void MailDialog::showAnnouncements() {
  ::showAnnouncements(find<ScrollView>("scrollView"));
}
