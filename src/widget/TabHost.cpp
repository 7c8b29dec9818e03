#include "widget/TabHost.h"

void TabHost::show(int tab) {
  for (const Page& page : pages_) {
    if (page.node) page.node->setVisible(false);
  }
  Page& page = pages_.at(size_t(tab));
  if (!page.node) page.node = &container_.add(page.make());
  page.node->setVisible(true);
}
