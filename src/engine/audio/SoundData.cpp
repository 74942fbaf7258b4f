#include "engine/audio/SoundData.h"

#include "engine/audio/Audio.h"
#include "engine/values/Log.h"

Mix_Chunk* SoundData::DecodeOnce() {
  if (!hasTried && Audio::IsOn()) {
    hasTried = true;
    decoded.reset(Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), /*freesReader=*/1));
    if (!decoded) Log::Warning("A sound cannot be played: {}", Mix_GetError());
  }
  return decoded.get();
}

Mix_Music* SoundData::OpenStream() const {
  return Mix_LoadMUS_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), /*freesReader=*/1);
}

void SoundData::Free::operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
