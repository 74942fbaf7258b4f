#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tools/content/checks/RowCheck.h"
#include "tools/content/questions/Samples.h"

TEST(WordStyleChecksTest, RowsThatCannotBePlayedAsIntendedAreRejected) {
  const std::pair<std::string, const char*> english[] = {
      {"insert: Fill. | We were late.", "needs a gap"},
      {"insert: Fill. | We {{were}} late.", "nothing to choose"},
      {"insertwe: Fill. | We {{were}} late. | was|were", "twice"},
      {"insertreplace: Fix. | She {{went}} home.", "what replaces it"},
      {"cursor: Mark. | Yes/no{{/.}}", "only allowed inside braces"},
      {"cursor: Mark. | Stop{{/!}}{{/\"}}", "at the very end"},
      {"cursor: Mark. | Stop{{/}}", "one piece"},
      {"cursor: Mark. | {{\"/}}Stop{{/,}}{{/\"}} said Ann", "a slash is missing"},
      {"cursortype: Type. | a {{big}} dog", "inside its braces"},
      {"cursortype: Type. | Sam{{’}}s dog", "the keyboard only has"},
      {"inserttype: Type. | A {{café}}.", "the keyboard only has"},
      {"dictation: Type. | It ran. | It ran", "after a bar"},
      {"insertnl: Break. | Hello. {{x}}", "would be empty"},
      {"pwsent: Choose. | [1/2] is {{half|all}}.", "only allowed inside gaps"},
      {"pwsent: Choose. | and/or {{a|b}}", "only allowed in fractions"},
      {"jigsaw: Make. | #farm | 4", "b must be 2"}};
  const std::pair<std::string, const char*> spelling[] = {{"prefix: happy | un|dis|re|mis|in", "two to four"},
                                                          {"anapw: Fish", "lower-case letters"},
                                                          {"syl: Butter | but|ter", "the same capitals"},
                                                          {"syl: butter | but|ter,butter", "two syllables"}};
  auto problemOf = [](const std::string& name, CurriculumProduct product, const std::string& line) {
    auto samples = ReadSamples(LinesOfText("product: " + name + "\nstyle " + line, "s.txt"));
    return RowProblem({samples[product].at(0), product});
  };
  for (const auto& [line, problem] : english)
    EXPECT_THAT(problemOf("english", CurriculumProduct::English, line), testing::HasSubstr(problem)) << line;
  for (const auto& [line, problem] : spelling)
    EXPECT_THAT(problemOf("spelling", CurriculumProduct::Spelling, line), testing::HasSubstr(problem)) << line;
}
