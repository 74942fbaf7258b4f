#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/TemporaryFolder.h"
#include "tools/content/Badges.h"

// A family's lines are "ID KEY NUMBER", where NUMBER is what a child needs to earn the badge. Each badge also requires
// the one above it.
class BadgeTableTest : public testing::Test {
 protected:
  TemporaryFolder folder;
  PackagePart part{folder.path};

  void Add(const char* text) { AddBadges(part, LinesOfText(text, "sun.txt")); }
  std::string Catalogue(const char* name) const { return ReadSource(folder.path / name); }
};

TEST_F(BadgeTableTest, FamilyCanHaveOtherBadgesAndAnotherPictureInEachProduct) {
  Add("family SUN: stars, dedicated, maths, picture ☀️\n"
      "1 one 1\n"
      "2 two 2\n"
      "family SUN: stars, dedicated, english\n"
      "3 three 1");
  EXPECT_THAT(Catalogue("MathsBadges.json"), testing::HasSubstr(R"("badgePrerequisites":[1])"));
  EXPECT_THAT(Catalogue("EnglishBadges.json"), testing::HasSubstr(R"("badgePrerequisites":[])"))
      << "the first badge in English requires none from maths";

  auto pictureOf = [&](const char* badge) { return part.GetWishes().secondKeys.at({"picture", badge}); };
  EXPECT_EQ(pictureOf("one"), pictureOf("two"));
  EXPECT_NE(pictureOf("one"), pictureOf("three"));
}

constexpr char familiesWithRareBadges[] =
    "family SUN: challenges, dedicated, maths\n"
    "dates 2025-07-01 to 2025-09-01, register by 2025-08-18\n"
    "1 one 0 rare\n"
    "2 two 2\n"
    "family SUN: challenges, dedicated, english\n"
    "3 three 1 rare";

TEST_F(BadgeTableTest, DatesOnlyApplyToTheFamilyLineAboveThem) {
  Add(familiesWithRareBadges);
  EXPECT_THAT(Catalogue("MathsBadges.json"),
              testing::HasSubstr(R"("startDate":"2025-07-01 00:00:00","registrationEndDate":"2025-08-18 00:00:00",)"
                                 R"("endDate":"2025-09-01 00:00:00")"));
  EXPECT_THAT(Catalogue("EnglishBadges.json"), testing::HasSubstr(R"("endDate":"")"));
}

TEST_F(BadgeTableTest, RareBadgesOfAllProductsAreListed) {
  Add(familiesWithRareBadges);
  EXPECT_EQ(Catalogue("BadgesRare.txt"), "one\nthree\n");
}

TEST_F(BadgeTableTest, ErrorsNameTheWrongLine) {
  std::pair<const char*, const char*> cases[] = {
      {"family B: stars, dedicated, maths\n1 other 5", "b.txt:2: the id 1 is already used in a.txt:2"},
      {"2 two 2", "b.txt:1: a \"family\" line must come first"},
      {"family B: stars, dedicated, maths, agin", "b.txt:1: expected \"in any order\", \"again\" or \"picture EMOJI\""},
      {"family B: stars, dedicated, music", "b.txt:1: there is no product called \"music\""},
      {"family B: stars, dedicated, maths\n2 two 2 rar",
       "b.txt:2: expected \"ID KEY NUMBER\" or \"ID KEY NUMBER rare\""},
      {"family B: stars, dedicated, maths\ndates 2025-02-30 to 2025-03-10", "b.txt:2: expected a date"},
      // Dates without a year are for every year, but not every year has a 29 February.
      {"family B: stars, dedicated, maths\ndates 02-29 to 03-10", "b.txt:2: expected a date"},
      {"family B: stars, dedicated, maths\ndates 2025-02-01",
       "b.txt:2: expected \"dates START to END, register by DAY\""},
      {"family B: stars, dedicated, maths\ndates 2025-03-10 to 2025-03-01",
       "b.txt:2: the end must be the latest of the dates"},
      {"family B: stars, dedicated, maths\ndates 07-01 to 2025-09-01", "b.txt:2: write the year in all"},
      {"family B: stars, dedicated, maths\n2 two 2\ndates 2025-02-01 to 2025-03-01",
       "b.txt:3: a \"dates\" line must come right below a \"family\" line"},
      {"family B: stars, dedicated, maths\n2 two", "b.txt:2: expected \"ID KEY NUMBER\""}};
  for (auto [second, problem] : cases) {
    SourceLines lines = LinesOfText("family A: stars, dedicated, maths\n1 one 1", "a.txt");
    std::ranges::move(LinesOfText(second, "b.txt"), std::back_inserter(lines));
    PackagePart newPart(folder.path);
    EXPECT_THAT([&] { AddBadges(newPart, lines); }, testing::ThrowsMessage<ContentError>(testing::HasSubstr(problem)));
  }
}
