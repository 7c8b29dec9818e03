#pragma once

#include <string>

#include "rules/data/Record.h"

// News of the game for all players, a row of `announcement`; the highest number is the newest.
struct Announcement {
  static constexpr const char* table = "announcement";

  int id;
  std::string title, content;

  static Announcement read(const Record& r) { return {r.id(), r.text("title"), r.text("content")}; }
};
