#include "tools/balance/Rounds.h"

#include <cstdio>
#include <map>

#include "rules/Commander.h"
#include "rules/Items.h"
#include "rules/Offer.h"
#include "rules/data/Tables.h"
#include "rules/garage/Decomposition.h"
#include "rules/garage/Equipment.h"
#include "rules/shop/Recruitment.h"
#include "tools/balance/Ledger.h"

namespace {

// A resource, or a kind of thing.
using Good = std::pair<AwardType, int>;
using Goods = std::map<Good, double>;

void add(Goods& all, const Goods& more, double times) {
  for (const auto& [good, amount] : more) all[good] += times * amount;
}

class Market {
 public:
  Market(const Tables& tables, int level) : tables_(tables) {
    player_.edit<Commander>().level = level;
    player_.edit<Commander>().vip = 12;
  }

  // All that awards may become, on average. Of several ways each counts as if all were taken:
  // better a false alarm than a way that is overlooked.
  Goods valueOf(const AwardList& awards) const {
    Goods all;
    for (const AwardEntry& award : awards) add(all, valueOfOne(award), double(award.num));
    return all;
  }

  // Everything that can be bought as often as one likes.
  void eachTrade(auto&& visit) const {
    for (const Shop* shop : Shop::all()) {
      for (const Offer& offer : shop->offers({tables_, player_, 0})) {
        if (offer.most == 0) visit(shop->terms().name, offer.price, valueOf(offer.award));
      }
    }
    visit("recruitment in the field", {priceOf(player_, RecruitCard::Field, Draw::Single)},
          draw("recruit_one", 1));
    visit("recruitment at the firing line", {priceOf(player_, RecruitCard::FiringLine, Draw::Ten)},
          draw("recruit_two", 10));
  }

 private:
  Goods valueOfOne(const AwardEntry& award) const {
    const auto& [num, type, id] = award;
    if (isResource(type)) {
      return {{{type, 0}, double(growthOf(type, id, player_.get<Commander>().level))}};
    }
    Goods all{{{type, id}, 1.}};
    if (type == AwardType::Item) {
      const ItemModel& item = tables_.of<ItemModel>().at(ItemId{id});
      if (item.sellable) all[{AwardType::Silver, 0}] += double(item.price);
      if (item.usable || item.opensByItself) {
        const ItemContent content = contentOf(tables_, item);
        add(all, valueOf(content.certain), 1);
        for (AwardEntry drawn : content.oneOf) {
          if (drawn.num == 0) drawn.num = (content.least + content.most) / 2;
          add(all, valueOf({drawn}), 1. / double(content.oneOf.size()));
        }
      }
    } else if (type == AwardType::Tank) {
      Player owner;
      owner.edit<Garage>().tanks[TankId{id}].spare = 1;
      add(all, valueOf(yieldOf(tables_, owner, {.spares = {{TankId{id}, 1}}})), 1);
    } else if (type == AwardType::Equip) {
      Player owner;
      owner.edit<Armoury>().pieces[PieceId{1}].kind = EquipId{id};
      add(all, valueOf(yieldOf(tables_, owner, {.equipment = {PieceId{1}}})), 1);
    } else if (type == AwardType::EquipFragment) {
      const auto quality = tables_.of<EquipKind>().at(EquipId{id}).quality;
      add(all, valueOf({{1, AwardType::Equip, id}}), 1. / double(fragmentsFor(quality)));
    }
    return all;
  }

  Goods draw(const char* pool, int picks) const {
    Goods all;
    double weights = 0;
    for (const auto& chance : tables_.of<RecruitChance>(pool)) weights += chance.weight;
    for (const auto& chance : tables_.of<RecruitChance>(pool)) {
      add(all, valueOf(chance.award), picks * chance.weight / weights);
    }
    return all;
  }

  const Tables& tables_;
  Player player_;
};

// The best that one of a good can be turned into.
struct Way {
  double brings = 0;
  std::string by;
};

}  // namespace

std::vector<std::string> endlessGains(const Tables& tables, int commanderLevel) {
  std::map<Good, std::map<Good, Way>> ways;
  Market(tables, commanderLevel)
      .eachTrade([&](const char* where, const AwardList& price, const Goods& value) {
        if (price.size() != 1 || price[0].num <= 0) return;  // of two prices none tells alone
        auto& from = ways[{price[0].type, price[0].id}];
        for (const auto& [good, amount] : value) {
          Way& way = from[good];
          if (amount / double(price[0].num) > way.brings) {
            way = {amount / double(price[0].num), where};
          }
        }
      });
  // Only what can be spent again leads on.
  std::vector<std::string> gains;
  for (const auto& [through, on] : ways) {
    for (auto& [start, first] : ways) {
      const auto half = first.find(through);
      if (start == through || half == first.end()) continue;
      for (const auto& [good, second] : on) {
        Way& way = first[good];
        const double brings = half->second.brings * second.brings;
        if (brings > way.brings) way = {brings, half->second.by + ", then " + second.by};
      }
    }
  }
  for (const auto& [start, first] : ways) {
    const auto back = first.find(start);
    if (back == first.end() || back->second.brings < 1.0001) continue;
    char text[300];
    std::snprintf(text, sizeof text,
                  "At level %d one can turn 100 %s into %.0f, again and again: %s.", commanderLevel,
                  nameOf(start.first), 100 * back->second.brings, back->second.by.c_str());
    gains.push_back(text);
  }
  return gains;
}
