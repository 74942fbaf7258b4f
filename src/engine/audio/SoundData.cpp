#include "engine/audio/SoundData.h"

#include "engine/audio/Audio.h"
#include "engine/values/Log.h"

Mix_Chunk* SoundData::Ready() {
  if (!tried && Audio::IsOn()) {
    tried = true;
    ready.reset(Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
    if (!ready) Log::Warning("A sound cannot be played: {}", Mix_GetError());
  }
  return ready.get();
}

Mix_Music* SoundData::OpenStream() const {
  return Mix_LoadMUS_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
}

void SoundData::Free::operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
