#include "model/StrongModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "rules/EquipKind.h"
#include "rules/TankModel.h"
#include "rules/Unlocks.h"
#include "rules/battle/BattleAdvice.h"
#include "rules/campaign/Campaign.h"
#include "rules/contest/Olympics.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/Crew.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/Newcomer.h"
#include "rules/garage/TankSet.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/WarSoul.h"
#include "rules/legion/LegionClub.h"
#include "rules/shop/Recruitment.h"

namespace {

std::string nameOf(TankId tank) {
  return tables().of<TankModel>().at(tank).name;
}

bool isOpen(ModuleType module) {
  const Unlock* unlock = unlockOf(tables(), module);
  return !unlock || unlock->isOpen(user().commander().level);
}

class Search {
 public:
  std::vector<Improvement> run() {
    const auto& formation = user().get<Garage>().formation;
    const auto reserves = reserveTanks(formation);
    const auto fielded = fieldedTanks();

    // What lies unused
    const auto newcomer = findNewcomer(tables(), player_);
    if (!reserves.empty() && fielded.size() < formation.size()) {
      add(ModuleType::Formation, "补满阵型",
          "阵型还有空位，" + nameOf(reserves.front()) + "可以上阵");
    } else if (newcomer && newcomer->instead != TankId{}) {
      add(ModuleType::Garage, "更换战车",
          nameOf(newcomer->tank) + "比上阵的" + nameOf(newcomer->instead) + "潜力更高");
    }
    const auto misplaced = std::ranges::find_if(
        fielded, [&](TankId tank) { return inOwnLine(tables(), formation, tank) != formation; });
    if (misplaced != fielded.end()) {
      const bool isGun = tables().of<TankModel>().at(*misplaced).type == TankClass::Gun;
      add(ModuleType::Formation, "调整阵型",
          nameOf(*misplaced) + (isGun ? "站后排火力更猛" : "站前排更扛打"));
    }
    if (fielded.size() < formation.size()) findFreeDraw("阵型还有空位，军资基地可以免费招募");
    if (newcomer && newcomer->instead == TankId{} && newcomer->isBare) {
      add(ModuleType::Garage, "更换装备", nameOf(newcomer->tank) + "还没有装备");
    }
    findFor(fielded, ModuleType::Garage, "更换装备", "有更好的装备可以装配", canCarryBetter);
    findFor(fielded, ModuleType::Crew, "乘员上阵", "有更好的乘员可以上阵", [&](TankId tank) {
      return bestCrew(tables(), player_, tank) != crewOf(tables(), player_, tank);
    });
    findFor(fielded, ModuleType::WarSoul, "装配军魂", "有更好的军魂可以装配", [&](TankId tank) {
      return anySlot([&](size_t slot) { return betterSoul(tables(), player_, tank, slot) != 0; });
    });
    if (isOpen(ModuleType::Alloy) && !betterAlloys(player_).empty()) {
      add(ModuleType::Alloy, "镶嵌合金", "有更好的合金可以镶嵌到装备上");
    }
    findPromisingPiece(fielded);

    // What can be paid
    if (isOpen(ModuleType::Achievement)) {
      for (const TankSet& set : tables().of<TankSet>()) {
        if (whyNotRaiseSet(tables(), player_, set.id, now_)) continue;
        add(ModuleType::Achievement, "坦克成就",
            "成就" + set.name + (starOf(player_, set.id) ? "可以提升品质" : "可以激活"));
        break;
      }
    }
    if (!whyNotStudy(tables(), player_, now_)) {
      add(ModuleType::MilitaryRank, "军衔进修", "今日还可以进修，提升全体战车属性");
    } else if (!whyNotPromote(tables(), player_, now_)) {
      add(ModuleType::MilitaryRank, "军衔晋升", "进修已完成，可以尝试晋升");
    }
    findFor(fielded, ModuleType::Equip, "强化装备", "的装备落后于指挥官等级", [&](TankId tank) {
      const Outfit worn = outfitOf(tables(), player_, tank);
      return std::ranges::any_of(worn, [&](PieceId piece) {
        return piece != PieceId{} && lagsBehind(tables(), player_, piece, now_);
      });
    });
    findFor(fielded, ModuleType::Advance, "战车进阶", "可以进阶", canAdvance);
    if (isLit("mv_train")) add(ModuleType::Training, "战车升级", "训练场有空位，战车等级还能提升");
    if (isLit("mv_tech")) add(ModuleType::Technology, "研发科技", "有科技可以激活或研发");
    findFor(fielded, ModuleType::WarSoul, "军魂升级", "的军魂可以升级", [&](TankId tank) {
      return anySlot(
          [&](size_t slot) { return !whyNotRaiseSoul(tables(), player_, tank, slot, now_); });
    });
    // A player with a skill is in a legion that teaches it.
    const auto& learnt = player_.get<Membership>().skills;
    if (std::ranges::any_of(learnt, [&](const auto& skill) {
          return !whyNotRaiseSkill(tables(), player_, skill.first, now_);
        })) {
      add(ModuleType::Legion, "军团技能", "贡献充足，可以提升军团技能");
    }
    findCrewToRaise(fielded);
    if (!whyNotDrawCrew(tables(), player_, CrewPool::Recruits, 1, now_)) {
      findFor(fielded, ModuleType::Crew, "招募乘员", "还缺乘员，可以用银币招募", [&](TankId tank) {
        return std::ranges::count(crewOf(tables(), player_, tank), PieceId{}) > 0;
      });
    }
    findFreeDraw("军资基地可以免费招募一次");
    const ShopVisit visit{tables(), player_, now_};
    if (std::ranges::any_of(olympicShop.offers(visit), [&](const Offer& offer) {
          return !quote(visit, olympicShop, offer, 1).refusal;
        })) {
      add(ModuleType::Olympics, "角斗商店", "角斗币可以兑换物资");
    }

    isAtHand_ = false;
    // Where to win more
    const auto& ways = adviceFor(tables(), user().commander().level).ways;
    for (const auto& way : ways) {
      const bool isFought =
          way.module == ModuleType::GoldBunker || way.module == ModuleType::SoulRoad;
      if (isFought && isOpen(way.module)) {
        add(way.module, way.name, unlockOf(tables(), way.module)->introduction);
      }
    }
    const Checkpoint* last =
        tables().of<Checkpoint>().find(player_.get<CampaignProgress>().cleared);
    if (last && !whyNotSweep(player_, *last, 1, now_)) {
      add(ModuleType::Campaign, "扫荡关卡", "扫荡打过的关卡，赢取物资和经验");
    }
    // What has to wait, so that there are always some.
    for (const auto& way : ways) {
      if (found_.size() < 3 && isOpen(way.module)) {
        add(way.module, way.name,
            way.module == ModuleType::Formation ? "让坚固的战车顶在前排"
                                                : "备齐所需的物资，就能继续提升");
      }
    }
    return std::move(found_);
  }

 private:
  void add(ModuleType module, const std::string& name, const std::string& line, TankId tank = {}) {
    const bool known = std::ranges::any_of(
        found_, [&](const Improvement& other) { return other.module == module; });
    if (!known) found_.push_back({name, line, module, isAtHand_, tank});
  }

  template <class Test>
  void findFor(const std::vector<TankId>& tanks, ModuleType module, const char* name,
               const char* line, Test test) {
    if (!isOpen(module)) return;
    const auto tank = std::ranges::find_if(tanks, test);
    if (tank != tanks.end()) add(module, name, nameOf(*tank) + line, *tank);
  }

  template <class Test>
  static bool anySlot(Test test) {
    for (size_t slot = 0; slot < SoulSlots{}.size(); ++slot) {
      if (user().commander().level >= openLevelOfSlot(slot) && test(slot)) return true;
    }
    return false;
  }

  void findPromisingPiece(const std::vector<TankId>& tanks) {
    for (const TankId tank : tanks) {
      const PieceId piece = promisingPiece(tables(), player_, tank);
      if (piece == PieceId{}) continue;
      const EquipId kind = player_.get<Armoury>().pieces.at(piece).kind;
      return add(ModuleType::Equip, "强化新装备",
                 whereaboutsOf(piece) + tables().of<EquipKind>().at(kind).name +
                     "潜力更高，强化后装给" + nameOf(tank),
                 tank);
    }
  }

  void findFreeDraw(const char* line) {
    for (const RecruitCard card : {RecruitCard::Field, RecruitCard::FiringLine}) {
      if (whyNotDraw(player_, card, Draw::Free, now_)) continue;
      add(ModuleType::Recruitment, "招募战车", line);
    }
  }

  void findCrewToRaise(const std::vector<TankId>& tanks) {
    const auto spare = spareCrew(tables(), player_);
    const std::set<PieceId> spent(spare.begin(), spare.end());
    findFor(tanks, ModuleType::Crew, "乘员升级", "的乘员可以用多余乘员升级", [&](TankId tank) {
      const CrewSeats seats = crewOf(tables(), player_, tank);
      return std::ranges::any_of(seats, [&](PieceId member) {
        return member != PieceId{} && !whyNotRaiseCrew(tables(), player_, member, spent);
      });
    });
  }

  const Player& player_ = user().player();
  const Time now_ = user().now();
  std::vector<Improvement> found_;
  bool isAtHand_ = true;
};

}  // namespace

std::string pictureOfWay(ModuleType module) {
  return "Resources/battle/way_" + std::to_string(int(module)) + ".png";
}

std::vector<Improvement> improvements() {
  return Search().run();
}
