// The index of a packaged catalogue. Each line describes an asset: "kind key file name", separated by tabs.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct CatalogueEntry {
  std::string_view kind, key;  // "picture", "icons/close"
  std::string_view file;       // relative to the catalogue's folder
  std::string_view name;

  auto operator<=>(const CatalogueEntry& other) const {
    return std::pair(kind, key) <=> std::pair(other.kind, other.key);
  }
  bool operator==(const CatalogueEntry& other) const { return kind == other.kind && key == other.key; }
};

class CatalogueIndex {
 public:
  CatalogueIndex() = default;
  explicit CatalogueIndex(std::string_view content);
  CatalogueIndex(CatalogueIndex&&) = default;
  CatalogueIndex& operator=(CatalogueIndex&&) = default;

  const CatalogueEntry* Find(std::string_view kind, std::string_view key) const;
  std::vector<const CatalogueEntry*> Below(std::string_view kind, std::string_view folder) const;

  // Mostly for the content builder.
  static constexpr const char* fileName = "index";
  static std::string Write(const std::vector<CatalogueEntry>& entries);
  std::string Text() const { return Write(entries); }
  const CatalogueEntry* FindDuplicate() const;

 private:
  std::vector<char> text;  // the entries point into it
  std::vector<CatalogueEntry> entries;
};
