#include "engine/Layout.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/ScrollView.h"

namespace {

// Layouts of the test's own, in a folder that goes with it.
class Layouts : public testing::Test {
 protected:
  void SetUp() override {
    real_ = layoutFolder();
    std::filesystem::create_directories(folder_);
    setLayoutFolder(folder_);
  }
  void TearDown() override {
    setLayoutFolder(real_);
    std::filesystem::remove_all(folder_);
  }
  // A design is read once, so each test writes files of its own name.
  std::string write(const std::string& name, const std::string& content) {
    std::ofstream(folder_ / (name + ".xml")) << content;
    return name;
  }

 private:
  std::filesystem::path real_, folder_ = std::filesystem::temp_directory_path() /
                                         ("ferrovant-layouts" + std::to_string(getpid()));
};

TEST_F(Layouts, RulesPlaceNodesOnAWiderCanvas) {
  const auto layout = createLayout(write("wide", R"(<Layout canvas="1080 720">
    <Panel name="free" pos="10 10" size="100 50"/>
    <Panel name="left" pos="10 10" size="100 50" pinX="left"/>
    <Panel name="right" pos="980 10" size="100 50" pinX="right" pinY="top"/>
    <Panel name="middle" pos="540 360" anchor="0.5 0.5" size="100 50" pinX="center"/>
    <Panel name="fraction" pos="270 10" size="100 50" percent="x"/>
    <Panel name="filled" size="1080 720" pinX="center" stretch="x"/></Layout>)"));
  layout.root->setSize({1280, 800});
  layout.root->layOut();
  struct {
    const char* name;
    float x, y, width;
  } expected[] = {{"free", 10, 10, 100},     {"left", 10, 10, 100},      {"right", 1180, 90, 100},
                  {"middle", 640, 360, 100}, {"fraction", 320, 10, 100}, {"filled", 0, 0, 1280}};
  for (const auto& [name, x, y, width] : expected) {
    const Node& node = layout.root->find(name);
    EXPECT_FLOAT_EQ(node.position().x, x) << name;
    EXPECT_FLOAT_EQ(node.position().y, y) << name;
    EXPECT_FLOAT_EQ(node.size().width, width) << name;
  }
}

TEST_F(Layouts, CloseButtonFollowsTheCornerOfItsFrame) {
  const auto layout = createLayout(write("frame", R"(<Layout><Image name="frame" size="893 590">
    <Button name="closeBtn" pos="900.4994 612.4975" anchor="1 1" size="128 90" pinX="right" pinY="top"/>
    </Image></Layout>)"));
  auto& frame = layout.root->find<ImageView>("frame");
  frame.setSize({600, 400});
  frame.layOut();
  const Vec2 corner = frame.find("closeBtn").position();
  EXPECT_NEAR(corner.x, 607.4994, 0.001);
  EXPECT_NEAR(corner.y, 422.4975, 0.001);
}

TEST_F(Layouts, ProviderBindsNamedHandlersOfNestedLayoutsToo) {
  write("inner", R"(<Layout><Button name="ok" handler="onOk" size="10 10"/></Layout>)");
  write("outer", R"(<Layout><Nested name="Tank" src="inner" pos="5 5"><Node name="Info"/></Nested>
    <Button name="no" handler="onNo" size="10 10"/><Button name="plain" size="10 10"/></Layout>)");
  std::vector<std::string> asked;
  int clicks = 0;
  const HandlerProvider provider = [&](std::string_view file, Button& button,
                                       std::string_view handler) -> std::function<void()> {
    EXPECT_EQ(button.parent(), nullptr);
    asked.push_back(std::string(file) + " " + std::string(handler));
    if (handler == "onNo") return nullptr;
    return [&] { ++clicks; };
  };
  const auto layout = createLayout("outer", provider);
  EXPECT_EQ(asked, (std::vector<std::string>{"inner.xml onOk", "outer.xml onNo"}));
  EXPECT_TRUE(layout.root->find<Button>("Tank/ok").hasClick());
  EXPECT_FALSE(layout.root->find<Button>("no").hasClick());
  EXPECT_TRUE(layout.root->lookFor("Tank/Info"));
  EXPECT_NE(layout.root->find("Tank").animation(), nullptr);
}

TEST_F(Layouts, ChildrenOfAScrollViewLieInItsContainer) {
  const auto layout = createLayout(write("scroll", R"(<Layout canvas="1080 720">
    <Scroll name="list" size="100 200" inner="100 500"><Panel name="row" size="10 10" pos="0 490" pinY="top"/></Scroll>
    </Layout>)"));
  auto& list = layout.root->find<ScrollView>("list");
  EXPECT_EQ(list.find("row").parent(), &list.content());
  EXPECT_FLOAT_EQ(list.find("row").toScreen()({0, 0}).y, 190);
}

TEST_F(Layouts, BrokenDesignsNameFileAndLine) {
  struct {
    const char* content;
    const char* message;
  } cases[] = {
      {"<Layout>\n<Sprit name='a'/></Layout>", ":2: unknown element Sprit"},
      {"<Layout>\n\n<Node name='a' positon='1 2'/></Layout>", ":3: unknown attribute positon"},
      {"<Layout><Node name='a'/>\n<Node name='a'/></Layout>", ":2: a second \"a\""},
      {"<Layout><Node/></Layout>", ":1: a node without a name"},
      {"<Layout><Node name='a' pos='1'/></Layout>", "two numbers are needed in pos"},
      {"<Layout><Node name='a' pos='1 x'/></Layout>", "not a number in pos"},
      {"<Layout><Text name='a' color='red'/></Layout>", "not a colour in color"},
      {"<Layout><Text name='a' font='arial'/></Layout>", "font can't be arial"},
      {"<Layout><Node name='a' opacity='half'/></Layout>", "not a number in opacity"},
      {"<Layout><Node name='a' pinX='top'/></Layout>", "pinX can't be top"},
      {"<Layout>\n<Node name='a'></Layout>", "broken"},
  };
  int number = 0;
  for (const auto& [content, message] : cases) {
    const std::string name = write("broken" + std::to_string(number++), content);
    try {
      createLayout(name);
      ADD_FAILURE() << content;
    } catch (const LayoutError& error) {
      EXPECT_NE(std::string(error.what()).find(name + ".xml:"), std::string::npos) << error.what();
      if (std::string(message) != "broken") {
        EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
      }
    }
  }
}

TEST_F(Layouts, PlayingTheTimelineOfADesignMovesNothing) {
  const auto layout = createLayout(write("tracks", R"(<Layout>
    <Sprite name="a" pos="3 4" scale="2 3" skew="5 6" tracks="position scale skew"/></Layout>)"));
  ASSERT_EQ(layout.animation->tracks().size(), 3u);
  layout.animation->play();
  const Node& node = layout.root->find("a");
  EXPECT_EQ(node.position(), (Vec2{3, 4}));
  EXPECT_EQ(node.scale(), (Vec2{2, 3}));
  EXPECT_EQ(node.skew(), (Vec2{5, 6}));
}

}  // namespace
