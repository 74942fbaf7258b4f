// The packaged catalogue while it is made. It consists of parts, each in a folder of its own, and a part is made
// again only when a file that it is made from has changed.
#pragma once

#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "Wishes.h"

using SourceFiles = std::vector<std::filesystem::path>;

// Sorted, with all subfolders. With an ending such as ".xml" only these.
SourceFiles FilesBelow(const std::filesystem::path& folder, std::string_view ending = "");
SourceFiles operator+(SourceFiles first, const SourceFiles& second);

std::string ReadSource(const std::filesystem::path& file);
std::system_error CannotWrite(const std::filesystem::path& file);  // to be thrown at once: it says why
uint64_t Fingerprint(std::string_view text, uint64_t before = 14695981039346656037u);

class PackagePart {
 public:
  const std::filesystem::path folder;

  explicit PackagePart(std::filesystem::path folder) : folder(std::move(folder)) {}

  // Writes a file and lists it. Kinds are those of the catalogue: "picture", "sound", "text", "data" …
  void Add(std::string_view kind, const std::string& key, const std::string& ending, std::string_view content);
  // The same for a file that already stands in the folder. An asset is called like the last part of its key
  // unless it gets another name.
  void List(std::string_view kind, const std::string& key, const std::string& file, std::string name = "");
  // The same for a file that the catalogue does not list.
  void Write(const std::string& file, std::string_view content);
  // Stays although the catalogue does not list it.
  void Keep(const std::string& file) { files.insert(file); }

  // Has the text spoken, as SpokenText says it. A key below "CEA/" becomes a file in the folder that the app's data
  // folder links, any other a sound of the catalogue.
  void AddClip(const std::string& key, const std::string& text);
  void AddSpokenClip(const std::string& key, const std::string& spoken) { wishes.AddClip(key, spoken); }
  // The picture is drawn if its name says how ("clock_7_20"). Otherwise it must exist, or the place is blamed.
  void UsePicture(const std::string& name, const std::string& place) { wishes.pictures.emplace(name, place); }
  // Lists a "picture" or "sound" of any part once more. A clip gets its second key by AddClip.
  void AddSecondKey(const std::string& kind, const std::string& secondKey, const std::string& key) {
    wishes.AddSecondKey(kind, secondKey, key);
  }
  const Wishes& GetWishes() const { return wishes; }

 private:
  friend class Package;
  void RemoveOtherFiles() const;
  std::set<std::string> files;
  std::string lines;  // of the index
  Wishes wishes;
};

class Package {
 public:
  explicit Package(std::filesystem::path folder) : folder(std::move(folder)) {}

  void Make(const std::string& part, SourceFiles sources, const std::function<void(PackagePart&)>& make);
  void LeaveAsItIs(const std::string& part);
  // Of the parts so far.
  const Wishes& AllWishes() const { return wishes; }
  const SourceFiles& WishFiles() const { return wishFiles; }
  // Throws when two assets of one kind have the same key, or one that is used does not exist.
  void WriteIndex() const;

 private:
  std::string SecondKeyLines() const;
  std::filesystem::path folder;
  std::string lines;
  Wishes wishes;
  SourceFiles wishFiles;
};

// The pages of concepts ask for their pictures in small letters, but know them by the name as it was written.
std::string PictureKey(std::string path);
