#include "server/ComputerCommanders.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "rules/Name.h"
#include "rules/RandomName.h"
#include "rules/garage/ModelPlayer.h"
#include "server/Names.h"

namespace {

constexpr int count = 200;

// A district's computer commanders.
struct Company {
  static constexpr const char* section = "_company";
  PlayerId first{};  // their ids are consecutive
  int days = 0;      // the number of days with a login
  DayNumber lastDay;
  void fields(auto& f) { f("first", first), f("days", days), f("lastDay", lastDay); }
};

// The mark of a computer's state.
struct Computer {
  static constexpr const char* section = "_computer";
  int district = 0;  // 0 for a person
  int level = 0;     // the commander level that the state was made for
  void fields(auto& f) { f("district", district), f("level", level); }
};

// The commander levels that players reach in so many days, by their care, and how they go on
// beyond the highest one.
struct Milestone {
  double days;
  int levels[3];
};
constexpr Milestone milestones[] = {
    {0, {1, 1, 1}},       {1, {10, 17, 17}},      {3, {18, 32, 40}},
    {7, {29, 50, 62}},    {14, {42, 70, 70}},     {30, {62, 83, 86}},
    {90, {86, 112, 120}}, {180, {102, 155, 166}}, {365, {135, 220, 228}},
};

// Number 0 is the strongest. The last ones hardly grow: newcomers find company at any time.
struct Character {
  Care care;
  int level;
};
Character characterOf(int number, int daysPlayed) {
  Random random(static_cast<uint64_t>(number));
  const int die = static_cast<int>(random.between(1, 10));
  const Care care = die <= 4 ? Care::Careless : die <= 8 ? Care::Steady : Care::Thorough;
  const double rank = 1 - static_cast<double>(number) / count;
  const double days = .3 + 30 * rank * rank + daysPlayed * (.02 + .9 * rank);
  const auto next = std::find_if(std::begin(milestones) + 1, std::end(milestones) - 1,
                                 [&](const Milestone& step) { return days < step.days; });
  const auto before = next - 1;
  const auto column = static_cast<size_t>(care);
  const double share = std::min(1., (days - before->days) / (next->days - before->days));
  return {care, static_cast<int>(std::lerp(before->levels[column], next->levels[column], share))};
}

int headOf(int number) {
  return 1 + number % 4;
}

int numberOf(Request& request, int district, PlayerId id) {
  const PlayerId first = request.district(district).get<Company>().first;
  return static_cast<int>(static_cast<int64_t>(id) - static_cast<int64_t>(first));
}

void found(Request& request) {
  const auto& names = request.tables().of<RandomName>();
  Random random(static_cast<uint64_t>(request.now()) +
                static_cast<uint64_t>(request.districtNumber()));
  request.storage().lock("player");
  std::set<std::string> taken;  // looks; by the first commander: the district is new
  request.storage().read("SELECT name FROM player WHERE district = ?",
                         {int64_t{request.districtNumber()}},
                         [&](auto& row) { taken.insert(lookOf(row.text(0))); });
  for (int number = 0; number < count; ++number) {
    // Few take one of the short names in Latin letters: people want to find them free.
    const auto takes = [&](const std::string& name) {
      const bool latin = static_cast<unsigned char>(name.front()) < 0x80;
      return (!latin || number % 10 == 0) && !request.isOfferedToOther(name) &&
             taken.insert(lookOf(name)).second;
    };
    std::string name;
    do {
      name = drawName(names, isWoman(headOf(number)), random);
    } while (!takes(name));
    request.storage().write("INSERT INTO player (account, district, name) VALUES (?, ?, ?)",
                            {int64_t{-1 - number}, int64_t{request.districtNumber()}, name});
    takeName(request.storage(), Named::Player, request.districtNumber(), name);
  }
  request.district().edit<Company>().first =
      PlayerId{request.storage()
                   .find("SELECT id FROM player WHERE account = -1 AND district = ?",
                         {int64_t{request.districtNumber()}})
                   .value()};
}

const ActListener presence{[](Request& request, const Deed& deed) {
  if (deed.act != Act::LoggedIn) return;
  if (isToday(request.district().get<Company>().lastDay, request.now())) return;
  auto& company = request.district().edit<Company>();
  if (company.first == PlayerId{}) found(request);
  company.lastDay = dayOf(request.now());
  ++company.days;
}};

// Creates the state of a computer commander on first use.
void begin(Request& request, PlayerId id, Player& player) {
  request.storage().read("SELECT district, name FROM player WHERE id = ? AND account < 0",
                         {static_cast<int64_t>(id)}, [&](auto& row) {
                           player.edit<Computer>().district = static_cast<int>(row.integer(0));
                           auto& commander = player.edit<Commander>();
                           commander.id = id;
                           commander.name = row.text(1);
                           commander.head =
                               headOf(numberOf(request, player.get<Computer>().district, id));
                         });
}

}  // namespace

void growIfComputer(Request& request, PlayerId id, Player& player) {
  if (player.get<Commander>().id == PlayerId{}) begin(request, id, player);
  const int district = player.get<Computer>().district;
  if (!district) return;
  const auto [care, level] =
      characterOf(numberOf(request, district, id), request.district(district).get<Company>().days);
  if (player.get<Computer>().level == level) return;
  player.edit<Computer>().level = level;
  Random taste(static_cast<uint64_t>(id));
  becomeModel(request.tables(), player, level, care, taste);
}

bool isOwnComputer(Request& request, PlayerId id) {
  const PlayerId first = request.district().get<Company>().first;
  return first != PlayerId{} && id >= first &&
         numberOf(request, request.districtNumber(), id) < count;
}

bool isComputer(Request& request, PlayerId id) {
  // Loading a state takes much longer.
  if (isOwnComputer(request, id)) return true;
  return request.player(id).get<Computer>().district != 0;
}

std::vector<PlayerId> computerCommanders(Request& request) {
  const auto& company = request.district().get<Company>();
  std::vector<std::pair<int, int64_t>> levels;
  for (int number = 0; company.first != PlayerId{} && number < count; ++number) {
    levels.emplace_back(-characterOf(number, company.days).level,
                        static_cast<int64_t>(company.first) + number);
  }
  std::sort(levels.begin(), levels.end());
  std::vector<PlayerId> all;
  for (const auto& [level, id] : levels) all.push_back(PlayerId{id});
  return all;
}

int levelOfComputer(Request& request, PlayerId id) {
  const int number = numberOf(request, request.districtNumber(), id);
  const int days = request.district().get<Company>().days;
  return std::min(characterOf(number, days).level, highestLevel(request.tables()));
}

Commander computerCard(Request& request, PlayerId id) {
  Commander card{.id = id,
                 .head = headOf(numberOf(request, request.districtNumber(), id)),
                 .level = levelOfComputer(request, id)};
  request.storage().read("SELECT name FROM player WHERE id = ?", {static_cast<int64_t>(id)},
                         [&](auto& row) { card.name = row.text(0); });
  return card;
}

std::vector<PlayerId> computersNear(Request& request, int level, size_t count) {
  std::vector<std::pair<int, PlayerId>> all;  // with the difference of levels
  for (const PlayerId id : computerCommanders(request)) {
    all.emplace_back(std::abs(levelOfComputer(request, id) - level), id);
  }
  std::ranges::stable_sort(all, {}, [](const auto& near) { return near.first; });
  std::vector<PlayerId> drawn;
  all.resize(std::min(all.size(), 3 * count));
  while (drawn.size() < count && !all.empty()) {
    auto& next = request.random().pick(all);
    drawn.push_back(next.second);
    next = all.back();
    all.pop_back();
  }
  return drawn;
}
