#include <gtest/gtest.h>

#include "tools/content/checks/RowCheck.h"

// There's no test for good rows, because the builder already checks the samples.
TEST(HandsOnChecksTest, RowsThatAChildCouldNotAnswerAreRejected) {
  struct Case {
    std::string style, a, b, c, d, problem;
  };
  const Case cases[] = {
      // The child turns the hands to the time `a`, from `b`. Times are hours|minutes.
      {"clock", "12|0", "11|58", "", "", "start at least 5 minutes and at most 3 hours from the answer"},
      {"clock", "3:30", "3|0", "", "", "write the time as hours|minutes"},
      // The child types the hours `a`, which are missing on the clock.
      {"clockadd", "3, 13", "3|0", "", "", "list different hours from 1 to 12"},

      // Fruit to drag from a tree, which has `b`. The child picks `a` of them.
      {"dd", "5", "5|#DDAPPLE", "", "", "ask for at least one fruit, and for fewer than there are"},
      // The basket already has `a`, and the child adds `d`. Then they choose from the answers `c`.
      {"ddmc", "4", "6", "7|6", "3", "there is not enough fruit"},
      // The child shares all the fruit between `a` baskets. Then they choose from the answers `c`.
      {"dm", "2", "7", "3|4", "", "the fruit cannot be shared equally"},
      {"dm", "2", "6", "3|3", "", "two answers are the same"},

      // The child builds the number `a` from blocks.
      {"ddpv", "0", "", "", "", "the blocks can only show numbers from 1 to 1000"},
      // `a` of `b` counters stay under a cover, and the others slide out.
      {"hiddencounter", "3", "10", "", "", "at most 6 counters can slide out"},
      // The child splits `a` counters into two parts.
      {"partwhole", "5", "split", "", "", "the question must say \"left part first\""},
      // The child adds or removes counters until there are `a`. There are 10 at first if `b` is empty.
      {"tenframe", "10", "", "", "", "the frames show the answer from the start"},
      // The child puts down `a` counters, in sets of `b`.
      {"tenframebuild", "7", "6", "", "", "a set must have 2 to 5 counters"},

      // The child measures a line of `a` cm, and then chooses from the answers `c`.
      {"measureruler", "5", "90", "5.4 cm|4 cm", "0", "the first answer is not the length of the line"},
      // The child cuts the picture `a` at the angles `b`.
      {"chop", "#shape_square", "135", "", "", "give angles from -90 to 90"},
      // The child draws `a` on the grid `c`, which already shows `b`. `d` says which mistake makes the answer wrong,
      // and what they can draw. The columns of SIMPLEAXIS begin at 1.
      {"grid", "(0,3)", "", "SIMPLEAXIS", "3|points", "(0,3) is outside the grid"},
      {"grid", "(1,1),(2,2)", "(2,2),(1,1){{red}}", "", "3|lines", "something in a is already drawn"},
      {"grid", "(1,1)", "", "", "3|lines", "d doesn't let the child draw everything in a"},

      // The child highlights the words in braces. Punctuation next to them is optional if it's in square brackets.
      {"highlight", "The {{big}}, old dog", "", "", "", "put punctuation next to a wanted word in square brackets"},
      {"highlight", "The old, {{big}} dog", "", "", "", "put punctuation next to a wanted word in square brackets"},
      {"highlight", "The {{big dog", "", "", "", "braces and square brackets must come in pairs"},

      // Each field is a pair to join.
      {"linking", "2|4", "3|4", "", "", "a part appears twice"},
      {"joiningsentence", "If you heat ice,", "A|b", "", "", "write each pair like cat|kitten"},
  };
  for (const auto& [style, a, b, c, d, problem] : cases) {
    CheckedRow row{};
    row.type = style;
    row.question = "Do this.|How many?";
    row.a = a;
    row.b = b;
    row.c = c;
    row.d = d;
    const bool isEnglish = style == "highlight" || style == "joiningsentence";
    row.product = isEnglish ? CurriculumProduct::English : CurriculumProduct::Maths;
    EXPECT_TRUE(RowProblem(row).contains(problem)) << style << " " << a << ": " << RowProblem(row);
  }
}
