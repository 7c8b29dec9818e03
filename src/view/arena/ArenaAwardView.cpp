#include "view/arena/ArenaAwardView.h"

#include "command/AwardCommand.h"
#include "engine/Sprite.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/contest/Arena.h"
#include "view/common/AwardItem.h"
#include "view/common/Ground.h"

namespace {

constexpr float kStep = 212;
constexpr float kTitle = 588;
constexpr float kMiddle = 320;  // between title and caption
constexpr Color kLeft{120, 120, 120};
constexpr float kLookAround = 0.8f;  // seconds in which the other cards can be seen

class ArenaAwardCard : public BaseItem {
 public:
  explicit ArenaAwardCard(std::function<void()> pick) : BaseItem("view/arena/ArenaAwardCard") {
    find<ImageView>("card").onClick(std::move(pick));
  }
};

}  // namespace

ArenaAwardView::ArenaAwardView() : BaseView("view/arena/ArenaAwardView") {
  useHeader("Resources/arena/title.png");
  freeBackground("panel", "Resources/arena/JJC_0021.jpg");
  Node& ground = find("panel");
  ground.find("Image_1").setPosition({640, kTitle});  // below the header, which the design lacks
  ground.find("JJC_0018_4").setPosition({640, 60});
  ground.find("JJC_0018_4").setScale(1.2f);
  addGround(ground, {410, 36, 460, 48});
  const float first = ground.size().width / 2 - kStep * (arenaCards - 1) / 2;
  for (size_t card = 0; card < arenaCards; ++card) {
    cards_.push_back(&ground.make<ArenaAwardCard>([this, card] { pick(card); }));
    cards_.back()->setName("card" + std::to_string(card + 1));
    cards_.back()->setPosition({first + kStep * float(card), kMiddle});
  }
}

void ArenaAwardView::pick(size_t card) {
  if (drawn_) return;
  request_ = requests().send("arena.draw_card", {}, [this, card](const Reply& reply) {
    drawn_ = true;
    const auto others = reply.get<AwardList>("others");
    const AwardList awards = reply.awards();
    size_t next = 0;
    for (size_t i = 0; i < cards_.size(); ++i) {
      turnOver(i, i == card ? awards.front() : others.at(next++), i == card);
    }
    closing_ = ticker().after(kLookAround, [this, awards] {
      close();
      showAwards(awards);
    });
  });
}

void ArenaAwardView::turnOver(size_t card, const AwardEntry& award, bool own) {
  Node& place = *cards_[card];
  place.make<AwardItem>(award, true).setScale(1.2f);
  place.find("card").setColor(own ? Color{} : kLeft);
  if (own) place.setScale(1.08f);
}
