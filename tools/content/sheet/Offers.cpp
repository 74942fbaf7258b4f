#include "Offers.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "engine/values/Pattern.h"
#include "tools/content/Package.h"

using Texts = std::vector<std::string>;

void AddSpoken(SheetTask& task, const std::string& spoken) {
  static const Pattern picture(R"(^#\S+ )");
  if (!spoken.empty()) task.question += fmt::format(" (the child hears: {})", picture.Replace(spoken, ""));
}

void Offer(SheetTask& task, Texts options, const Texts& right) {
  std::ranges::sort(options);
  options.erase(std::unique(options.begin(), options.end()), options.end());
  // Shuffle them, but always in the same way.
  std::ranges::sort(options, {}, [&](auto& option) { return Fingerprint(task.name + option + task.question); });
  std::string key;
  for (const std::string& answer : right)
    key += fmt::format("{}{:c}", key.empty() ? "" : " ", 'A' + (std::ranges::find(options, answer) - options.begin()));
  task.options = options;
  task.keys = {key};
}

void OfferInOrder(SheetTask& task, const Texts& tiles) {
  task.question += " (all, in order)";
  Offer(task, tiles, tiles);
}

void OfferPartners(SheetTask& task, const std::vector<std::pair<std::string, std::string>>& pairs) {
  Texts partners;
  for (auto& [first, second] : pairs) {
    task.question += fmt::format(" {} = ?", first);
    partners.push_back(second);
  }
  Offer(task, partners, partners);
}

void OfferGroups(SheetTask& task, const std::vector<SheetGroup>& groups) {
  std::map<uint64_t, std::pair<std::string, std::string>> items;  // in shuffled order
  Texts names, right;
  for (const SheetGroup& group : groups) {
    names.push_back(group.name);
    for (const std::string& item : group.items) items[Fingerprint(item + "?")] = {item, group.name};
  }
  for (auto& [position, item] : items) {
    task.question += fmt::format(" {} = ?", item.first);
    right.push_back(item.second);
  }
  Offer(task, names, right);
}
