#pragma once

#include "view/BaseView.h"

// Tells in the main city that the world boss is awake.
class WorldBossNoticeDialog : public BaseDialog {
 public:
  WorldBossNoticeDialog();
};

// Opens it once a day, for players who can fight the boss and haven't yet. Returns false if there
// is nothing to tell.
bool announceWorldBoss();
