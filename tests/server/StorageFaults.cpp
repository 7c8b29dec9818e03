#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "TestServer.h"

namespace {

std::string contentOf(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(stream), {}};
}

void write(const std::filesystem::path& file, const std::string& content) {
  std::ofstream(file, std::ios::binary) << content;
}

TEST(StorageFaults, AFileThatIsNotSoundIsLeftAsItIs) {
  TestServer test;
  {
    TestClient client(test);
    client.play();
  }
  test.server.reset();
  const auto file = test.folder / "game.sqlite";
  const std::string sound = contentOf(file);
  std::string damaged = sound, newer = sound, foreign = sound;
  damaged.replace(damaged.size() / 2, damaged.size() / 4, damaged.size() / 4, 'x');
  newer[63] = 99;   // the version
  foreign[68] = 1;  // whose file it is
  struct {
    const char* what;
    std::string content, message;
  } const cases[] = {{"a text", "Dear diary", "not a database"},
                     {"damaged", damaged, "damaged"},
                     {"cut off", sound.substr(0, sound.size() / 2), "malformed"},
                     {"a newer version's", newer, "newer"},
                     {"another program's", foreign, "no storage of this game"}};
  for (const auto& [what, content, message] : cases) {
    write(file, content);
    try {
      test.start();
      ADD_FAILURE() << what << " was opened";
    } catch (const StorageError& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(file.string())) << what;
      EXPECT_THAT(error.what(), testing::HasSubstr(message)) << what;
    }
    EXPECT_TRUE(contentOf(file) == content) << what;
  }
  write(file, sound);
  EXPECT_NO_THROW(test.start());
}

TEST(StorageFaults, TwoGamesDoNotShareAFile) {
  TestServer test;
  EXPECT_THROW(test.start(), StorageError);
}

TEST(StorageFaults, AFullDiskEndsTheGameAndLosesNothingAnswered) {
  TestServer test;
  int64_t answered = 0;
  {
    TestClient client(test);
    client.play();
    // Files can't grow any more.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{std::filesystem::file_size(test.folder / "game.sqlite-wal") + 100000,
                      before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_THROW(
        {
          for (int i = 0; i < 1000; ++i) answered = client.request("test.count")["count"].integer();
        },
        StorageError);
    EXPECT_THROW(client.request("test.count"), StorageError);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_THROW(client.request("test.count"), StorageError) << "it plays on";
  }
  EXPECT_GT(answered, 0);
  test.restart();
  TestClient client(test);
  client.lastId = 5000;
  EXPECT_EQ(client.request("test.count")["count"].integer(), answered + 1);
}

}  // namespace
