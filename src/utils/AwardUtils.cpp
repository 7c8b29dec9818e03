#include "utils/AwardUtils.h"

#include "manager/Game.h"
#include "rules/Items.h"
#include "rules/TankModel.h"
#include "rules/Texts.h"

namespace {

// What objects of several tables have in common.
struct NamedObject {
  int id;
  std::string name;
  int type, quality;
  static NamedObject read(const Record& record) {
    return {record.id(), record.text("name"), record.integer("type"), record.integer("quality", 1)};
  }
};

struct AlloyName {
  static constexpr const char* table = "alloy";
  std::string id, name;
  static AlloyName read(const Record& record) {
    return {std::string(record.key()), record.text("name")};
  }
};

std::string numbered(const std::string& path, int number) {
  return "Resources/" + path + std::to_string(number) + ".png";
}

int qualityOf(AwardType resource) {
  switch (resource) {
    case AwardType::Diamond:
    case AwardType::PurpleIron:
      return 4;
    case AwardType::OrangeIron:
      return 5;
    default:
      return 3;
  }
}

}  // namespace

std::string coinPicture(AwardType resource) {
  return numbered("common/icon/coin/", static_cast<int>(resource));
}

AwardLook lookOf(const AwardEntry& award) {
  const auto framed = [&](std::string name, std::string picture, int quality) {
    return AwardLook{std::move(name), award.num, std::move(picture),
                     numbered("common/item/item_bg_", quality)};
  };
  switch (award.type) {
    case AwardType::Tank: {
      const auto& tank = tables().of<TankModel>().at(TankId{award.id});
      return {tank.name, award.num, numbered("tank/icon/icon_t", award.id),
              numbered("common/item/bg", static_cast<int>(tank.quality))};
    }
    case AwardType::Crew: {
      const auto& crew = tables().of<NamedObject>("passenger").at(award.id);
      return {crew.name, award.num, numbered("passenger/", award.id),
              numbered("common/item/k", crew.quality)};
    }
    case AwardType::Equip:
    case AwardType::EquipFragment: {
      const auto& equip = tables().of<NamedObject>("equip").at(award.id);
      const bool fragment = award.type == AwardType::EquipFragment;
      return framed(equip.name + (fragment ? "碎片" : ""), numbered("equip/icon/", equip.type),
                    equip.quality);
    }
    case AwardType::Item: {
      const auto& item = tables().of<ItemModel>().at(ItemId{award.id});
      return framed(item.name, numbered("props/", award.id), item.quality);
    }
    case AwardType::AttackAlloy:
    case AwardType::DefenceAlloy:
    case AwardType::HpAlloy: {
      const int kind = static_cast<int>(award.type) - 14;
      const auto key = std::to_string(kind) + "_" + std::to_string(award.id);
      return framed(tables().of<AlloyName>().at(key).name, numbered("alloy/", kind),
                    1 + award.id / 2);
    }
    default:
      break;
  }
  AwardLook look = framed(clientText(tables(), 70001 + static_cast<int>(award.type)),
                          coinPicture(award.type), qualityOf(award.type));
  if (award.type == AwardType::Silver && award.id == 1) look.count *= user().commander().level;
  return look;
}
