#include <gtest/gtest.h>

#include <set>

#include "badges/BadgeManager.h"
#include "badges/BadgeRules.h"
#include "core/BuildSettings.h"
#include "localisation/ILocalizationManager.h"
#include "support/EnglishTexts.h"

// Checks the shipped catalogues, because a mistake there would only show up in a child's saved state.
TEST(BadgeCatalogues, AreValidAndMatchTheirTexts) {
  UseEnglishTexts();
  const std::set<std::string> categories = {"stars",   "streak",  "myJourney", "learningZone", "games", "myTravels",
                                            "myRobot", "myPanda", "myWizard",  "challenges",   "quests"};
  const std::set<std::string> traits = {"accurate",  "adventurous", "confident",  "creative",
                                        "dedicated", "friendly",    "inquisitive"};
  const std::set<std::string> repeatable = {"STREAK", "CLEARTRICKYQUESTIONS", "BAKERYBLASTLEVEL", "MATHSEXPLOSIONLEVEL",
                                            "MONKEYMANIALEVEL"};
  const std::set<int> ofChallenges = {258, 261, 266, 275, 278};

  for (int product = 1; product <= 4; ++product) {
    BuildSettings::Instance->productId = product;
    BadgeManager::badges.clear();
    ASSERT_TRUE(BadgeManager::CheckBadgesAreLoaded()) << product;
    std::set<int> ids;
    for (const Badge& badge : BadgeManager::badges) {
      SCOPED_TRACE(badge.key);
      for (int needed : badge.badgePrerequisites) EXPECT_TRUE(ids.contains(needed)) << needed;
      EXPECT_TRUE(ids.insert(badge.id).second);
      const bool isDecidedByBackend = BadgeManager::IsRunByBackend(badge.typeTag) && badge.valueRequired == 0;
      EXPECT_EQ(ofChallenges.contains(badge.id), isDecidedByBackend);
      EXPECT_TRUE(RuleOf(badge.typeTag)) << badge.typeTag;
      EXPECT_TRUE(categories.contains(badge.category) && traits.contains(badge.trait));
      EXPECT_TRUE(badge.valueRequired >= 1 || isDecidedByBackend);
      EXPECT_TRUE(!badge.canAchieveMultiple || repeatable.contains(badge.typeTag));

      std::string task = ILocalizationManager::GetTranslation(badge.key + "Unachieved");
      std::string number = Culture("en-GB").FormatNumber(badge.valueRequired, "n0");
      EXPECT_FALSE(task.empty());
      for (const char* ending : {"Name", "HowToEarn", "Achieved", "Earned"})
        EXPECT_FALSE(ILocalizationManager::GetTranslation(badge.key + ending).starts_with("[MISSING")) << ending;
      // The descriptions of these badges don't contain a number.
      if (BadgeManager::IsRunByBackend(badge.typeTag) || badge.typeTag == "BACKTOSCHOOL") continue;
      EXPECT_TRUE(badge.valueRequired == 1 || (" " + task).contains(" " + number)) << task;
    }
    for (auto [id, family] : {std::pair(135, "WEEKENDSTREAK"), {140, "WEEKDAYSTREAK"}})
      EXPECT_EQ(BadgeManager::GetBadgesOfType(family).at(0).id, id);
  }
  BadgeManager::badges.clear();
  *BuildSettings::Instance = {};
}
