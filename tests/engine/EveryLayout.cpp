#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <climits>
#include <filesystem>

#include "engine/Layout.h"
#include "engine/Log.h"

namespace {

std::vector<std::string> layoutNames() {
  char self[PATH_MAX] = {};
  if (readlink("/proc/self/exe", self, sizeof self - 1) < 0) return {};
  const auto folder = std::filesystem::path(self).parent_path() / "res" / "csd";
  std::vector<std::string> names;
  using Walk = std::filesystem::recursive_directory_iterator;
  for (const auto& file :
       Walk(folder, std::filesystem::directory_options::follow_directory_symlink)) {
    if (file.path().extension() != ".xml") continue;
    names.push_back(std::filesystem::relative(file.path(), folder).replace_extension().string());
  }
  std::sort(names.begin(), names.end());
  return names;
}

class EveryLayout : public testing::TestWithParam<std::string> {};

struct Place {
  Vec2 position;
  Size size;
};

void collect(const Node& node, std::vector<Place>& places) {
  places.push_back({node.position(), node.size()});
  for (const auto& child : node.children()) collect(*child, places);
}

TEST_P(EveryLayout, StaysInPlaceAtItsDesignSize) {
  const int warningsBefore = warnings();
  const LayoutResult layout = createLayout(GetParam());
  EXPECT_EQ(warnings(), warningsBefore);  // a missing picture would warn
  std::vector<Place> before, after;
  layout.root->setSize(layout.canvas);
  collect(*layout.root, before);
  layout.root->layOut();
  collect(*layout.root, after);
  for (size_t i = 0; i < before.size(); ++i) {
    EXPECT_NEAR(before[i].position.x, after[i].position.x, 0.01);
    EXPECT_NEAR(before[i].position.y, after[i].position.y, 0.01);
    EXPECT_NEAR(before[i].size.width, after[i].size.width, 0.01);
    EXPECT_NEAR(before[i].size.height, after[i].size.height, 0.01);
  }
}

INSTANTIATE_TEST_SUITE_P(Csd, EveryLayout, testing::ValuesIn(layoutNames()), [](const auto& info) {
  std::string name = info.param;
  std::replace(name.begin(), name.end(), '/', '_');
  return name;
});

}  // namespace
