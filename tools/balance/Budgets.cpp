#include "tools/balance/Budgets.h"

#include <algorithm>

const std::vector<Budget>& budgets() {
  static const std::vector<Budget> all = {
      {"tasks", {"task"}, {150, 180, 190, 190}},
      {"missions", {"offer_reward"}, {105, 105, 105, 105}},
      // Whose three pots are worth that much.
      {"meals", {"pot"}, {105, 120, 130, 140}},
      {"sign-in and quiz", {"sign", "quiz"}, {31, 31, 31, 31}},
      {"supply", {"supply"}, {20, 20, 20, 20}},
      // A player who is about to finish the campaign holds one of the places that pay best, and
      // passes the last dungeons: their awards are as high as what it takes.
      {"arena", {"arena", "arena_shop", "军神榜每日排名奖励"}, {190, 190, 190, 230}},
      {"group battles", {"group"}, {43, 128, 237, 400}},
      {"world boss", {"world_boss", "世界BOSS伤害排名奖励"}, {0, 115, 137, 133}},
      {"olympics", {"olympics", "olympic_shop", "军事奥运会排名奖励"}, {0, 190, 190, 190}},
      {"expedition", {"expedition", "expedition_shop"}, {0, 380, 375, 380}},
      {"mine", {"mine", "rare_mine", "稀有矿奖励"}, {81, 81, 81, 81}},
      {"classic battles", {"classic"}, {134, 195, 257, 250}},
      {"invasion", {"invasion"}, {160, 185, 202, 186}},
      {"gold bunker", {"gold_bunker"}, {0, 60, 229, 916}},
      {"soul road, lone hero", {"soul_road", "single_hero"}, {0, 70, 100, 100}},
      {"escorts", {"escort", "押运完成"}, {100, 133, 135, 143}},
      {"legion", {"legion", "mobilise"}, {58, 88, 105, 158}},
      // From level 115 on with a final now and then.
      {"legion war",
       {"legion_war", "军团战初赛报名奖励", "军团战初赛排名奖励", "军团战初赛连胜奖励",
        "军团战复赛报名奖励", "军团战复赛排名奖励", "军团战复赛连胜奖励", "军团战决赛报名奖励",
        "军团战决赛排名奖励", "军团战决赛连胜奖励"},
       {127, 159, 146, 170}},
      {"military rank", {"rank"}, {0, 120, 209, 317}},
      // With the iron of the tanks that the free draws bring.
      {"campaign and free draws", {"campaign", "recruit"}, {440, 530, 330, 280}},
      // Draws bring half as much again as they cost: from the sixties on there are diamonds for
      // them.
      {"events",
       {"achieve_share",
        "army_assault",
        "army_assault_pack",
        "补给排行奖励",
        "assembly",
        "beat_enemy",
        "beat_enemy_chest",
        "discount",
        "earth_soul",
        "earth_soul_achieve",
        "grouppurchase",
        "gunner_train",
        "head_treasure",
        "headquarters_support",
        "iron_mine",
        "junengpinhe",
        "limit_time_sale",
        "login_combat",
        "lucky_cat",
        "mid_autumn",
        "military_supply",
        "military_supply_login",
        "military_supply_task",
        "pendrask_treasury",
        "宝库投资收益",
        "pub",
        "pub_achieve",
        "search_treasure",
        "search_treasure_times",
        "visit_general",
        "活动排名奖励"},
       {200, 200, 240, 240}},
      {"first wins", {"campaign: first wins", "gold_bunker: first wins"}, {}, true},
      {"scenes and chapters", {"scene_award", "chapter_award"}, {}, true},
      {"chains of tasks", {"chain of tasks"}, {}, true},
      {"goods sold once", {"goods sold once"}, {}, true},
      {"heroic racing", {"heroic_racing"}, {}, true},
      {"power contest", {"power_contest", "战力竞赛排名奖励"}, {}, true},
      {"the climb in the arena", {"军神榜最高排名奖励"}, {}, true},
      {"gifts for newcomers", {"guide", "login_gift", "open_server_gift"}, {}, true},
      {"milestones", {"recruitment", "mail", "growth_fund"}, {}, true},
  };
  return all;
}

const Budget* budgetOf(const std::string& source) {
  for (const Budget& budget : budgets()) {
    if (std::ranges::find(budget.sources, source) != budget.sources.end()) return &budget;
  }
  return nullptr;
}

std::string featureOf(const std::string& source) {
  const Budget* budget = budgetOf(source);
  return budget ? budget->feature : source;
}

const std::vector<Income>& incomes() {
  static const std::vector<Income> all = {
      {"diamonds", {400, 420, 460, 480}},
      {"silver", {5e6, 10e6, 18e6, 26e6}},
      {"blue iron", {67, 68, 80, 84}},
      {"purple iron", {32, 164, 136, 235}},
      {"orange iron", {13, 30, 33, 37}},
      {"advance material", {390, 1560, 2030, 2560}},
      {"experience cards", {440, 490, 470, 650}},
      {"technology books", {120, 170, 200, 235}},
      {"prestige", {800, 800, 800, 800}},
      {"expedition coins", {0, 2800, 2800, 2800}},
      {"whisky", {0, 860, 860, 860}},
      {"soul fragments", {0, 0, 440, 530}},
      {"reputation", {0, 1500, 1700, 1800}},
      {"exploits", {2150, 2150, 2150, 2150}},
      {"legion contribution", {260, 400, 400, 400}},
  };
  return all;
}

double incomeOf(const Ledger::Band& band, const std::string& currency) {
  const auto flows = band.flows.find(currency);
  if (flows == band.flows.end()) return 0;
  double sum = 0;
  for (const auto& [source, flow] : flows->second) {
    const Budget* budget = budgetOf(source);
    if (!budget || !budget->isOnce) sum += double(flow.in);
  }
  return sum / band.days();
}
