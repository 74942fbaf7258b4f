#include <gtest/gtest.h>

#include "tools/content/checks/RowCheck.h"

// There's no test for good rows, because the builder already checks the samples.
TEST(HandsOnChecksTest, RowsThatAChildCouldNotAnswerAreRejected) {
  struct Case {
    std::string code, a, b, c, d, problem;
  };
  const Case cases[] = {
      {"clock", "12|0", "11|58", "", "", "at least 5 minutes"},
      {"clock", "3:30", "3|0", "", "", "hours|minutes"},
      {"clockadd", "3, 13", "3|0", "", "", "from 1 to 12"},
      {"dd", "5", "5|#DDAPPLE", "", "", "fewer than there are"},
      {"ddmc", "4", "6", "7|6", "3", "not enough fruit"},
      {"dm", "2", "7", "3|4", "", "shared equally"},
      {"dm", "2", "6", "3|3", "", "the same"},
      {"ddpv", "0", "", "", "", "1 to 1000"},
      {"hiddencounter", "3", "10", "", "", "at most 6"},
      {"partwhole", "5", "split", "", "", "left part first"},
      {"tenframe", "10", "", "", "", "from the start"},
      {"tenframebuild", "7", "6", "", "", "2 to 5"},
      {"chop", "#shape_square", "135", "", "", "-90 to 90"},
      {"grid", "(0,3)", "", "SIMPLEAXIS", "3|points", "outside"},
      {"grid", "(1,1),(2,2)", "(2,2),(1,1){{red}}", "", "3|lines", "already drawn"},
      {"grid", "(1,1)", "", "", "3|lines", "doesn't let"},
      {"highlight", "The {{big}}, old dog", "", "", "", "square brackets"},
      {"highlight", "The old, {{big}} dog", "", "", "", "square brackets"},
      {"highlight", "The {{big dog", "", "", "", "in pairs"},
      {"linking", "2|4", "3|4", "", "", "twice"},
      {"joiningsentence", "If you heat ice,", "A|b", "", "", "each pair"},
  };
  for (const auto& [code, a, b, c, d, problem] : cases) {
    CheckedRow row{};
    row.type = code;
    row.question = "Do this.|How many?";
    row.a = a;
    row.b = b;
    row.c = c;
    row.d = d;
    const bool isEnglish = code == "highlight" || code == "joiningsentence";
    row.product = isEnglish ? CurriculumProduct::English : CurriculumProduct::Maths;
    EXPECT_TRUE(RowProblem(row).contains(problem)) << code << " " << a << ": " << RowProblem(row);
  }
}
