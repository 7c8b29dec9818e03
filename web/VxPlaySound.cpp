#include "utils/VxPlaySound.h"

#include <emscripten.h>

// The browser mixes on a thread of its own, where no slow frame makes it crackle: see
// VxPlaySound.js.
EM_JS(void, switchPageSounds, (bool on), { sounds.switch (on); });
EM_JS(bool, pageSoundsPlay, (), { return !!sounds.device; });
EM_JS(void, playPageSound, (const char* name), { sounds.play(UTF8ToString(name)); });
EM_JS(void, playPageMusic, (const char* name, bool ends),
      { sounds.playMusic(UTF8ToString(name), ends); });
EM_JS(int, pageVoices, (const char* name), { return sounds.voices(UTF8ToString(name)).length; });

struct SoundPlayer::Device {};

namespace {

SoundPlayer* player = nullptr;

const char* nameOf(SoundType sound) {
  return soundNames[size_t(sound)].data();
}

}  // namespace

void playSound(SoundType sound) {
  if (player) player->play(sound);
}

void switchSounds(bool on) {
  if (player) player->setOn(on);
}

SoundPlayer::SoundPlayer(std::filesystem::path, bool on) {
  player = this;
  setOn(on);
}

SoundPlayer::~SoundPlayer() {
  setOn(false);
  if (player == this) player = nullptr;
}

void SoundPlayer::setOn(bool on) {
  switchPageSounds(on);
}
bool SoundPlayer::plays() const {
  return pageSoundsPlay();
}
void SoundPlayer::playMusic(SoundType piece) {
  playPageMusic(nameOf(piece), piece == SoundType::Victory || piece == SoundType::Defeat);
}
void SoundPlayer::play(SoundType sound) {
  playPageSound(nameOf(sound));
}
int SoundPlayer::voices(SoundType sound) const {
  return pageVoices(nameOf(sound));
}
