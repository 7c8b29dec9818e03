#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "tests/Assets.h"
#include "utils/VxPlaySound.h"

namespace {

std::filesystem::path folder() {
  char* base = SDL_GetBasePath();
  const std::filesystem::path home = base;
  SDL_free(base);
  return home / "Resources/sound";
}

// Plays on a silent device.
class Sounds : public testing::Test {
 protected:
  Sounds() { useDriver("dummy"); }
  static void useDriver(const char* name) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_setenv("SDL_AUDIODRIVER", name, 1);
  }
};

struct Level {
  double peak = 0, loudest = 0;  // 1 is full scale; the loudest tenth of a second
};

Level levelOf(SoundType sound) {
  const auto file = folder() / (std::string(soundNames[size_t(sound)]) + ".ogg");
  Mix_Chunk* chunk = Mix_LoadWAV(file.string().c_str());
  if (!chunk) return {};
  const auto* samples = reinterpret_cast<const int16_t*>(chunk->abuf);
  const size_t count = chunk->alen / sizeof *samples;
  constexpr size_t kWindow = 8820;
  Level level;
  double power = 0;
  for (size_t i = 0; i < count; ++i) {
    const double value = std::abs(samples[i] / 32768.0);
    level.peak = std::max(level.peak, value);
    power += value * value;
    if ((i + 1) % kWindow && i + 1 < count) continue;
    level.loudest = std::max(level.loudest, std::sqrt(power / kWindow));
    power = 0;
  }
  Mix_FreeChunk(chunk);
  return level;
}

TEST_F(Sounds, AreEvenAndNeverClip) {
  SoundPlayer player(folder());
  ASSERT_TRUE(player.plays());
  for (size_t i = 0; i < soundNames.size(); ++i) {
    const Level level = levelOf(SoundType(i));
    const double loudest = 20 * std::log10(level.loudest);
    EXPECT_LT(level.peak, 0.95) << soundNames[i];
    const bool music = SoundType(i) < SoundType::Button;
    EXPECT_GT(loudest, music ? -19 : -32) << soundNames[i];
    EXPECT_LT(loudest, -13) << soundNames[i];
  }
}

TEST_F(Sounds, OfAKindDontPileUp) {
  SoundPlayer player(folder());
  for (int i = 0; i < 5; ++i) playSound(SoundType::Explosion);
  EXPECT_EQ(player.voices(SoundType::Explosion), 1);
  for (int i = 0; i < 5; ++i) {
    SDL_Delay(50);
    playSound(SoundType::Explosion);
  }
  EXPECT_EQ(player.voices(SoundType::Explosion), 3);
  player.setOn(false);
  playSound(SoundType::Explosion);
  EXPECT_EQ(player.voices(SoundType::Explosion), 0);
}

TEST_F(Sounds, NoDeviceIsNoFault) {
  useDriver("none of these");
  SoundPlayer player(folder());
  EXPECT_FALSE(player.plays());
  player.playMusic(SoundType::City);
  playSound(SoundType::Button);
  player.setOn(true);
}

}  // namespace
