// Writes the enemy units of the battle modes beside the campaign: each source in res/garrisons/
// gives a table of the same name. README.md there tells what its lines mean.
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "rules/TankModel.h"
#include "rules/data/Tables.h"
#include "tools/campaign/Source.h"
#include "tools/campaign/TableWriter.h"

using Json = TableWriter::Json;

namespace {

constexpr int kSlots = 6, kSlotsInLine = 3;
// So that sixes which are alike look neither like each other nor like the next ones.
constexpr int kTurnsApart = 13;

struct Strength {
  double attack = 0;
  double hitPoints = 0;    // times the attack
  double penetration = 0;  // and the resistance against it
  double morale = 0, quality = 0;
};

struct Troops {
  std::vector<int> front, rear;
};

class Garrisons {
 public:
  explicit Garrisons(const Table<TankModel>& tanks) : tanks_(tanks) {}

  void read(const std::filesystem::path& source) {
    const std::map<std::string, std::function<void(const Line&)>> kinds = {
        {"strength", [this](const Line& line) { addStrength(line); }},
        {"tanks",
         [this](const Line& line) {
           troops_[line.real(1)] = {line.numbers(2), line.numbers(3)};
         }},
        {"six",
         [this](const Line& line) {
           addSix(line, line.number(1), line.number(2), line.real(3), line.word(4));
         }},
        {"stages", [this](const Line& line) { addStages(line); }},
        {"alike", [this](const Line& line) { addAlike(line); }},
        {"unit", [this](const Line& line) { addUnit(line); }},
        {"history", [this](const Line&) { withHistory_ = true; }},
        {"mark", [this](const Line& line) { mark_ = line.word(1); }},
    };
    for (const Line& line : readColumns(source)) {
      const auto kind = kinds.find(line.word(0));
      if (kind == kinds.end()) line.fail("\"" + line.word(0) + "\" is no kind of line");
      kind->second(line);
    }
  }

  void write(const std::filesystem::path& file) const {
    TableWriter table;
    for (const auto& [id, row] : rows_) table.add(id, row);
    table.write(file);
  }

 private:
  void addStrength(const Line& line) {
    curve_[line.real(1)] = {.attack = line.real(2),
                            .hitPoints = line.real(3),
                            .penetration = line.real(4),
                            .morale = line.real(5),
                            .quality = line.real(6)};
  }

  Strength strengthAt(double point, const Line& line) const {
    if (curve_.size() < 2) line.fail("no strength has been given before");
    const auto after = std::find_if(std::next(curve_.begin()), std::prev(curve_.end()),
                                    [&](const auto& entry) { return entry.first >= point; });
    const auto& [from, a] = *std::prev(after);
    const auto& [to, b] = *after;
    const double way = (point - from) / (to - from);
    return {.attack = a.attack * std::pow(b.attack / a.attack, way),
            .hitPoints = std::lerp(a.hitPoints, b.hitPoints, way),
            .penetration = std::round(std::lerp(a.penetration, b.penetration, way)),
            .morale = std::floor(std::lerp(a.morale, b.morale, way)),
            .quality = std::floor(std::lerp(a.quality, b.quality, way))};
  }

  // One six after the other, from one level and point to another.
  void addStages(const Line& line) {
    const int count = line.number(1);
    const auto levels = line.numbers(3), points = line.numbers(4);
    if (count < 2 || levels.size() != 2 || points.size() != 2) {
      line.fail("stages go from one level and point to another");
    }
    for (int i = 0; i < count; ++i) {
      const double way = double(i) / (count - 1);
      std::string name = line.word(5);
      if (const size_t place = name.find('%'); place != std::string::npos) {
        name.replace(place, 1, std::to_string(i + 1));
      }
      addSix(line, line.number(2) + i * kSlots,
             int(std::lround(std::lerp(levels[0], levels[1], way))),
             std::lerp(points[0], points[1], way), name);
    }
  }

  void addAlike(const Line& line) {
    const auto six = sixes_.find(line.number(3));
    if (six == sixes_.end()) line.fail("no such six has been given before");
    const auto [level, point, name] = six->second;
    for (int i = 0; i < line.number(1); ++i) {
      addSix(line, line.number(2) + i * kSlots, level, point, name,
             six->first / kSlots + (i + 1) * kTurnsApart);
    }
  }

  void addSix(const Line& line, int first, int level, double point, const std::string& name) {
    addSix(line, first, level, point, name, first / kSlots);
  }

  // Six units in a row, one for each slot. Each turn fields other tanks.
  void addSix(const Line& line, int first, int level, double point, const std::string& name,
              int turn) {
    const Strength strength = strengthAt(point, line);
    sixes_[first] = {level, point, name};
    const auto troops = troops_.upper_bound(point);
    if (troops == troops_.begin()) line.fail("no tanks have been given before");
    for (int slot = 0; slot < kSlots; ++slot) {
      const Troops& line_ = std::prev(troops)->second;
      const auto& choice = slot < kSlotsInLine ? line_.front : line_.rear;
      const TankModel& tank = tanks_.at(TankId{choice[size_t(turn + 2 * slot) % choice.size()]});
      const auto attack = 2 * std::llround(strength.attack / 2);
      rows_[first + slot] = {{"monster_id", first + slot},
                             {"name", name == "-" ? tank.name : name},
                             {"level", level},
                             {"type", tank.type},
                             {"quality", static_cast<int>(strength.quality)},
                             {"icon", tank.id},
                             {"attack", attack},
                             {"defense", attack / 2},
                             {"blood", std::llround(double(attack) * strength.hitPoints)},
                             {"wear", strength.penetration},
                             {"anti_wear", strength.penetration},
                             {"morale", static_cast<int>(strength.morale)},
                             {"talent_id", tank.talent},
                             {"common_skill_id", tank.commonSkill},
                             {"compat_skill_id", tank.compatSkill},
                             {"compat_skill_icon", mark_},
                             {"blank", Json::object()}};
      addHistory(first + slot, tank.id);
    }
  }

  // One that stands apart.
  void addUnit(const Line& line) {
    const auto shown = line.numbers(6), penetration = line.numbers(10);
    const TankModel& tank = tanks_.at(TankId{shown.front()});
    const auto skills = line.numbers(13);
    if (skills.size() != 2) line.fail("a unit has two skills");
    rows_[line.number(1)] = {{"monster_id", line.number(1)},
                             {"name", line.word(2) == "-" ? tank.name : line.word(2)},
                             {"level", line.number(3)},
                             {"type", line.word(4) == "-" ? Json("") : Json(line.number(4))},
                             {"quality", line.number(5)},
                             {"icon", tank.id},
                             {"attack", line.number(7)},
                             {"defense", line.number(8)},
                             {"blood", line.number(9)},
                             {"wear", penetration.front()},
                             {"anti_wear", penetration.back()},
                             {"morale", line.number(11)},
                             {"talent_id", line.number(12)},
                             {"common_skill_id", skills[0]},
                             {"compat_skill_id", skills[1]},
                             {"compat_skill_icon", mark_},
                             {"blank", Json::object()}};
    addHistory(line.number(1), TankId{shown.back()});
  }

  void addHistory(int unit, TankId tank) {
    if (!withHistory_) return;
    rows_[unit]["tank_id"] = tank;
    rows_[unit]["desc"] = tanks_.at(tank).history;
  }

  const Table<TankModel>& tanks_;
  std::map<double, Strength> curve_;
  std::map<double, Troops> troops_;
  struct Six {
    int level = 0;
    double point = 0;
    std::string name;
  };
  std::map<int, Six> sixes_;
  std::map<int, Json> rows_;
  bool withHistory_ = false;
  std::string mark_;
};

void writeTables(const std::filesystem::path& sources, const std::filesystem::path& data,
                 const std::filesystem::path& folder) {
  const Tables tables({data});
  for (const auto& source : std::filesystem::directory_iterator(sources)) {
    if (source.path().extension() != ".txt") continue;
    Garrisons garrisons(tables.of<TankModel>());
    garrisons.read(source.path());
    garrisons.write(folder / (source.path().stem().string() + ".json"));
  }
}

}  // namespace

int main(int argc, char** argv) {
  return runWriter(argc, argv, writeTables);
}
