#include "engine/assets/CatalogueIndex.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// Removes the text up to the next `end`, and returns it.
std::string_view TakeUpTo(char end, std::string_view& rest) {
  const size_t length = std::min(rest.find(end), rest.size());
  const std::string_view taken = rest.substr(0, length);
  rest.remove_prefix(std::min(length + 1, rest.size()));
  return taken;
}

}  // namespace

CatalogueIndex::CatalogueIndex(std::string_view content) : text(content.begin(), content.end()) {
  std::string_view rest(text.data(), text.size());
  entries.reserve(size_t(std::ranges::count(text, '\n')));
  while (!rest.empty()) {
    std::string_view line = TakeUpTo('\n', rest);
    if (line.empty()) continue;
    CatalogueEntry& entry = entries.emplace_back();
    entry.kind = TakeUpTo('\t', line);
    entry.key = TakeUpTo('\t', line);
    entry.file = TakeUpTo('\t', line);
    entry.name = TakeUpTo('\t', line);
  }
  // The content builder writes the index in order, so a launch doesn't have to sort it.
  if (!std::ranges::is_sorted(entries)) std::ranges::sort(entries);
}

const CatalogueEntry* CatalogueIndex::Find(std::string_view kind, std::string_view key) const {
  const CatalogueEntry wanted{kind, key};
  const auto found = std::ranges::lower_bound(entries, wanted);
  const bool exists = found != entries.end() && *found == wanted;
  return exists ? &*found : nullptr;
}

std::vector<const CatalogueEntry*> CatalogueIndex::Below(std::string_view kind, std::string_view folder) const {
  std::string prefix(folder);
  if (!folder.empty() && !folder.ends_with('/')) prefix += '/';

  std::vector<const CatalogueEntry*> found;
  auto entry = std::ranges::lower_bound(entries, CatalogueEntry{kind, prefix});
  for (; entry != entries.end(); ++entry) {
    const bool isBelow = entry->kind == kind && entry->key.starts_with(prefix);
    if (!isBelow) break;  // the entries are sorted
    found.push_back(&*entry);
  }
  return found;
}

std::string CatalogueIndex::Write(const std::vector<CatalogueEntry>& entries) {
  std::string text;
  for (const CatalogueEntry& entry : entries)
    text += fmt::format("{}\t{}\t{}\t{}\n", entry.kind, entry.key, entry.file, entry.name);
  return text;
}

const CatalogueEntry* CatalogueIndex::FindDuplicate() const {
  auto found = std::ranges::adjacent_find(entries);
  return found != entries.end() ? &*found : nullptr;
}
