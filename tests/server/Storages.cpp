// What every engine of the storage must do.
#include <gtest/gtest.h>

#include <ctime>
#include <set>

#include "TestFolder.h"
#include "TestPostgres.h"
#include "server/storage/Storage.h"

namespace {

struct Engine {
  const char* name;
  bool forMany;
};

class Storages : public testing::TestWithParam<Engine> {
 protected:
  void open() {
    storage.reset();
    storage = openStorage(address, GetParam().forMany);
  }
  void SetUp() override { open(); }

  int64_t addAccount(const char* name) {
    return storage->add("INSERT INTO account (name, created) VALUES (?, 7)", {name});
  }
  std::string names() {
    std::string names;
    storage->read("SELECT name FROM account ORDER BY id", {},
                  [&](auto& row) { names += row.text(0) + ' '; });
    return names;
  }

  const bool isPostgres = std::string(GetParam().name) == "Postgres";
  TestFolder folder;
  const std::string address =
      isPostgres ? TestPostgres::shared().newDatabase() : (folder / "game.sqlite").string();
  std::unique_ptr<Storage> storage;
};

TEST_P(Storages, KeepARequestAsAWholeOrNotAtAll) {
  const int64_t first = addAccount("甲");
  EXPECT_TRUE(storage->hasUncommitted());
  EXPECT_EQ(names(), "甲 ") << "a request sees what it has written";
  storage->commit();
  EXPECT_FALSE(storage->hasUncommitted());
  EXPECT_GT(addAccount("乙"), first);
  storage->rollback();
  storage->rollback();
  EXPECT_EQ(names(), "甲 ");

  // A wrong statement harms nobody but its own request.
  addAccount("丙");
  EXPECT_THROW(
      {
        addAccount("甲");
        storage->commit();
      },
      std::logic_error);
  storage->rollback();
  EXPECT_THROW(storage->find("SELECT id FROM nowhere", {}), std::logic_error);
  EXPECT_THROW(storage->find("SELECT id FROM nowhere", {}), std::logic_error);
  addAccount("丁");
  storage->commit();
  storage->commitGroup();
  if (GetParam().forMany) storage->flush();
  open();
  EXPECT_EQ(names(), "甲 丁 ");
}

TEST_P(Storages, TellTheTime) {
  EXPECT_NEAR(double(storage->time()), double(std::time(nullptr)), 2);
}

TEST_P(Storages, GiveBackWhatWasPutIn) {
  const std::string bytes("\0\xff{", 3);
  const int64_t most = std::numeric_limits<int64_t>::max();
  const char* insert = "INSERT INTO fight (time, kept, json) VALUES (?1, ?2, ?3)";
  const int64_t fight = storage->add(insert, {-most, most, Storage::Bytes{bytes}});
  storage->add(insert, {-1, 300, Storage::Bytes{""}});
  std::string found;
  storage->read(
      "SELECT time, kept, json, kept > ?2, (SELECT min(id) FROM chat) FROM fight "
      "WHERE id = ?1",
      {fight, 300}, [&](auto& row) {
        EXPECT_EQ(row.integer(0), -most);
        EXPECT_EQ(row.integer(1), most);
        found = row.text(2);
        EXPECT_EQ(row.integer(3), 1);
        EXPECT_EQ(row.integer(4), 0) << "nothing";
        EXPECT_EQ(row.text(4), "");
      });
  EXPECT_EQ(found, bytes);
  EXPECT_EQ(storage->find("SELECT time FROM fight WHERE kept = ?", {300}), -1);
  EXPECT_EQ(storage->find("SELECT time FROM fight WHERE kept = ?", {301}), std::nullopt);
}

TEST_P(Storages, TellHowManyRowsWereChanged) {
  for (const char* name : {"a", "b", "c"}) addAccount(name);
  storage->write("UPDATE account SET district = ? WHERE name > ?", {int64_t{3}, "a"});
  EXPECT_EQ(storage->changed(), 2);
  storage->write("DELETE FROM account WHERE district = ?", {int64_t{4}});
  EXPECT_EQ(storage->find("SELECT count(*) FROM account", {}), 3);
  EXPECT_EQ(storage->changed(), 0);
  storage->write("INSERT INTO account (name, created) VALUES (?, 1) ON CONFLICT DO NOTHING", {"A"});
  EXPECT_EQ(storage->changed(), 0) << "names are the same in small letters";
  EXPECT_EQ(storage->find("SELECT count(*) FROM account WHERE name = ?", {"B"}), 1);
}

TEST_P(Storages, GiveIdsToRowsThatArePutOff) {
  std::set<int64_t> ids;
  const auto put = [&] {
    const int64_t id = storage->nextId("fight");
    EXPECT_TRUE(ids.insert(id).second) << id;
    storage->writeLater("INSERT INTO fight (id, time, kept, json) VALUES (?, 1, 0, ?)",
                        {id, Storage::Bytes{"{}"}});
  };
  put();
  put();
  storage->commit();
  put();
  storage->commit();
  storage->commitGroup();
  open();
  put();
  storage->commit();
  EXPECT_EQ(storage->find("SELECT count(*) FROM fight", {}), 4);
}

TEST_P(Storages, ReadManyAtOnce) {
  std::vector<int64_t> ids = {1'000};
  for (const char* name : {"a", "b", "c"}) ids.push_back(addAccount(name));
  storage->write("UPDATE account SET name = ? WHERE id = ?", {"d", ids[1]});
  std::string seen;
  storage->readEach("SELECT name FROM account WHERE id = ?1 UNION ALL SELECT 'x' WHERE ?1 = 1000",
                    {ids.rbegin(), ids.rend()}, [&](auto& row) { seen += row.text(0); });
  EXPECT_EQ(seen, "cbdx");
}

// A statement may be asked again while its rows are looked at.
TEST_P(Storages, AreReadWhileTheyAreRead) {
  for (const char* name : {"a", "b"}) addAccount(name);
  std::string seen;
  storage->read("SELECT name FROM account ORDER BY id", {}, [&](auto& row) {
    seen += row.text(0) + std::to_string(*storage->find("SELECT count(*) FROM account", {}));
  });
  EXPECT_EQ(seen, "a2b2");
}

// Also one that was stored before editions were counted.
TEST_P(Storages, AreLeftToTheNewestEditionThatHasWrittenThere) {
  const auto mark = [&](int edition) {
    const std::string sql =
        (isPostgres ? "UPDATE ferrovant SET version = " : "PRAGMA user_version = ") +
        std::to_string(edition);
    storage->write(sql.c_str(), {});
    storage->commit();
    storage->commitGroup();
  };
  addAccount("甲");
  mark(1);
  open();
  EXPECT_EQ(names(), "甲 ");
  mark(1000);
  EXPECT_THROW(open(), NewerStorage);
  EXPECT_THROW(open(), NewerStorage) << "the older edition has left its mark";
}

INSTANTIATE_TEST_SUITE_P(Engines, Storages,
                         testing::Values(Engine{"Sqlite", false}, Engine{"SqliteForMany", true},
                                         Engine{"Postgres", true}),
                         [](auto& info) { return std::string(info.param.name); });

// Two processes on one database, as two storages.
TEST(SharedStorage, ADistrictIsPlayedByOneProcess) {
  const std::string address = TestPostgres::shared().newDatabase();
  const auto first = openStorage(address, true);
  auto second = openStorage(address, true);
  EXPECT_TRUE(first->claim(1, "one:1"));
  EXPECT_TRUE(second->claim(2, "two:2"));
  EXPECT_FALSE(second->claim(1, "two:2"));
  using Addresses = std::map<int, std::string>;
  EXPECT_EQ(first->addresses(), (Addresses{{1, "one:1"}, {2, "two:2"}}));
  second.reset();
  while (!first->claim(2, "one:1")) std::this_thread::yield();
  EXPECT_EQ(first->addresses(), (Addresses{{1, "one:1"}, {2, "one:1"}}));
}

TEST(SharedStorage, ALostDatabaseEndsTheGameAndKeepsWhatWasSynchronized) {
  TestPostgres postgres;
  const std::string address = postgres.newDatabase();
  const char* add = "INSERT INTO account (created) VALUES (?)";
  int64_t kept = 0;
  for (int crash = 0; crash < 3; ++crash) {
    const auto storage = openStorage(address, true);
    EXPECT_EQ(storage->find("SELECT count(*) FROM account", {}), kept);
    for (int i = 0; i < 20; ++i, ++kept) {
      storage->add(add, {int64_t{i}});
      storage->commit();
    }
    storage->commitGroup();
    storage->flush();
    storage->write(add, {int64_t{0}});
    EXPECT_NO_THROW(storage->checkConnection());
    postgres.stop(SIGQUIT);
    EXPECT_THROW(storage->commit(), StorageError);
    storage->rollback();
    EXPECT_THROW(storage->find("SELECT count(*) FROM account", {}), StorageError);
    EXPECT_THROW(storage->flush(), StorageError);
    postgres.start();
  }
}

TEST(SharedStorage, NobodyReadsThePasswordInAMessage) {
  for (const char* address :
       {"postgresql://me:secret@nowhere.invalid/game", "postgresql://me:secret@[::1/game",
        "postgresql://me:%zzsecret@/x", "postgresql://me@/x?password=secret&what=secret"}) {
    try {
      openStorage(address);
      ADD_FAILURE() << address;
    } catch (const StorageError& error) {
      EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos) << error.what();
    }
  }
}

}  // namespace
