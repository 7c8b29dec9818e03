#pragma once

#include <filesystem>
#include <memory>

#include "view/type/SoundType.h"

// A sound over the music. Where there is no device, or sound is off, nothing happens.
void playSound(SoundType sound);

// The player's setting for music and sounds.
void switchSounds(bool on);

// Plays music and sounds while it stands; a file is read when it is first heard.
class SoundPlayer {
 public:
  SoundPlayer(std::filesystem::path folder, bool on = true);
  ~SoundPlayer();

  // The music from now on. A piece that plays already goes on.
  void playMusic(SoundType piece);
  void play(SoundType sound);

  // While it is off the device sleeps; then the music begins anew.
  void setOn(bool on);

  bool plays() const;
  int voices(SoundType sound) const;  // channels that play it now

 private:
  struct Device;
  std::unique_ptr<Device> device_;
};
