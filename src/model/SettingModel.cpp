#include "model/SettingModel.h"

#include <algorithm>

namespace {
constexpr size_t kMostDrafts = 30;
}

SettingModel::SettingModel(std::filesystem::path file, std::string server)
    : server_(std::move(server)), stored_(DeviceFile(std::move(file))) {}

void SettingModel::setSounds(bool on) {
  stored_.change([on](Stored& stored) { stored.silent = !on; });
}

void SettingModel::setWanted(const std::string& reminder, bool wanted) {
  stored_.change([=](Stored& stored) {
    if (wanted)
      stored.unwanted.erase(reminder);
    else
      stored.unwanted.insert(reminder);
  });
}

void SettingModel::setSeenAnnouncement(int id) {
  if (stored_->seenAnnouncement == id) return;
  stored_.change([id](Stored& stored) { stored.seenAnnouncement = id; });
}

void SettingModel::setBattleSpeed(int speed) {
  stored_.change([speed](Stored& stored) { stored.battleSpeed = speed; });
}

void SettingModel::setSweepLength(int choice) {
  stored_.change([choice](Stored& stored) { stored.sweepLength = choice; });
}

std::vector<BegunText> SettingModel::begunTexts(PlayerId author) const {
  std::vector<BegunText> texts;
  for (const Draft& draft : stored_->drafts) {
    if (draft.server == server_ && draft.author == author) texts.push_back(draft.text);
  }
  return texts;
}

void SettingModel::keep(PlayerId author, BegunText text) {
  stored_.change([draft = Draft{server_, author, std::move(text)}](Stored& stored) {
    auto& drafts = stored.drafts;
    std::erase_if(drafts, [&](const Draft& other) { return isSame(other, draft); });
    if (drafts.size() >= kMostDrafts) drafts.erase(drafts.begin());
    drafts.push_back(draft);
  });
}

void SettingModel::drop(PlayerId author, const std::string& name) {
  const Draft dropped{server_, author, {.name = name}};
  const auto isDropped = [dropped](const Draft& draft) { return isSame(draft, dropped); };
  if (std::ranges::none_of(stored_->drafts, isDropped)) return;
  stored_.change([isDropped](Stored& stored) { std::erase_if(stored.drafts, isDropped); });
}

bool SettingModel::isSame(const Draft& one, const Draft& other) {
  return one.server == other.server && one.author == other.author &&
         one.text.name == other.text.name;
}
