#pragma once

#include "engine/ScrollView.h"
#include "view/BaseView.h"

// News of the game, the newest first.
class AnnouncementDialog : public BaseDialog {
 public:
  AnnouncementDialog();
};

// Shows new announcements over the login scene, each of them once. On the first start there are
// none: old news is of no use to a new player.
void tellAnnouncements();

// Fills a list with the announcements and marks them as read.
void showAnnouncements(ScrollView& list);
