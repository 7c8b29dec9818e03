#include "view/extractionCard/ExtractionCardView.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/extractionCard/ExtractionCardAward.h"
#include "view/extractionCard/ExtractionCardResultView.h"
#include "view/style/Type.h"
#include "widget/Amount.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Recruitment, [] { openView<ExtractionCardView>(); }};

bool isFree(RecruitCard card) {
  return !whyNotDraw(user().player(), card, Draw::Free, user().now());
}

const RedDotRule freeDraw{
    "mv_ext_card", [] { return isFree(RecruitCard::Field) || isFree(RecruitCard::FiringLine); }};

// Of a hundred free draws so many bring a tank that the player doesn't have. The firing line always
// brings a tank, the field iron as well.
int oddsOfNewTank(RecruitCard card) {
  if (!isFree(card)) return 0;
  const auto& owned = user().get<Garage>().tanks;
  int all = 0, fresh = 0;
  const bool inField = card == RecruitCard::Field;
  for (const auto& chance :
       tables().of<RecruitChance>(inField ? "recruit_one" : "recruit_two").rows()) {
    const AwardEntry& award = chance.award.front();
    all += chance.weight;
    if (award.type == AwardType::Tank && !owned.contains(TankId{award.id})) fresh += chance.weight;
  }
  return fresh * 100 / all;
}

const Advice freeTanks{
    ModuleType::Recruitment, [](Advisor& advisor) {
      if (!isFree(RecruitCard::Field) && !isFree(RecruitCard::FiringLine)) return;
      const int odds =
          std::max(oddsOfNewTank(RecruitCard::Field), oddsOfNewTank(RecruitCard::FiringLine));
      if (!advisor.lacksTanks() || odds == 0)
        return advisor.suggest({.name = "招募战车", .line = "军资基地可以免费招募一次"}, 0);
      advisor.suggest({.name = "招募战车",
                       .line = odds == 100 ? "阵型还有空位，军资基地可以免费招募"
                                           : "免费招募有机会得到新战车，补上空位"},
                      // One more tank does as much as each of the others.
                      10 * odds / std::max(1, int(fieldedTanks().size())));
    }};

}  // namespace

ExtractionCardView::ExtractionCardView()
    : BaseView("view/extractionCard/ExtractionCardView"),
      following_(followTime([this] { showState(); }, [this] { showWaits(); })) {
  // The designed background carries all else and can't grow with the screen: another one does.
  auto& content = find<Sprite>("JDZ_2_1");
  const Size size = content.size();
  content.setPicture("");
  content.setSize(size);
  addBackground("Resources/extractionCard/card_0001.jpg");
  hangFromTop({"JDZ_8_8", "CK_1_9", "shopBtn", "res", "closeBtn"});

  const struct {
    const char* button;
    RecruitCard card;
    Draw draw;
  } draws[] = {{"leftBtn0", RecruitCard::Field, Draw::Free},
               {"leftBtn1", RecruitCard::Field, Draw::Single},
               {"leftBtn2", RecruitCard::Field, Draw::Ten},
               {"rightBtn0", RecruitCard::FiringLine, Draw::Free},
               {"rightBtn1", RecruitCard::FiringLine, Draw::Single},
               {"rightBtn2", RecruitCard::FiringLine, Draw::Ten}};
  for (const auto& [button, card, kind] : draws) {
    find<Button>(button).onClick([this, card = card, kind = kind] { recruitWith(card, kind); });
  }

  // The designed touch area shows nothing.
  auto& awards = find<Panel>("awardBtn");
  awards.onClick([] { openView<ExtractionCardAward>(); });
  const Vec2 middle = awards.position() + Vec2{awards.size().width / 2, awards.size().height / 2};
  content.make<Sprite>("Resources/extractionCard/chest.png").setPosition(middle);
  auto& caption = content.make<Text>("累计奖励", 18);
  caption.setStyle(type::onPicture(type::small(ink::kGold)));
  caption.setPosition(middle - Vec2{0, 42});
  find("icon_hd_2").setZ(1);

  silverDraws_ = &content.make<Text>();
  silverDraws_->setName("silverDraws");
  silverDraws_->setStyle(type::onPicture(type::small()));
  silverDraws_->setPosition({find("leftBtn2").position().x, find("needItemTxt").position().y});

  priceRule_ = &content.make<Text>("价格随等级上涨");
  priceRule_->setName("priceRule");
  priceRule_->setStyle(find<Text>("timeTxt1").style());
  priceRule_->setAnchor({1, 0.5f});
  priceRule_->setPosition({586, 82});

  find<Button>("shopBtn").onClick([] { openModule(ModuleType::Shop); });
  find<Button>("closeBtn").onClick([this] { close(); });
  showState();
}

void ExtractionCardView::fit() {
  BaseView::fit();
  find("JDZ_2_1").setScale(1);
}

void ExtractionCardView::recruitWith(RecruitCard card, Draw draw) {
  if (request_) return;
  request_ = recruit(card, draw,
                     [](const DrawResult& result) { openView<ExtractionCardResultView>(result); });
}

void ExtractionCardView::showState() {
  auto& orders = find<Text>("needItemTxt");
  type::onPicture(orders);
  orders.setText("拥有招募令：" + std::to_string(ordersOf(user().player())));
  silverDraws_->setText("银币招募剩" +
                        std::to_string(silverDrawsLeft(user().player(), user().now())) + "次");
  showWhole(find<Text>("silverTxt"), user().amount(AwardType::Silver), 100);
  showWhole(find<Text>("diamondTxt"), user().amount(AwardType::Diamond), 100);
  showWaits();
  showFieldPrice(Draw::Single, "leftBtn1/Sprite_1", "leftBtn1/timeTxt1_0");
  showFieldPrice(Draw::Ten, "leftBtn2/Sprite_1_0", "leftBtn2/timeTxt1_0_0");
  const AwardEntry ten = priceOf(user().player(), RecruitCard::Field, Draw::Ten);
  priceRule_->setVisible(ten.type == AwardType::Silver);
  const auto diamonds = [](Draw draw) {
    return std::to_string(priceOf(user().player(), RecruitCard::FiringLine, draw).num);
  };
  find<Text>("rightBtn1/timeTxt1_0_0_0_0").setText(diamonds(Draw::Single));
  find<Text>("rightBtn2/timeTxt1_0_0_0_0_0").setText(diamonds(Draw::Ten));
  find("icon_hd_2")
      .setVisible(awardWaits(tables(), user().player(), recruitMilestones, user().now()));
}

void ExtractionCardView::showWaits() {
  showFree(RecruitCard::Field, "leftBtn0", "leftBtn1", "timeTxt1");
  showFree(RecruitCard::FiringLine, "rightBtn0", "rightBtn1", "timeTxt2");
}

void ExtractionCardView::showFree(RecruitCard card, const char* free, const char* single,
                                  const char* time) {
  const bool due = isFree(card);
  find(free).setVisible(due);
  find(single).setVisible(!due);
  const Time left = user().get<Recruitment>().freeFrom(card) - user().now();
  find<Text>(time).setText(due ? "可免费领取军火" : clockText(left) + "后免费");
}

// Without enough orders silver pays.
void ExtractionCardView::showFieldPrice(Draw draw, const char* icon, const char* amount) {
  const AwardEntry price = priceOf(user().player(), RecruitCard::Field, draw);
  const bool inSilver = price.type == AwardType::Silver;
  find<Sprite>(icon).setPicture(inSilver ? "Resources/common/icon/coin/3.png"
                                         : "Resources/common/icon/10.png");
  // It looks closed, yet tells why when it is pressed.
  find<Button>(draw == Draw::Ten ? "leftBtn2" : "leftBtn1")
      .setBright(whyNotDraw(user().player(), RecruitCard::Field, draw, user().now()) !=
                 noSilverDraws);
  find<Text>(amount).setMaxWidth(62);
  find<Text>(amount).setText(inSilver ? shortNumber(price.num) : "X " + std::to_string(price.num));
}
