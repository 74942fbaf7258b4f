// Makes the documents "Wizards" and "Potions" from lines such as
// "wizard 2 Fire, magicStaff: Ember Drops + Chilli Pop, rarity 1".
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <regex>

#include "rewards/wizard/Wizard.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"

// Wizard 7 has the potions A7, B7 and C7, one of each family.
static std::string PotionKey(int family, const std::string& wizardNumber) {
  return char('A' + family - Potion::reactanium) + wizardNumber;
}

static std::string PotionText(int family, const std::string& wizardNumber, const std::string& name, int rarity) {
  constexpr int priceByRarity[] = {20, 25, 30, 35, 45, 60};
  const std::string key = PotionKey(family, wizardNumber);
  const bool canBeMixed = family != Potion::transformium;
  const std::string mixture = canBeMixed ? PotionKey(Potion::transformium, wizardNumber) : "";
  return fmt::format(
      R"({{"key":"{0}","combinesToMake":"{1}","description":"wizardPotionDescription{0}","name":"{2}",)"
      R"("rarity":{3},"family":{4},"price":{5},"artwork":"wizard/Bottle{0}","placeholder":"wizard/Bottle{6}"}})",
      key, mixture, name, rarity, family, priceByRarity[rarity - 1], key[0]);
}

static void PackWizards(PackagePart& part) {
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
    if (number != std::to_string(wizards.size() + 1)) line.Refuse("wizards must be numbered in order");

    // The first two potions make the third, which turns the child's wizard into the one with the same key.
    potions.push_back(PotionText(Potion::reactanium, number, row.str(4), rarity));
    potions.push_back(PotionText(Potion::explodium, number, row.str(5), rarity));
    potions.push_back(PotionText(Potion::transformium, number, name + " Potion", rarity));
    const std::string key = PotionKey(Potion::transformium, number);
    wizards.push_back(fmt::format(R"({{"key":"{}","name":"{} Wizard","staff":"{}"}})", key, name, staff));
  });
  part.Add("text", "Wizards", ".json", fmt::format("[\n{}\n]\n", fmt::join(wizards, ",\n")));
  part.Add("text", "Potions", ".json", fmt::format("[\n{}\n]\n", fmt::join(potions, ",\n")));
}
CONTENT_KIND(PackWizards, "wizards", "content/rewards/wizards.txt", "src/rewards/wizard/Wizard.h")
