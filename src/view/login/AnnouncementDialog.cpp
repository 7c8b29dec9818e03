#include "view/login/AnnouncementDialog.h"

#include "manager/Game.h"
#include "rules/talk/Announcement.h"
#include "view/common/Shade.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

int newest() {
  int id = 0;
  for (const auto& announcement : tables().of<Announcement>()) id = std::max(id, announcement.id);
  return id;
}

}  // namespace

AnnouncementDialog::AnnouncementDialog() : BaseDialog("view/login/AnnouncementDialog") {
  showAnnouncements(find<ScrollView>("scrollView"));
  addShade(find<ScrollView>("scrollView"));
  find<Button>("confirmBtn").onClick([this] { close(); });
  closeOutside();
}

void tellAnnouncements() {
  if (settings().seenAnnouncement() >= newest()) return;
  if (loginModel().accounts().empty())
    settings().setSeenAnnouncement(newest());
  else
    openView<AnnouncementDialog>();
}

void showAnnouncements(ScrollView& list) {
  constexpr float kMargin = 12, kGap = 26;
  list.content().removeChildren();
  std::vector<Text*> texts;
  float height = kMargin;
  const auto write = [&](const std::string& words, const TextStyle& style, float below) {
    auto& text = list.content().make<Text>();
    text.setStyle(style);
    text.setBox(Size{list.size().width - 2 * kMargin, 0});
    text.setText(words);
    text.setAnchor({0, 1});
    text.setPosition({kMargin, -height});
    texts.push_back(&text);
    height += text.size().height + below;
  };
  const auto& all = tables().of<Announcement>();
  std::vector<const Announcement*> news;
  for (const auto& announcement : all) news.insert(news.begin(), &announcement);
  for (const Announcement* announcement : news) {
    write(announcement->title, type::heading(ink::kGold), 8);
    write(announcement->content, type::text(), kGap);
  }
  list.setInnerSize({list.size().width, height});
  const float top = list.innerSize().height;
  for (Text* text : texts) text->setPosition(text->position() + Vec2{0, top});
  list.scrollTo({});
  settings().setSeenAnnouncement(newest());
}
