#pragma once

#include <array>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "view/type/SoundType.h"

struct Mix_Chunk;
struct _Mix_Music;

// A sound over the music. Where there is no device, or sound is off, nothing happens.
void playSound(SoundType sound);

// The player's setting for music and sounds.
void switchSounds(bool on);

// Plays music and sounds while it stands; a file is read when it is first heard.
class SoundPlayer {
 public:
  SoundPlayer(std::filesystem::path folder, bool on = true);
  ~SoundPlayer();
  SoundPlayer(const SoundPlayer&) = delete;

  // The music from now on. A piece that plays already goes on.
  void playMusic(SoundType piece);
  void play(SoundType sound);

  // While it is off the device sleeps; then the music begins anew.
  void setOn(bool on);

  bool plays() const { return open_; }
  int voices(SoundType sound) const;  // channels that play it now

 private:
  struct Free {
    void operator()(Mix_Chunk* chunk) const;
    void operator()(_Mix_Music* music) const;
  };
  struct Sound {
    std::unique_ptr<Mix_Chunk, Free> chunk;
    bool begun = false;
    uint32_t when = 0;  // start of the last playback
  };
  std::string fileOf(SoundType sound) const;
  void startMusic();

  std::filesystem::path folder_;
  bool open_ = false;
  std::array<Sound, soundNames.size()> sounds_;
  std::unique_ptr<_Mix_Music, Free> music_;
  std::optional<SoundType> piece_;
};
