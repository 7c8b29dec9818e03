/*
 * Reads the scenes and the exceptions of single stages from columns, and derives what the sources
 * leave out: how many stages a scene has, and the number of its first one. Values that change
 * within a scene are kept as steps, which valueAt looks up.
 */
#include "tools/campaign/Scenes.h"

#include <algorithm>
#include <iterator>

#include "tools/campaign/Source.h"

namespace {

// "1:10,6:12" means 10 for positions 1 to 5 and 12 from 6 on.
Steps readSteps(const Line& line, size_t column) {
  Steps steps;
  for (const auto& part : line.parts(column, ',')) {
    const auto colon = part.find(':');
    if (colon == part.npos) line.fail("\"" + part + "\" is not position:value");
    steps[line.toNumber(part.substr(0, colon))] = line.toNumber(part.substr(colon + 1));
  }
  // valueAt steps back from the next higher position and would leave the map without this entry.
  if (!steps.contains(1)) line.fail("the values don't begin at position 1");
  return steps;
}

// "5x3:12" is 5 of type 3 with id 12.
AwardEntry readThirdAward(const Line& line, size_t column) {
  const std::string& text = line.word(column);
  const auto times = text.find('x');
  const auto colon = text.find(':');
  if (times == text.npos || colon == text.npos) line.fail("\"" + text + "\" is no award");
  return {.num = line.toNumber(text.substr(0, times)),
          .type = AwardType{line.toNumber(text.substr(times + 1, colon - times - 1))},
          .id = line.toNumber(text.substr(colon + 1))};
}

StagePlace readPlace(const Line& line) {
  const auto place = line.numbers(0, '_');
  if (place.size() != 2) line.fail("\"" + line.word(0) + "\" is not scene_position");
  return {place[0], place[1]};
}

}  // namespace

int SceneSource::stages() const {
  constexpr int opening[] = {5, 7, 10, 12};
  return id <= 4 ? opening[id - 1] : 15;
}

// Has to agree with stages(): the first four scenes hold 5 + 7 + 10 + 12 = 34, so scene 5 begins
// at 15 * 5 - 40 = 35.
int SceneSource::firstStage() const {
  constexpr int opening[] = {1, 6, 13, 23};
  return id <= 4 ? opening[id - 1] : 15 * id - 40;
}

// One digit per position, counted from 1, the last of which serves all later ones: "123" gives 3
// at position 5.
int SceneSource::backgroundAt(int position) const {
  return backgrounds[std::min<size_t>(position, backgrounds.size()) - 1] - '0';
}

int valueAt(const Steps& steps, int position) {
  return std::prev(steps.upper_bound(position))->second;
}

std::vector<SceneSource> readScenes(const std::filesystem::path& file) {
  std::vector<SceneSource> scenes;
  for (const Line& line : readColumns(file)) {
    scenes.push_back({
        .id = line.number(0),
        .chapter = line.number(1),
        .name = line.word(2),
        .award = {{line.number(3), AwardType::Diamond},
                  {line.number(4), AwardType::Silver},
                  readThirdAward(line, 5)},
        .levels = readSteps(line, 6),
        .exp = readSteps(line, 7),
        .silver = line.number(8),
        .finalExp = line.number(9),
        .finalSilver = line.number(10),
        .backgrounds = line.word(11),
        .enemy = line.word(12),
    });
    // Ids must run 1, 2, 3 in the order of the file, since firstStage() computes from them.
    if (scenes.back().id != static_cast<int>(scenes.size())) line.fail("a scene is missing");
  }
  return scenes;
}

std::map<StagePlace, Exception> readExceptions(const std::filesystem::path& file) {
  std::map<StagePlace, Exception> exceptions;
  for (const Line& line : readColumns(file)) {
    // A dash keeps the scene's rule. All five columns must be there, as word() throws on a missing
    // one.
    const auto given = [&](size_t column) { return line.word(column) != "-"; };
    Exception exception;
    if (given(1)) exception.firstExp = line.number(1);
    if (given(2)) exception.firstSilver = line.number(2);
    if (given(3)) exception.emptySlots = line.word(3);
    if (given(4)) {
      const auto drop = line.numbers(4, ':');
      if (drop.size() != 2) line.fail("a drop is equipment:chance");
      exception.drop = {drop[0], drop[1]};
    }
    if (!exceptions.emplace(readPlace(line), exception).second) line.fail("the stage stands twice");
  }
  return exceptions;
}
