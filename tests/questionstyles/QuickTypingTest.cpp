#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "support/SlowFrame.h"

TEST(QuickTyping, KeysPressedDuringOneSlowFrameAreTypedInOrder) {
  struct Case {
    Question question;
    std::string typed;
  };
  const Case cases[] = {
      {{.question_type = "fraction", .a = "2 6/8"}, "2 6/8\r"},
      {{.question_type = "fraction", .a = "2 6/8"}, "2\t6\t8\r"},
      {{.question_type = "fraction", .a = "2 6/8"}, "2\r6\r8\r"},
      {{.question_type = "eqn", .a = "12"}, "13\b2\r"},
      {{.question_type = "eqn", .a = "12"}, "135\b\b2\r"},
      {{.question_type = "text", .a = "3.5", .b = "cm"}, "3.4\b5\r"},
      {{.question_type = "clockadd", .a = "1, 7, 12"}, "1\t7\t12\r"},
      {{.question_type = "nladd", .a = "3,7", .b = "10"}, "3\r7\r"},
      {{.question_type = "nladd", .a = "3,7", .b = "10"}, "4\b3\r8\b7\r"},
      {{.question_type = "nladd", .a = "0,12,13,20", .b = "20"}, "0\t12\t13\t20\r"},
      {{.question_type = "inserttype", .a = "A {{cat}} and a {{dog}}."}, "cat\rdog\r"},
      {{.question_type = "inserttype", .a = "A {{cat}} and a {{dog}}."}, "cat\tdog\r"},
      {{.question_type = "inserttype", .a = "A {{cat}} and a {{dog}}."}, "ct\bat\tdig\b\bog\r"},
      {{.question_type = "typete", .a = "cat"}, "cst\b\bat\r"},
      {{.question_type = "dictation", .a = "The cat sat."}, "The cst\b\bat sat.\r"},
      {{.question = "cat", .question_type = "anat"}, "cta\b\bat\r"},
  };
  for (const Case& example : cases) {
    SCOPED_TRACE(example.question.question_type + " " + example.typed);
    StyleDriver child(example.question, example.question.question_type == "anat" ? "spell" : "maths");
    TypeWithinOneFrame(child.App(), example.typed);
    EXPECT_TRUE(child.HasAnswered() && child.IsCorrect());
  }
}
