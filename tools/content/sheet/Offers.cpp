#include "Offers.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/values/Pattern.h"
#include "tools/content/Package.h"

using Texts = std::vector<std::string>;

void AddSpoken(SheetTask& task, const std::string& spoken) {
  static const Pattern picture(R"(^#\S+ )");
  if (!spoken.empty()) task.question += fmt::format(" (the child hears: {})", picture.Replace(spoken, ""));
}

// Items that are sorted by this number look shuffled, but always in the same way.
static uint64_t ShuffledPosition(const SheetTask& task, const std::string& item) {
  return Fingerprint(task.name + item + task.question);
}

void Offer(SheetTask& task, Texts options, const Texts& right) {
  std::ranges::sort(options);
  options.erase(std::unique(options.begin(), options.end()), options.end());
  std::ranges::sort(options, {}, [&](const std::string& option) { return ShuffledPosition(task, option); });

  std::string key;
  for (const std::string& answer : right) {
    const auto index = std::ranges::find(options, answer) - options.begin();
    if (!key.empty()) key += " ";
    key += char('A' + index);
  }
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
  struct Item {
    std::string text, groupName;
  };
  std::vector<Item> items;
  Texts groupNames;
  for (const SheetGroup& group : groups) {
    groupNames.push_back(group.name);
    for (const std::string& text : group.items) items.push_back({text, group.name});
  }
  std::ranges::sort(items, {}, [&](const Item& item) { return ShuffledPosition(task, item.text); });

  Texts right;
  for (const Item& item : items) {
    task.question += fmt::format(" {} = ?", item.text);
    right.push_back(item.groupName);
  }
  Offer(task, groupNames, right);
}
