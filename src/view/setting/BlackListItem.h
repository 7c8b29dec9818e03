#pragma once

#include "rules/talk/Chat.h"
#include "view/BaseItem.h"

// One blocked player.
class BlackListItem : public BaseItem {
 public:
  BlackListItem(const Blacklist::Blocked& player, std::function<void()> release);
};
