// Writes the campaign's tables from the sources in res/campaign/ and the tanks in res/data/.
#include <cmath>

#include "rules/data/Tables.h"
#include "tools/campaign/Enemies.h"
#include "tools/campaign/Letters.h"
#include "tools/campaign/Scenes.h"
#include "tools/campaign/TableWriter.h"

using Json = TableWriter::Json;

namespace {

constexpr int kSlots = 6;
const Json kBlank = Json::object();

Json toJson(const AwardList& awards) {
  Json list = Json::array();
  for (const auto& award : awards) {
    list.push_back({{"num", award.num}, {"type", static_cast<int>(award.type)}, {"id", award.id}});
  }
  return list;
}

// Links the scenes into a chain by id: the last one has 0 as its next, and the first has 0 as its
// pre_value.
Json sceneRow(const SceneSource& scene, int lastScene) {
  Json row = {
      {"scene_id", scene.id},        {"chapter_id", scene.chapter},
      {"name", scene.name},          {"pre_type", 1},
      {"pre_value", scene.id - 1},   {"next_scene_id", scene.id == lastScene ? 0 : scene.id + 1},
      {"award", toJson(scene.award)}};
  if (scene.id >= 37) row["blank"] = kBlank;
  return row;
}

// An award and its chance in thousandths; 1000 is certain.
struct Drop {
  AwardEntry award;
  int chance = 0;
};

// The first case that fits wins: an exception, then the box of the last stage or of positions 3, 7
// and 12, then cards. A scene outside a box's range falls through, so the last stage of scene 3
// gives a card and that of scene 34 nothing.
std::optional<Drop> dropAt(const SceneSource& scene, int position, const Exception& exception) {
  constexpr int kBlueBox = 8, kPurpleBox = 9;
  constexpr int kAlways = 1000;
  const int n = scene.id;
  if (exception.drop) {
    return Drop{{1, AwardType::Equip, exception.drop->first}, exception.drop->second};
  }
  if (position == scene.stages()) {
    if (n <= 2) return Drop{{1, AwardType::Item, kBlueBox}, kAlways};
    if (n >= 4 && n <= 9) return Drop{{1, AwardType::Item, kBlueBox}, 500};
    if (n >= 10 && n <= 33) return Drop{{1, AwardType::Item, kPurpleBox}, 300};
  } else if (n >= 7 && n <= 35 && (position == 3 || position == 7 || position == 12)) {
    return Drop{{1, AwardType::Item, kBlueBox}, 500};
  }
  if (n >= 2 && n <= 25) {
    const int cards = n <= 4 ? 1 : n <= 10 ? 2 : n <= 18 ? 3 : 4;
    return Drop{{cards, AwardType::TankExpCard}, kAlways};
  }
  return {};
}

AwardList firstAward(const SceneSource& scene, int silver, const Exception& exception) {
  // From scene 46 on an exception's firstSilver has no effect: scene 46 gives 100 * 5 = 500
  // reputation instead.
  if (scene.id >= 46) return {{100 * (scene.id - 41), AwardType::Reputation}};
  return {{exception.firstSilver.value_or(10 * silver), AwardType::Silver}};
}

// "“奇袭”钢甲3营": the code name of the scene's troops and which of them stands here.
std::string troopName(const SceneSource& scene, int position) {
  const std::string codeName = "“" + scene.enemy + "”";
  if (position == scene.stages()) return codeName + "指挥部";
  constexpr const char* sizes[] = {"连", "营", "团", "团", "旅", "旅", "师", "师", "军"};
  // Position 9 is 铁甲2, as 9 is odd and 9 / 4 = 2; positions 1 to 7 all count as 1. The sizes go by
  // chapter, which must lie in 1 to 9.
  return codeName + (position % 2 ? "铁甲" : "钢甲") + std::to_string(std::max(1, position / 4)) +
         sizes[scene.chapter - 1];
}

Json unitRow(int id, const std::string& troop, int level, const Unit& unit,
             const Strength& strength) {
  // A unit's own factor applies to attack, defence and hit points alone: 101 at 1.5 becomes 151.5,
  // rounded to 152. Penetration, resistance and morale are those of the stage.
  const auto ofUnit = [&](double value) { return std::llround(value * unit.strength); };
  return {{"monster_id", id},
          {"name", unit.name.empty() ? troop : unit.name},
          {"level", level},
          {"type", unit.type},
          {"quality", unit.quality},
          {"icon", unit.tank},
          {"attack", ofUnit(strength.attack)},
          {"defense", ofUnit(strength.defence)},
          {"blood", ofUnit(strength.hitPoints)},
          {"wear", strength.penetration},
          {"anti_wear", strength.resistance},
          {"morale", static_cast<int>(strength.morale)},
          {"talent_id", unit.talent},
          {"common_skill_id", unit.commonSkill},
          {"compat_skill_id", unit.compatSkill},
          {"compat_skill_icon", "0"},
          {"blank", kBlank}};
}

Json stageRow(const SceneSource& scene, int position, const Letter& letter,
              const Exception& exception) {
  // Stages are numbered on through all scenes: position 3 of scene 2 is 6 + 3 - 1 = 8.
  const int id = scene.firstStage() + position - 1;
  const bool isFinal = position == scene.stages();
  // The last stage has values of its own, which also feed the first awards below unless an
  // exception replaces them.
  const int exp = isFinal ? scene.finalExp : valueAt(scene.exp, position);
  const int silver = isFinal ? scene.finalSilver : scene.silver;
  const auto drop = dropAt(scene, position, exception);
  Json row = {
      {"checkpoint_id", id},
      {"scene_id", scene.id},
      {"show_no", std::to_string(scene.id) + "_" + std::to_string(position)},
      {"type", isFinal ? 2 : 1},
      {"name", letter.title},
      {"desc", letter.signature.empty() ? letter.story : letter.story + "|" + letter.signature},
      {"icon", std::to_string(letter.picture)},
      {"bg_icon_id", scene.backgroundAt(position)},
      {"level", valueAt(scene.levels, position)},
      {"exp", exp},
      {"first_exp", exception.firstExp.value_or(100 * exp)},
      {"award", toJson({{silver, AwardType::Silver}})},
      {"first_award", toJson(firstAward(scene, silver, exception))},
      {"drop_award", drop ? toJson({drop->award}) : Json::array()},
      {"drop_rate", drop ? Json(drop->chance) : Json("")},
      {"next_checkpoint_id", id + 1}};
  for (int slot = 1; slot <= kSlots; ++slot) {
    // emptySlots lists digits: "25" leaves slots 2 and 5 empty.
    const bool isEmpty = exception.emptySlots.find('0' + slot) != std::string::npos;
    // Numbers follow from stage and slot alone, so an empty slot leaves a gap rather than moving
    // the others: stage 35, slot 1 is 34 * 6 + 1 = 205.
    row["monster" + std::to_string(slot)] = isEmpty ? 0 : (id - 1) * kSlots + slot;
  }
  row["blank"] = kBlank;
  return row;
}

void writeTables(const std::filesystem::path& sources, const std::filesystem::path& data,
                 const std::filesystem::path& folder) {
  // Scenes, exceptions and letters are read in full before anything is written; a fault in a
  // letter, for example, leaves the old tables untouched.
  const auto scenes = readScenes(sources / "scenes.txt");
  const auto exceptions = readExceptions(sources / "exceptions.txt");
  const Letters letters = readLetters(sources / "letters", scenes);
  // enemies keeps a reference to the tank table it is given from here, so tables has to outlive
  // it.
  const Tables tables({data});
  const Enemies enemies(sources, tables.of<TankModel>());

  TableWriter sceneTable, stageTable, unitTable;
  std::map<int, TableWriter> scenesOfChapter;
  for (const SceneSource& scene : scenes) {
    const Json row = sceneRow(scene, scenes.back().id);
    sceneTable.add(scene.id, row);
    scenesOfChapter[scene.chapter].add(scene.id, row);

    TableWriter stagesOfScene;
    for (int position = 1; position <= scene.stages(); ++position) {
      const auto exception = exceptions.find({scene.id, position});
      // readLetters has thrown already if a stage lacks its letter, so at() finds one.
      const Letter& letter = letters.at({scene.id, position});
      const Json stage = stageRow(scene, position, letter,
                                  exception == exceptions.end() ? Exception{} : exception->second);
      const int id = stage["checkpoint_id"];
      stageTable.add(id, stage);
      stagesOfScene.add(id, stage);

      const Strength strength = enemies.strengthAt(scene, position);
      // strength.level is added to the stage's level and may be negative: 3 and -5 give 1, not -2.
      const int level = std::max<int>(1, stage["level"].get<int>() + strength.level);
      const std::string name = letter.enemy.empty() ? troopName(scene, position) : letter.enemy;
      for (int slot = 1; slot <= kSlots; ++slot) {
        // The number comes from the stage's row, so that both tables agree; 0 marks an empty slot,
        // which gets no unit.
        const int unit = stage["monster" + std::to_string(slot)];
        if (unit == 0) continue;
        unitTable.add(unit,
                      unitRow(unit, name, level, enemies.unitAt(scene, position, slot), strength));
      }
    }
    // Written as soon as its scene is done, while the tables of all scenes wait for the loop to
    // end.
    stagesOfScene.write(folder / "checkpoint" /
                        ("checkpoint_" + std::to_string(scene.id) + ".json"));
  }
  for (const auto& [chapter, table] : scenesOfChapter) {
    table.write(folder / "scene" / ("scene_" + std::to_string(chapter) + ".json"));
  }
  sceneTable.write(folder / "scene.json");
  stageTable.write(folder / "checkpoint.json");
  unitTable.write(folder / "monster.json");
}

}  // namespace

int main(int argc, char** argv) {
  return runWriter(argc, argv, writeTables);
}
