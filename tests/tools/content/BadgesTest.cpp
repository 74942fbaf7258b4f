#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/TemporaryFolder.h"
#include "tools/content/Badges.h"

TEST(BadgeTableTest, TagCanBeInSeveralBlocksWithDifferentProductsAndPictures) {
  TemporaryFolder folder;
  PackagePart part(folder.path);
  AddBadges(part, LinesOfText("family SUN: stars, dedicated, maths, picture ☀️\n1 one 1\n2 two 2\n"
                              "family SUN: stars, dedicated, english\n3 three 1",
                              "sun.txt"));
  EXPECT_THAT(ReadSource(folder.path / "MathsBadges.json"), testing::HasSubstr(R"("badgePrerequisites":[1])"));
  EXPECT_THAT(ReadSource(folder.path / "EnglishBadges.json"), testing::HasSubstr(R"("badgePrerequisites":[])"));
  auto picture = [&](const char* key) { return part.GetWishes().secondKeys.at({"picture", key}); };
  EXPECT_EQ(picture("one"), picture("two"));
  EXPECT_NE(picture("one"), picture("three"));
}

TEST(BadgeTableTest, DatesApplyToOneBlockAndRareBadgesAreListed) {
  TemporaryFolder folder;
  PackagePart part(folder.path);
  AddBadges(part, LinesOfText("family SUN: challenges, dedicated, maths\n"
                              "dates 2025-07-01 to 2025-09-01, register by 2025-08-18\n1 one 0 rare\n2 two 2\n"
                              "family SUN: challenges, dedicated, english\n3 three 1 rare",
                              "sun.txt"));
  EXPECT_THAT(ReadSource(folder.path / "MathsBadges.json"),
              testing::HasSubstr(R"("startDate":"2025-07-01 00:00:00","registrationEndDate":"2025-08-18 00:00:00",)"
                                 R"("endDate":"2025-09-01 00:00:00")"));
  EXPECT_THAT(ReadSource(folder.path / "EnglishBadges.json"), testing::HasSubstr(R"("endDate":"")"));
  EXPECT_EQ(ReadSource(folder.path / "BadgesRare.txt"), "one\nthree\n");
}

TEST(BadgeTableTest, ErrorsNameTheWrongLine) {
  std::pair<const char*, const char*> cases[] = {
      {"family B: stars, dedicated, maths\n1 other 5", "b.txt:2: the id 1 is already used in a.txt:2"},
      {"2 two 2", "b.txt:1: a \"family\" line must come first"},
      {"family B: stars, dedicated, maths, agin", "b.txt:1: expected"},
      {"family B: stars, dedicated, music", "b.txt:1: there is no product called music"},
      {"family B: stars, dedicated, maths\n2 two 2 rar", "b.txt:2: expected"},
      {"family B: stars, dedicated, maths\ndates 2025-02-30 to 2025-03-10", "b.txt:2: expected a date"},
      {"family B: stars, dedicated, maths\ndates 02-29 to 03-10", "b.txt:2: expected a date"},
      {"family B: stars, dedicated, maths\ndates 2025-02-01", "b.txt:2: expected"},
      {"family B: stars, dedicated, maths\ndates 2025-03-10 to 2025-03-01", "b.txt:2: the end must be"},
      {"family B: stars, dedicated, maths\n2 two 2\ndates 2025-02-01 to 2025-03-01", "b.txt:3: a \"dates\" line must"},
      {"family B: stars, dedicated, maths\n2 two", "b.txt:2: expected"}};
  TemporaryFolder folder;
  for (auto [second, problem] : cases) {
    SourceLines lines = LinesOfText("family A: stars, dedicated, maths\n1 one 1", "a.txt");
    std::ranges::move(LinesOfText(second, "b.txt"), std::back_inserter(lines));
    PackagePart part(folder.path);
    EXPECT_THAT([&] { AddBadges(part, lines); }, testing::ThrowsMessage<ContentError>(testing::HasSubstr(problem)));
  }
}
