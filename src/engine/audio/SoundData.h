// What several clips share: the sound as its file holds it, made ready for the device when it is first heard.
#pragma once

#include <SDL_mixer.h>

#include <memory>
#include <string>

class SoundData {
 public:
  SoundData(std::string bytes, double length) : bytes(std::move(bytes)), length(length) {}

  double Length() const { return length; }
  // None when the device is closed or the file is damaged.
  Mix_Chunk* Ready();
  bool IsDecoded() const { return ready != nullptr; }
  // Decodes while it plays. The caller frees it, and keeps this alive until then.
  Mix_Music* OpenStream() const;

 private:
  struct Free {
    void operator()(Mix_Chunk* chunk) const;
  };
  std::string bytes;
  double length;
  bool tried = false;
  std::unique_ptr<Mix_Chunk, Free> ready;
};
