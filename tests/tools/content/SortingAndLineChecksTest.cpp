#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tools/content/checks/RowCheck.h"
#include "tools/content/questions/Samples.h"

// The shipped samples already show which rows are accepted. A row is "style: question | a | b | c".
TEST(SortingAndLineChecksTest, RowsThatCannotBePlayedAsIntendedAreRejected) {
  const struct {
    std::string product, row, problem;
  } cases[] = {
      // Number lines: `a` has the numbers to find, and `b` is the end of the line.
      {"maths", "nladd: Fill. | 3, 7 | 10", "write the numbers with commas and no spaces"},
      {"maths", "nltap: Tap. | 3,12 | 10", "a number is not on the line 0 to 10"},
      {"maths", "nlsectioning: Join. | | 30", "b must be the end of the line, 10 or 20"},
      // The numbers before and after `a`, with two wrong ones in `b`
      {"maths", "nlconsecutive: Find. | 5 | 6,9", "6 is not a wrong number"},

      // A handle on a scale: the scale's name is the question's first word, `a` is the start and `b` the answer.
      {"maths", "sliding: Slide. | 0 | 6", "begin with the scale: #BASIC, #THIRDS"},
      {"maths", "sliding: #THIRDS Slide. | 0 | 6", "the start and the right position must be among 0 4 8 12"},
      {"maths", "sliding: #0TO10 Slide. | 6|#bee | 6", "the handle starts on the answer"},

      // Falling tiles to pop: the right ones, and the wrong ones. In spelling, the question is the right one.
      {"maths", "npop: Pop. | 2|4 | 1", "give four to eight tiles in all"},
      {"maths", "npop: Pop. | 2|4 | 1|4", "4 is both right and wrong"},
      {"spelling", "wpop: said | sed", "give at least two wrong words"},

      // Two boxes: "Label|values". In spelling, `b` would replace the prompt.
      {"maths", "sorting: Sort. | Even|2,4,6 | Odd|1,3", "give each box the same number of values"},
      {"maths", "sorting: Sort. | Even{{mauve}}|2 | Odd|1", "there is no colour called mauve"},
      {"spelling", "sorting: tree | ee|tree | ea|leaf", "put both boxes in a"},
      // Seven counters to share, so that "=" is true between the boxes
      {"maths", "sortingcounter: Share. | 7 | = | A|B", "an odd number of counters cannot be shared equally"},
      // A word whose letters are sorted into vowels and consonants
      {"spelling", "svac: don't", "the word must have 2 to 14 plain letters"},

      // Pieces of a text to put in order; with NL, each is on its own line.
      {"english", "sectioning: Build. | a|b|c|d|e | NL", "give two to eight sections, or two to four with NL"},
      // Pictures to drag onto their shadows
      {"maths", "shapesnap: Match. | #cat | #cat", "give two to four different pictures"},
  };
  for (const auto& [product, row, problem] : cases) {
    const auto samples = ReadSamples(LinesOfText("product: " + product + "\nstyle " + row, "s.txt"));
    const auto& [productOfRow, rows] = *samples.begin();
    EXPECT_THAT(RowProblem({rows.at(0), productOfRow}), testing::HasSubstr(problem)) << row;
  }
}
