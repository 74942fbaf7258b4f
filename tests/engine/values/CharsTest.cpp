#include <gmock/gmock.h>

#include "engine/values/Chars.h"

using testing::ElementsAre;

TEST(Chars, CountsCharactersNotBytes) {
  const std::string text = "né🐱ẞ!";
  EXPECT_EQ(Chars::Length(text), 5);
  EXPECT_EQ(Chars::At(text, 2), U'🐱');
  EXPECT_EQ(Chars::Part(text, 1, 2), "é🐱");
  EXPECT_EQ(Chars::Insert(text, 2, "x"), "néx🐱ẞ!");
  EXPECT_EQ(Chars::Remove(text, 1, 3), "n!");
  EXPECT_EQ(Chars::Find(text, "!"), 4);
  EXPECT_EQ(Chars::Find("éaéa", "é", 1), 2);
  EXPECT_EQ(Chars::FindLast("éaéa", "a"), 3);
  EXPECT_EQ(Chars::FromCodePoints(Chars::ToCodePoints(text)), text);
  EXPECT_EQ(Chars::ToCodePoints("a\xFF\xC3"), U"a\uFFFD\uFFFD");
}

TEST(Chars, PositionsOutsideATextAreEmpty) {
  EXPECT_EQ(Chars::At("é", 1), std::nullopt);
  EXPECT_EQ(Chars::At("é", -1), std::nullopt);
  EXPECT_EQ(Chars::Part("été", -1, 2), "é");
  EXPECT_EQ(Chars::Part("été", 2, 9), "é");
  EXPECT_EQ(Chars::Part("été", 3), "");
  EXPECT_EQ(Chars::Part("été", 1, -1), "");
  EXPECT_EQ(Chars::Insert("é", 9, "x"), "éx");
  EXPECT_EQ(Chars::Insert("é", -9, "x"), "xé");
  EXPECT_EQ(Chars::Remove("été", 5, 2), "été");
  EXPECT_EQ(Chars::Find("été", "é", 3), std::nullopt);
}

TEST(Chars, SplitsTrimsAndReplaces) {
  EXPECT_EQ(Chars::Trim(" \t\u00A0é b\u3000\n"), "é b");
  EXPECT_EQ(Chars::Trim(" \n"), "");
  EXPECT_TRUE(Chars::IsBlank("") && Chars::IsBlank("\u2003 ") && !Chars::IsBlank(" x"));
  EXPECT_THAT(Chars::Split("a--b--", "--"), ElementsAre("a", "b", ""));
  EXPECT_THAT(Chars::Split("ab", ""), ElementsAre("ab"));
  EXPECT_EQ(Chars::Join({"a", "b", "c"}, ", "), "a, b, c");
  EXPECT_EQ(Chars::ReplaceAll("%s and %s", "%s", "%s%s"), "%s%s and %s%s");
}
