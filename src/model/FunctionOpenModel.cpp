#include "model/FunctionOpenModel.h"

#include <algorithm>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/EventModel.h"
#include "model/GuideModel.h"
#include "rules/Unlocks.h"
#include "rules/campaign/Guide.h"
#include "rules/daily/SignIn.h"
#include "rules/event/LoginGift.h"
#include "utils/AwardUtils.h"
#include "view/Entrance.h"
#include "view/activity/BattleRoomView.h"
#include "view/battle/BattleResultView1.h"
#include "view/campaign/SceneView.h"
#include "view/guide/triggerGuide/FunctionOpenDialog.h"
#include "view/main/MainView.h"
#include "view/main/WorldBossNoticeDialog.h"
#include "view/operatingActivities/achieve_share/AchieveShareDialog.h"
#include "widget/ViewStack.h"

namespace {

bool waits(const Introduction& introduction) {
  const auto& guide = user().get<Guide>();
  return !guide.knowsTown && !guide.introduced.contains(introduction.id) &&
         introduction.isDue(tables(), user().player(), user().now()) &&
         !pauses(introduction.module) &&
         (introduction.module == ModuleType::None || hasEntrance(introduction.module));
}

// The login gift that can be claimed now, or null. Nobody is told of one before the town shows the
// way there.
std::optional<Rung> giftOfToday() {
  if (!townShows(ModuleType::LoginGift)) return std::nullopt;
  for (const Rung& rung : loginGifts.rungs(tables(), user().player(), user().now())) {
    if (rung.isReady()) return rung;
  }
  return std::nullopt;
}

// Who goes on at once isn't held up. Longer than a double tap.
constexpr float kBeforeWords = 0.6f;

// What is said about a defeat that this would mend: a word of its own, or the general one.
const Introduction& wordOfComfort(const BattleResultView1& result) {
  ModuleType remedy = result.remedy();
  if (remedy == ModuleType::Recruitment) remedy = ModuleType::Formation;
  if (remedy == ModuleType::Formation && !result.hasFreePlace()) remedy = ModuleType::None;
  const Introduction* general = nullptr;
  for (const Introduction& word : tables().of<Introduction>()) {
    if (!word.afterDefeat) continue;
    if (word.module == remedy) return word;
    if (word.module == ModuleType::None) general = &word;
  }
  return *general;
}

// What the instructor says on the days of the first week, from the second one on, once he has
// greeted the player. The gift's name stands between the two parts.
constexpr std::pair<const char*, const char*> kFirstDays[] = {
    {"你早了四秒。门口停着", "。钥匙归你。"},
    {"鹅站岗，没睡。库房送来", "。签收。"},
    {"表停了，你没停。", "到了。去领。"},
    {"昨夜打雷。报告也这么写。", "在门口，别淋着。"},
    {"新兵会敬礼了。用左手。", "归你，不归他们。"},
    {"第七天。我数着。", "，最后一份。往后自己挣。"},
};

std::string greetingAfter(int64_t daysAway) {
  const std::string late = "你晚了" + std::to_string(daysAway) + "天。锅给你留着。";
  if (daysAway >= 7) return late;
  const int hour = hourOf(user().now());
  const std::string greeting = hour < 11 ? "早。" : hour < 18 ? "来了。" : "晚上好。";
  const auto gift = giftOfToday();
  const int64_t day = gift ? gift->progress.have - 2 : -1;
  if (day < 0 || day >= std::ssize(kFirstDays))
    return daysAway > 2 ? late : greeting + "你早了四秒。";
  const AwardList award = loginGifts.awardOf(tables(), user().player(), int(day) + 2);
  const auto& [before, after] = kFirstDays[day];
  return greeting + before + lookOf(award.front()).name + after;
}

}  // namespace

FunctionOpenModel::FunctionOpenModel()
    : switched_(user().onSwitch([this] { plan_ = {}; })),
      topChanged_(views().onTopChange([this] {
        layer_.clear();
        // Once a screen has opened over the town, coming back is a new return.
        const BaseView* top = views().top();
        if (top && top->opaque() && top->name() != "MainView") plan_.hasSpoken = false;
        timer_ = ticker().after(kBeforeWords, [this] { go(); });
      })),
      pressed_(touches().tapped.listen([this](const Widget& widget) {
        if (!widget.standsIn(views().notices())) layer_.clear();
      })),
      timePassed_(user().onTime([] {
        const bool isGuided = user().get<Guide>().step != Guide::finished;
        if (!isGuided && dynamic_cast<MainView*>(views().top())) announceWorldBoss();
      })),
      // What the player has found alone needs no introduction.
      opened_(moduleOpened().listen([this](ModuleType module) {
        if (const Unlock* feature = unlockOf(tables(), module)) {
          std::erase(plan_.newest, feature);
          if (plan_.inRoom == feature) plan_.inRoom = nullptr;
        }
        for (const Introduction& introduction : tables().of<Introduction>()) {
          // Letters may come before their introduction is due.
          const bool isRead = module == ModuleType::Mail &&
                              !user().get<Guide>().introduced.contains(introduction.id);
          if (introduction.module == module && (isRead || waits(introduction)))
            requests().tell("guide.introduce", {{"row", introduction.id}});
        }
      })) {}

void FunctionOpenModel::go() {
  const auto& guide = user().get<Guide>();
  BaseView* top = views().top();
  if (!top || guide.step != Guide::finished) return;
  if (top->isArriving() || touches().isHeld()) {
    timer_ = ticker().after(0.2f, [this] { go(); });
    return;
  }
  if (auto* result = dynamic_cast<BattleResultView1*>(top)) return speakOfDefeat(*result);
  if (auto* scene = dynamic_cast<SceneView*>(top)) return speakOfFight(*scene);
  if (top->name() == "ActivitiesList") return pointInto(*top);
  if (auto* room = dynamic_cast<BattleRoomView*>(top)) return pointInto(*room);
  auto* town = dynamic_cast<MainView*>(top);
  if (!town) return;
  if (greet()) return;
  const int level = user().commander().level;
  auto opened = unlockedBetween(tables(), guide.toldLevel, level);
  // An event that pauses is introduced once it runs.
  std::erase_if(opened, [](const Unlock* feature) { return pauses(feature->view); });
  if (plan_.announced < opened.size()) {
    const Unlock* feature = opened[plan_.announced++];
    plan_.newest.push_back(feature);
    plan_.hasSpoken = false;  // a word about it follows, whatever has been said before
    openView<FunctionOpenDialog>(*feature);
    return;
  }
  if (guide.toldLevel < level) requests().tell("guide.told_level");
  plan_.announced = 0;
  if (announceWorldBoss()) return;
  if (!plan_.hasSpoken && speakUp(*town)) {
    plan_.hasSpoken = true;
  } else if (std::exchange(plan_.giftWaits, false) && giftOfToday()) {
    lead(*town, ModuleType::LoginGift);
  }
}

// It opens by itself at the day's first return to the town, once it has been introduced.
bool FunctionOpenModel::openSignIn() {
  constexpr int kIntroduced = 4;
  const int64_t today = dayOf(user().now());
  if (!user().get<Guide>().introduced.contains(kIntroduced) ||
      user().get<SignIns>().isDone(user().now()) || plan_.signInShown == today)
    return false;
  plan_.signInShown = today;
  openModule(ModuleType::SignIn);
  return true;
}

// One new thing at each return.
bool FunctionOpenModel::speakUp(MainView& town) {
  for (const Introduction& introduction : tables().of<Introduction>()) {
    // What has just been announced is what is spoken of and pointed at.
    const bool isAbout =
        plan_.newest.empty() || unlockOf(tables(), introduction.module) == plan_.newest.front();
    if (!isAbout || introduction.module == ModuleType::None || !waits(introduction)) continue;
    introduce(introduction, town);
    return true;
  }
  if (openSignIn() || inviteToShare()) return true;
  if (plan_.newest.empty()) return false;
  const Unlock* feature = plan_.newest.front();
  plan_.newest.erase(plan_.newest.begin());
  // Advancing is introduced once there is material for it.
  if (feature->view == ModuleType::Advance) return false;
  plan_.inRoom = feature;
  offer(town.entryOf(*feature));
  return true;
}

// A mere word is about the next fight or the last one, and would come too late in the town.
void FunctionOpenModel::speakOfFight(SceneView& scene) {
  for (const Introduction& introduction : tables().of<Introduction>()) {
    if (introduction.module == ModuleType::None && waits(introduction))
      return say(introduction, [this] { layer_.clear(); });
  }
  if (scene.isBehind()) offer(&scene.find("closeBtn"));
}

// Words and ring are about what the page itself names as the best remedy; bad luck needs none.
void FunctionOpenModel::speakOfDefeat(BattleResultView1& result) {
  const auto& guide = user().get<Guide>();
  Node* gap = result.lookFor("gap");
  if (!gap || result.remedy() == ModuleType::None || guide.knowsTown) return;
  const Introduction& word = wordOfComfort(result);
  if (guide.introduced.contains(word.id)) return;
  say(word, [this, gap] { offer(gap); });
}

// The instructor is there before the player, every morning.
bool FunctionOpenModel::greet() {
  const auto& guide = user().get<Guide>();
  const int64_t away = dayOf(user().now()) - guide.greeted;
  if (guide.knowsTown || away <= 0 || requests().pending()) return false;
  plan_.giftWaits = true;
  layer_.mention({.picture = "Resources/guide/role/lead_26.png",
                  .speaker = "科瓦奇",
                  .text = greetingAfter(away)},
                 [this] {
                   requests().tell("guide.greet");
                   layer_.clear();
                   go();
                 });
  return true;
}

// A player who quits before reading it hears it again.
void FunctionOpenModel::say(const Introduction& introduction, std::function<void()> next) {
  layer_.mention({.picture = introduction.picture(),
                  .speaker = introduction.speaker,
                  .text = introduction.text},
                 [id = introduction.id, next = std::move(next)] {
                   requests().tell("guide.introduce", {{"row", id}});
                   next();
                 });
}

void FunctionOpenModel::introduce(const Introduction& introduction, MainView& town) {
  std::erase(plan_.newest, unlockOf(tables(), introduction.module));
  say(introduction, [this, &town, module = introduction.module] { lead(town, module); });
}

void FunctionOpenModel::lead(MainView& town, ModuleType module) {
  plan_.event = module;
  Node* entry = town.entryOf(module);
  const Unlock* feature = plan_.inRoom = unlockOf(tables(), module);
  offer(entry || !feature ? entry : town.entryOf(*feature));
}

// To the event that the player has just been led to.
void FunctionOpenModel::pointInto(BaseView& events) {
  const ModuleType module = std::exchange(plan_.event, ModuleType::None);
  for (const TimedEvent* event : TimedEvent::all()) {
    const EventDates* dates = event->dates(tables());
    if (module == ModuleType::None || !dates || dates->module != module) continue;
    Node* item = events.lookFor(event->name());
    return offer(item ? &item->find("openBtn") : nullptr);
  }
}

void FunctionOpenModel::pointInto(BattleRoomView& room) {
  const Unlock* feature = std::exchange(plan_.inRoom, nullptr);
  offer(feature && !pauses(feature->view) ? room.cardOf(feature->feature) : nullptr);
}

// Any tap removes the ring.
void FunctionOpenModel::offer(Node* entry) {
  layer_.clear();
  if (entry) layer_.point({.target = entry, .isOffer = true});
}
