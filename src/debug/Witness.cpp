#include "debug/Witness.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "debug/Hands.h"
#include "engine/Ticker.h"
#include "engine/Widget.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "widget/ViewStack.h"

namespace {

constexpr uint64_t kEachFrames = 4;      // from one look to the next while nothing is owed
constexpr uint64_t kStillInMind = 60;    // frames: a price may go as its button is pressed
constexpr int kPatience = 240;           // looks, pages aside that hold back what came
constexpr Time kSameVisit = minutes(5);  // later, time itself has brought things

bool isDigit(char letter) {
  return std::isdigit(static_cast<unsigned char>(letter));
}

// "31.5万/100" has two.
template <class Visit>
void eachNumber(const std::string& text, const Visit& visit) {
  for (size_t at = 0; at < text.size(); ++at) {
    if (!isDigit(text[at])) continue;
    size_t end = at;
    while (end < text.size() && (isDigit(text[end]) || (text[end] == '.' && end + 1 < text.size() &&
                                                        isDigit(text[end + 1])))) {
      ++end;
    }
    for (const std::string_view unit : {"万", "亿"}) {
      if (text.compare(end, unit.size(), unit) == 0) end += unit.size();
    }
    visit(text.substr(at, end - at));
    at = end;
  }
}

// A request may do the same several times at once, such as ten draws: then one of them tells it.
std::set<int64_t> partsOf(int64_t amount, const std::string& request) {
  const Json message = Json::parse(request);
  int64_t most = 1;
  for (const char* name : {"count", "draw", "rounds", "times", "cards"}) {
    if (message[name].exists()) most = std::clamp<int64_t>(message[name].integer(), most, 100);
  }
  std::set<int64_t> parts;
  for (int64_t count = 1; count <= most; ++count) {
    if (amount % count == 0) parts.insert(amount / count);
  }
  return parts;
}

}  // namespace

Witness::Witness(Display& display)
    : display_(display),
      frames_(ticker().everyFrame([this](float) {
        if (!owed_.empty() || ticker().frame() % kEachFrames == 0) look();
      })),
      tapped_(touches().tapped.listen([this](const Widget& control) { press(control); })),
      answered_(requests().onAnswer(
          [this](const std::string& request, const Reply& answer) { hear(request, answer); })) {}

void Witness::testify() const {
  if (!faults_.empty()) throw std::runtime_error(faults_.front());
}

Witness::Possessions Witness::possessions() {
  Possessions all;
  const Player& player = user().player();
  const auto add = [&](AwardType type, const auto& held) {
    for (const auto& [id, count] : held) all[{type, static_cast<int>(id)}] = count;
  };
  for (const auto& [type, amount] : player.get<Commander>().resources) all[{type, 0}] = amount;
  add(AwardType::Item, player.get<Depot>().items);
  add(AwardType::EquipFragment, player.get<Armoury>().fragments);
  add(AwardType::WarSoul, player.get<WarSouls>().souls);
  return all;
}

void Witness::look() {
  eachVisible(display_.stage(), [&](const Node& node) {
    if (node.opacity() == 0) return;
    const std::string text = textOf(node);
    eachNumber(text, [&](const std::string& number) { shown_[number] = ticker().frame(); });
    if (text.starts_with("共")) summedUp_ = ticker().frame();
  });
  // What a battle or a new level brings is told behind their pages, however long those stay.
  if (!views().interruptible() || screenName() == "RoleUpgradeDialog") return;
  std::erase_if(owed_, [&](Owed& owed) {
    const bool isShown = summedUp_ >= owed.since || wasShown(owed.amounts, owed.since);
    if (!isShown && ++owed.looks == kPatience) fault("not shown: " + owed.what);
    return isShown || owed.looks == kPatience;
  });
}

bool Witness::wasShown(const Amounts& amounts, uint64_t since) const {
  const auto isShown = [&](const std::string& number) {
    const auto seen = shown_.find(number);
    return seen != shown_.end() && seen->second >= since;
  };
  return std::ranges::any_of(amounts, [&](int64_t amount) {
    return isShown(std::to_string(amount)) || isShown(shortNumber(amount));
  });
}

void Witness::press(const Node& control) {
  look();  // scripts don't leave pages as long as players do
  pressed_ = screenName() + " " + control.path();
  pressedAt_ = ticker().frame();
  wasLit_ = false;
  eachVisible(control, [&](const Node& node) { wasLit_ |= isDot(node); });
}

void Witness::hear(const std::string& request, const Reply& answer) {
  const Possessions before = std::exchange(last_, possessions());
  const Time then = std::exchange(lastAnswer_, user().now());
  const int refusal = answer.get<int>("code");
  const bool wasLit = std::exchange(wasLit_, false);  // later requests aren't what the dot meant
  if (refusal != 0) {
    std::printf("  refused %d: %s by %s\n", refusal, request.c_str(), pressed_.c_str());
    if (wasLit) fault("refused, though lit: " + request + " by " + pressed_);
  } else if (!before.empty() && !answer.has("state") && lastAnswer_ - then < kSameVisit &&
             request.find("\"script.") == request.npos) {
    compare(request, answer, before);
  }
}

void Witness::compare(const std::string& request, const Reply& answer, const Possessions& before) {
  Possessions changes = last_, awarded;
  for (const auto& [thing, amount] : before) changes[thing] -= amount;
  const AwardList awards = answer.awards();
  const auto thingOf = [](const AwardEntry& award) {
    return std::pair(award.type, isResource(award.type) ? 0 : award.id);
  };
  for (const AwardEntry& award : awards) {
    awarded[thingOf(award)] += lookOf(award).count;
    if (isResource(award.type) || award.type == AwardType::Item) changes[thingOf(award)] += 0;
  }

  const uint64_t now = ticker().frame();
  const std::string by = " by " + request + " at " + pressed_;
  const auto name = [](const auto& thing, int64_t amount) {
    const AwardEntry entry{amount, thing.first, thing.second};
    return std::to_string(amount) + " " + lookOf(entry).name;
  };
  for (const AwardEntry& award : awards) {
    const auto thing = thingOf(award);
    const int64_t count = lookOf(award).count;
    if (count > 1) owed_.push_back({{count, awarded[thing]}, name(thing, count) + by, now});
  }
  // Luck has made it cheaper than was said.
  const bool wasLucky = answer.has("critical") && answer.get<bool>("critical");
  for (const auto& [thing, change] : changes) {
    const int64_t paid = awarded[thing] - change;
    if (paid > 1 && !wasLucky &&
        !wasShown(partsOf(paid, request), pressedAt_ - std::min(pressedAt_, kStillInMind)))
      fault("no price was shown: " + name(thing, paid) + by);
    // What the answer doesn't name comes by the way, as a level's award does.
    if (paid < -1) owed_.push_back({partsOf(-paid, request), name(thing, -paid) + by, now});
  }
}

void Witness::fault(const std::string& what) {
  std::printf("FAULT %s\n", what.c_str());
  faults_.push_back(what);
}
