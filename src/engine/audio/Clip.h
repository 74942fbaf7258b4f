// A sound that is copied like a value. Each copy has its own name, but they all share the sound data. Renaming a copy
// doesn't affect the original.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class SoundData;  // shared by the copies of a clip; see SoundData.h

class Clip {
 public:
  std::string name;

  Clip() = default;

  explicit operator bool() const { return data != nullptr; }
  bool operator==(const Clip& other) const { return data == other.data; }
  double Length() const;  // in seconds

  // Reads a WAV or MP3 file. Anything else gives an empty clip.
  static Clip FromBytes(std::string name, std::string bytes);

  const std::shared_ptr<SoundData>& Shared() const { return data; }

 private:
  std::shared_ptr<SoundData> data;
};

// Layout files refer to clips by key, and the function set by SetClipSource finds them. A missing clip is empty.
void ParseFieldValue(std::string_view text, Clip& clip);
void SetClipSource(std::function<Clip(const std::string& key)> find);
