/*
 * Plays the game as a client would, and books where everything came from. visit shares out the
 * time of one visit and runs the habits, which act through request. The server's answer arrives in
 * send, which stores it; request then reads it, applies any state and passes the changes on to
 * follow. That one compares the player before and after, and feeds the ledger and the origins of
 * items. Changes that come without a request take the same path under "others".
 */
#include "tools/balance/Life.h"

#include <algorithm>

#include "rules/Holdings.h"
#include "rules/Items.h"
#include "rules/Mail.h"
#include "rules/Offer.h"
#include "rules/Unlocks.h"
#include "rules/campaign/Campaign.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/GoldBunker.h"
#include "tools/balance/Habit.h"

Life::Life(GameServer& server, const Tables& tables, Time& clock, const Style& style)
    : Client(server, {style.name}), tables_(tables), clock_(clock), style_(style) {
  // Sent directly rather than through request, which would number it from 1 on and take a second
  // for it. The requests after it build on one another: an account, then a district, then a role
  // in it.
  receive(R"({"id":0,"do":"session.open","key":")" + key() + "\"}");
  request("account.create_guest", {{"token", key()}});
  request("district.enter", {{"district", 1}});
  request("role.create", {{"name", style.name}, {"head", 1}});
}

std::string Life::key() const {
  std::string key = style_.name;
  // Always 32 characters: "casual" gets 26 dashes, and a longer name would be cut.
  key.resize(32, '-');
  return key;
}

int Life::level() const {
  return player_.get<Commander>().level;
}

int64_t Life::power() const {
  return fightPower(formationOf(tables_, player_));
}

bool Life::isOpen(const char* feature) const {
  return ::isOpen(tables_, feature, level());
}

int64_t Life::has(AwardType type, int id) const {
  return amountOf(player_, type, id, clock_);
}

bool Life::request(const std::string& name, const std::vector<Argument>& arguments) {
  std::string text = "{\"id\":" + std::to_string(++lastId_) + ",\"do\":\"" + name + '"';
  for (const auto& [argument, json] : arguments) text += ",\"" + argument + "\":" + json;
  // Found before sending, because the request may remove the very mail or item that tells the
  // source.
  const std::string source = sourceOf(name, arguments);
  // This may go below 0, since only spend refuses when time runs out. The clock stands still here.
  secondsLeft_ -= 1;
  // Emptied first, so that nothing of the previous answer can be read if no new one comes. send
  // must have filled it by the time receive returns.
  answer_ = {};
  receive(text + '}');
  if (const int64_t code = answer_["code"].integer(); code != 0) {
    ++refusals[name + ' ' + std::to_string(code)];
    return false;
  }
  if (answer_["fight"].exists()) {
    const auto fight = answer<FightRecord>("fight");
    bouts.push_back({clock_, fight.type, fight.place + ' ' + fight.defender.name,
                     fight.winner == Side::Attacker});
  }
  // A whole state is applied before the changes and is not booked; the ledger sees only the
  // changes that follow.
  if (const Json state = answer_["state"]; state.exists()) player_.apply(state);
  follow(answer_["changes"], source);
  return true;
}

void Life::send(const std::string& text) {
  const Json message = Json::parse(text);
  if (message["id"].exists()) {
    answer_ = message;
  } else if (message["do"].text() == "changes") {
    follow(message["content"], "others");
  }
}

namespace {

// In a lifetime: what a shop never renews is no income.
bool isSoldOnce(const Life& life, const std::vector<Argument>& purchase) {
  const Shop* shop = nullptr;
  int id = 0;
  for (const auto& [name, json] : purchase) {
    if (name == "shop") shop = Shop::find(Json::parse(json).text());
    if (name == "offer") id = static_cast<int>(Json::parse(json).integer());
  }
  // Without a known shop the purchase counts as renewable and keeps the shop's or feature's name.
  if (!shop) return false;
  const auto offer = shop->offer({life.tables(), life.player(), life.now()}, id);
  return offer && offer->most > 0 && offer->renewal == Renewal::Never;
}

}  // namespace

// Shared requests belong to the feature whose ladder or shop they name, mails to their title, and
// what is used to what gave it.
std::string Life::sourceOf(const std::string& request, const std::vector<Argument>& arguments) {
  // Checked before the arguments are walked through, or the shop's name would win.
  if (request == "offer.buy" && isSoldOnce(*this, arguments)) return "goods sold once";
  for (const auto& [name, json] : arguments) {
    if (name == "ladder" || name == "shop" || name == "event") return Json::parse(json).text();
    if (name == "draw" && json != "0") return "paid draws";
    if (name == "family" && json == "3") return "chain of tasks";
    if (name == "item") {
      const auto origins = origins_.find(ItemId{int(Json::parse(json).integer())});
      // Names the oldest batch in the depot, which is also the first that followItems uses up.
      if (origins != origins_.end() && !origins->second.empty()) return origins->second[0].first;
    }
    if (name != "mail") continue;
    const auto& mails = player_.get<Mailbox>().mails;
    const auto mail = mails.find(MailId{Json::parse(json).integer()});
    if (mail == mails.end()) continue;
    const std::string title = titleOf(tables_, mail->second);
    if (!title.empty()) return title;  // those of headquarters have it in a table of their own
  }
  const std::string feature = request.substr(0, request.find('.'));
  // "crew.draw" belongs to "crew". A request of "fight" goes to the source of the last changes
  // instead.
  return feature == "fight" ? lastSource_ : feature;  // its supplies
}

void Life::followItems(const std::map<ItemId, int64_t>& before, const std::string& source) {
  const auto& after = player_.get<Depot>().items;
  const auto countIn = [](const auto& items, ItemId id) {
    const auto held = items.find(id);
    return held == items.end() ? 0 : held->second;
  };
  for (const auto& [id, count] : after) {
    // Only the increase is added, as a batch of its own behind the older ones.
    if (count > countIn(before, id)) origins_[id].emplace_back(source, count - countIn(before, id));
  }
  for (const auto& [id, count] : before) {
    auto& origins = origins_[id];
    // Uses up the oldest batches first: with 5 from one source and 3 from another, using 6 empties
    // the first and leaves 2 of the second. Items of unknown origin end the loop early, as there
    // is no batch to take them from.
    for (int64_t used = count - countIn(after, id); used > 0 && !origins.empty();) {
      const int64_t some = std::min(used, origins.front().second);
      used -= some;
      if ((origins.front().second -= some) == 0) origins.pop_front();
    }
  }
}

void Life::follow(const Json& changes, const std::string& source) {
  if (!changes.exists()) return;
  const auto cleared = [&] { return static_cast<int>(player_.get<CampaignProgress>().cleared); };
  // A copy, because applying the changes alters the depot and followItems needs the old counts.
  const auto items = player_.get<Depot>().items;
  // The level from before values both sides, so that rising a level doesn't make the silver in
  // hand look like a loss.
  const int stage = cleared(), at = level();
  const int floor = player_.get<GoldBunker>().deepest;
  Ledger::Entry entry{.before = amountsOf(player_)};
  const double worth = worthOf(tables_, player_, at);
  // Only a rise of energy counts towards the gain: 50 more add 20 diamonds, while spending it
  // takes nothing away.
  const int64_t energy = has(AwardType::Energy);
  player_.apply(changes);
  entry.after = amountsOf(player_);
  // Energy isn't the price of what it brings: it is the time that players have.
  entry.gain = worthOf(tables_, player_, at) - worth +
               double(std::max<int64_t>(0, has(AwardType::Energy) - energy)) / 2.5;
  // First wins are booked apart from what the same source pays again and again.
  const bool isFirst = cleared() > stage || player_.get<GoldBunker>().deepest > floor;
  ledger.book(isFirst ? source + ": first wins" : source, at, clock_, entry);
  followItems(items, source);
  lastSource_ = source;
  if (cleared() > stage) ledger.reach(cleared(), clock_);
}

bool Life::fightFor(CheckpointId stage) {
  // Only the first attempt is recorded, before the fight can change level or formation.
  if (!arrivals.contains(stage)) {
    arrivals[stage] = {clock_, level(), formationOf(tables_, player_)};
  }
  if (!request("campaign.fight", {{"checkpoint", stage}})) return false;
  // Set anew by each fight that wasn't refused, so a later win clears it.
  arrivals[stage].isBeaten = player_.get<CampaignProgress>().cleared < stage;
  return true;
}

bool Life::spend(int seconds) {
  if (secondsLeft_ < seconds) return false;
  // The visit's time and the clock move together here, so habits see time pass while they play.
  secondsLeft_ -= seconds;
  clock_ += seconds;
  return true;
}

void Life::strengthen(const std::function<bool()>& isEnough) {
  const int left = secondsLeft_;
  for (const Habit& habit : Habit::all()) {
    if (habit.when() != When::Strengthen) continue;
    // Asked before each habit, so nothing is spent if the strength already suffices.
    if (isEnough()) break;
    habit.follow(*this);
  }
  // Gives back the seconds that the habits took. If one of them called spend, the clock has still
  // moved on.
  secondsLeft_ = left;
}

void Life::visit() {
  const int whole = style_.minutes * 60 / static_cast<int>(style_.hours.size());
  // However much else there is to do, a third of the visit is for the campaign, of a short one
  // more.
  const int kept = std::max(whole / 3, std::min(whole, 300));
  secondsLeft_ = whole - kept;
  // Careless players do what the guide shows them, and later on what a defeat sends them to.
  const bool prepares = style_.care != Care::Careless || level() <= 5;
  std::vector<const Habit*> play;
  for (const Habit& habit : Habit::all()) {
    if (habit.when() == When::Play) play.push_back(&habit);
    if (habit.when() == When::Strengthen && !prepares) continue;
    // Relies on the order of the enum: what comes before Play runs at once, fights wait until all
    // of that is done.
    if (habit.when() < When::Play) habit.follow(*this);
  }
  // A player without time for everything takes turns: what was left out last time comes first.
  if (style_.care == Care::Careless) {
    // Each visit starts five habits further on: with seven of them at 0, 5, 3, 1, 6 and so on.
    // Every habit gets its turn in front only if their number is no multiple of five.
    const auto first = static_cast<std::ptrdiff_t>(memory("visits")++) * 5 % std::ssize(play);
    std::rotate(play.begin(), play.begin() + first, play.end());
  }
  for (const Habit* habit : play) habit->follow(*this);
  // An overdraft from requests is forgiven, so the time kept for the campaign stays whole.
  secondsLeft_ = std::max(0, secondsLeft_) + kept;
  for (const Habit& habit : Habit::all()) {
    if (habit.when() == When::Rest) habit.follow(*this);
  }
}
