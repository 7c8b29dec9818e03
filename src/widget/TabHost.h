#pragma once

#include <functional>
#include <memory>

#include "widget/TabButtonGroup.h"

// Pages of which the selected tab's is shown. Each is built when it is first wanted, and kept.
//
//   TabHost pages_{find("container")};
//   pages_.add([] { return std::make_unique<TaskPage>(); });
//   pages_.tabs().makeRow(find("tabs"), TabButton::Width::Wide, {"日常任务", "主线任务"});
//   pages_.tabs().select(0);
class TabHost {
 public:
  using Make = std::function<std::unique_ptr<Node>()>;

  explicit TabHost(Node& container) : container_(container) {}
  void add(Make page) { pages_.push_back({std::move(page), nullptr}); }
  TabButtonGroup& tabs() { return tabs_; }

 private:
  struct Page {
    Make make;
    Node* node;
  };
  void show(int tab);

  Node& container_;
  std::vector<Page> pages_;
  TabButtonGroup tabs_{[this](int tab) { show(tab); }};
};
