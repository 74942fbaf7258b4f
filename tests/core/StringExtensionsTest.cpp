#include <gtest/gtest.h>

#include "core/content/Dictionaries.h"
#include "core/helpers/StringExtensions.h"
#include "core/helpers/ValueExtensions.h"
#include "engine/objects/Stage.h"

TEST(StringExtensions, NumbersAreParsedOrReplacedByADefault) {
  struct Case {
    const char* text;
    int whole;
    float number;
    const char* decimal;
  };
  // -1 means that the text can't be read as such a number. A comma is a decimal point.
  const Case cases[] = {{" 12 ", 12, 12, "12"},     {"-3", -3, -3, "-3"},
                        {"7,50", -1, 7.5f, "7.50"}, {"1,000", -1, 1, "1.000"},
                        {"1,000.5", -1, -1, "-1"},  {"", -1, -1, "-1"},
                        {"six", -1, -1, "-1"},      {"3000000000", -1, 3e9f, "3000000000"}};
  for (const Case& example : cases) {
    EXPECT_EQ(ParseInt(example.text, -1), example.whole) << example.text;
    EXPECT_EQ(ParseFloat(example.text, -1), example.number) << example.text;
    EXPECT_EQ(ParseDecimal(example.text, -1).ToString(), example.decimal) << example.text;
  }
  EXPECT_EQ(ParseLong("3000000000"), 3000000000);
}

TEST(StringExtensions, OnlyWholeWordsAreReplaced) {
  struct Case {
    const char *text, *match, *result;  // null result: `match` doesn't occur on its own
  };
  const Case cases[] = {{"summary of the sum.", "sum", "summary of the SUM."},
                        {"sum it", "sum", "SUM it"},
                        {"a sum", "sum", "a SUM"},
                        {"sums", "sum", nullptr},
                        {"ésum sumé", "sum", nullptr},
                        {"a a a b", "a a b", "a SUM"},
                        {"na na na", "na na", "SUM na"}};
  for (const Case& example : cases) {
    EXPECT_EQ(ContainsIsolatedTerm(example.text, example.match), example.result != nullptr) << example.text;
    EXPECT_EQ(ReplaceOnceIfIsolated(example.text, example.match, "SUM"),
              example.result ? example.result : example.text);
  }
}

TEST(StringExtensions, PatternsAreReplaced) {
  EXPECT_EQ(RegReplace("été et éte", "\\bét", "X"), "Xé et Xe");  // "é" is a letter, not a word boundary
  EXPECT_EQ(RegReplace("<b>one</b> <i>two</i>", "<.*?>(.*?)</.*?>", "$1"), "one two");
  EXPECT_EQ(RegReplace("It costs X", "X", "$5"), "It costs $5") << "the pattern has no fifth group, so this is a price";
  EXPECT_EQ(RegReplace("end \n", " $", "|"), "end|\n") << "$ is also the end before a last line feed";
}

TEST(StringExtensions, ReplaceOnceReplacesPlainTextNotPatterns) {
  EXPECT_EQ(ReplaceOnce("a.a.", ".", "$1"), "a$1a.");
  EXPECT_EQ(ReplaceOnce("abc", "x", "y"), "abc");
}

TEST(StringExtensions, FirstLetterCanHaveAnAccent) {
  EXPECT_EQ(FirstToUpper("élan vital"), "Élan vital");
  EXPECT_EQ(FirstToUpper(""), "");
}

TEST(StringExtensions, FractionOfARepetitionCountsAsAWholeOne) {
  EXPECT_EQ(Times("ab", 2.5f), "ababab");
  EXPECT_EQ(Times("ab", 0), "");
}

TEST(StringExtensions, BadWordsAreFoundAsWholeWordsAndForbiddenOnesAnywhere) {
  auto dictionaries = SceneObject::Create("Words", &Stage::Scene())->Add<Dictionaries>();
  dictionaries->badWords.Add("BUM");
  dictionaries->badWords.Add("GIT");
  dictionaries->badWords.Add("GIT.");  // isn't a pattern, so the full stop doesn't match the x in "gitx"
  dictionaries->forbiddenWords.Add("IDIOT");
  struct Case {
    const char* text;
    bool isBad;
  };
  const Case cases[] = {{"You bum!", true}, {"8um", true}, {"Album bumps", false}, {"xx1D10Txx", true}, {"gitx", false},
                        {"   ", false},     {"", false},   {"Mia", false}};
  for (auto [text, isBad] : cases) EXPECT_EQ(ContainsBadWord(text, dictionaries), isBad) << text;
  EXPECT_FALSE(ContainsBadWord("bum", nullptr));

  EXPECT_TRUE(ContainsBadWord("617", dictionaries)) << "as a name";
  EXPECT_FALSE(ReportContainsBadWord("It's 1,617 kg.", dictionaries));
  EXPECT_TRUE(ReportContainsBadWord("You 8um!", dictionaries));
  Stage::Clear();
}

TEST(ValueExtensions, HalvesAreRoundedToTheEvenNumber) {
  EXPECT_EQ(ToPercent(0.125f), 12);
  EXPECT_EQ(ToPercent(0.375f), 38);
  EXPECT_EQ(Round({-2.5f, 1.5f}), Vec2(-2, 2));
}

TEST(ValueExtensions, NumbersOutsideARangeBecomeItsLimit) {
  EXPECT_EQ(ToRange(1.5f, 0, 1), 1);
  EXPECT_EQ(ToRange(5, 8, 3), 3) << "if the limits are swapped, the second one wins";
  EXPECT_EQ(ToRange(Decimal(-1), 0, 3), Decimal(0));
}

TEST(ValueExtensions, DecimalsAreStoredWithAllTheirDigits) {
  EXPECT_EQ(ToCultureInvariantString(Decimal::Parse("7.50")), "7.50");
  EXPECT_EQ(ToCultureInvariantString({}), "0");
}

TEST(ValueExtensions, RangeOfDatesIncludesItsEndButNotItsStart) {
  DateTime start = MakeDateTime(2025, 1, 1);
  DateTime end = MakeDateTime(2025, 2, 1);
  EXPECT_FALSE(IsBetweenTwoDates(start, start, end));
  EXPECT_TRUE(IsBetweenTwoDates(end, start, end));
}

TEST(ValueExtensions, PointOnTheCircleIsNotWithinRange) { EXPECT_FALSE(PointWithinRange({0, 0}, {3, 4}, 5)); }

TEST(StringExtensions, DateIsReadInTheGivenFormat) {
  EXPECT_EQ(ParseDateTimeExact("May 2019", "MMMM yyyy"), MakeDateTime(2019, 5, 1));
}

TEST(StringExtensions, DateCanBeATimestampWithAFractionAndAZone) {
  EXPECT_EQ(ParseDateTimeExact(" 2026-03-01T10:20:30.000Z ", "yyyy-MM-dd HH:mm:ss"),
            MakeDateTime(2026, 3, 1, 10, 20, 30));
}
