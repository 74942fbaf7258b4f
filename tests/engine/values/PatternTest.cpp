#include <gmock/gmock.h>

#include "CollectedLog.h"
#include "engine/values/Pattern.h"

using testing::ElementsAre;

TEST(Pattern, ReplacesWithGroups) {
  struct Case {
    const char *what, *expression, *text, *replacement, *result;
  };
  for (auto [what, expression, text, replacement, result] : {
           Case{"every match", R"((\d+) *\/ *(\d+))", "1/2 and 3 / 4", R"(\(\cfrac {$1}{$2}\))",
                R"(\(\cfrac {1}{2}\) and \(\cfrac {3}{4}\))"},
           {"braces that aren't a count", R"({{(.*?)\/(.*?)}})", "{{1/2}}", "$1:$2", "1:2"},
           {"a group that didn't match is empty", "(a)|(b)", "ab", "[$2]", "[][b]"},
           {"without such a group, $5 is a price", "pay", "pay now", "$5, $12 or $", "$5, $12 or $ now"},
           {"groups with names, and names without a group", "(?<word>b+)", "abba", "${word}${1}${no}$0${",
            "abbbb${no}bb${a"},
           {"an open brace is just text", "(a)", "ab", "${12", "${12b"},
           {"a dot isn't a line feed", ".*\\|", "a|b|c\nd|e", "", "c\ne"},
           {"empty matches are between letters", "x*", "aé", "-", "-a-é-"},
           {"$ is also before a last line feed", "é$", "é\né\n", "e", "é\ne\n"},
           {"zeros at the end", "(\\.[1-9]*)0*$", "1.500", "$1", "1.5"},
       }) {
    EXPECT_EQ(Pattern(expression).Replace(text, replacement), result) << what;
  }
}

TEST(Pattern, KnowsTheLettersOfAllLanguages) {
  EXPECT_FALSE(Pattern("\\bcaf\\b").IsFoundIn("café")) << "é belongs to the word";
  EXPECT_TRUE(Pattern("É", Pattern::IgnoreCase).IsFoundIn("é"));
}

TEST(Pattern, DollarCanExcludeALastLineFeed) {
  EXPECT_TRUE(Pattern("a$").IsFoundIn("a\n"));
  EXPECT_FALSE(Pattern("a$", Pattern::DollarAtEndOnly).IsFoundIn("a\n"));
}

TEST(Pattern, PlacesAreCountedInCharactersNotBytes) {
  auto matches = Pattern("(🐱)?(\\w)").FindAll("é 🐱ü");
  ASSERT_EQ(matches.size(), 2u);
  EXPECT_EQ(matches[1].text, "🐱ü");
  EXPECT_EQ(matches[1].place, 2);
  EXPECT_EQ(matches[1].length, 2);
  EXPECT_EQ(matches[1].groups[2].place, 3);
  EXPECT_EQ(Pattern("é").Find("éaé", /*from=*/1)->place, 2);
  EXPECT_FALSE(Pattern("é").Find("éaé", /*from=*/3));
}

TEST(Pattern, GroupWithoutAMatchIsEmpty) {
  const Pattern::Match match = Pattern("(🐱)?(\\w)").Find("é").value();
  EXPECT_EQ(match[2], "é");
  EXPECT_EQ(match[1], "") << "there's no cat";
  EXPECT_EQ(match.groups[1].place, -1);
  EXPECT_EQ(match[9], "") << "there's no such group";
}

TEST(Pattern, ReplacesWithAFunctionSplitsAndEscapes) {
  EXPECT_EQ(Pattern("\\d").Replace("a1b2", [](auto& match) { return match.text + "$0"; }), "a1$0b2$0");
  EXPECT_THAT(Pattern(" *, *").Split("a , b,c"), ElementsAre("a", "b", "c"));
  const std::string odd = "a.b*(c)[d]{2}|^$?+\\#é";
  EXPECT_EQ(Pattern(Pattern::Escape(odd)).Replace("x" + odd, ""), "x");
}

TEST(Pattern, EndlessAndInvalidPatternsMatchNothing) {
  EXPECT_FALSE(Pattern("(a+)+$").IsFoundIn(std::string(60, 'a') + "b"));
  CollectedLog log;
  EXPECT_EQ(Pattern("(x").Replace("(x", "y"), "(x");
  EXPECT_EQ(log.warnings.size(), 1u);
}

TEST(Pattern, TextThatIsNotUtf8CanStillBeSearched) {
  const std::string text = std::string("a\xFF") + "b";
  EXPECT_TRUE(Pattern("b").IsFoundIn(text));
}
