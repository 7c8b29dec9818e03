#include "widget/TabButtonGroup.h"

void TabButtonGroup::add(Button& tab) {
  tab.onClick([this, index = int(tabs_.size())] { select(index); });
  tabs_.push_back(&tab);
}

void TabButtonGroup::makeRow(Node& parent, TabButton::Width width,
                             std::vector<std::string> titles) {
  make(parent, width, titles, {1, 0});
}

void TabButtonGroup::makeColumn(Node& parent, TabButton::Width width,
                                std::vector<std::string> titles) {
  make(parent, width, titles, {0, -1});
}

void TabButtonGroup::make(Node& parent, TabButton::Width width,
                          const std::vector<std::string>& titles, Vec2 step) {
  constexpr float kGap = 6;
  for (const std::string& title : titles) {
    auto& tab = parent.make<TabButton>(width, title);
    const float place = float(tabs_.size());
    tab.setPosition(
        {step.x * place * (tab.size().width + kGap), step.y * place * (tab.size().height + kGap)});
    tab.setZ(-int(tabs_.size()));  // a badge at its corner lies over the next one
    add(tab.button());
    tab.setName("tab" + std::to_string(tabs_.size()));
  }
}

void TabButtonGroup::select(int tab) {
  if (tab == current_) return;
  // The disabled look is that of a selected tab.
  if (current_ >= 0) tabs_[size_t(current_)]->setBright(true);
  tabs_.at(size_t(tab))->setBright(false);
  current_ = tab;
  selected_(tab);
}
