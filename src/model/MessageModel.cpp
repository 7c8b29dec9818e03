#include "model/MessageModel.h"

#include <algorithm>

#include "manager/Game.h"

std::vector<std::pair<int64_t, Notice>> noticesOf(NoticeKind kind) {
  std::vector<std::pair<int64_t, Notice>> notices;
  for (const auto& entry : user().get<Notices>().unseen) {
    if (entry.second.kind == kind) notices.insert(notices.begin(), entry);
  }
  return notices;
}

bool offersRevenge(const RaidNews& raid) {
  return !raid.isOwn && raid.succeeded && mayTakeRevenge(user().player(), raid.other, user().now());
}

bool offersRevenge(const Notice& notice) {
  if (notice.kind != NoticeKind::Plunder) return false;
  const auto& raids = user().get<MineNews>().raids;
  const auto raid = std::ranges::find(raids, notice.fight, &RaidNews::fight);
  return raid != raids.end() && offersRevenge(*raid);
}
