#include "view/campaign/SceneView.h"

#include <algorithm>
#include <utility>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Pictures.h"
#include "engine/ScrollView.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/StrongModel.h"
#include "rules/Texts.h"
#include "rules/campaign/Campaign.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/battle/showFight.h"
#include "view/campaign/AutoFightDialog.h"
#include "view/campaign/ChapterOpenTip.h"
#include "view/campaign/ChapterView.h"
#include "view/campaign/CheckpointAwardDialog.h"
#include "view/campaign/CheckpointPowerDialog.h"
#include "view/campaign/HowToPlayDialog.h"
#include "view/common/AwardRow.h"
#include "view/common/EnergyNode.h"
#include "view/garage/EmbattleDialog.h"
#include "view/scene/MainScene.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kRow = 158;
constexpr Rect kCheckpoints{15, 14, 270, 562};            // inside its frame
constexpr Rect kStory{30, 82, 510, 256};                  // between title and signature
constexpr int kLastWord = 12002, kLastSignature = 12003;  // texts that follow the last letter

// The way back leads over the map, as it does for who came from there.
SceneView& openScene(const Scene& scene) {
  if (!views().find("ChapterView")) openView<ChapterView>(scene.chapter);
  return openView<SceneView>(scene.id);
}

const Entrance anyCheckpoint{ModuleType::AnyCheckpoint, [] {
                               openScene(currentScene(tables(), user().get<CampaignProgress>()));
                             }};

// The latest one that can be swept now, or null: a scene's last battle is won a few times a day.
const Checkpoint* battleToSweep() {
  const auto& battles = tables().of<Checkpoint>().rows();
  const auto found = std::find_if(battles.rbegin(), battles.rend(), [](const Checkpoint& battle) {
    return !whyNotSweep(user().player(), battle, 1, user().now());
  });
  return found == battles.rend() ? nullptr : &*found;
}

void goSweep(const Checkpoint& battle) {
  const Scene& scene = tables().of<Scene>().at(battle.scene);
  openScene(scene).choose(&checkpointsOf(tables(), scene.id).at(battle.id));
}

const Advice sweeping{ModuleType::Campaign, [](Advisor& advisor) {
                        const Checkpoint* battle = battleToSweep();
                        if (!battle) return;
                        advisor.lead({.name = "扫荡关卡",
                                      .line = "扫荡打过的关卡，赢取物资和经验",
                                      .place = [battle] { goSweep(*battle); }});
                      }};

const WayOut moreWins{noWinsLeft,
                      [] { toast(untilVip(noWinsLeft, "可增加次数", eliteWinsPerDay)); }};

ScrollView& addScroll(Node& parent, const char* name, Rect place) {
  auto& scroll = parent.make<ScrollView>();
  scroll.setName(name);
  scroll.setPosition({place.x, place.y});
  scroll.setSize({place.width, place.height});
  scroll.setBounce(true);
  return scroll;
}

const CampaignProgress& progress() {
  return user().get<CampaignProgress>();
}

// Once the last checkpoint is cleared, its letter goes on: the campaign has its last word there.
bool hasLastWord(const Checkpoint& checkpoint) {
  return checkpoint.id == tables().of<Checkpoint>().rows().back().id &&
         isCleared(progress(), checkpoint.id);
}

}  // namespace

SceneView::SceneView(SceneId scene)
    : BaseView("view/campaign/SceneView"), scene_(tables().of<Scene>().at(scene)) {
  hangFromTop({"chapterTitleBg", "homeBtn", "closeBtn"});
  find<Sprite>("chapter").setPicture("Resources/campaign/zj" +
                                     std::to_string(static_cast<int>(scene_.chapter)) + ".png");
  auto& ground = find<ImageView>("bg");
  ground.setPicture("Resources/campaign/GK_" + std::to_string(static_cast<int>(scene_.id)) +
                    ".jpg");
  // The screen behind reaches further than the panel that keeps touches from it.
  ground.setTouchable(true);
  letWindBlow();
  // Letters may be longer than the paper.
  Node& storyTxt = find("storyTxt");
  story_ = &addScroll(find("story"), "storyScroll", kStory);
  story_->content().add(storyTxt.detach());
  storyTxt.setPosition({});
  storyTxt.setAnchor({0, 0});

  auto& more = find("story").make<Sprite>("Resources/common/icon/SJ_5.png");
  more.setName("moreSign");
  more.setPosition({kStory.x + kStory.width / 2, kStory.y - 14});
  more.setRotation(90);
  more.setScale(0.8f);
  scrolled_ = story_->onScroll([this] { showMoreSign(); });

  find("di04_1/Sprite_2").setScale(0.3f);  // as designed it covers the words beside it
  find("story").make<EnergyNode>().setPosition({30, -8});  // beside what a fight takes
  addAwardRow(find("awardBg"), {285, 140}, scene_.award);
  buildList();
  bindButtons();
  chooseNext();
  changed_ = user().onChange([this] { showProgress(); });
}

void SceneView::buildList() {
  list_ = &addScroll(find("listBg"), "list", kCheckpoints);
  const auto& checkpoints = checkpointsOf(tables(), scene_.id).rows();
  const float height = kRow * float(checkpoints.size() + 1);
  list_->setInnerSize({kCheckpoints.width, height});
  for (size_t row = 0; row <= checkpoints.size(); ++row) {
    const Checkpoint* checkpoint = row < checkpoints.size() ? &checkpoints[row] : nullptr;
    auto& cell = list_->content().make<CheckpointCell>(checkpoint);
    cell.setPosition({(kCheckpoints.width - CheckpointCell::size.width) / 2,
                      height - kRow * float(row + 1) + (kRow - CheckpointCell::size.height) / 2});
    cell.onClick([this, checkpoint] {
      if (checkpoint && !isOpen(progress(), checkpoint->id)) return showRefusal(checkpointClosed);
      choose(checkpoint);
    });
    cells_.push_back(&cell);
  }
}

void SceneView::bindButtons() {
  const auto bind = [this](const char* name, std::function<void()> click) {
    find<Button>(name).onClick(std::move(click));
  };
  // A caption beside its icon is pressed as the icon is.
  for (const char* name : {"checkpointAwardBtn", "seePowerBtn", "howToPlayBtn"}) {
    auto& icon = find<Button>(name);
    icon.find<ImageView>(std::string(name) + "2").onTouch([&icon](const Touch& touch) {
      icon.touch(touch);
    });
  }
  leadHome(find<ImageView>("homeBtn"));
  bind("closeBtn", [this] { close(); });
  bind("prepareBtn", [this] {
    EmbattleDialog::Battle battle{.title = find<Sprite>("chapter").picture()->path, .go = {}};
    if (find<Button>("fightBtn").bright()) battle.go = [this] { fight(); };
    openView<EmbattleDialog>(std::move(battle));
  });
  bind("fightBtn", [this] { fight(); });
  bind("autoFightBtn", [this] { openView<AutoFightDialog>(*chosen_); });
  bind("checkpointAwardBtn", [this] { openView<CheckpointAwardDialog>(*chosen_); });
  bind("seePowerBtn", [this] { openView<CheckpointPowerDialog>(*chosen_); });
  bind("howToPlayBtn", [this] { openView<HowToPlayDialog>(*chosen_); });
  bind("sceneAwardBtn",
       [this] { request_ = claimAward(sceneAwards, static_cast<int>(scene_.id)); });
}

// Where the player goes on: the next checkpoint, then the reward, then the one to sweep.
void SceneView::chooseNext() {
  shownCleared_ = progress().cleared;
  const auto& checkpoints = checkpointsOf(tables(), scene_.id).rows();
  for (const Checkpoint& checkpoint : checkpoints) {
    if (!isCleared(progress(), checkpoint.id)) return choose(&checkpoint);
  }
  choose(whyNotClaim(tables(), user().player(), sceneAwards, scene_, user().now())
             ? &checkpoints.back()
             : nullptr);
}

bool SceneView::isBehind() const {
  const bool isLatest = progress().cleared == checkpointsOf(tables(), scene_.id).rows().back().id;
  return !chosen_ && isLatest && scene_.chapter == tables().of<Chapter>().rows().front().id &&
         whyNotClaim(tables(), user().player(), sceneAwards, scene_, user().now()) == awardClaimed;
}

void SceneView::choose(const Checkpoint* checkpoint) {
  chosen_ = checkpoint;
  const auto& checkpoints = checkpointsOf(tables(), scene_.id).rows();
  const size_t row = checkpoint ? size_t(checkpoint - checkpoints.data()) : checkpoints.size();
  const Vec2 corner = cells_[row]->position();
  list_->show({corner.x, corner.y - 3, kCheckpoints.width, kRow});
  story_->scrollTo({});
  showProgress();
}

void SceneView::showProgress() {
  const auto& checkpoints = checkpointsOf(tables(), scene_.id).rows();
  for (size_t row = 0; row < checkpoints.size(); ++row) {
    cells_[row]->show(chosen_ == &checkpoints[row], !isOpen(progress(), checkpoints[row].id));
  }
  cells_.back()->show(!chosen_, false);
  find("story").setVisible(chosen_);
  find("award").setVisible(!chosen_);
  if (chosen_)
    showLetter();
  else
    showAward();
}

void SceneView::showLetter() {
  find<Text>("checkTitleTxt").setText(chosen_->name);
  auto& story = find<Text>("storyTxt");
  story.setText(chosen_->story);
  letterEnd_ = story.size().height;
  const bool goesOn = hasLastWord(*chosen_);
  if (goesOn) story.setText(chosen_->story + "\n\n" + clientText(tables(), kLastWord));
  story_->setInnerSize({kStory.width, story.size().height});
  story.setPosition({0, story_->innerSize().height - story.size().height});
  showMoreSign();
  find<Text>("authorTxt")
      .setText(goesOn ? clientText(tables(), kLastSignature) : chosen_->signature);
  find<Text>("delSpiritNum").setText("X" + std::to_string(energyOfFight(*chosen_)));
  const int left = eliteWinsLeft(user().player(), chosen_->id, user().now());
  // It looks closed, yet tells why when it is pressed.
  find<Button>("fightBtn").setBright(!chosen_->isFinal || left > 0);
  auto& wins = find<Text>("timeTxt");
  wins.setVisible(chosen_->isFinal);
  find("timeBg").setVisible(chosen_->isFinal);
  if (!chosen_->isFinal) return;
  wins.setText("挑战次数：" + std::to_string(left) + "/" +
               std::to_string(eliteWinsPerDay(user().commander().vip)));
}

// Below a letter that goes on.
void SceneView::showMoreSign() {
  const float hidden = story_->innerSize().height - kStory.height - story_->offset().y;
  find("moreSign").setVisible(hidden > 10);
}

void SceneView::showAward() {
  const auto refusal = whyNotClaim(tables(), user().player(), sceneAwards, scene_, user().now());
  find("award/hasGot").setVisible(refusal == awardClaimed);
  find("sceneAwardBtn").setVisible(refusal != awardClaimed);
  find<Button>("sceneAwardBtn").setEnabled(!refusal, wordsOf(refusal));
}

void SceneView::fight() {
  request_ = requests().send(
      "campaign.fight", {{"checkpoint", chosen_->id}}, [&stage = *chosen_](const Reply& reply) {
        showFight(reply,
                  {.help = {{"查看战力", [&stage] { openView<CheckpointPowerDialog>(stage); }},
                            {"通关攻略", [&stage] { openView<HowToPlayDialog>(stage); }}}});
      });
}

void SceneView::setTop(bool top) {
  announcing_ = {};
  if (!top) return;
  leadOn();
  // A new level is read first.
  if (opened_) {
    announcing_ = ticker().after(0.3f, [this] { announceChapter(*std::exchange(opened_, {})); });
  }
}

// After a victory.
void SceneView::leadOn() {
  const CampaignProgress before{.cleared = shownCleared_};
  if (before.cleared == progress().cleared) return;
  chooseNext();
  const bool justCleared =
      isCleared(tables(), progress(), scene_.id) && !isCleared(tables(), before, scene_.id);
  const Scene* next = tables().of<Scene>().find(scene_.next);
  if (justCleared && next && next->chapter != scene_.chapter) opened_ = next->chapter;
  if (justCleared && !next) {
    choose(&checkpointsOf(tables(), scene_.id).rows().back());
    story_->scrollTo({0, letterEnd_});
  }
}
