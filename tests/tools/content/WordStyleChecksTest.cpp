#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/values/Chars.h"
#include "tools/content/checks/RowCheck.h"
#include "tools/content/questions/Samples.h"

// A row is "style: question | a | b". In `a`, {{ }} marks what the child has to fill in.
TEST(WordStyleChecksTest, RowsThatCannotBePlayedAsIntendedAreRejected) {
  const std::pair<std::string, const char*> english[] = {
      // Words to drag into gaps; `b` has extra words that don't fit.
      {"insert: Fill. | We were late.", "a needs a gap between {{ and }}"},
      {"insert: Fill. | We {{were}} late.", "there is nothing to choose between"},
      {"insertwe: Fill. | We {{were}} late. | was|were", "\"were\" appears twice"},
      {"insertreplace: Fix. | She {{went}} home.", "write the word and what replaces it, as in {{goed|went}}"},

      // Marks to drag into a text. A slash shows on which side a mark has no space.
      {"cursor: Mark. | Yes/no{{/.}}", "slashes are only allowed inside braces"},
      {"cursor: Mark. | Stop{{/!}}{{/\"}}", "only one pair of braces can be at the very end"},
      {"cursor: Mark. | Stop{{/}}", "a pair of braces must hold one piece"},
      {"cursor: Mark. | {{\"/}}Stop{{/,}}{{/\"}} said Ann", "a slash is missing"},

      // Text to type
      {"cursortype: Type. | a {{big}} dog", "put the space after a missing word inside its braces"},
      {"cursortype: Type. | Sam{{’}}s dog", "the keyboard only has"},
      {"inserttype: Type. | A {{café}}.", "the keyboard only has"},
      {"dictation: Type. | It ran. | It ran", "write the sentence in a, and other accepted forms after a bar"},
      {"insertnl: Break. | Hello. {{x}}", "a line would be empty"},  // {{x}} is where a new line begins

      // Gaps with choices
      {"pwsent: Choose. | [1/2] is {{half|all}}.", "fractions are only allowed inside gaps"},
      {"pwsent: Choose. | and/or {{a|b}}", "slashes are only allowed in fractions"},

      {"jigsaw: Make. | #farm | 4", "b must be 2 for four pieces or 3 for nine"}};
  const std::pair<std::string, const char*> spelling[] = {
      {"prefix: happy | un|dis|re|mis|in", "give two to four affixes"},
      {"typete: bored", "it sounds like another word, so it needs a sentence"},
      {"anapw: Fish", "the word must have 3 to 12 lower-case letters"},
      // Syllables; a comma separates different ways to split the word.
      {"syl: Butter | but|ter", "the syllables must join up to give the word, with the same capitals"},
      {"syl: butter | but|ter,butter", "a split needs at least two syllables"}};
  auto problemOf = [](const std::string& name, CurriculumProduct product, const std::string& line) {
    auto samples = ReadSamples(LinesOfText("product: " + name + "\nstyle " + line, "s.txt"));
    return RowProblem({samples[product].at(0), product});
  };
  for (const auto& [line, problem] : english)
    EXPECT_THAT(problemOf("english", CurriculumProduct::English, line), testing::HasSubstr(problem)) << line;
  for (const auto& [line, problem] : spelling)
    EXPECT_THAT(problemOf("spelling", CurriculumProduct::Spelling, line), testing::HasSubstr(problem)) << line;
}

// Each "é" has two bytes, but the child only sees one letter.
TEST(WordStyleChecksTest, LengthsAreLimitedInLetters) {
  const auto letters = [](int count) { return Chars::ReplaceAll(std::string(size_t(count), 'e'), "e", "é"); };
  const struct {
    std::string row;
    bool fits;
  } rows[] = {{"insertnl: Break. | " + letters(230) + " {{x}} Bye.", true},
              {"insertnl: Break. | " + letters(240) + " {{x}} Bye.", false},
              {"insert: Fill. | {{" + letters(30) + "}} {{b}}", true},
              {"insert: Fill. | {{" + letters(31) + "}} {{b}}", false},
              {"pwsent: Choose. | {{" + letters(58) + "|b}}", true},
              {"pwsent: Choose. | {{" + letters(59) + "|b}}", false},
              {"highlight: Which? | " + letters(190) + " {{b}}", true},
              {"highlight: Which? | " + letters(200) + " {{b}}", false},
              {"tf: " + letters(150) + " | true", true},
              {"tf: " + letters(151) + " | true", false}};
  for (const auto& [row, fits] : rows) {
    const auto samples = ReadSamples(LinesOfText("product: english\nstyle " + row, "s.txt"));
    const CheckedRow checked{samples.at(CurriculumProduct::English).at(0), CurriculumProduct::English};
    EXPECT_EQ(RowProblem(checked).empty(), fits) << row << ": " << RowProblem(checked);
  }
}
