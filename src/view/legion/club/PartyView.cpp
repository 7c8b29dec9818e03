#include "view/legion/club/PartyView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "rules/data/Tables.h"
#include "utils/ColorMapUtil.h"
#include "utils/HeadPicture.h"
#include "view/Alert.h"
#include "view/legion/basic/GainList.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kSeats = 10;

class Seats : public BaseItem {
 public:
  Seats() : BaseItem("view/legion/Seats") {}
};

// The kinds of parties to give, with their guests and prices.
class PartyKinds : public ListDialog {
 public:
  explicit PartyKinds(std::function<void(int)> invite)
      : ListDialog("Resources/legion/title_party.png", [this, invite](int row) {
          const LegionParty& kind = tables().of<LegionParty>().rows()[size_t(row)];
          const bool commands = paidPost(membership(), user().now()) == legionCommander;
          const int64_t silver =
              kind.silver * kind.hostTimes * (commands ? kind.commanderTimes : 1);
          auto item = std::make_unique<ListRow>(
              ListRow::Content{.name = kind.name,
                               .line = std::to_string(kind.guests) + "人开席，军团经验每人+" +
                                       std::to_string(kind.legionExp),
                               .awards = {{silver, AwardType::Silver, 1}}});
          item->find<Text>("name").setTextColor(colorOf(kind.color));
          redButton(*item, kind.price ? std::to_string(kind.price) + "钻石" : "免费",
                    [this, invite, id = kind.id] {
                      close();
                      invite(id);
                    });
          return item;
        }) {
    foot("主人和宾客都能得银币，宴会越大收益越多");
    useMaterial(Material::Canvas);
    showRows(int(tables().of<LegionParty>().size()));
  }
};

bool isOwn(const OpenParty& party) {
  return isGuest(party, user().commander().id);
}

}  // namespace

PartyView::PartyView()
    : FieldView("Resources/legion/title_party.png", "Resources/legion/party.jpg"),
      seats_(find("figure").make<Seats>()),
      changed_(legionModel().onChange([this] { show(); })),
      userChanged_(user().onChange([this] { show(); })) {
  showFigure("Resources/legion/table.png", "");
  show();
}

void PartyView::show() {
  const auto& parties = legionModel().state().parties;
  const auto own = std::find_if(parties.begin(), parties.end(), isOwn);
  if (own != parties.end()) joined_ = own->number;
  announceFeast();
  auto shown = own != parties.end() ? own : std::ranges::find(parties, shown_, &OpenParty::number);
  if (shown == parties.end()) shown = parties.begin();
  const OpenParty* party = parties.empty() ? nullptr : &*shown;
  if (party) shown_ = party->number;
  const LegionParty* kind = party ? &tables().of<LegionParty>().at(party->kind) : nullptr;
  find<Text>("figure/name")
      .setText(party ? party->guests.front().name + "的" + kind->name : "还没有宴会");
  const auto no = whyNotFeast(user().player(), parties, user().now());
  const bool mayFeast = !no;
  const bool maySit = party && mayFeast;
  const auto sit = [this, party = party ? party->number : 0] { join(party); };
  for (int seat = 0; seat < kSeats; ++seat) {
    const std::string number = std::to_string(seat + 1);
    auto& picture = seats_.find<ImageView>("seat" + number);
    auto& name = seats_.find<Text>("name" + number);
    const bool taken = party && seat < int(party->guests.size());
    picture.setVisible(!party || seat < kind->guests);
    picture.setPicture(taken ? headPicture(party->guests[size_t(seat)].head)
                             : "Resources/legion/seat.png");
    picture.setTouchable(maySit && !taken);
    picture.onClick(maySit && !taken ? std::function<void()>(sit) : nullptr);
    name.setMaxWidth(150);
    name.setText(taken ? party->guests[size_t(seat)].name : "");
  }
  if (party) {
    showBar(float(party->guests.size() * 100 / size_t(kind->guests)),
            std::to_string(party->guests.size()) + "/" + std::to_string(kind->guests) + "人");
  } else {
    showBar(0, "");
  }

  const int left = partiesADay - membership().parties.today(user().now());
  hint("今日还可参加" + std::to_string(left) + "次宴会。人到齐即开席，\n收益在军团主界面领取");
  auto& host =
      choice(1, "我来做东", [this] { openView<PartyKinds>([this](int party) { invite(party); }); });
  host.setEnabled(mayFeast, wordsOf(no));
  host.setRedDot(mayFeast && !party);
  const bool many = parties.size() > 1;
  const int next = many ? (shown + 1 == parties.end() ? parties.front() : *(shown + 1)).number : 0;
  choice(2, "下一桌", [this, next] {
    shown_ = next;
    show();
  }).setEnabled(many && own == parties.end(), many ? wordsOf(atAParty) : "没有其他宴会了");
  if (!membership().gains.empty()) {
    act("领收益", [] { openView<GainList>(); });
  } else if (party && own != parties.end() && party->guests.front().id == user().commander().id) {
    act("立即开席", [this, party = party->number, price = kind->startPrice] {
      confirm("花费" + std::to_string(price) + "钻石，不等其他宾客立即开席？",
              [this, party] { start(party); });
    });
  } else {
    act(own == parties.end() ? "入席" : "等候宾客", sit)
        .setEnabled(maySit, party ? wordsOf(no) : "还没有宴会，来做东吧");
  }
  setRedDot(find("foot/redBtn"), maySit || !membership().gains.empty());
}

void PartyView::invite(int kind) {
  request_ = legionModel().ask("legion.hold_party", {{"kind", kind}});
}

void PartyView::join(int party) {
  request_ =
      legionModel().ask("legion.join_party", {{"party", party}}, [this, party](const Reply&) {
        joined_ = party;
        announceFeast();
      });
}

void PartyView::start(int party) {
  request_ = legionModel().ask("legion.start_party", {{"party", party}});
}

// With the last guest the table goes: that it did so for a feast, nothing else tells.
void PartyView::announceFeast() {
  if (!inLegion(user().player())) return;
  const auto& parties = legionModel().state().parties;
  if (!joined_ || std::ranges::find(parties, joined_, &OpenParty::number) != parties.end()) return;
  joined_ = 0;
  toast("宴会开席了，收益可以领取");
}
