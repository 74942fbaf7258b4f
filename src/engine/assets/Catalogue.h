// What the app ships: pictures, sounds, texts, layout files and data, found by key and kind in the packaged
// catalogue that the content builder makes. Keys are case-sensitive, and one key can exist in several kinds.
//
//   icon->SetPicture(Assets::LoadPicture("icons/close"));
//   Picture cat = co_await Assets::LoadPictureAsync(key);  // never suspends: all is on the device
//
// A missing asset is one warning in the log and an empty result.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/Clip.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"

// A text with the name of its asset, which can differ from the key.
struct TextAsset {
  std::string name, text;
  explicit operator bool() const { return !name.empty(); }
};

namespace Assets {

enum class Kind { Picture, Sound, Text, Template, Scene, Data };

// Reads the index of a catalogue. From now on layout files, and the pictures and sounds that they name, come
// from it. False, with an error in the log, when there is none.
bool Open(const std::filesystem::path& folder);

bool Has(Kind kind, std::string_view key);
bool Has(std::string_view key);  // of any kind
// Sorted. With a folder: "icons" finds "icons/close" and "icons/arrows/left".
std::vector<std::string> Keys(Kind kind, std::string_view folder = "");
// Where the file of an asset stands, for databases and long songs; empty when it is missing.
std::filesystem::path FileOf(Kind kind, std::string_view key);

// Pictures and sounds are kept while somebody holds them, the others are read each time.
Picture LoadPicture(const std::string& key);
Clip LoadSound(const std::string& key);
TextAsset LoadText(const std::string& key);
Template LoadTemplate(const std::string& key);

// Several as one list, in the order of the keys, without the missing ones.
std::vector<Picture> LoadPictures(const std::vector<std::string>& keys);

inline Task<Picture> LoadPictureAsync(const std::string& key) { return Task<Picture>::Finished(LoadPicture(key)); }
inline Task<TextAsset> LoadTextAsync(const std::string& key) { return Task<TextAsset>::Finished(LoadText(key)); }

// After a scene switch, once the old scene's memory is free: lets go of what nobody else holds.
void FreeUnused();

// Everything is packaged, so there is nothing to clear.
inline bool ClearDownloadCache() { return true; }

}  // namespace Assets
