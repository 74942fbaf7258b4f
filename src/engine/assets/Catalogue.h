// The app's content: pictures, sounds, text, layout files and data. They are looked up by key and kind in the
// catalogue, which the content builder makes. Keys are case-sensitive, and several kinds can have the same key.
//
//   icon->SetPicture(Assets::LoadPicture("icons/close"));
//   Picture cat = co_await Assets::LoadPictureAsync(key);  // never suspends; for downloads, see DownloadState.h
//
// If an asset is missing, the result is empty, and a warning is logged.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/Clip.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"

// The content of a text asset, and its name, which can differ from the key.
struct TextAsset {
  std::string name, text;
  explicit operator bool() const { return !name.empty(); }
};

namespace Assets {

enum class Kind { Picture, Sound, Text, Template, Scene, Data };

// Opens a catalogue. From then on, layout files, and the pictures and sounds they name, are loaded from it. If there is
// no catalogue, logs an error and returns false.
bool Open(const std::filesystem::path& folder);

bool Has(Kind kind, std::string_view key);
bool Has(std::string_view key);  // true for an asset of any kind
// Returns the keys in alphabetical order. With a folder, returns only the keys below it: "icons" finds "icons/close"
// and "icons/arrows/left".
std::vector<std::string> Keys(Kind kind, std::string_view folder = "");
// Returns the path of an asset's file, for code that needs the file itself. Returns an empty path if the asset is
// missing.
std::filesystem::path FilePath(Kind kind, std::string_view key);

// Pictures and sounds are cached until FreeUnused finds that nobody uses them. Text is read from disk each time.
Picture LoadPicture(const std::string& key);
Clip LoadSound(const std::string& key);
TextAsset LoadText(const std::string& key);
Template LoadTemplate(const std::string& key);

// Returns the pictures in the order of the keys, without any that are missing.
std::vector<Picture> LoadExistingPictures(const std::vector<std::string>& keys);

inline Task<Picture> LoadPictureAsync(const std::string& key) { return Task<Picture>::Finished(LoadPicture(key)); }
inline Task<TextAsset> LoadTextAsync(const std::string& key) { return Task<TextAsset>::Finished(LoadText(key)); }

// Frees pictures and sounds that are no longer used. Call this after a scene change, once the old scene has been freed.
void FreeUnused();

// Does nothing, because all content is packaged with the app or, in a browser, downloaded by the page.
inline bool ClearDownloadCache() { return true; }

}  // namespace Assets
