#include <gmock/gmock.h>
#include <sqlite3.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "TestServer.h"
#include "server/storage/SqliteMaintenance.h"

namespace {

std::string contentOf(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(stream), {}};
}

void write(const std::filesystem::path& file, const std::string& content) {
  std::ofstream(file, std::ios::binary) << content;
}

// While it exists, no file grows beyond this size.
class MostFileSize {
 public:
  explicit MostFileSize(uintmax_t size) {
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit limit{size, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~MostFileSize() { setrlimit(RLIMIT_FSIZE, &before_); }
  MostFileSize(const MostFileSize&) = delete;

 private:
  rlimit before_{};
};

TEST(StorageFaults, AFileThatIsNotSoundIsLeftAsItIs) {
  TestServer test;
  if (isPostgres(test.storage)) GTEST_SKIP() << "the files are PostgreSQL's";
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

TEST(StorageFaults, AnOperatorWhoDeletesByHandIsWaitedFor) {
  TestServer test;
  if (isPostgres(test.storage)) GTEST_SKIP() << "it locks rows, not all";
  test.forMany = true;
  test.restart();
  sqlite3* byHand = nullptr;
  sqlite3_open((test.folder / "game.sqlite").c_str(), &byHand);
  const auto run = [&](const char* sql) {
    EXPECT_EQ(sqlite3_exec(byHand, sql, nullptr, nullptr, nullptr), SQLITE_OK);
  };
  run("BEGIN; DELETE FROM service_letter");
  std::thread later([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    run("COMMIT");
  });
  TestClient client(test);
  EXPECT_EQ(TestClient::code(client.play()), 0);
  later.join();
  sqlite3_close(byHand);
}

TEST(StorageFaults, AFullDiskEndsTheGameAndLosesNothingAnswered) {
  TestServer test;
  if (isPostgres(test.storage)) GTEST_SKIP() << "the files are PostgreSQL's";
  int64_t answered = 0;
  {
    TestClient client(test);
    client.play();
    {
      const MostFileSize full(std::filesystem::file_size(test.folder / "game.sqlite-wal") + 100000);
      EXPECT_THROW(
          {
            for (int i = 0; i < 1000; ++i) {
              answered = client.request("test.count")["count"].integer();
            }
          },
          StorageError);
      EXPECT_THROW(client.request("test.count"), StorageError);
    }
    EXPECT_THROW(client.request("test.count"), StorageError) << "it plays on";
  }
  EXPECT_GT(answered, 0);
  test.restart();
  TestClient client(test);
  client.lastId = 5000;
  EXPECT_EQ(client.request("test.count")["count"].integer(), answered + 1);
}

TEST(StorageFaults, ABackupThatHasNoRoomIsNotBegun) {
  const TestFolder folder;
  const auto file = folder / "game.sqlite", copy = folder / "copy.sqlite";
  openStorage(file, false);
  // A hole makes the storage larger than the rest of the disk. SQLite counts the pages by the
  // file's length once its header doesn't tell their number.
  std::string content = contentOf(file);
  content.replace(28, 4, 4, '\0');
  write(file, content);
  const auto free = std::filesystem::space(file).available;
  std::filesystem::resize_file(file, (free / content.size() + 1) * content.size());
  const MostFileSize small(1'000'000);  // if it is begun all the same
  try {
    SqliteMaintenance(file).backUp(copy);
    ADD_FAILURE() << "it was made";
  } catch (const StorageError& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr(" MB are free"));
  }
  EXPECT_FALSE(std::filesystem::exists(copy));
  EXPECT_FALSE(std::filesystem::exists(copy.string() + ".part"));
}

}  // namespace
