#include "view/arena/ArenaView.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "engine/Display.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "rules/Texts.h"
#include "rules/battle/FightRecord.h"
#include "rules/garage/Odds.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/arena/ArenaAwardView.h"
#include "view/arena/ArenaCell.h"
#include "view/arena/AwardPreviewDialog.h"
#include "view/battle/showFight.h"
#include "view/common/HelpDialog.h"
#include "view/common/RedDot.h"
#include "view/common/TouchArea.h"
#include "view/style/Type.h"
#include "view/template/OfferDialog.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 3;
constexpr float kBottomBar = 109, kRule = 565, kWidestBand = 1280;
constexpr Size kRow{1081, 197};
constexpr float kHelpHeight = 606, kHelpGap = 114;

const Arena& arena() {
  return user().get<Arena>();
}

bool cardWaits() {
  return !whyNotDrawArenaCard(user().player());
}

const Entrance entrance{ModuleType::Arena, [] { openView<ArenaView>(); },
                        [] {
                          const int64_t place = arena().place;
                          return place > 0 ? clientText(tables(), kArenaPlace, {place})
                                           : std::string("前往参战");
                        },
                        [] { return arenaFightsLeft(user().player(), user().now()); }};
const RedDotRule dots[] = {{"arena_fight", [] { return hasAttempt(arena().attempts, arenaTerms); }},
                           {"arena", cardWaits},
                           {"arena", {"arena_fight"}}};

}  // namespace

void openPrestigeShop() {
  openView<OfferDialog>(
      OfferDialog::Look{.shop = "arena_shop", .title = "Resources/arena/shop_title.png"});
}

ArenaView::ArenaView()
    : BaseView("view/arena/ArenaView"),
      list_(find("panel"), {0, kBottomBar, 1080, kRule - kBottomBar}, {.size = kRow},
            [this](int row) {
              const ArenaOpponent& opponent = opponents_[size_t(row)];
              auto cell =
                  std::make_unique<ArenaCell>(opponent, [this, opponent] { challenge(opponent); });
              cell->find<Button>("btn").setBright(mayFight_);  // a tap tells why
              addRedDot(cell->find("btn"), "arena_fight");
              return cell;
            }),
      changed_(user().onChange([this] { show(); })) {
  addBackground("Resources/guide/xsyd_0013.jpg");
  letWindBlow();
  useHeader("Resources/arena/title.png");
  find<Button>("helpBtn").onClick([] { openHelp(kHelp); });
  find<Button>("addBtn").onClick(
      [] { offerAttempt(arena().attempts, arenaTerms, "arena.buy_attempt"); });
  auto& band = find<Sprite>("bg");  // the design leaves a gap between it and the list's ground
  band.setSize({band.size().width, band.size().height + 14});
  auto& shop = find<Button>("shopBtn");
  shop.setTitleStyle(type::onPicture(type::name(ink::kCream)));  // grey looks disabled
  shop.onClick(openPrestigeShop);
  auto& preview = find<Button>("previewBtn");
  preview.setTitle("");  // its caption is a picture
  preview.onClick([] { openView<AwardPreviewDialog>(); });
  auto& award = find<ImageView>("awardIcon");
  // The caption would hide a picture of the icon's own size.
  award.setPicture("");
  auto& chest = award.make<Sprite>("Resources/arena/award_icon.png");
  chest.setPosition({23, 44});
  chest.setZ(-1);
  addTouchArea(award, {-46, -2, 139, 92});
  award.onClick([] {
    if (const auto no = whyNotDrawArenaCard(user().player())) return showRefusal(*no);
    openView<ArenaAwardView>();
  });
  showRedDot(makeRedDot(award, Vec2{66, 74}), cardWaits);
  show();
  load();
}

// The bands are designed for the widest stage, which is not the widest screen.
void ArenaView::fit() {
  BaseView::fit();
  const float width = Display::get().screen().width / layout().scale().x;
  const float cover = std::max(1.f, width / kWidestBand);
  for (const char* band : {"bg", "previewAwardBtn", "bottomBG"}) find(band).setScale({cover, 1});
  // The header, which the design lacks, would lie over it: it moves beside the shop's button.
  Node& help = find("helpBtn");
  const Node& panel = find("panel");
  const float left = panel.position().x - panel.size().width * panel.anchor().x;
  help.setPosition({find("shopBtn").position().x - kHelpGap - left, kHelpHeight});
  help.setScale(0.8f);
}

void ArenaView::show() {
  find<Text>("rank").setText(std::to_string(arena().place));
  find<Text>("remain").setText(std::to_string(arenaFightsLeft(user().player(), user().now())));
  find<Text>("winNum").setText(std::to_string(std::min(arena().wins, winsForCard)) + "/" +
                               std::to_string(winsForCard));
  find("addBtn").setDimmed(!mayBuyAttempt(arena().attempts, arenaTerms));  // a tap tells why
  const bool mayFight = mayPlay(arena().attempts, arenaTerms);
  if (std::exchange(mayFight_, mayFight) != mayFight) list_.refresh();
  // Somebody has taken the player's place, or the odds have changed. A fight's answer brings the
  // new opponents itself.
  const bool isStale = arena().place != place_ || formationPower() != power_;
  if (!isFighting_ && !opponents_.empty() && isStale) load();
}

void ArenaView::load() {
  place_ = arena().place;
  power_ = formationPower();
  loading_ =
      requests().send("arena.open", {}, [this](const Reply& reply) { showOpponents(reply); });
}

void ArenaView::showOpponents(const Reply& reply) {
  place_ = arena().place;
  power_ = formationPower();
  opponents_ = reply.get<std::vector<ArenaOpponent>>("opponents");
  list_.show(int(opponents_.size()));
  list_.scrollTo(bestMatch());
}

// The best place that would probably be won, else the weakest opponent. A place below the player's
// own gains nothing but a victory towards the card.
int ArenaView::bestMatch() const {
  const auto isBetter = [](const ArenaOpponent& other) { return other.place < arena().place; };
  const auto match = std::ranges::find_if(opponents_, [&](const ArenaOpponent& other) {
    return isBetter(other) && other.odds >= goodOdds;
  });
  if (match != opponents_.end()) return int(match - opponents_.begin());
  const bool countsBelow = arena().wins < winsForCard;
  const auto weakest = std::ranges::min_element(opponents_, {}, [&](const ArenaOpponent& other) {
    return std::tuple(!countsBelow && !isBetter(other), -other.odds, other.power);
  });
  return int(weakest - opponents_.begin());
}

void ArenaView::challenge(const ArenaOpponent& opponent) {
  useAttempt(arena().attempts, arenaTerms, "arena.buy_attempt",
             [this, opponent] { fight(opponent); });
}

void ArenaView::fight(const ArenaOpponent& opponent) {
  isFighting_ = true;
  request_ = requests().send(
      "arena.challenge",
      {{"place", opponent.place}, {"player", opponent.player}, {"power", opponent.power}},
      [this, before = arena().place](const Reply& reply) {
        isFighting_ = false;
        showOpponents(reply);
        const std::string now = clientText(tables(), kArenaPlace, {arena().place});
        FightEnding ending{.gain = (arena().place < before ? "排名升至" : "排名仍是") + now};
        const ArenaOpponent next = opponents_[size_t(bestMatch())];
        if (next.odds >= goodOdds && hasAttempt(arena().attempts, arenaTerms)) {
          ending.next = {"挑战" + clientText(tables(), kArenaPlace, {next.place}),
                         [this, next] { fight(next); }};
          ending.another = true;
        }
        showFight(reply, std::move(ending));
      },
      [this](Refusal why) {
        isFighting_ = false;
        if (why == arenaPlaceChanged || why == enemyStronger) load();
      });
}
