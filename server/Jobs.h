#pragma once

#include <map>
#include <string>
#include <vector>

// How far a district is with its daily jobs.
struct JobsDone {
  static constexpr const char* section = "_jobs";
  struct Begun {
    int64_t day = 0;
    std::vector<int64_t> at;  // a Portion's
    void fields(auto& f) { f("day", day), f("at", at); }
  };
  std::map<std::string, int64_t> lastDay;
  std::map<std::string, Begun> begun;
  void fields(auto& f) { f("lastDay", lastDay), f("begun", begun); }
};
