#include "Badges.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "ContentKind.h"

namespace {

const std::vector<std::pair<std::string, std::string>> products = {
    {"maths", "MathsBadges"}, {"english", "EnglishBadges"}, {"tables", "TablesBadges"}, {"spelling", "SpellBadges"}};

struct BadgeFamily {
  std::string tag, category, trait;
  std::vector<int> productIds;
  bool inAnyOrder = false, again = false;
  int badgeBefore = 0;  // its id
};

// "family STREAK: streak, dedicated, maths english, again"
BadgeFamily ReadBadgeFamily(const std::string& line) {
  std::vector<std::string> parts;
  std::istringstream stream(line.substr(line.find(':') + 1));
  for (std::string part; std::getline(stream >> std::ws, part, ',');) parts.push_back(part);
  if (!line.contains(':') || parts.size() < 3) throw std::runtime_error("badges: " + line + "?");

  BadgeFamily family{.tag = line.substr(7, line.find(':') - 7), .category = parts[0], .trait = parts[1]};
  family.inAnyOrder = std::ranges::count(parts, "in any order") > 0;
  family.again = std::ranges::count(parts, "again") > 0;
  std::istringstream names(parts[2]);
  for (std::string name; names >> name;) {
    auto product = std::ranges::find(products, name, &decltype(products)::value_type::first);
    if (product == products.end()) throw std::runtime_error("badges: no product is called " + name);
    family.productIds.push_back(int(product - products.begin()) + 1);
  }
  return family;
}

// "20 badge3DayStreak 3"
std::string ReadBadge(const std::string& line, BadgeFamily& family) {
  std::istringstream words(line);
  int id = 0, valueRequired = 0;
  std::string key;
  if (!(words >> id >> key >> valueRequired) || family.tag.empty()) throw std::runtime_error("badges: " + line + "?");
  std::string before = family.badgeBefore && !family.inAnyOrder ? std::to_string(family.badgeBefore) : "";
  family.badgeBefore = id;
  return fmt::format(R"({{"id":{},"key":"{}","typeTag":"{}","valueRequired":{},"category":"{}","trait":"{}",)"
                     R"("canAchieveMultiple":{},"productIds":[{}],"badgePrerequisites":[{}],)"
                     R"("startDate":"","registrationEndDate":"","endDate":""}})",
                     id, key, family.tag, valueRequired, family.category, family.trait, family.again,
                     fmt::join(family.productIds, ","), before);
}

}  // namespace

std::map<std::string, std::string> MakeBadgeCatalogues(const std::string& table) {
  std::map<std::string, std::vector<std::string>> badges;
  BadgeFamily family;
  std::istringstream lines(table);
  for (std::string line; std::getline(lines, line);) {
    if (line.empty() || line.starts_with('#')) continue;
    if (line.starts_with("family ")) {
      family = ReadBadgeFamily(line);
      continue;
    }
    std::string badge = ReadBadge(line, family);
    for (int product : family.productIds) badges[products[size_t(product) - 1].second].push_back(badge);
  }
  std::map<std::string, std::string> catalogues;
  for (auto& [name, list] : badges) catalogues[name] = fmt::format("{{\"badges\":[\n{}\n]}}\n", fmt::join(list, ",\n"));
  return catalogues;
}

void PackBadges(PackagePart& part) {
  for (auto& [name, catalogue] : MakeBadgeCatalogues(ReadSource("content/badges/general.txt")))
    part.Add("text", name, ".json", catalogue);
}
CONTENT_KIND(PackBadges, "badges", "content/badges")
