#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tools/content/LineReader.h"

TEST(LineReaderTest, KeepsLineNumbersAndDistinguishesPicturesFromComments) {
  SourceLines lines = LinesOfText("\xEF\xBB\xBF# A comment\r\n#\n\n#cat A cat. \r\n\thint: Look.\n  # too", "pets.txt");
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_THAT(lines[0], testing::FieldsAre("pets.txt", 4, "#cat A cat.", /*indented=*/false));
  EXPECT_THAT(lines[1], testing::FieldsAre("pets.txt", 5, "hint: Look.", /*indented=*/true));
}

TEST(LineReaderTest, ReportsAllWrongLinesAtOnce) {
  auto read = [] { ReadNamedLines(LinesOfText("cat = 1\ndog\n\ncat = 2", "pets.txt")); };
  EXPECT_THAT(read, testing::ThrowsMessage<ContentError>("pets.txt:2: expected \"name = text\"\n"
                                                         "pets.txt:4: \"cat\" is already defined in pets.txt:1"));
}

TEST(LineReaderTest, AnyExceptionIsReportedWithItsLine) {
  auto fail = [] { ReadLines(LinesOfText("\nx", "a.txt"), [](auto&) { throw std::out_of_range("too far"); }); };
  EXPECT_THAT(fail, testing::ThrowsMessage<ContentError>("a.txt:2: too far"));
}

TEST(LineReaderTest, OnlyBarsBetweenSpacesSeparateFields) {
  std::pair<const char*, std::vector<std::string>> cases[] = {
      {"Plot it. | (4,2) | | AXIS | 3|points", {"Plot it.", "(4,2)", "", "AXIS", "3|points"}},
      {"One.| Two. |3 || 4", {"One.| Two. |3 || 4"}},
      {"| a |", {"", "a", ""}}};
  for (auto& [line, fields] : cases) EXPECT_EQ(SplitFields(line), fields) << line;
}
