/*
 * Reads the letters chapter by chapter and matches them with the stages of the scenes. A file is
 * parsed line by line into headings and stories; then each stage takes its letter out of the
 * chapter and has it checked, and letters left over belong to no stage and are refused. Only then
 * are all letters compared for repeated sentences. Faults are thrown as exceptions that start with
 * a place in the sources.
 */
#include "tools/campaign/Letters.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

constexpr std::string_view kSignature = "——";
constexpr std::string_view kUnfinished = "to come";
constexpr size_t kLongestStory = 394;
constexpr size_t kLongestSignature = 20;  // one line of the letter
constexpr size_t kOwnSentence = 12;       // shorter ones may occur in several letters
constexpr int kPictures = 32;

// Counts UTF-8 characters by skipping continuation bytes (10xxxxxx): a Chinese character of three
// bytes counts once.
size_t characters(std::string_view text) {
  return std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; });
}

[[noreturn]] void fail(const std::string& place, const std::string& why) {
  throw std::runtime_error(place + ": " + why);
}

// "# 3_10 自告奋勇 1 [enemy]"
std::pair<StagePlace, Letter> readHeading(const std::string& line, const std::string& place) {
  std::istringstream words(line.substr(1));
  StagePlace stage;
  char underscore = 0;
  Letter letter;
  letter.place = place;
  if (!(words >> stage.first >> underscore >> stage.second >> letter.title >> letter.picture) ||
      underscore != '_') {
    fail(place, "a heading is # scene_position title picture");
  }
  // Optional; without it the name stays empty.
  words >> letter.enemy;
  return {stage, letter};
}

// A blank line before the signature belongs to the story.
void finish(Letter& letter, std::vector<std::string> lines) {
  while (!lines.empty() && lines.back().empty()) lines.pop_back();
  // Trailing blank lines are gone by now, so this is the last line with text; the same mark
  // further up stays part of the story.
  if (!lines.empty() && lines.back().starts_with(kSignature)) {
    letter.signature = lines.back().substr(kSignature.size());
    lines.pop_back();
  }
  for (size_t line = 0; line < lines.size(); ++line) {
    letter.story += (line ? "\n" : "") + lines[line];
  }
}

struct Chapter {
  Letters letters;
  bool unfinished = false;
};

Chapter readChapter(const std::filesystem::path& file) {
  std::ifstream stream(file);
  if (!stream) fail(file.string(), "can't be read");
  Chapter chapter;
  // Points into the map, whose entries stay in place when others are added.
  Letter* letter = nullptr;
  std::vector<std::string> lines;
  int number = 0;
  for (std::string line; std::getline(stream, line);) {
    const std::string place = file.string() + ":" + std::to_string(++number);
    if (line.starts_with("//")) continue;
    if (line.starts_with('#')) {
      // A story has no end mark: the next heading closes it, or the end of the file.
      if (letter) finish(*letter, std::move(lines));
      lines.clear();
      const auto [stage, heading] = readHeading(line, place);
      const auto [entry, isNew] = chapter.letters.emplace(stage, heading);
      if (!isNew) fail(place, "the stage has a letter already");
      letter = &entry->second;
    } else if (letter) {
      lines.push_back(line);
    } else if (line == kUnfinished) {
      // Counts only before the first heading; later the same line is part of a story.
      chapter.unfinished = true;
    } else if (!line.empty()) {
      fail(place, "a letter begins with its heading");
    }
  }
  if (letter) finish(*letter, std::move(lines));
  return chapter;
}

// An unfinished chapter excuses an empty story, but not a wrong title or picture.
void check(const Letter& letter, bool mayBeMissing) {
  const size_t title = characters(letter.title);
  if (title < 2 || title > 6) fail(letter.place, "a title has two to six characters");
  if (letter.picture < 0 || letter.picture > kPictures) fail(letter.place, "no such picture");
  if (letter.story.empty() && !mayBeMissing) fail(letter.place, "the letter is missing");
  if (characters(letter.story) > kLongestStory) fail(letter.place, "the letter is too long");
  if (characters(letter.signature) > kLongestSignature) {
    fail(letter.place, "the signature is longer than its line");
  }
  // The campaign's stage rows put this sign between story and signature.
  if ((letter.story + letter.signature).find('|') != std::string::npos) {
    fail(letter.place, "a letter can't hold |");
  }
}

// No letter says a whole sentence that another one has said.
void checkOwnWords(const Letters& letters) {
  std::map<std::string, std::string> said;
  for (const auto& [stage, letter] : letters) {
    std::string text = letter.story;
    // Ends of sentences become line breaks, so that getline splits at both; the mark itself is
    // lost, and the same words with 。 and ！ count as equal.
    for (const std::string_view end : {"。", "！", "？", "；"}) {
      for (size_t at = 0; (at = text.find(end, at)) != text.npos;)
        text.replace(at, end.size(), "\n");
    }
    std::istringstream sentences(text);
    for (std::string sentence; std::getline(sentences, sentence);) {
      if (characters(sentence) < kOwnSentence) continue;
      // A sentence said twice within one letter fails too.
      const auto [first, isNew] = said.emplace(sentence, letter.place);
      if (!isNew) fail(letter.place, "\"" + sentence + "\" stands already at " + first->second);
    }
  }
}

}  // namespace

Letters readLetters(const std::filesystem::path& folder, const std::vector<SceneSource>& scenes) {
  Letters letters;
  std::map<int, Chapter> chapters;
  for (const SceneSource& scene : scenes) {
    const auto file = folder / ("chapter_" + std::to_string(scene.chapter) + ".txt");
    // Scenes of one chapter share its file, which is read once.
    if (!chapters.contains(scene.chapter)) chapters[scene.chapter] = readChapter(file);
    Chapter& chapter = chapters[scene.chapter];
    for (int position = 1; position <= scene.stages(); ++position) {
      // Taking the letter out leaves only those without a stage for the loop below. A heading must
      // be there even in an unfinished chapter.
      auto letter = chapter.letters.extract({scene.id, position});
      if (!letter) {
        fail(file.string(),
             "stage " + std::to_string(scene.id) + "_" + std::to_string(position) + " is missing");
      }
      check(letter.mapped(), chapter.unfinished);
      letters.insert(std::move(letter));
    }
  }
  for (const auto& [number, chapter] : chapters) {
    if (!chapter.letters.empty()) {
      fail(chapter.letters.begin()->second.place, "the chapter has no such stage");
    }
  }
  checkOwnWords(letters);
  return letters;
}
