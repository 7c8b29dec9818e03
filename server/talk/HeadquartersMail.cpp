#include "rules/talk/HeadquartersMail.h"

#include <set>

#include "server/Mail.h"

namespace {

struct Congratulated {
  static constexpr const char* section = "_congratulated";
  std::set<int> mails;  // rows of `headquarters_mail`
  void fields(auto& f) { f("mails", mails); }
};

void congratulate(Request& request, const Deed& deed) {
  if (deed.act != Act::GainedTank && deed.act != Act::GainedEquip) return;
  const AwardType kind = deed.act == Act::GainedTank ? AwardType::Tank : AwardType::Equip;
  for (const auto& mail : request.tables().of<HeadquartersMail>()) {
    if (mail.kind != kind || mail.object != deed.what) continue;
    if (request.player(deed.player).get<Congratulated>().mails.contains(mail.id)) continue;
    request.player(deed.player).edit<Congratulated>().mails.insert(mail.id);
    deliver(request, deed.player,
            {.senderName = mail.sender, .headquarters = mail.id, .awards = mail.award});
  }
}

const ActListener headquarters{congratulate};

}  // namespace
