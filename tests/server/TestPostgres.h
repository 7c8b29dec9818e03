#pragma once

#include <grp.h>
#include <pwd.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fcntl.h>

#include <csignal>
#include <fstream>
#include <iterator>
#include <thread>
#include <vector>

#include "TestFolder.h"

// PostgreSQL as Debian has it, in a folder of its own, for as long as the test runs. It refuses to
// run as root.
class TestPostgres {
 public:
  TestPostgres() {
    if (const passwd* user = geteuid() == 0 ? getpwnam("postgres") : nullptr) {
      user_ = user->pw_uid;
      group_ = user->pw_gid;
    }
    if (chown((folder_ / "").c_str(), user_, group_) != 0) throw std::runtime_error("no folder");
    for (const auto& version : std::filesystem::directory_iterator("/usr/lib/postgresql")) {
      programs_ = std::max(programs_, version.path() / "bin");
    }
    const int made = waitFor(run({"initdb", "-D", data(), "-U", "ferrovant", "-A", "trust", "-E",
                                  "UTF8", "--locale=C.UTF-8", "--no-sync"}));
    if (made != 0) throw std::runtime_error("PostgreSQL makes no database:\n" + log());
    start();
  }
  ~TestPostgres() { stop(SIGINT); }
  TestPostgres(const TestPostgres&) = delete;

  void start() {
    server_ = run({"postgres", "-D", data(), "-k", (folder_ / "").string(), "-c",
                   "listen_addresses=", "-c", "max_connections=50"});
    while (waitFor(run({"pg_isready", "-q", "-h", (folder_ / "").string()})) != 0) {
      if (waitpid(server_, nullptr, WNOHANG) != 0) {
        throw std::runtime_error("PostgreSQL doesn't start:\n" + log());
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
  }
  // By SIGQUIT it stops as in a crash.
  void stop(int signal) {
    kill(server_, signal);
    waitFor(server_);
  }

  // The address of a place of its own, which is quicker to make than a database.
  std::string newDatabase() {
    const std::string name = "game" + std::to_string(++databases_);
    waitFor(run({"psql", "-q", "-h", (folder_ / "").string(), "-U", "ferrovant", "-d", "postgres",
                 "-c", "CREATE SCHEMA " + name}));
    return "postgresql://ferrovant@/postgres?host=" + (folder_ / "").string() +
           "&options=-csearch_path%3D" + name;
  }

  // One for all tests of a program.
  static TestPostgres& shared() {
    static TestPostgres postgres;
    return postgres;
  }

 private:
  std::string data() const { return (folder_ / "data").string(); }
  std::string log() const {
    std::ifstream file(folder_ / "log");
    return {std::istreambuf_iterator<char>(file), {}};
  }

  pid_t run(std::vector<std::string> words) const {
    words[0] = (programs_ / words[0]).string();
    std::vector<char*> pointers;
    for (auto& word : words) pointers.push_back(word.data());
    pointers.push_back(nullptr);
    const std::string log = (folder_ / "log").string();
    const pid_t test = getpid();
    const pid_t child = fork();
    if (child != 0) return child;
    const int out = open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0666);
    dup2(out, 1), dup2(out, 2);
    if (geteuid() == 0 && (setgroups(0, nullptr) || setgid(group_) || setuid(user_))) _exit(1);
    // It must not outlive the test, however that ends.
    prctl(PR_SET_PDEATHSIG, SIGQUIT);
    if (getppid() != test || chdir("/") != 0) _exit(1);
    execv(pointers[0], pointers.data());
    _exit(1);
  }
  static int waitFor(pid_t child) {
    int result = 0;
    waitpid(child, &result, 0);
    return result;
  }

  TestFolder folder_;
  std::filesystem::path programs_;
  uid_t user_ = geteuid();
  gid_t group_ = getegid();
  pid_t server_ = 0;
  int databases_ = 0;
};
