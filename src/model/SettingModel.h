#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "rules/Player.h"
#include "utils/DeviceFile.h"

// What a commander has begun to write and not sent yet.
struct BegunText {
  std::string name;  // tells it from the author's others
  std::string recipient, text;
  void fields(auto& f) { f("name", name), f("recipient", recipient), f("text", text); }
};

// What the player has chosen on this device, and begun to write.
class SettingModel {
 public:
  // Each server has commanders of its own.
  explicit SettingModel(std::filesystem::path file, std::string server = {});

  bool sounds() const { return !stored_->silent; }
  void setSounds(bool on);

  // Whether the reminder with this key is switched on, as all are at first.
  bool wants(const std::string& reminder) const { return !stored_->unwanted.contains(reminder); }
  void setWanted(const std::string& reminder, bool wanted);

  int seenAnnouncement() const { return stored_->seenAnnouncement; }
  void setSeenAnnouncement(int id);

  int battleSpeed() const { return stored_->battleSpeed; }  // index in the list of speeds
  void setBattleSpeed(int speed);
  int sweepLength() const { return stored_->sweepLength; }  // index in the choices of a sweep
  void setSweepLength(int choice);

  // The latest comes last. Of all on this device only the latest 30 stay.
  std::vector<BegunText> begunTexts(PlayerId author) const;
  void keep(PlayerId author, BegunText text);  // in place of the one with its name
  void drop(PlayerId author, const std::string& name);

 private:
  struct Draft {
    std::string server;
    PlayerId author{};
    BegunText text;
    void fields(auto& f) { f("server", server), f("author", author), f("text", text); }
  };
  struct Stored {
    bool silent = false;
    std::set<std::string> unwanted;
    int seenAnnouncement = 0, battleSpeed = 0, sweepLength = 0;
    std::vector<Draft> drafts;
    void fields(auto& f) {
      f("silent", silent), f("unwanted", unwanted), f("seenAnnouncement", seenAnnouncement);
      f("battleSpeed", battleSpeed), f("sweepLength", sweepLength);
      f("drafts", drafts);
    }
  };
  static bool isSame(const Draft& one, const Draft& other);

  std::string server_;
  Remembered<Stored> stored_;
};
