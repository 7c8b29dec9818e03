#pragma once

#include <functional>
#include <string>
#include <vector>

#include "view/BaseView.h"
#include "view/common/StandardButton.h"
#include "view/template/Parts.h"
#include "widget/ListView.h"

// A card that leads to one of a feature's places.
class HubCard : public BaseItem {
 public:
  struct Content {
    std::string picture, name;
    std::string state;  // for a closed card: when it opens
    std::function<void()> open;
    bool ready = false, closed = false;
    const char* redDot = nullptr;
  };
  explicit HubCard(const Content& content);
};

// The ways into a large feature's parts, beside the player's own standing there.
class HubView : public BaseView {
 protected:
  HubView(std::string_view title, std::string_view background);

  struct Identity {
    std::string emblem, name;
    std::string progress;  // empty: no bar
    float percent = 0;
    std::vector<Fact> facts = {};  // three at most
    std::string notice = {}, noticeTitle = "公告";
  };
  void showIdentity(const Identity& identity);
  Node& identity() { return find("identity"); }  // has room for a red and a blue button
  void showCards(std::vector<HubCard::Content> cards);

 private:
  std::vector<HubCard::Content> cards_;
  ListView list_{find<ScrollView>("cards"),
                 {.size = {232, 201}, .origin = {4, 0}},
                 [this](int row) { return std::make_unique<HubCard>(cards_[size_t(row)]); }};
};
