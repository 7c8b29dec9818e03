// What a server needs that serves many, without a network.
#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <thread>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/daily/SignIn.h"
#include "rules/shop/Recruitment.h"
#include "server/Feature.h"
#include "server/network/FairQueue.h"
#include "server/network/ProxyHeader.h"
#include "server/storage/Backups.h"
#include "server/storage/Compression.h"
#include "server/storage/SqliteStorage.h"
#include "server/storage/WriteBatch.h"

namespace {

int64_t countIn(TestServer& test, const char* sql) {
  return test.server->storage().find(sql, {}).value();
}

TEST(ManyPlayers, NobodyAddsSessionsWithoutEnd) {
  TestServer test;
  const std::string token = R"("token":")" + std::string(32, 't') + '"';
  for (int i = 0; i < 15; ++i) {
    TestClient stranger(test, std::string(32, 's') + std::to_string(i));
    stranger.request("account.forget", token);
  }
  EXPECT_EQ(countIn(test, "SELECT count(*) FROM session"), 0);
  TestClient(test).request("account.create_guest", token);
  for (int i = 0; i < 15; ++i) {
    TestClient device(test, std::string(32, 'd') + std::to_string(i));
    EXPECT_EQ(TestClient::code(device.request("account.resume", token)), 0);
  }
  EXPECT_LE(countIn(test, "SELECT count(*) FROM session"), 11);
}

TEST(ManyPlayers, AClockThatWasAheadTakesNothingAway) {
  TestServer test;
  const std::string draw = R"("card":1,"draw":0)";
  {
    TestClient client(test);
    client.play();
    test.now += hours(2);
    client.request("district.list");
    test.now += days(300);
    TestClient other(test, std::string(32, 'o'));
    other.play("乙方");
    EXPECT_EQ(TestClient::code(other.request("recruit.draw", draw)), 0);
    test.now -= days(300);
    EXPECT_EQ(TestClient::code(other.request("recruit.draw", draw)), codeOf(noFreeDraw));
    test.now += freeDrawWait(RecruitCard::Field);
    EXPECT_EQ(TestClient::code(other.request("recruit.draw", draw)), 0);
  }
  test.restart();
  TestClient back(test);
  back.lastId = 50;
  EXPECT_EQ(TestClient::code(back.request("energy.buy")), codeOf(shortOf(AwardType::Diamond)));
}

TEST(ManyPlayers, ACorrectedClockGivesNothingTwice) {
  TestServer test;
  const std::string draw = R"("card":1,"draw":0)";
  TestClient client(test);
  client.play();
  EXPECT_EQ(TestClient::code(client.request("recruit.draw", draw)), 0);
  test.now -= 5;
  EXPECT_EQ(TestClient::code(client.request("recruit.draw", draw)), codeOf(noFreeDraw));
  test.now += freeDrawWait(RecruitCard::Field) + 5;
  EXPECT_EQ(TestClient::code(client.request("recruit.draw", draw)), 0);
}

TEST(ManyPlayers, AClockThatIsSetBackAcrossMidnightGivesNoDayTwice) {
  TestServer test;
  TestClient client(test);
  client.play();
  const Time midnight = startOfDay(dayOf(test.now) + 1);
  const auto signIn = [&](Time at) {
    test.now = at;
    return TestClient::code(client.request("sign.sign"));
  };
  EXPECT_EQ(signIn(midnight - hours(5)), 0);
  EXPECT_EQ(signIn(midnight + 20), 0);
  EXPECT_EQ(signIn(midnight - 20), codeOf(signedInAlready));
  EXPECT_EQ(signIn(midnight + 120), codeOf(signedInAlready));
  EXPECT_EQ(signIn(midnight + days(1)), 0);
  EXPECT_EQ(signIn(midnight + days(300)), 0);
  EXPECT_EQ(signIn(midnight + days(2)), codeOf(signedInAlready)) << "by a clock that was ahead";
  EXPECT_EQ(signIn(midnight + days(3)), 0);

  DailyCount count;
  count.add(midnight + 60);
  count.add(midnight - 60);
  EXPECT_EQ(count.today(midnight - 60), 2);
  EXPECT_EQ(count.today(midnight + 60), 2);
  EXPECT_EQ(count.today(midnight + days(1)), 0);
  EXPECT_EQ(count.today(midnight - days(2)), 0);
}

TEST(ManyPlayers, LeaveTheMemoryByTheirSize) {
  TestFolder folder;
  SqliteStorage storage(folder / "game.sqlite");
  for (const int64_t id : {1, 2, 3}) {
    storage.write("INSERT INTO state VALUES (?, ?)",
                  {id, R"({"veteran":{"story":")" + std::string(4000, 'a') + "\"}}"});
  }
  storage.commit();
  States states(
      storage, [](int) { return true; }, 10'000);
  const auto loaded = [&] {
    std::set<int> ids;
    for (const int id : {1, 2, 3}) {
      if (states.isLoaded(PlayerId{id})) ids.insert(id);
    }
    return ids;
  };
  for (const int id : {1, 2, 3}) {
    states.player(PlayerId{id});
    states.keep();
  }
  EXPECT_EQ(loaded(), (std::set{2, 3}));
  for (const size_t letters : {4200, 4201}) {  // stored as a change, then as a whole
    states.player(PlayerId{3}).edit<Commander>().name.assign(letters, 'b');
    states.store();
    storage.commit();
    states.keep();
  }
  EXPECT_EQ(loaded(), std::set{3});
  EXPECT_EQ(states.player(PlayerId{3}).get<Commander>().name.size(), 4201u);
}

TEST(ManyPlayers, ASharedTransactionLosesOnlyWhatWasRefused) {
  TestFolder folder;
  const auto count = [](const Storage& storage) {
    return storage.find("SELECT count(*) FROM account", {}).value();
  };
  const char* add = "INSERT INTO account (created) VALUES (1)";
  {
    SqliteStorage storage(folder / "game.sqlite", true);
    storage.write(add, {});
    storage.commit();
    storage.write(add, {});
    storage.rollback();
    storage.write(add, {});
    storage.commit();
    EXPECT_EQ(count(storage), 2);
    EXPECT_THROW(SqliteStorage(folder / "game.sqlite", true), StorageError)
        << "two games share a file";
    storage.commitGroup();

    // A backup holds what was stored, not what isn't yet; nobody waits for it.
    storage.write(add, {});
    storage.commit();
    const auto copies = folder / "backups";
    std::filesystem::create_directory(copies);
    std::ofstream(copies / "20240101-000000.sqlite.part") << "by a process that was killed";
    for (const char* own : {"1.sqlite", "19700101.sqlite", "before.sqlite.partly"}) {
      std::ofstream(copies / own) << "by hand";
    }
    EXPECT_THROW(Backups(copies, copies / "20240101-000000.sqlite"), StorageError);
    const Backups backups(copies, folder / "game.sqlite");
    EXPECT_THROW(Backups(copies, folder / "other.sqlite"), StorageError);
    EXPECT_EQ(backups.last(), 0);
    for (int day = 1; day <= 9; ++day) backups.make(storage, days(day));
    EXPECT_EQ(backups.last(), days(9));
    backups.make(storage, days(1));
    EXPECT_TRUE(std::filesystem::remove(copies / "19700102-000000.sqlite"))
        << "of a clock set back";
    for (const char* own : {"1.sqlite", "19700101.sqlite", "before.sqlite.partly"}) {
      EXPECT_TRUE(std::filesystem::remove(copies / own)) << own;
    }
    storage.commitGroup();
    storage.flush();
  }
  EXPECT_EQ(count(SqliteStorage(folder / "game.sqlite")), 3);
  int copies = 0;
  for (const auto& copy : std::filesystem::directory_iterator(folder / "backups")) {
    EXPECT_EQ(count(SqliteStorage(copy.path())), 2) << copy.path();
    ++copies;
  }
  EXPECT_EQ(copies, 7);
}

TEST(ManyPlayers, WhatWasPutOffIsWrittenInItsTurn) {
  TestFolder folder;
  const auto all = [](const Storage& storage) {
    std::string all;
    storage.read("SELECT created FROM account ORDER BY id", {},
                 [&](auto& row) { all += row.text(0) + ' '; });
    return all;
  };
  const char* add = "INSERT INTO account (created) VALUES (?)";
  const auto copy = [&](const Storage& storage) {
    storage.backUp(folder / "copy.sqlite");
    return all(SqliteStorage(folder / "copy.sqlite"));
  };
  {
    const auto opened = openStorage(folder / "game.sqlite", true);
    Storage& storage = *opened;
    const auto addLater = [&](int64_t number) {
      storage.writeLater(add, {number}, Storage::Repeated::EachCounts);
    };
    addLater(1);
    EXPECT_TRUE(storage.hasUncommitted());
    storage.commit();
    addLater(2);
    storage.rollback();
    EXPECT_FALSE(storage.hasUncommitted());
    addLater(3);
    storage.write(add, {4});
    addLater(5);
    storage.commit();
    storage.commitGroup();
    addLater(6);  // by the next request, while another thread writes the others
    std::thread([&] { storage.flush(); }).join();
    EXPECT_EQ(copy(storage), "1 3 4 5 ");

    EXPECT_EQ(all(storage), "1 3 4 5 6 ");
    storage.rollback();
    EXPECT_EQ(all(storage), "1 3 4 5 ") << "a request had read it before it was refused";
    addLater(7);
    storage.commit();
    // Only the last word on each subject counts.
    for (const char* name : {"a", "b", "c"}) {
      storage.writeLater("UPDATE account SET name = ?2 WHERE created = ?1", {1, name},
                         Storage::Repeated::LastCounts);
      storage.writeLater("INSERT INTO player (account, district, name) VALUES (?, 1, ?)",
                         {int64_t{name[0]}, name}, Storage::Repeated::EachCounts);
      storage.commit();
    }
    EXPECT_EQ(storage.find("SELECT count(*) FROM player", {}), 3);
    EXPECT_EQ(storage.find("SELECT id FROM account WHERE name = ?", {"c"}), 1);
  }
  EXPECT_EQ(all(SqliteStorage(folder / "game.sqlite")), "1 3 4 5 7 ");
}

TEST(ManyPlayers, RequestsGoOnWhileTheStorageIsLookedAfter) {
  TestFolder folder;
  constexpr int64_t requests = 3000;
  const char* put = "INSERT INTO change VALUES (1, ?, 'x')";
  const char* count = "SELECT count(*) FROM change";
  const auto file = folder / "game.sqlite";
  {
    const auto opened = openStorage(file, true);
    Storage& storage = *opened;
    std::atomic<bool> playing = true;
    std::thread disk([&] {
      while (playing) storage.flush();
    });
    std::thread tending([&] {
      while (playing) storage.checkpoint();
    });
    for (int64_t i = 0; i < requests; ++i) {
      storage.writeLater(put, {i}, Storage::Repeated::EachCounts);
      if (i % 3 == 0) storage.add("INSERT INTO account (created) VALUES (?)", {i});
      if (i % 5 == 0) {
        EXPECT_EQ(storage.find(count, {}), i - i / 10 + 1);
      }
      if (i % 10 == 9)
        storage.rollback();
      else
        storage.commit();
    }
    playing = false;
    disk.join();
    tending.join();
  }
  const SqliteStorage storage(file);
  EXPECT_EQ(storage.find(count, {}), requests * 9 / 10);
  EXPECT_EQ(storage.find("SELECT count(*) FROM account", {}), requests / 3 * 9 / 10);
}

TEST(ManyPlayers, ALostServerLeavesWhatWasSynchronized) {
  namespace fs = std::filesystem;
  TestFolder folder;
  const auto storage = openStorage(folder / "game.sqlite", true);
  const auto put = [&](int64_t number) {
    storage->writeLater("INSERT INTO change VALUES (1, ?, 'x')", {number});
    storage->commit();
    storage->flush();
  };
  // What is found by a game that starts with these files, the log cut off after so many bytes.
  const auto found = [&](bool forMany, uintmax_t logged = 1000) {
    const fs::path copy = folder / "lost";
    fs::remove_all(copy);
    fs::create_directory(copy);
    for (const char* file : {"", "-wal", "-late1", "-late2"}) {
      fs::copy((folder / "game.sqlite").string() + file, copy);
    }
    const fs::path log = copy / "game.sqlite-late1";
    fs::resize_file(log, std::min(logged, fs::file_size(log)));
    std::string all;
    openStorage(copy / "game.sqlite", forMany)
        ->read("SELECT number FROM change ORDER BY number", {},
               [&](auto& row) { all += row.text(0) + ' '; });
    return all;
  };
  put(1);
  EXPECT_EQ(found(true), "1 ");
  storage->checkpoint();
  put(2);
  storage->checkpoint();
  put(3);
  const auto third = fs::file_size(folder / "game.sqlite-late1");
  put(4);
  EXPECT_EQ(found(true), "1 2 3 4 ");
  EXPECT_EQ(found(false), "1 2 3 4 ") << "the game that holds its own server reads it as well";
  EXPECT_EQ(found(true, third + 50), "1 2 3 ") << "the last one was written in part";
  EXPECT_EQ(found(true, 50), "1 2 ");

  // With an old copy, what is left of the log builds on what was written over since.
  storage->backUp(folder / "old.sqlite");
  for (const int64_t number : {5, 6, 7}) {
    storage->checkpoint();
    put(number);
  }
  fs::rename(folder / "old.sqlite", folder / "game.sqlite");
  fs::resize_file(folder / "game.sqlite-wal", 0);
  EXPECT_EQ(found(true), "1 2 3 4 ");
}

TEST(ManyPlayers, ANewStorageTakesNothingFromTheLogOfADeletedOne) {
  TestFolder folder;
  const std::string file = folder / "game.sqlite";
  const auto start = [&](const std::string& name) {
    const auto storage = openStorage(name, true);
    EXPECT_EQ(storage->find("SELECT count(*) FROM change", {}), 0);
    storage->writeLater("INSERT INTO change VALUES (1, 1, 'x')", {});
    storage->commit();
    storage->flush();
  };
  start(file);
  for (const char* part : {"", "-wal", "-shm"}) std::filesystem::remove(file + part);
  start(file);
}

TEST(ManyPlayers, WhatAnEarlierVersionHadLoggedIsNotLost) {
  TestFolder folder;
  const auto file = folder / "game.sqlite";
  WriteBatch writes;
  const char* insert = "INSERT INTO change VALUES (1, ?, 'x')";
  writes.add(insert, {int64_t{7}}, Storage::Repeated::EachCounts);
  {
    SqliteStorage storage(file);
    storage.write("CREATE TABLE waiting (id INTEGER PRIMARY KEY, writes BLOB NOT NULL)", {});
    storage.write("INSERT INTO waiting (writes) VALUES (?)", {Storage::Bytes{writes.bytes()}});
    storage.commit();
  }
  {
    WriteBatch record;
    record.add(insert, {int64_t{8}}, Storage::Repeated::EachCounts);
    const uint64_t number = 1, size = record.bytes().size(), checksum = 0xb58b4e4fca13d816u;
    std::ofstream log(file.string() + "-late1", std::ios::binary);
    for (const uint64_t field : {number, size, checksum}) {
      log.write(reinterpret_cast<const char*>(&field), sizeof field);
    }
    log << record.bytes();
  }
  for (const bool forMany : {true, false}) {
    EXPECT_EQ(openStorage(file, forMany)->find("SELECT sum(number) FROM change", {}), 7 + 8);
  }
}

TEST(ManyPlayers, TakeTurns) {
  FairQueue<std::string> queue;
  std::map<char, FairQueue<std::string>::Round> rounds;
  std::string order;
  const auto add = [&](const char* work) { queue.add(rounds[*work], work); };
  const auto serve = [&](int count) {
    for (int i = 0; i < count; ++i) order += queue.next().value_or("-") + ' ';
  };
  for (const char* work : {"a1", "a2", "a3"}) add(work);
  add("b1");
  serve(2);
  add("b2"), add("c1");
  serve(5);
  add("a4"), add("a5"), add("b3");
  serve(3);
  EXPECT_EQ(order, "a1 b1 c1 a2 b2 a3 - b3 a4 a5 ");
}

TEST(ManyPlayers, AreNamedByTheirProxy) {
  const std::string signature("\r\n\r\n\0\r\nQUIT\n", 12);
  const auto binary = [&](int command, int family, const std::string& rest) {
    return signature + static_cast<char>(0x20 | command) + static_cast<char>(family) + '\0' +
           static_cast<char>(rest.size()) + rest;
  };
  const std::string v4("\xC0\x00\x02\x07\x01\x02\x03\x04\x10\x10\x20\x20", 12);
  const std::string v6 = "\x20\x01" + std::string(13, '\0') + "\x05" + std::string(20, '\1');
  struct {
    std::string header, address;  // "-" for refused
  } const cases[] = {{"PROXY TCP4 192.0.2.7 192.0.2.9 50000 8443\r\n", "192.0.2.7"},
                     {"PROXY TCP6 2001::5 2001::9 50000 8443\r\n", "2001::5"},
                     {"PROXY UNKNOWN\r\n", ""},
                     {"PROXY TCP4 192.0.2 192.0.2.9 50000 8443\r\n", "-"},
                     {"PROXY " + std::string(200, 'x'), "-"},
                     {"\x16\x03\x01 a client's own greeting", "-"},
                     {binary(1, 0x11, v4), "192.0.2.7"},
                     {binary(1, 0x11, v4 + "more"), "192.0.2.7"},
                     {binary(1, 0x21, v6), "2001::5"},
                     {binary(0, 0, ""), ""},
                     {binary(1, 0x11, "short"), "-"}};
  for (const auto& [header, address] : cases) {
    const std::string sent = header + "the client's own words, and more of them";
    ProxyHeader read;
    size_t at = 0;
    bool understood = true;
    while (understood && read.missing()) {
      const size_t size = read.missing();
      ASSERT_LE(at + size, sent.size()) << header;
      understood = read.add(std::string_view(sent).substr(at, size));
      at += size;
    }
    EXPECT_EQ(understood ? read.address().value_or("") : "-", address) << header;
    EXPECT_TRUE(!understood || at == header.size()) << header;
  }
}

TEST(ManyPlayers, StoredFightsAreSmallAndOldOnesAreRead) {
  std::string json = "{\"units\":[";
  for (int i = 0; i < 50; ++i) json += R"({"attack":1200,"defence":)" + std::to_string(i) + "},";
  EXPECT_LT(compress(json).size(), json.size() / 4);
  EXPECT_EQ(decompress(compress(json)), json);
  EXPECT_EQ(decompress(json), json);
  EXPECT_THROW(decompress("rubbish"), std::runtime_error);
}

}  // namespace
