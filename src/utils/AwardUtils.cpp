#include "utils/AwardUtils.h"

#include "manager/Game.h"
#include "rules/EquipKind.h"
#include "rules/Holdings.h"
#include "rules/Items.h"
#include "rules/TankModel.h"
#include "rules/Texts.h"
#include "rules/data/Tables.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/CrewKind.h"
#include "rules/garage/SoulKind.h"
#include "utils/TankPictures.h"

namespace {

std::string numbered(const char* path, int number) {
  return path + std::to_string(number) + ".png";
}

QualityType qualityOf(AwardType resource) {
  using enum AwardType;
  switch (resource) {
    case Diamond:
    case OrangeIron:
      return QualityType::Orange;
    case PurpleIron:
    case AdvanceMaterial:
    case SoulFragment:
      return QualityType::Purple;
    default:
      return QualityType::Blue;
  }
}

}  // namespace

std::string inWords(const AwardList& awards) {
  std::string all;
  for (const AwardEntry& award : awards)
    all += (all.empty() ? "" : "、") + std::to_string(award.num) + lookOf(award).name;
  return all;
}

std::string itemFrame(QualityType quality) {
  return numbered("Resources/common/item/item_bg_", static_cast<int>(quality));
}

std::string coinPicture(AwardType resource) {
  return numbered("Resources/common/icon/coin/", static_cast<int>(resource));
}

std::string suitTitle(SuitId suit) {
  return numbered("Resources/equip/suit_title_", static_cast<int>(suit));
}

std::string soulPicture(int kind) {
  return numbered("Resources/soul/", kind);
}

AwardLook lookOf(const AwardEntry& award) {
  return awardLook(tables(), award, user().commander().level);
}

AwardLook awardLook(const Tables& tables, const AwardEntry& award, int commanderLevel) {
  using enum AwardType;
  AwardLook view{.name = {}, .quality = {}, .picture = {}, .frame = {}, .count = award.num};
  const auto show = [&](const std::string& name, QualityType quality, std::string picture) {
    view.name = name;
    view.quality = quality;
    view.picture = std::move(picture);
    view.frame = itemFrame(quality);
  };
  switch (award.type) {
    case Tank: {
      const auto& tank = tables.of<TankModel>().at(TankId{award.id});
      show(tank.name, tank.quality, tankIcon(tank.id));
      view.frame = numbered("Resources/common/item/bg", static_cast<int>(tank.quality));
      break;
    }
    case Equip:
    case EquipFragment: {
      const auto& equip = tables.of<EquipKind>().at(EquipId{award.id});
      show(equip.name, equip.quality, numbered("Resources/equip/icon/", award.id));
      break;
    }
    case Item: {
      const auto& item = tables.of<ItemModel>().at(ItemId{award.id});
      show(item.name, item.quality, numbered("Resources/props/", award.id));
      break;
    }
    case AttackAlloy:
    case DefenceAlloy:
    case HpAlloy: {
      const auto& alloy = tables.of<Alloy>().at(Alloy::key(award.type, award.id));
      show(alloy.name, QualityType{(award.id + 1) / 2},
           numbered("Resources/alloy/", static_cast<int>(award.type) - 14));
      break;
    }
    case WarSoul: {
      const auto& soul = tables.of<SoulKind>().at(award.id);
      show(soul.name, soul.quality, coinPicture(award.type));
      break;
    }
    case Crew: {
      const auto& crew = tables.of<CrewKind>().at(CrewId{award.id});
      show(crew.name, crew.quality, numbered("Resources/passenger/", award.id));
      view.frame = numbered("Resources/common/item/k", static_cast<int>(crew.quality));
      break;
    }
    default:
      if (!isResource(award.type)) {
        throw DataError("no award is of the kind " + std::to_string(static_cast<int>(award.type)));
      }
      show(clientText(tables, 70001 + static_cast<int>(award.type)), qualityOf(award.type),
           coinPicture(award.type));
      view.count *= growthOf(award.type, award.id, commanderLevel);
  }
  return view;
}

std::string descriptionOf(const AwardEntry& award) {
  switch (award.type) {
    case AwardType::Tank: {
      if (countOf(user().player(), award, 0) > 0) return "已拥有，重复的战车只能分解";
      const auto& tank = tables().of<TankModel>().at(TankId{award.id});
      return tank.nation + " · " + nameOf(tank.type);
    }
    case AwardType::Item:
      return tables().of<ItemModel>().at(ItemId{award.id}).description;
    case AwardType::Equip:
    case AwardType::EquipFragment:
      return tables().of<EquipKind>().at(EquipId{award.id}).description;
    case AwardType::AttackAlloy:
    case AwardType::DefenceAlloy:
    case AwardType::HpAlloy: {
      const auto& alloy = tables().of<Alloy>().at(Alloy::key(award.type, award.id));
      return "镶嵌在装备上，" + gainText(Alloy::attribute(award.type), alloy.amount);
    }
    case AwardType::WarSoul: {
      const auto& soul = tables().of<SoulKind>().at(award.id);
      return "注入战车后，" + gainText(soul.type, soul.amount);
    }
    default:
      return clientText(tables(), 70101 + static_cast<int>(award.type));
  }
}
