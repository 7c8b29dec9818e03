#include "utils/VxPlaySound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <array>
#include <optional>

#include "engine/Log.h"

namespace {

constexpr int kRate = 44100;
constexpr int kFrames = 1024;  // a click comes within 23 ms of its button
constexpr int kVoices = 16;
constexpr int kMostOfAKind = 3;
constexpr uint32_t kOneSound = 45;  // ms within which two of a kind are one
// Out of 128, so that several sounds together don't clip.
constexpr int kMusicVolume = 50, kSoundVolume = 70;
constexpr int kFadeIn = 300;

SoundPlayer* player = nullptr;
bool isHidden = false;  // a game in the background is silent

int SDLCALL followWindow(void*, SDL_Event* event) {
  const int window = event->type == SDL_WINDOWEVENT ? event->window.event : 0;
  if (event->type == SDL_APP_WILLENTERBACKGROUND || window == SDL_WINDOWEVENT_MINIMIZED ||
      window == SDL_WINDOWEVENT_HIDDEN) {
    isHidden = true;
    Mix_PauseMusic();
    Mix_HaltChannel(-1);
  } else if (event->type == SDL_APP_DIDENTERFOREGROUND || window == SDL_WINDOWEVENT_RESTORED ||
             window == SDL_WINDOWEVENT_SHOWN) {
    isHidden = false;
    Mix_ResumeMusic();
  }
  return 0;
}

}  // namespace

void playSound(SoundType sound) {
  if (player) player->play(sound);
}

void switchSounds(bool on) {
  if (player) player->setOn(on);
}

struct SoundPlayer::Device {
  struct Free {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
  };
  struct Sound {
    std::unique_ptr<Mix_Chunk, Free> chunk;
    bool begun = false;
    uint32_t when = 0;  // start of the last playback
  };

  std::string fileOf(SoundType sound) const {
    return (folder / (std::string(soundNames[size_t(sound)]) + ".ogg")).string();
  }
  void startMusic();

  const std::filesystem::path folder;
  bool isOpen = false;
  std::array<Sound, soundNames.size()> sounds = {};
  std::unique_ptr<Mix_Music, Free> music = {};
  std::optional<SoundType> piece = {};
};

SoundPlayer::SoundPlayer(std::filesystem::path folder, bool on)
    : device_(new Device{std::move(folder)}) {
  player = this;
  setOn(on);
}

SoundPlayer::~SoundPlayer() {
  setOn(false);
  if (player == this) player = nullptr;
}

void SoundPlayer::setOn(bool on) {
  Device& device = *device_;
  if (on == device.isOpen) return;
  if (on) {
    // No device is no fault: the game plays on in silence.
    device.isOpen = Mix_OpenAudio(kRate, MIX_DEFAULT_FORMAT, 2, kFrames) == 0;
    if (!device.isOpen) return;
    Mix_AllocateChannels(kVoices);
    Mix_Volume(-1, kSoundVolume);
    Mix_VolumeMusic(kMusicVolume);
    isHidden = false;
    SDL_AddEventWatch(followWindow, nullptr);
    device.startMusic();
    return;
  }
  SDL_DelEventWatch(followWindow, nullptr);
  device.music.reset();
  device.sounds = {};
  Mix_CloseAudio();
  device.isOpen = false;
}

bool SoundPlayer::plays() const {
  return device_->isOpen;
}

void SoundPlayer::playMusic(SoundType piece) {
  if (device_->piece == piece) return;
  device_->piece = piece;
  device_->startMusic();
}

void SoundPlayer::Device::startMusic() {
  if (!isOpen || !piece) return;
  music.reset(Mix_LoadMUS(fileOf(*piece).c_str()));
  const bool ends = *piece == SoundType::Victory || *piece == SoundType::Defeat;
  if (!music || Mix_FadeInMusic(music.get(), ends ? 0 : -1, ends ? 0 : kFadeIn) != 0) {
    warn("No music: " + std::string(Mix_GetError()));
  }
  if (isHidden) Mix_PauseMusic();
}

void SoundPlayer::play(SoundType type) {
  if (!device_->isOpen || isHidden) return;
  Device::Sound& sound = device_->sounds[size_t(type)];
  if (sound.begun && SDL_GetTicks() - sound.when < kOneSound) return;
  if (!sound.chunk) {
    sound.chunk.reset(Mix_LoadWAV(device_->fileOf(type).c_str()));
    if (!sound.chunk) return warn("No sound: " + std::string(Mix_GetError()));
  }
  const int kind = int(type);
  if (voices(type) >= kMostOfAKind) Mix_HaltChannel(Mix_GroupOldest(kind));
  const int channel = Mix_PlayChannel(-1, sound.chunk.get(), 0);
  if (channel < 0) return;  // enough is heard
  Mix_GroupChannel(channel, kind);
  sound.begun = true;
  sound.when = SDL_GetTicks();  // reading its file may have taken a while
}

int SoundPlayer::voices(SoundType sound) const {
  const Mix_Chunk* chunk = device_->sounds[size_t(sound)].chunk.get();
  int count = 0;
  for (int channel = 0; device_->isOpen && channel < kVoices; ++channel) {
    count += Mix_Playing(channel) && Mix_GetChunk(channel) == chunk;
  }
  return count;
}
