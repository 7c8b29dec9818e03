/*
 * Tests how picture lists are read from a folder and how frames are laid out on atlas pages. The
 * list tests write small text files into a temporary folder, which is made before and removed
 * after each test, and look at the pictures or the error that come back.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "tool/Atlas.h"
#include "tool/Picture.h"

namespace {

using testing::HasSubstr;

class Lists : public testing::Test {
 protected:
  void SetUp() override { std::filesystem::create_directories(folder_); }
  void TearDown() override { std::filesystem::remove_all(folder_); }

  void write(const std::string& name, const std::string& text) {
    std::ofstream(folder_ + "/" + name) << text;
  }
  std::string faultOf(const std::string& text) {
    // Writing replaces the a.txt of the call before, so the texts of one test don't mix.
    write("a.txt", text);
    try {
      readPictures(folder_);
    } catch (const std::exception& error) {
      return error.what();
    }
    return "none";
  }

  std::string folder_ = testing::TempDir() + "lists";
};

TEST_F(Lists, SeveralFillOneAtlas) {
  write("a.txt",
        "# words\n[txt/words]\ntxt/again.png 60x30 word \"再 来\" red\n[files]\nbg.jpg 9x8 face\n");
  write("b.txt", "[txt/words]\ntxt/ok.png 62x22 word 确定\n");
  const auto pictures = readPictures(folder_);
  ASSERT_EQ(pictures.size(), 3u);
  EXPECT_EQ(pictures[0].arguments, (std::vector<std::string>{"再 来", "red"}));
  EXPECT_EQ(pictures[0].atlas, "txt/words");
  EXPECT_EQ(pictures[1].atlas, "");
  // The same atlas named in two files is one: the picture of b.txt joins the first of a.txt.
  EXPECT_EQ(pictures[2].atlas, "txt/words");
}

TEST_F(Lists, FaultsNameFileAndLine) {
  for (const auto& [text, fault] : std::vector<std::pair<std::string, std::string>>{
           {"[files]\na.png 9x9 face\na.png 9x9 face\n",
            "a.txt:3: error: a.png is already listed at"},
           {"[files]\n\na.png 9 face\n", "a.txt:3: error: bad size 9"},
           {"[files]\na.png 9x9\n", "a.txt:2: error: expected"},
           {"a.png 9x9 face\n", "a.txt:1: error: no [atlas] or [files] above"},
           {"[files]\n../a.png 9x9 face\n", "a.txt:2: error: bad path"}})
    EXPECT_THAT(faultOf(text), HasSubstr(fault)) << text;
}

TEST(Atlas, FramesShareNoPixelAndStayOnTheirPage) {
  std::vector<Frame> frames;
  for (int i = 0; i < 900; ++i) {
    Frame frame;
    // Sizes run from 20 to 419 wide and 10 to 309 high; frame 11 is 27 by 293.
    frame.width = 20 + i * 37 % 400;
    frame.height = 10 + i * 53 % 300;
    frames.push_back(frame);
  }
  const auto pages = layOut(frames);
  EXPECT_GT(pages.size(), 1u);
  std::vector<std::vector<bool>> taken;
  for (const Page& page : pages) {
    EXPECT_LE(std::max(page.width, page.height), 4096);
    taken.emplace_back(size_t(page.width) * page.height);
  }
  // Each frame claims its own pixels and two more on each side. So neighbours lie at least four
  // pixels apart, and none comes closer than two to the edge of its page.
  for (const Frame& frame : frames)
    for (int y = frame.y - 2; y < frame.y + frame.height + 2; ++y)
      for (int x = frame.x - 2; x < frame.x + frame.width + 2; ++x) {
        const Page& page = pages.at(frame.page);
        ASSERT_TRUE(x >= 0 && y >= 0 && x < page.width && y < page.height);
        const size_t at = size_t(y) * page.width + x;
        ASSERT_FALSE(taken[frame.page][at]) << "two frames at " << x << ' ' << y;
        taken[frame.page][at] = true;
      }
}

}  // namespace
