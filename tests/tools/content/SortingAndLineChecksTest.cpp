#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tools/content/checks/RowCheck.h"
#include "tools/content/questions/Samples.h"

// The shipped samples already show which rows are accepted.
TEST(SortingAndLineChecksTest, RowsThatCannotBePlayedAsIntendedAreRejected) {
  const struct {
    std::string product, row, problem;
  } cases[] = {{"maths", "nladd: Fill. | 3, 7 | 10", "no spaces"},
               {"maths", "nltap: Tap. | 3,12 | 10", "not on the line"},
               {"maths", "nlconsecutive: Find. | 5 | 6,9", "6 is not a wrong number"},
               {"maths", "nlsectioning: Join. | | 30", "10 or 20"},
               {"maths", "sliding: Slide. | 0 | 6", "begin with the scale"},
               {"maths", "sliding: #THIRDS Slide. | 0 | 6", "0 4 8 12"},
               {"maths", "sliding: #0TO10 Slide. | 6|#bee | 6", "starts on the answer"},
               {"maths", "npop: Pop. | 2|4 | 1", "four to eight"},
               {"maths", "npop: Pop. | 2|4 | 1|4", "both right and wrong"},
               {"spelling", "wpop: said | sed", "two wrong words"},
               {"maths", "sorting: Sort. | Even|2,4,6 | Odd|1,3", "same number"},
               {"maths", "sorting: Sort. | Even{{mauve}}|2 | Odd|1", "mauve"},
               {"spelling", "sorting: tree | ee|tree | ea|leaf", "both boxes in a"},
               {"maths", "sortingcounter: Share. | 7 | = | A|B", "odd number"},
               {"spelling", "svac: don't", "plain letters"},
               {"english", "sectioning: Build. | a|b|c|d|e | NL", "two to four with NL"},
               {"maths", "shapesnap: Match. | #cat | #cat", "different"}};
  for (const auto& [product, row, problem] : cases) {
    const auto samples = ReadSamples(LinesOfText("product: " + product + "\nstyle " + row, "s.txt"));
    const auto& [productOfRow, rows] = *samples.begin();
    EXPECT_THAT(RowProblem({rows.at(0), productOfRow}), testing::HasSubstr(problem)) << row;
  }
}
