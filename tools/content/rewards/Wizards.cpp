// Makes the documents "Wizards" and "Potions" from lines such as
// "wizard 2 Fire, magicStaff: Ember Drops + Chilli Pop, rarity 1".
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <regex>

#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"

static void PackWizards(PackagePart& part) {
  constexpr int priceByRarity[] = {20, 25, 30, 35, 45, 60};
  const std::regex form(R"(wizard (\d+) (\w+), (broom|magicStaff|longStaff): ([\w ]+) \+ ([\w ]+), rarity ([1-6]))");
  std::vector<std::string> wizards;
  std::vector<std::string> potions;
  ReadLines(LinesOf({"content/rewards/wizards.txt"}), [&](const SourceLine& line) {
    std::smatch row;
    if (!std::regex_match(line.text, row, form))
      line.Refuse(R"(expected "wizard NUMBER NAME, STAFF: POTION + POTION, rarity 1 to 6")");
    const std::string number = row.str(1);
    const std::string name = row.str(2);
    const std::string staff = row.str(3);
    const int rarity = std::stoi(row.str(6));
    const std::string wizardKey = "C" + number;
    if (number != std::to_string(wizards.size() + 1)) line.Refuse("wizards must be numbered in order");
    wizards.push_back(fmt::format(R"({{"key":"{}","name":"{} Wizard","staff":"{}"}})", wizardKey, name, staff));

    // The first two potions make the third, which belongs to the wizard.
    const std::string names[] = {row.str(4), row.str(5), name + " Potion"};
    for (int family = 1; family <= 3; ++family) {
      const char letter = char('A' + family - 1);
      potions.push_back(fmt::format(
          R"({{"key":"{0}{1}","combinesToMake":"{2}","description":"wizardPotionDescription{0}{1}","name":"{3}",)"
          R"("rarity":{4},"family":{5},"price":{6},"artwork":"wizard/Bottle{0}{1}","placeholder":"wizard/Bottle{0}"}})",
          letter, number, family == 3 ? "" : wizardKey, names[family - 1], rarity, family, priceByRarity[rarity - 1]));
    }
  });
  part.Add("text", "Wizards", ".json", fmt::format("[\n{}\n]\n", fmt::join(wizards, ",\n")));
  part.Add("text", "Potions", ".json", fmt::format("[\n{}\n]\n", fmt::join(potions, ",\n")));
}
CONTENT_KIND(PackWizards, "wizards", "content/rewards/wizards.txt")
