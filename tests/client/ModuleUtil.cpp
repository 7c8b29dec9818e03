#include "utils/ModuleUtil.h"

#include <gtest/gtest.h>

#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <memory>

namespace fs = std::filesystem;

class ResourcePacks : public testing::Test {
 protected:
  void SetUp() override { fs::create_directories(source_); }
  void TearDown() override { fs::remove_all(root_); }

  static std::string run(const std::string& command) {
    const std::unique_ptr<FILE, decltype(&pclose)> out(popen(command.c_str(), "r"), pclose);
    char text[256] = "";
    return fgets(text, sizeof text, out.get()) ? text : "";
  }

  // Makes a pack that holds data.txt with that text, and gives its line of the list.
  std::string pack(const std::string& name, const std::string& text) {
    const std::string folder = root_ / name, file = source_ / (name + ".tar");
    fs::create_directories(folder);
    std::ofstream(folder + "/data.txt") << text;
    run("tar -C '" + folder + "' -cf '" + file + "' data.txt");
    return R"({"file": ")" + name + R"(.tar", "sha256": ")" +
           run("sha256sum '" + file + "'").substr(0, 64) + R"(", "size": )" +
           std::to_string(fs::file_size(file)) + "}";
  }
  void offer(const std::string& packs) {
    std::ofstream(source_ / "packs.json") << R"({"packs": [)" << packs << "]}";
  }
  void update() {
    ModuleUtil::Progress progress;
    modules_.update(source_, progress);
    EXPECT_EQ(progress.total, 100);
  }
  std::string inUse() const {
    std::string text;
    for (const fs::path& pack : modules_.packs()) {
      std::string word;
      std::ifstream(pack / "data.txt") >> word;
      text += word + " ";
    }
    return text;
  }

  fs::path root_ = fs::temp_directory_path() / ("resource packs " + std::to_string(getpid()));
  fs::path source_ = root_ / "source";
  ModuleUtil modules_{root_ / "device"};
};

TEST_F(ResourcePacks, LaterPacksGoBeforeEarlierOnesAndOldOnesLeave) {
  const std::string one = pack("one", "1"), two = pack("two", "2"), three = pack("three", "3");
  EXPECT_EQ(inUse(), "");
  offer(one + "," + two);
  update();
  EXPECT_EQ(inUse(), "2 1 ");
  fs::remove(source_ / "two.tar");  // what the device has isn't fetched again
  offer(two + "," + three);
  update();
  EXPECT_EQ(inUse(), "3 2 ");
  offer("");
  update();
  EXPECT_EQ(inUse(), "");
  update();
  for (const auto& entry : fs::directory_iterator(root_ / "device")) {
    EXPECT_EQ(entry.path().filename(), "packs.json") << "nothing else takes room";
  }
}

TEST_F(ResourcePacks, AFailedUpdateLeavesTheOldPacksAndCanBeRepeated) {
  offer(pack("old", "old"));
  update();
  const std::string fresh = pack("fresh", "fresh"), broken = pack("broken", "good");
  offer(fresh + "," + broken);
  std::ofstream(source_ / "broken.tar", std::ios::in | std::ios::out) << "bad";
  EXPECT_THROW(update(), DownloadError);
  EXPECT_FALSE(fs::exists(root_ / "device/download")) << "it fills the disk";
  EXPECT_EQ(inUse(), "old ");
  offer(fresh + "," + pack("broken", "good"));
  update();
  EXPECT_EQ(inUse(), "good fresh ");
}

TEST_F(ResourcePacks, AServerMayFetchFromTheFolderInWhichItUnpacks) {
  modules_ = ModuleUtil(source_);
  offer(pack("one", "1"));
  update();
  offer(pack("one", "1") + "," + pack("two", "2"));
  update();
  EXPECT_EQ(inUse(), "2 1 ");
  EXPECT_TRUE(fs::exists(source_ / "one.tar") && fs::exists(source_ / "two.tar"));
}

TEST_F(ResourcePacks, ADamagedListOnTheDeviceIsReplaced) {
  offer(pack("one", "1"));
  update();
  std::ofstream(root_ / "device/packs.json") << R"({"packs": [{"fi)";
  EXPECT_EQ(inUse(), "");
  update();
  EXPECT_EQ(inUse(), "1 ");
}

TEST_F(ResourcePacks, AreRefusedIfTheyWouldFillTheDevice) {
  const std::string size = "9223372036854775808", hash(64, 'a');
  const std::string endless =
      R"({"file": "a.tar", "sha256": ")" + hash + R"(", "size": )" + size + "}";
  offer(endless + "," + endless);
  EXPECT_THROW(update(), DownloadError);
  const std::string file = source_ / "zeros.tar.gz";
  run("cd '" + root_.string() + "' && head -c 50000000 /dev/zero >zeros && tar -czf '" + file +
      "' zeros");
  offer(R"({"file": "zeros.tar.gz", "sha256": ")" + run("sha256sum '" + file + "'").substr(0, 64) +
        R"(", "size": )" + std::to_string(fs::file_size(file)) + "}");
  EXPECT_THROW(update(), UnpackError);
}

TEST_F(ResourcePacks, AreNotFetchedWithoutEncryption) {
  ModuleUtil::Progress progress;
  try {
    modules_.update("http://127.0.0.1:9", progress);
    ADD_FAILURE();
  } catch (const DownloadError& error) {
    EXPECT_NE(std::string(error.what()).find("rotocol"), std::string::npos) << error.what();
  }
}

TEST_F(ResourcePacks, APackWritesNothingOutsideItsFolder) {
  pack("evil", "x");
  const std::string file = source_ / "evil.tar";
  run("tar -C '" + (root_ / "evil").string() + "' -P --transform 's,^,../../../escaped-,' -cf '" +
      file + "' data.txt");
  offer(R"({"file": "evil.tar", "sha256": ")" + run("sha256sum '" + file + "'").substr(0, 64) +
        R"(", "size": )" + std::to_string(fs::file_size(file)) + "}");
  EXPECT_THROW(update(), UnpackError);
  EXPECT_FALSE(fs::exists(root_ / "escaped-data.txt"));
  for (const char* name : {"../x.tar", "", "a/b.tar"}) {
    offer(R"({"file": ")" + std::string(name) + R"(", "sha256": ")" + std::string(64, 'a') +
          R"(", "size": 1})");
    EXPECT_THROW(update(), DownloadError) << name;
  }
}
