/*
 * Shows a grid of cards that lead to other screens, with an identity panel that stays hidden until
 * showIdentity() is called. HubCard draws one card from its content and decides on a click whether
 * to open it or to say why not. showCards() stores the contents in order of use and gives the list
 * their number.
 */
#include "view/template/HubView.h"

#include <algorithm>

#include "engine/Text.h"
#include "view/common/RedDot.h"
#include "widget/Toast.h"

HubCard::HubCard(const Content& content) : BaseItem("view/template/HubCard") {
  fillPicture(find<Sprite>("window/picture"), content.picture);
  for (const auto& [node, text] : {std::pair{"name", &content.name}, {"state", &content.state}}) {
    auto& words = find<Text>(node);
    words.setMaxWidth(196);
    words.setText(*text);
  }
  if (content.ready) find<Text>("state").setTextColor(ink::kGreen);
  find("veil").setVisible(content.closed);
  if (content.redDot) addRedDot(find("corner"), content.redDot);
  // The content is copied into the click, which comes long after the reference passed in may have
  // ended. A closed card answers with its state text, so that text should tell what is missing.
  find<Widget>("frame").onClick([content] {
    if (content.closed)
      toast(content.state);
    else
      content.open();
  });
}

HubView::HubView(std::string_view title, std::string_view background)
    : BaseView("view/template/HubView") {
  addBackground(background);
  useHeader(title);
  identity().setVisible(false);  // until there is one to show
}

void HubView::showIdentity(const Identity& identity) {
  // The parameter hides the method of the same name, hence `this->`.
  Node& panel = this->identity();
  panel.setVisible(true);
  panel.find<Sprite>("emblem").setPicture(identity.emblem);
  auto& name = panel.find<Text>("name");
  name.setMaxWidth(272);
  name.setText(identity.name);
  panel.find("barBg").setVisible(!identity.progress.empty());
  panel.find<LoadingBar>("bar").setPercent(identity.percent);
  panel.find<Text>("progress").setText(identity.progress);
  for (size_t i = 0; i < 3; ++i) {
    // Three rows are written each time. Missing facts become empty ones, which clears what an
    // earlier identity left, and facts beyond the third are dropped.
    const Fact fact = i < identity.facts.size() ? identity.facts[i] : Fact{};
    panel.find<Text>("fact" + std::to_string(i + 1)).setText(fact.label);
    auto& value = panel.find<Text>("value" + std::to_string(i + 1));
    value.setText(fact.value);
    value.setTextColor(fact.color);
  }
  // The title depends on the notice, so it doesn't stand alone over an empty text.
  panel.find<Text>("noticeTitle").setText(identity.notice.empty() ? "" : identity.noticeTitle);
  panel.find<Text>("notice").setText(identity.notice);
}

void HubView::showCards(std::vector<HubCard::Content> cards) {
  cards_ = std::move(cards);
  // Nine are in sight: what is open comes first.
  std::ranges::stable_partition(cards_, [](const auto& card) { return !card.closed; });
  list_.show(int(cards_.size()));
}
