#include <gtest/gtest.h>

#include <set>

#include "badges/BadgeManager.h"
#include "badges/BadgeRules.h"
#include "core/BuildSettings.h"
#include "localisation/ILocalizationManager.h"
#include "support/EnglishTexts.h"

static void CheckRules(const Badge& badge) {
  static const std::set<std::string> categories = {"stars",    "streak",     "myJourney", "learningZone",
                                                   "games",    "myTravels",  "myRobot",   "myPanda",
                                                   "myWizard", "challenges", "quests"};
  static const std::set<std::string> traits = {"accurate",  "adventurous", "confident",  "creative",
                                               "dedicated", "friendly",    "inquisitive"};
  static const std::set<std::string> repeatableFamilies = {"STREAK", "CLEARTRICKYQUESTIONS", "BAKERYBLASTLEVEL",
                                                           "MATHSEXPLOSIONLEVEL", "MONKEYMANIALEVEL"};
  static const std::set<int> challengeIds = {258, 261, 266, 275, 278};  // as the code and the backend know them

  const bool isDecidedByBackend = BadgeManager::IsRunByBackend(badge.typeTag) && badge.valueRequired == 0;
  EXPECT_EQ(challengeIds.contains(badge.id), isDecidedByBackend);
  EXPECT_TRUE(RuleOf(badge.typeTag)) << badge.typeTag;
  EXPECT_TRUE(categories.contains(badge.category) && traits.contains(badge.trait));
  EXPECT_TRUE(badge.valueRequired >= 1 || isDecidedByBackend);
  EXPECT_TRUE(!badge.canAchieveMultiple || repeatableFamilies.contains(badge.typeTag));
}

static void CheckTexts(const Badge& badge) {
  for (const char* ending : {"Name", "HowToEarn", "Achieved", "Earned"})
    EXPECT_FALSE(ILocalizationManager::GetTranslation(badge.key + ending).starts_with("[MISSING")) << ending;
  const std::string task = ILocalizationManager::GetTranslation(badge.key + "Unachieved");
  EXPECT_FALSE(task.empty());

  const bool hasNumberInTask = !BadgeManager::IsRunByBackend(badge.typeTag) && badge.typeTag != "BACKTOSCHOOL";
  if (!hasNumberInTask) return;
  const std::string number = Culture("en-GB").FormatNumber(badge.valueRequired, "n0");
  EXPECT_TRUE(badge.valueRequired == 1 || (" " + task).contains(" " + number)) << task;
}

// Checks the shipped catalogues, because a mistake there would only show up in a child's saved state.
TEST(BadgeCatalogues, AreValidAndMatchTheirTexts) {
  UseEnglishTexts();
  for (const int product : {Constants::MATHS, Constants::ENGLISH, Constants::TABLES, Constants::SPELL}) {
    BuildSettings::Instance->productId = product;
    BadgeManager::badges.clear();
    ASSERT_TRUE(BadgeManager::CheckBadgesAreLoaded()) << product;

    std::set<int> earlierIds;
    for (const Badge& badge : BadgeManager::badges) {
      SCOPED_TRACE(badge.key);
      for (const int id : badge.badgePrerequisites) EXPECT_TRUE(earlierIds.contains(id)) << id;
      const bool isNewId = earlierIds.insert(badge.id).second;
      EXPECT_TRUE(isNewId);
      CheckRules(badge);
      CheckTexts(badge);
    }
    // These two count days instead of weeks, and the code recognises them by their IDs.
    EXPECT_EQ(BadgeManager::GetBadgesOfType("WEEKENDSTREAK").at(0).id, BadgeManager::firstWeekendStreakBadgeId);
    EXPECT_EQ(BadgeManager::GetBadgesOfType("WEEKDAYSTREAK").at(0).id, BadgeManager::firstWeekdayStreakBadgeId);
  }
  BadgeManager::badges.clear();
  *BuildSettings::Instance = {};
}
