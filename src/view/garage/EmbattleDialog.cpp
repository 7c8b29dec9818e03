#include "view/garage/EmbattleDialog.h"

#include <algorithm>

#include "engine/Display.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/Texts.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/TankStrength.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/garage/EmbattleTankImg.h"
#include "view/garage/GarageTankCell.h"
#include "view/style/Type.h"
#include "widget/Amount.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance formationEntrance{ModuleType::Formation, [] { openView<EmbattleDialog>(); }};
constexpr int kOfTheRightLine = 30;  // thousandths of the formation's power

const RedDotRule aPlaceIsFree{"mv_embattle", [] {
                                const auto& garage = user().get<Garage>();
                                const size_t fielded = fieldedTanks().size();
                                return fielded < garage.formation.size() &&
                                       fielded < garage.tanks.size();
                              }};

void adviseOnPlaces(Advisor& advisor) {
  const TankPlaces& places = user().get<Garage>().formation;
  const auto reserves = reserveTanks(places);
  TankPlaces filled = places;
  size_t joining = 0;
  while (joining < reserves.size() && std::ranges::count(filled, TankId{}) > 0) {
    const TankId tank = reserves[joining++];
    *std::ranges::find(filled, TankId{}) = tank;
    filled = inOwnLine(tables(), filled, tank);
  }
  if (joining > 0) {
    const std::string more = joining > 1 ? "等" + std::to_string(joining) + "辆战车" : "";
    advisor.offer({.name = "补满阵型",
                   .line = "阵型还有空位，" + nameOf(reserves.front()) + more + "可以上阵"},
                  [&](Trial& trial) { trial.player().edit<Garage>().formation = filled; });
  }
  for (const TankId tank : fieldedTanks()) {
    if (inOwnLine(tables(), places, tank) == places) continue;
    const bool isGun = tables().of<TankModel>().at(tank).type == TankClass::Gun;
    return advisor.suggest(
        {.name = "调整阵型", .line = nameOf(tank) + (isGun ? "站后排火力更猛" : "站前排更扛打")},
        kOfTheRightLine);
  }
}
const Advice onPlaces{ModuleType::Formation, adviseOnPlaces};

constexpr float kReserveSize = 0.78f, kSlack = 12, kReach = 110;

class Board : public BaseItem {
 public:
  Board() : BaseItem("view/garage/EmbattleBoard") {}
};

}  // namespace

EmbattleDialog::EmbattleDialog(Battle battle)
    : BaseDialog("view/garage/EmbattleDialog"),
      board_(&make<Board>()),
      places_(user().get<Garage>().formation) {
  board_->setZ(-1);
  board_->find<Widget>("closeBtn").onClick([this] { close(); });
  board_->find<Widget>("reserveBg").onClick([this] { put(chosen_, kNone); });
  closeOutside();

  for (int place = 0; place < int(places_.size()); ++place) {
    find<Widget>("p" + std::to_string(place + 1)).onClick([this, place] { tapPlace(place); });
  }
  auto& title = find<Sprite>("battleTitle");
  title.setVisible(!battle.title.empty());
  title.setPicture(battle.title);
  title.setZ(1);
  title.setPosition(title.position() + Vec2{44, 0});  // clear of the front row's name
  auto& strip = title.parent()->make<Sprite>("Resources/common/img/tip_detail.png");
  strip.setVisible(title.visible());
  strip.setPosition(title.position());
  strip.setScale({(title.size().width + 80) / strip.size().width, 1});
  auto& go = find<Button>("goBtn");
  go.setVisible(bool(battle.go));
  if (battle.go) {
    // The area draws nothing.
    for (const char* part :
         {"Resources/common/button/btn_3.png", "Resources/common/txt/kaishizhandou.png"}) {
      go.make<Sprite>(part).setPosition({go.size().width / 2 - 24, go.size().height / 2});
    }
    go.onClick([this, fight = std::move(battle.go)] {
      close();
      fight();
    });
  }

  auto& scroll = board_->find<ScrollView>("reserves");
  const Size cell = GarageTankCell::cell;
  list_ = std::make_unique<ListView>(
      scroll,
      ListView::Cell{{cell.width * kReserveSize, cell.height * kReserveSize},
                     GarageTankCell::origin * kReserveSize},
      [this](int row) {
        const TankId tank = reserves_[row];
        auto card = std::make_unique<GarageTankCell>(tank);
        card->setScale(kReserveSize);
        for (const char* words : {"tankLevel", "tankName"}) {
          card->find(words).setScale(1 / kReserveSize);  // stay readable
        }
        card->select(tank == chosen_);
        card->find("redDot").setVisible(placeOf(TankId{}) != kNone);
        card->onTouch([this, tank](const Touch& touch) {
          follow(tank, touch, [this, tank] { tapReserve(tank); });
        });
        return card;
      });
  show();
  changed_ = user().onChange([this] {
    if (held_ || sending_) return;
    places_ = user().get<Garage>().formation;
    show();
  });
}

void EmbattleDialog::fit() {
  BaseDialog::fit();
  board_->setPosition({(size().width - canvas().width) / 2, 0});
}

void EmbattleDialog::show() {
  int64_t power = 0;
  Node& field = find("placeNode");
  for (int place = 0; place < int(places_.size()); ++place) {
    const std::string number = std::to_string(place + 1);
    if (Node* old = field.lookFor("tank" + number)) old->remove();
    Node& plate = find("p" + number);
    plate.removeChildren();
    const TankId tank = places_[place];
    if (tank == TankId{}) continue;
    if (tank == chosen_) {
      auto& glow = plate.make<Sprite>("Resources/common/img/D_6.png");
      glow.setPosition({plate.size().width / 2, plate.size().height / 2});
      glow.setScale({2.6f, 1.8f});
    }
    power += powerOf(tank);
    auto& image = field.make<EmbattleTankImg>(tank);
    image.setName("tank" + number);
    image.setPosition(plate.position());
    if (inOwnLine(tables(), places_, tank) != places_) {
      const bool inFront = place < int(places_.size()) / 2;
      auto& advice = image.make<Text>(inFront ? "宜站后排" : "宜站前排", 20);
      advice.setStyle(type::onPicture(type::small(ink::kGreen)));
      advice.setPosition({image.size().width / 2, image.size().height - 8});
    }
    image.onTouch([this, tank, place](const Touch& touch) {
      follow(tank, touch, [this, place] { tapPlace(place); });
    });
  }
  showAmount(board_->find<Text>("power"), power);

  reserves_ = reserveTanks(places_);
  list_->show(int(reserves_.size()));
  board_->find("allPlaced").setVisible(reserves_.empty());
}

int EmbattleDialog::placeOf(TankId tank) const {
  const auto place = std::find(places_.begin(), places_.end(), tank);
  return place == places_.end() ? kNone : int(place - places_.begin());
}

int EmbattleDialog::placeAt(Vec2 position) {
  int nearest = kNone;
  float distance = kReach;
  for (int place = 0; place < int(places_.size()); ++place) {
    Node& plate = find("p" + std::to_string(place + 1));
    const Vec2 middle = plate.toScreen()({plate.size().width / 2, plate.size().height / 2});
    if ((middle - position).length() >= distance) continue;
    nearest = place;
    distance = (middle - position).length();
  }
  return nearest;
}

void EmbattleDialog::tapPlace(int place) {
  if (chosen_ != TankId{} && places_[place] != chosen_) return put(chosen_, place);
  chosen_ = chosen_ == TankId{} ? places_[place] : TankId{};
  show();
}

void EmbattleDialog::tapReserve(TankId tank) {
  const int chosenPlace = chosen_ == TankId{} ? kNone : placeOf(chosen_);
  if (chosenPlace != kNone) return put(tank, chosenPlace);
  if (const int free = placeOf(TankId{}); free != kNone) {
    TankPlaces places = places_;
    places[free] = tank;
    return order(inOwnLine(tables(), places, tank));
  }
  chosen_ = chosen_ == tank ? TankId{} : tank;  // the next tap says whose place it takes
  show();
}

// A touch on a tank: a tap, or a drag that takes the tank along.
void EmbattleDialog::follow(TankId tank, const Touch& touch, const std::function<void()>& tap) {
  if (touch.phase == Touch::Phase::Moved) {
    if (!held_ && (touch.position - touch.start).length() > kSlack) {
      held_ = &make<Sprite>(tankBattlePicture(tank));
      held_->setFlip(true, false);
    }
    if (held_) held_->setPosition(toScreen().inverse()(touch.position));
    return;
  }
  if (touch.phase == Touch::Phase::Began) return;
  const bool dropped = held_ && touch.phase == Touch::Phase::Ended;
  if (held_)
    held_->remove();
  else if (touch.phase == Touch::Phase::Ended && touch.inside)
    tap();
  held_ = nullptr;
  if (!dropped) return;
  Node& reserves = board_->find("reserveBg");
  const int place = placeAt(touch.position);
  if (place != kNone)
    put(tank, place);
  else if (reserves.bounds().contains(touch.position))
    put(tank, kNone);
}

void EmbattleDialog::put(TankId tank, int place) {
  const int from = tank == TankId{} ? kNone : placeOf(tank);
  TankPlaces places = places_;
  if (place == kNone) {
    if (from == kNone) return;
    places[from] = {};
  } else if (from == kNone) {
    places[place] = tank;
  } else {
    std::swap(places[from], places[place]);
  }
  order(places);
}

void EmbattleDialog::order(const TankPlaces& places) {
  chosen_ = {};
  if (places != places_) {
    if (const auto no = whyNotEmbattle(user().player(), places)) {
      toast(resultMessage(tables(), *no));
    } else {
      places_ = places;
      // Shown at once; what the server holds comes back if it refuses.
      sending_ = requests().send("garage.embattle", {{"tanks", places}}, {}, [this](Refusal) {
        places_ = user().get<Garage>().formation;
        show();
      });
    }
  }
  show();
}
