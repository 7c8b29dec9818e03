#pragma once

#include "engine/ScrollView.h"
#include "view/BaseView.h"

// News of the game, the newest first.
class AnnouncementDialog : public BaseDialog {
 public:
  AnnouncementDialog();
};

// Over the login scene, once for each. Whoever starts for the first time has no use for old news.
void tellAnnouncements();

// Fills a list with them; they count as seen.
void showAnnouncements(ScrollView& list);
