#include "model/SettingModel.h"

#include <fstream>

#include "engine/Log.h"
#include "rules/data/Fields.h"

namespace {
constexpr size_t kMostDrafts = 30;
}

SettingModel::SettingModel(std::filesystem::path file, std::string server)
    : file_(std::move(file)), server_(std::move(server)) {
  std::ifstream in(file_, std::ios::binary);
  if (!in) return;
  try {
    Fields::read(Json::parse(std::string{std::istreambuf_iterator<char>(in), {}}), stored_);
  } catch (const JsonError& error) {
    warn("The settings are unreadable: " + std::string(error.what()));
  }
}

void SettingModel::setSounds(bool on) {
  stored_.silent = !on;
  save();
}

void SettingModel::setWanted(const std::string& reminder, bool wanted) {
  if (wanted)
    stored_.unwanted.erase(reminder);
  else
    stored_.unwanted.insert(reminder);
  save();
}

void SettingModel::setSeenAnnouncement(int id) {
  if (stored_.seenAnnouncement == id) return;
  stored_.seenAnnouncement = id;
  save();
}

void SettingModel::setBattleSpeed(int speed) {
  stored_.battleSpeed = speed;
  save();
}

void SettingModel::setSweepLength(int choice) {
  stored_.sweepLength = choice;
  save();
}

std::vector<BegunText> SettingModel::begunTexts(PlayerId author) const {
  std::vector<BegunText> texts;
  for (const Draft& draft : stored_.drafts) {
    if (draft.server == server_ && draft.author == author) texts.push_back(draft.text);
  }
  return texts;
}

void SettingModel::keep(PlayerId author, BegunText text) {
  remove(author, text.name);
  auto& drafts = stored_.drafts;
  if (drafts.size() >= kMostDrafts) drafts.erase(drafts.begin());
  drafts.push_back({server_, author, std::move(text)});
  save();
}

void SettingModel::drop(PlayerId author, const std::string& name) {
  if (remove(author, name)) save();
}

bool SettingModel::remove(PlayerId author, const std::string& name) {
  return std::erase_if(stored_.drafts, [&](const Draft& draft) {
    return draft.server == server_ && draft.author == author && draft.text.name == name;
  });
}

void SettingModel::save() const {
  std::string text;
  Fields::append(text, stored_);
  const std::filesystem::path fresh = file_.string() + ".new";
  std::error_code error;
  if (std::ofstream out(fresh, std::ios::binary); !(out << text).flush()) {
    return warn("The settings can't be kept: " + fresh.string());
  }
  std::filesystem::rename(fresh, file_, error);
  if (error) warn("The settings can't be kept: " + error.message());
}
