#pragma once

#include <filesystem>
#include <set>
#include <string>

// What the player has chosen on this device.
class SettingModel {
 public:
  explicit SettingModel(std::filesystem::path file);

  bool sounds() const { return !stored_.silent; }
  void setSounds(bool on);

  // Whether the reminder with this key is switched on, as all are at first.
  bool wants(const std::string& reminder) const { return !stored_.unwanted.contains(reminder); }
  void setWanted(const std::string& reminder, bool wanted);

  int seenAnnouncement() const { return stored_.seenAnnouncement; }
  void setSeenAnnouncement(int id);

  int battleSpeed() const { return stored_.battleSpeed; }  // index in the list of speeds
  void setBattleSpeed(int speed);
  int sweepLength() const { return stored_.sweepLength; }  // index in the choices of a sweep
  void setSweepLength(int choice);

 private:
  struct Stored {
    bool silent = false;
    std::set<std::string> unwanted;
    int seenAnnouncement = 0, battleSpeed = 0, sweepLength = 0;
    void fields(auto& f) {
      f("silent", silent), f("unwanted", unwanted), f("seenAnnouncement", seenAnnouncement);
      f("battleSpeed", battleSpeed), f("sweepLength", sweepLength);
    }
  };
  void save() const;

  std::filesystem::path file_;
  Stored stored_;
};
