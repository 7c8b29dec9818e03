#include "view/rank/MilitaryRankView.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/ColorMarkup.h"
#include "rules/Holdings.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/Missions.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/style/Type.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::MilitaryRank, [] { openView<MilitaryRankView>(); },
                        [] { return rankOf(tables(), user().player()).title; }};

const RedDotRule waits{"mv_rank", [] {
                         const Player& player = user().player();
                         const Time now = user().now();
                         return !whyNotTakeRankAward(tables(), player, now) ||
                                !whyNotStudy(tables(), player, now) ||
                                !whyNotPromote(tables(), player, now);
                       }};

const Advice advice{
    ModuleType::MilitaryRank, [](Advisor& advisor) {
      const Player& player = user().player();
      if (!whyNotStudy(tables(), player, user().now())) {
        advisor.offer({.name = "军衔进修", .line = "今日还可以进修，提升全体战车属性"},
                      [&](Trial& trial) {
                        const int rank = player.get<Career>().rank;
                        trial.pay({{tables().of<RankStudy>().at(rank).silver, AwardType::Silver}});
                        ++trial.player().edit<Career>().passed;
                      });
      }
      if (!whyNotPromote(tables(), player, user().now())) {
        advisor.offer({.name = "军衔晋升", .line = "进修已完成，可以尝试晋升"}, [&](Trial& trial) {
          trial.pay({rankOf(tables(), player).letters});
          auto& career = trial.player().edit<Career>();
          career.passed = 0;
          ++career.rank;
        });
      }
    }};

constexpr int kHelp = 41;

std::string perkText(const MilitaryRank& rank) {
  std::string text;
  for (const ColorSegment& segment : parseColorMarkup(rank.perkMarkup)) text += segment.text;
  return text;
}

std::string plus(int64_t amount) {
  return "+" + std::to_string(amount);
}

}  // namespace

MilitaryRankView::MilitaryRankView()
    : FigureView("Resources/rank/title.png", "Resources/rank/bg.jpg") {
  auto& strip = figure().make<Panel>();  // below the words
  strip.setFill(Color{0, 0, 0, 130});
  strip.setSize({420, 40});
  strip.setPosition({-210, -184});
  auto& perk = figure().make<Text>();
  perk.setName("perk");
  perk.setStyle(type::text());
  perk.setPosition({0, -164});
  offerHelp(kHelp);
  changed_ = user().onChange([this] { showRank(); });
  showRank();
}

void MilitaryRankView::showRank() {
  const Player& player = user().player();
  const Career& career = player.get<Career>();
  const MilitaryRank& rank = rankOf(tables(), player);
  const MilitaryRank* next = tables().of<MilitaryRank>().find(rank.id + 1);
  const RankStudy& course = tables().of<RankStudy>().at(rank.id);
  const bool complete = career.passed >= studiesOfRank;

  showFigure("Resources/rank/" + std::to_string(rank.id) + ".png", rank.title,
             "第" + std::to_string(rank.id) + "级军衔，共" +
                 std::to_string(tables().of<MilitaryRank>().size()) + "级");
  showBar(100.f * float(career.passed) / studiesOfRank,
          "进修 " + std::to_string(career.passed) + "/" + std::to_string(studiesOfRank));
  showMarkup(figure().find<Text>("perk"), rank.perkMarkup);

  const Attributes sum = rankBonus(tables(), player, TankId{});
  std::vector<Fact> facts;
  const auto showGain = [&facts](const std::string& whose, const Attributes& gain) {
    for (const auto type : {AttributeType::Attack, AttributeType::Defence, AttributeType::Hp}) {
      facts.push_back({whose + nameOf(type), plus(gain[type]), ink::kGreen});
    }
  };
  showGain("全体", sum);
  facts.push_back({});
  const int64_t exploits = player.get<Exploits>().held;
  const auto price = [](const char* name, int64_t amount, int64_t held) {
    return Fact{name, shortNumber(amount), held < amount ? ink::kRed : ink::kWhite};
  };
  if (!complete) {
    facts.push_back({"下次进修", "", ink::kGold});
    showGain("", course.gain);
    facts.push_back({"通过率", percentText(course.chance)});
    facts.push_back(price("银币", course.silver, user().amount(AwardType::Silver)));
    facts.push_back(price("战功", course.exploits, exploits));
    facts.push_back(
        {"今日剩余", std::to_string(studiesADay - career.studies.today(user().now())) + "次"});
  } else if (next) {
    facts.push_back({"晋升", next->title, ink::kGold});
    showGain("", next->total - sum);
    facts.push_back({"成功率", percentText(rank.chance)});
    facts.push_back(price("战功", rank.exploits, exploits));
    if (rank.letters.num > 0) {
      facts.push_back(price("将官推荐信", rank.letters.num,
                            countOf(player, {1, AwardType::Item, rank.letters.id}, 0)));
    }
    facts.push_back({"指挥官", std::to_string(next->level) + "级",
                     user().commander().level < next->level ? ink::kRed : ink::kWhite});
  } else {
    facts.push_back({"已到达最高军衔", "", ink::kGold});
  }
  facts.push_back({});
  facts.push_back({"拥有战功", shortNumber(exploits), ink::kGold});
  showInfo("军衔加成", facts);

  const Time now = user().now();
  if (complete) {
    auto& rise = redButton(figure(), "晋升", [this] { promote(); });
    const auto no = whyNotPromote(tables(), player, now);
    rise.setEnabled(no != highestRankReached && no != levelTooLowForRank, wordsOf(no));
    rise.setRedDot(!no);
  } else {
    const auto no = whyNotStudy(tables(), player, now);
    auto& learn = redButton(figure(), "进修", [this] { study(); });
    learn.setEnabled(no != studiedEnough, wordsOf(no));
    learn.setRedDot(!no);
  }
  auto& salary = blueButton(figure(), "领取俸禄", [this] {
    if (request_) return;
    request_ = requests().send("rank.claim_award", {},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  });
  const auto no = whyNotTakeRankAward(tables(), player, now);
  salary.setEnabled(!no, wordsOf(no));
  salary.setRedDot(!no);
}

void MilitaryRankView::study() {
  if (request_) return;
  request_ = requests().send("rank.study", {}, [](const Reply& reply) {
    showRefusal(reply.get<bool>("passed") ? studyPassed : studyFailed);
    if (const auto exp = reply.get<int64_t>("exp"))  // the highest level gains none
      toastGain("Resources/common/icon/coin/user_exp_icon.png", exp);
  });
}

// It may fail, and what it costs is gone then.
void MilitaryRankView::promote() {
  const MilitaryRank& rank = rankOf(tables(), user().player());
  if (const auto no = whyNotPromote(tables(), user().player(), user().now())) {
    return showRefusal(*no);
  }
  std::string price = std::to_string(rank.exploits) + "战功";
  if (rank.letters.num > 0) price += "和" + std::to_string(rank.letters.num) + "封将官推荐信";
  const MilitaryRank& next = tables().of<MilitaryRank>().at(rank.id + 1);
  const std::string perks =
      next.perk == rank.perk ? "" : perkText(rank) + "，晋升后换为" + perkText(next) + "。";
  confirm("晋升需要" + price + "，成功率" + percentText(rank.chance) +
              (rank.chance < 1000 ? "，失败时不返还。" : "。") + perks + "确定要晋升吗？",
          [this] {
            if (request_) return;
            request_ = requests().send("rank.promote", {}, [](const Reply& reply) {
              showRefusal(reply.get<bool>("passed") ? promoted : promotionFailed);
            });
          });
}
