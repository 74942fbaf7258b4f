// The packaged catalogue while it is made. It consists of parts, each in a folder of its own, and a part is made
// again only when a file that it is made from has changed.
#pragma once

#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

using SourceFiles = std::vector<std::filesystem::path>;

// Sorted, with all subfolders. With an ending such as ".xml" only these.
SourceFiles FilesBelow(const std::filesystem::path& folder, std::string_view ending = "");
SourceFiles operator+(SourceFiles first, const SourceFiles& second);

std::string ReadSource(const std::filesystem::path& file);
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
  // Stays although the catalogue does not list it.
  void Keep(const std::string& file) { files.insert(file); }

 private:
  friend class Package;
  void RemoveOtherFiles() const;
  std::set<std::string> files;
  std::string lines;  // of the index
};

class Package {
 public:
  explicit Package(std::filesystem::path folder) : folder(std::move(folder)) {}

  void Make(const std::string& part, SourceFiles sources, const std::function<void(PackagePart&)>& make);
  void LeaveAsItIs(const std::string& part);
  // Throws when two assets of one kind have the same key.
  void WriteIndex() const;

 private:
  std::filesystem::path folder;
  std::string lines;
};
