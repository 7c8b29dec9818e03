#pragma once

#include <optional>

#include "engine/TextField.h"
#include "model/MailModel.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"
#include "widget/TabButtonGroup.h"

// The mailbox, the letter that is read or written beside it, and the game's announcements.
class MailDialog : public BaseDialog {
 public:
  // Begins with the mail that waits, or with a letter to this recipient: then none is read.
  explicit MailDialog(const std::optional<std::string>& recipient = {});

 private:
  void showTab(int tab);
  void showMails();
  void showAnnouncements();
  void choose(MailId mail);
  void showMail();
  void write(const std::string& recipient);  // empty: any
  void keepDraft();
  void send();
  std::unique_ptr<Node> makeRow(int row);

  std::vector<MailEntity> mails_;
  MailId chosen_{};
  bool writing_ = false;
  int tab_ = 0;
  ListView list_;
  Node& awards_;
  Node& claim_;
  Node& watch_;
  TextField& recipient_;
  TextField& letter_;
  std::string draft_;      // what is written now, empty while nothing is
  std::string addressee_;  // whom it began with
  TabButtonGroup tabs_{[this](int tab) { showTab(tab); }};
  Subscription changed_;
  PendingReply request_, reading_;
};
