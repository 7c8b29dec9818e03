#pragma once

#include <map>
#include <string>
#include <vector>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

// The codes of `fight_report_share`, and one for two players alone.
enum class Channel : int { World = 1, Legion, Private };

// What anybody may see of a player: enough for a line of chat and the card that opens from it.
struct PlayerCard {
  PlayerId id{};
  std::string name;
  int head = 1;
  int level = 1;
  std::string legion;  // empty for none
  void fields(auto& f) {
    f("id", id), f("name", name), f("head", head), f("level", level), f("legion", legion);
  }
};

struct ChatLine {
  int64_t id = 0;  // later ones have higher numbers
  Time time = 0;
  Channel channel = Channel::World;
  PlayerCard from;
  PlayerCard to;  // of a private line
  std::string text;

  // A shared fight has a number, and markup in place of the text.
  int64_t fight = 0;
  std::string markup;
  std::vector<std::string> parameters;

  void fields(auto& f) {
    f("id", id), f("time", time), f("channel", channel), f("from", from), f("to", to);
    f("text", text), f("fight", fight), f("markup", markup), f("parameters", parameters);
  }
};

// The players whom this one has blocked. Their lines are hidden, and they can't write to this one.
struct Blacklist {
  static constexpr const char* section = "blacklist";
  struct Blocked {
    std::string name;
    int level = 1;
    void fields(auto& f) { f("name", name), f("level", level); }
  };
  std::map<PlayerId, Blocked> players;
  void fields(auto& f) { f("players", players); }
};
constexpr size_t mostBlocked = 100;

// Private lines up to this number have been read.
struct Whispers {
  static constexpr const char* section = "whispers";
  int64_t read = 0;
  void fields(auto& f) { f("read", read); }
};

constexpr size_t longestLine = 60, longestLetter = 300;  // characters
constexpr int linesKept = 50;                            // of each channel

constexpr Refusal nothingSaid{2001};
constexpr Refusal saidTooMuch{2002};
constexpr Refusal tooOften{2003};
constexpr Refusal unknownPlayer{2004};
constexpr Refusal isYourself{2005};
constexpr Refusal blockedByThem{2006};
constexpr Refusal blockedByYou{2007};
constexpr Refusal blacklistFull{2008};
constexpr Refusal noLegion{2009};
constexpr Refusal noDrillPartner{2010};

// What a player writes is plain text: nobody reads it as markup. Signs that can't be seen or that
// turn the direction of others are taken out.
std::string plainText(const std::string& written, bool lineBreaks = false);
std::optional<Refusal> whyNotSay(const std::string& text, size_t longest);
