// Builds the packaged catalogue. It consists of parts, each in its own folder. A part is only rebuilt when one of its
// source files or the builder's own code has changed.
#pragma once

#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "Wishes.h"

class CatalogueIndex;

using SourceFiles = std::vector<std::filesystem::path>;

// Returns all files in the folder and its subfolders, sorted. `ending` can be a file extension such as ".xml".
SourceFiles FilesBelow(const std::filesystem::path& folder, std::string_view ending = "");
SourceFiles operator+(SourceFiles first, const SourceFiles& second);

std::string ReadSource(const std::filesystem::path& file);
std::system_error CannotWrite(const std::filesystem::path& file);  // reads errno, so call it straight away
uint64_t Fingerprint(std::string_view text, uint64_t before = 14695981039346656037u);

class PackagePart {
 public:
  const std::filesystem::path folder;

  explicit PackagePart(std::filesystem::path folder) : folder(std::move(folder)) {}

  // Writes a file and adds it to the catalogue. Kinds are "picture", "sound", "text", "data" …
  void Add(std::string_view kind, const std::string& key, const std::string& ending, std::string_view content);
  // Adds a file that is already in the folder to the catalogue. Without a name, the asset is named after the last part
  // of its key.
  void List(std::string_view kind, const std::string& key, const std::string& file, std::string name = "");
  // Writes a file that isn't in the catalogue.
  void Write(const std::string& file, std::string_view content);
  // Marks a file that isn't in the catalogue as needed, or it would be deleted once the part is made.
  void Keep(const std::string& file) { files.insert(file); }

  // Asks for a recording of the text, in the words that SpokenText returns. If the key starts with "CEA/", the clip is
  // a file in the folder that the app's data folder links to. Otherwise, it's a sound in the catalogue.
  void AddClip(const std::string& key, const std::string& text);
  void AddSpokenClip(const std::string& key, const std::string& spoken) { wishes.AddClip(key, spoken); }
  // Asks for a picture. It's drawn if its name says how ("clock_7_20"), or else it must exist. Errors name `place`.
  void UsePicture(const std::string& name, const std::string& place) { wishes.pictures.emplace(name, place); }
  // Adds another key for a "picture" or "sound" of any part. For a clip, use AddClip with the other key.
  void AddSecondKey(const std::string& kind, const std::string& secondKey, const std::string& key) {
    wishes.AddSecondKey(kind, secondKey, key);
  }
  const Wishes& GetWishes() const { return wishes; }

 private:
  friend class Package;
  void RemoveOtherFiles() const;
  std::set<std::string> files;
  std::string lines;  // this part's lines in the index
  Wishes wishes;
};

class Package {
 public:
  explicit Package(std::filesystem::path folder) : folder(std::move(folder)) {}

  // Makes the part unless it's up to date, and adds it to the package.
  void Make(const std::string& part, SourceFiles sources, const std::function<void(PackagePart&)>& make);
  // Adds the part as it was last made, even if its sources have changed since then.
  void AddMadePart(const std::string& part);
  // Returns the wishes of all parts so far.
  const Wishes& AllWishes() const { return wishes; }
  const SourceFiles& WishFiles() const { return wishFiles; }
  // Throws if two assets of the same kind have the same key, or if an asset is used but doesn't exist.
  void WriteIndex() const;

 private:
  void RequireUsedPictures(const CatalogueIndex& index) const;  // throws if one doesn't exist
  std::string SecondKeyLines(const CatalogueIndex& index) const;
  std::filesystem::path folder;
  std::string lines;
  Wishes wishes;
  SourceFiles wishFiles;
};

// Returns the picture's key. The app looks up pictures of concept pages in lower case, but the assets keep their names
// as written.
std::string PictureKey(std::string path);
