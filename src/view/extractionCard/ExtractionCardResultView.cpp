#include "view/extractionCard/ExtractionCardResultView.h"

#include "engine/Display.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/TankModel.h"
#include "rules/garage/Newcomer.h"
#include "view/extractionCard/DrawnCard.h"
#include "widget/Toast.h"

namespace {

constexpr Rect kTable{0, 109, 1280, 452};  // between the strip and the title
constexpr Vec2 kMiddle{640, 335};
constexpr Vec2 kCardStep{204, 224};  // distance between two cards
constexpr int kInRow = 5;

}  // namespace

ExtractionCardResultView::ExtractionCardResultView(const DrawResult& result)
    : BaseView("view/extractionCard/ExtractionCardResultView"),
      veil_(find("BG").make<Panel>()),
      strip_(find("BG").make<ImageView>()),
      lights_(find("BG").make<Node>()),
      table_(find("BG").make<Node>("cards")),
      skip_(find("BG").make<Panel>()),
      changed_(user().onChange([this] { showPrice(); })) {
  // The designed background carries all else and can't grow with the screen; nor can the strip.
  find<ImageView>("BG").setPicture("");
  addBackground("Resources/extractionCard/card_0001.jpg");
  hangFromTop({"closeBtn"});
  auto& strip = find<Sprite>("xia_2");
  const Size stripSize = strip.size();
  strip.setPicture("");
  strip.setSize(stripSize);
  strip_.setPicture("Resources/common/img/xia.jpg");
  strip_.setSlice(Rect{40, 20, 1200, 69});
  strip_.setAnchor({0.5f, 0});
  strip_.setPosition({kMiddle.x, 0});
  veil_.setFill(Color{8, 8, 14, 130});  // the cards' light shows only in the dark
  veil_.setZ(-3);
  lights_.setZ(-2);
  strip_.setZ(-1);

  skip_.setName("skip");
  skip_.setPosition({kTable.x, kTable.y});
  skip_.setSize({kTable.width, kTable.height});
  skip_.onClick([this] { turnAll(); });

  find<Button>("returnBtn").onClick([this] { back(); });
  find<Button>("closeBtn").onClick([this] { back(); });
  find<Button>("replayBtn").onClick([this] {
    if (request_) return;
    request_ = recruit(card_, next_, [this](const DrawResult& again) { show(again); });
  });
  show(result);
}

void ExtractionCardResultView::fit() {
  BaseView::fit();
  find("BG").setScale(1);
  const Rect screen = Display::get().screen();
  veil_.setPosition({kMiddle.x - screen.width / 2, 360 - screen.height / 2});
  veil_.setSize({screen.width, screen.height});
  strip_.setSize({screen.width, find("xia_2").size().height});
}

void ExtractionCardResultView::back() {
  close();
  const auto nameOf = [](TankId tank) { return tables().of<TankModel>().at(tank).name; };
  for (const TankId tank : newTanks_) {
    if (!user().get<Garage>().tanks.contains(tank)) continue;  // decomposed meanwhile
    const TankId other = surpassedBy(tables(), user().player(), tank);
    if (other == TankId{}) continue;
    return toast(nameOf(tank) + "潜力高于上阵的" + nameOf(other) + "，训练后可以替换");
  }
}

void ExtractionCardResultView::show(const DrawResult& result) {
  for (const size_t card : result.newTanks) newTanks_.push_back(TankId{result.awards[card].id});
  card_ = result.card;
  next_ = result.draw == Draw::Ten ? Draw::Ten : Draw::Single;
  showTitle(result);
  showPrice();
  deal(result);
}

void ExtractionCardResultView::showTitle(const DrawResult& result) {
  const bool ten = result.draw == Draw::Ten;
  const bool tank = !result.awards.empty() && result.awards.front().type == AwardType::Tank;
  find("titleTen").setVisible(ten);
  find("titleCard").setVisible(!ten && tank);
  find("titleItem").setVisible(!ten && !tank);
}

void ExtractionCardResultView::deal(const DrawResult& result) {
  constexpr float dealing = 0.05f, turning = 0.16f, suspense = 0.5f;
  lights_.removeChildren();
  table_.removeChildren();
  cards_.clear();
  const int count = int(result.awards.size());
  float turned = 0.3f + dealing * float(count);
  for (int i = 0; i < count; ++i) {
    auto& card = table_.make<DrawnCard>(result.awards[i], result.newTanks.contains(i), lights_);
    card.setName("card" + std::to_string(i + 1));
    if (count == 1) {
      card.setScale(1.5f);
      card.setPosition(kMiddle + Vec2{0, 24});  // clear of what the catalogue tells below
    } else {
      const int row = i / kInRow;
      card.setPosition(kMiddle + Vec2{kCardStep.x * float(i % kInRow - kInRow / 2),
                                      kCardStep.y * (0.5f - float(row))});
    }
    if (card.isRare()) turned += suspense;
    card.play({kMiddle.x, 0}, dealing * float(i), turned);
    turned += turning;
    cards_.push_back(&card);
  }
  skip_.setVisible(true);
  playing_ = ticker().after(turned + turning, [this] { skip_.setVisible(false); });
}

void ExtractionCardResultView::turnAll() {
  playing_.end();
  skip_.setVisible(false);
  for (DrawnCard* card : cards_) card->finish();
}

void ExtractionCardResultView::showPrice() {
  const AwardEntry price = priceOf(user().player(), card_, next_);
  const int64_t held = amountOf(user().player(), price.type, price.id, user().now());
  const bool inDiamonds = price.type == AwardType::Diamond;
  find<Button>("replayBtn")
      .setBright(whyNotDraw(user().player(), card_, next_, user().now()) != noSilverDraws);
  const char* const picture = price.type == AwardType::Silver ? "Resources/common/icon/coin/3.png"
                                                              : "Resources/common/icon/CK_16.png";
  for (const char* icon : {"itemIcon", "itemIcon1"}) {
    find<Sprite>(icon).setPicture(picture);
    find(icon).setVisible(!inDiamonds);
  }
  for (const char* icon : {"diamondIcon", "diamondIcon1"}) find(icon).setVisible(inDiamonds);
  for (const auto& [node, amount] : {std::pair{"diamondTxt", held}, {"needTxt", price.num}}) {
    auto& text = find<Text>(node);
    text.setBox({});  // eight digits would wrap in it
    text.setMaxWidth(91);
    text.setText(std::to_string(amount));
  }
}
