#include "model/MessageModel.h"

#include "manager/Game.h"

std::vector<std::pair<int64_t, Notice>> noticesOf(NoticeKind kind) {
  std::vector<std::pair<int64_t, Notice>> notices;
  for (const auto& entry : user().get<Notices>().unseen) {
    if (entry.second.kind == kind) notices.insert(notices.begin(), entry);
  }
  return notices;
}
