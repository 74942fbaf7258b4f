#include "engine/assets/CatalogueIndex.h"

#include <algorithm>

namespace {

// Removes the text up to the next `end`, and returns it.
std::string_view TakeUpTo(char end, std::string_view& rest) {
  size_t length = std::min(rest.find(end), rest.size());
  std::string_view part = rest.substr(0, length);
  rest.remove_prefix(std::min(length + 1, rest.size()));
  return part;
}

}  // namespace

CatalogueIndex::CatalogueIndex(std::string_view content) : text(content.begin(), content.end()) {
  std::string_view rest(text.data(), text.size());
  entries.reserve(size_t(std::ranges::count(text, '\n')));
  while (!rest.empty()) {
    std::string_view line = TakeUpTo('\n', rest);
    if (line.empty()) continue;
    CatalogueEntry& entry = entries.emplace_back();
    for (std::string_view* part : {&entry.kind, &entry.key, &entry.file, &entry.name}) *part = TakeUpTo('\t', line);
  }
  if (!std::ranges::is_sorted(entries)) std::ranges::sort(entries);
}

const CatalogueEntry* CatalogueIndex::Find(std::string_view kind, std::string_view key) const {
  CatalogueEntry wanted{kind, key};
  auto found = std::ranges::lower_bound(entries, wanted);
  return found != entries.end() && *found == wanted ? &*found : nullptr;
}

std::vector<const CatalogueEntry*> CatalogueIndex::Below(std::string_view kind, std::string_view folder) const {
  std::string start = folder.empty() || folder.ends_with('/') ? std::string(folder) : std::string(folder) + "/";
  std::vector<const CatalogueEntry*> found;
  for (auto entry = std::ranges::lower_bound(entries, CatalogueEntry{kind, start}); entry != entries.end(); ++entry) {
    if (entry->kind != kind || !entry->key.starts_with(start)) break;
    found.push_back(&*entry);
  }
  return found;
}

std::string CatalogueIndex::Write(const std::vector<CatalogueEntry>& entries) {
  std::string text;
  for (const CatalogueEntry& entry : entries) {
    for (std::string_view part : {entry.kind, entry.key, entry.file, entry.name}) text.append(part) += '\t';
    text.back() = '\n';
  }
  return text;
}

const CatalogueEntry* CatalogueIndex::FindDuplicate() const {
  auto found = std::ranges::adjacent_find(entries);
  return found != entries.end() ? &*found : nullptr;
}
