// A sound as a value: a name of its own plus shared sound data. Renaming a copy leaves the original alone.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class SoundData;  // what several clips share; see SoundData.h

class Clip {
 public:
  std::string name;

  Clip() = default;

  explicit operator bool() const { return data != nullptr; }
  bool operator==(const Clip& other) const { return data == other.data; }
  double Length() const;  // in seconds

  // A WAV or MP3 file, or its bytes; anything else gives an empty clip.
  static Clip FromBytes(std::string name, std::string bytes);
  static Clip FromFile(const std::string& path);

  const std::shared_ptr<SoundData>& Shared() const { return data; }

 private:
  std::shared_ptr<SoundData> data;
};

// Layout files name clips; the catalogue finds them. A missing one is an empty clip.
void ReadFieldValue(std::string_view text, Clip& clip);
void SetClipSource(std::function<Clip(const std::string& key)> find);
