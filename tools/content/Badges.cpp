#include "Badges.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <chrono>
#include <cstdio>
#include <map>
#include <regex>
#include <set>
#include <span>
#include <sstream>

#include "ContentKind.h"
#include "pictures/Pictures.h"
#include "questions/ProductNames.h"

namespace {

const std::map<CurriculumProduct, std::string> catalogueNames = {{CurriculumProduct::Maths, "MathsBadges"},
                                                                 {CurriculumProduct::English, "EnglishBadges"},
                                                                 {CurriculumProduct::Tables, "TablesBadges"},
                                                                 {CurriculumProduct::Spelling, "SpellBadges"}};

struct BadgeFamily {
  std::string tag, category, trait, emoji = "🏅";
  std::string file;  // where the family begins; all its badges must be in the same file
  std::vector<CurriculumProduct> products;
  bool inAnyOrder = false, again = false;
  std::string startDate, registrationEndDate, endDate;
  int badgeBefore = 0;  // ID of the family's previous badge, or 0
};

constexpr std::string_view familyWord = "family ";

// Reads a line such as "family STREAK: streak, dedicated, maths english, again, picture 🔥".
BadgeFamily ReadBadgeFamily(const SourceLine& line) {
  constexpr std::string_view pictureWord = "picture ";
  const size_t colon = line.text.find(':');
  const bool hasColon = colon != line.text.npos;
  std::istringstream stream(hasColon ? line.text.substr(colon + 1) : "");
  std::vector<std::string> parts;
  for (std::string part; std::getline(stream, part, ',');) parts.push_back(Trimmed(part));
  if (parts.size() < 3) line.Refuse(R"(expected "family TAG: page, trait, products")");

  BadgeFamily family;
  family.tag = line.text.substr(familyWord.size(), colon - familyWord.size());
  family.category = parts[0];
  family.trait = parts[1];
  family.products = ProductsNamed(parts[2]);
  family.file = line.file;
  for (const std::string& option : std::span(parts).subspan(3)) {
    if (option == "in any order") family.inAnyOrder = true;
    else if (option == "again") family.again = true;
    else if (option.starts_with(pictureWord)) family.emoji = Trimmed(option.substr(pictureWord.size()));
    else line.Refuse(R"(expected "in any order", "again" or "picture EMOJI", not ")" + option + "\"");
  }
  return family;
}

// Returns the date in the app's format: "2025-07-01 00:00:00", or "--07-01 00:00:00" if it comes every year.
std::string ReadBadgeDate(const SourceLine& line, const std::string& text) {
  const bool isYearly = text.size() == 5;
  const std::string date = isYearly ? "2001-" + text : text;  // 2001 has no 29 February
  int year = 0;
  unsigned month = 0, day = 0;
  std::sscanf(date.c_str(), "%4d-%2u-%2u", &year, &month, &day);
  const bool exists = (std::chrono::year(year) / std::chrono::month(month) / std::chrono::day(day)).ok();
  if (!exists || date != fmt::format("{:04}-{:02}-{:02}", year, month, day))
    line.Refuse(fmt::format(R"(expected a date such as 07-01 or 2025-07-01, not "{}")", text));
  return (isYearly ? "--" : "") + text + " 00:00:00";
}

// Reads a line such as "dates 2025-07-01 to 2025-09-01, register by 2025-08-18".
void ReadBadgeDates(const SourceLine& line, BadgeFamily& family) {
  if (family.file != line.file || family.badgeBefore)
    line.Refuse(R"(a "dates" line must come right below a "family" line)");

  static const std::regex form("dates (.+?) to (.+?)(, register by (.+))?");
  std::smatch dates;
  if (!std::regex_match(line.text, dates, form)) line.Refuse(R"(expected "dates START to END, register by DAY")");
  family.startDate = ReadBadgeDate(line, dates[1]);
  family.endDate = ReadBadgeDate(line, dates[2]);
  const bool hasRegistration = dates[3].matched;
  if (hasRegistration) family.registrationEndDate = ReadBadgeDate(line, dates[4]);

  const auto isYearly = [](const std::string& date) { return date.starts_with("--"); };
  const bool isMixed = isYearly(family.startDate) != isYearly(family.endDate) ||
                       (hasRegistration && isYearly(family.registrationEndDate) != isYearly(family.endDate));
  if (isMixed) line.Refuse("write the year in all of the dates, or in none");
  if (family.endDate <= family.startDate || family.endDate < family.registrationEndDate)
    line.Refuse("the end must be the latest of the dates");
}

struct Badge {
  int id = 0;
  std::string key;
  int valueRequired = 0;
  bool isRare = false;
};

// Reads a line such as "20 badge3DayStreak 3" or "29 badgeMillennialStreak 1000 rare".
Badge ReadBadge(const SourceLine& line) {
  Badge badge;
  std::istringstream words(line.text);
  const bool isWhole = bool(words >> badge.id >> badge.key >> badge.valueRequired);
  std::string more;
  std::getline(words >> std::ws, more);
  badge.isRare = more == "rare";
  if (!isWhole || (!more.empty() && !badge.isRare)) line.Refuse(R"(expected "ID KEY NUMBER" or "ID KEY NUMBER rare")");
  return badge;
}

class BadgePacker {
 public:
  explicit BadgePacker(PackagePart& part) : part(part) {}

  void Read(const SourceLine& line) {
    if (line.text.starts_with(familyWord)) family = ReadBadgeFamily(line);
    else if (line.text.starts_with("dates ")) ReadBadgeDates(line, family);
    else Add(ReadBadge(line), line);
  }

  void AddCatalogues() {
    for (auto& [name, list] : badges)
      part.Add("text", name, ".json", fmt::format("{{\"badges\":[\n{}\n]}}\n", fmt::join(list, ",\n")));
    part.Add("text", "BadgesRare", ".txt", rareKeys);
  }

 private:
  void Add(const Badge& badge, const SourceLine& line) {
    if (family.file != line.file) line.Refuse(R"(a "family" line must come first)");
    const auto [first, isNewId] = places.emplace(badge.id, line.Place());
    if (!isNewId) line.Refuse(fmt::format("the id {} is already used in {}", badge.id, first->second));

    for (CurriculumProduct product : family.products) badges[catalogueNames.at(product)].push_back(Document(badge));
    family.badgeBefore = badge.id;

    const bool isNewKey = keys.insert(badge.key).second;
    if (!isNewKey) return;  // already added for another product
    if (badge.isRare) rareKeys += badge.key + "\n";
    AddPicture(badge.key);
  }

  std::string Document(const Badge& badge) const {
    const bool needsBadgeBefore = family.badgeBefore && !family.inAnyOrder;
    const std::string prerequisite = needsBadgeBefore ? std::to_string(family.badgeBefore) : "";
    std::vector<int> productIds;
    for (CurriculumProduct product : family.products) productIds.push_back(int(product));
    return fmt::format(R"({{"id":{},"key":"{}","typeTag":"{}","valueRequired":{},"category":"{}","trait":"{}",)"
                       R"("canAchieveMultiple":{},"productIds":[{}],"badgePrerequisites":[{}],)"
                       R"("startDate":"{}","registrationEndDate":"{}","endDate":"{}"}})",
                       badge.id, badge.key, family.tag, badge.valueRequired, family.category, family.trait,
                       family.again, fmt::join(productIds, ","), prerequisite, family.startDate,
                       family.registrationEndDate, family.endDate);
  }

  // Badges with the same emoji share one picture.
  void AddPicture(const std::string& key) {
    const std::string pictureKey = fmt::format("badges/emoji{:x}", Fingerprint(family.emoji));
    const bool isNew = drawn.insert(pictureKey).second;
    if (isNew) AddEmojiPicture(part, pictureKey, family.emoji);
    part.AddSecondKey("picture", key, pictureKey);
  }

  PackagePart& part;
  BadgeFamily family;
  std::map<std::string, std::vector<std::string>> badges;  // by catalogue
  std::map<int, std::string> places;                       // by id
  std::set<std::string> keys, drawn;
  std::string rareKeys;  // one per line
};

}  // namespace

void AddBadges(PackagePart& part, const SourceLines& lines) {
  BadgePacker packer(part);
  ReadLines(lines, [&](const SourceLine& line) { packer.Read(line); });
  packer.AddCatalogues();
}

static void PackBadges(PackagePart& part) { AddBadges(part, LinesOf(FilesBelow("content/badges", ".txt"))); }
CONTENT_KIND(PackBadges, "badges", "content/badges")
