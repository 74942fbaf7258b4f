// The sound data that copies of a clip share: the bytes of the sound file, which are decoded when one of the clips is
// first played.
#pragma once

#include <SDL_mixer.h>

#include <memory>
#include <string>

class SoundData {
 public:
  SoundData(std::string bytes, double length) : bytes(std::move(bytes)), length(length) {}

  double Length() const { return length; }
  // Decodes the sound, unless an earlier call has done so. Returns null if the device is closed or the file is damaged.
  Mix_Chunk* DecodeOnce();
  bool IsDecoded() const { return decoded != nullptr; }
  // Returns a stream that is decoded while it plays. The caller must free it, and keep this object alive until then.
  Mix_Music* OpenStream() const;

 private:
  struct Free {
    void operator()(Mix_Chunk* chunk) const;
  };
  std::string bytes;
  double length;
  bool hasTried = false;
  std::unique_ptr<Mix_Chunk, Free> decoded;
};
