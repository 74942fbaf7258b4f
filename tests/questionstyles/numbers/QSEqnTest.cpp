#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/numbers/QSEqn.h"

TEST(QSEqnTest, NumberCanBeTypedByTouch) {
  StyleDriver child({.question = "6 × 7 =", .question_type = "eqn", .a = "42"}, "tables");
  child.Tap("4");
  child.Tap("5");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), "");

  child.Tap("doneButton");  // there's nothing to mark
  EXPECT_FALSE(child.HasAnswered());
  child.Tap("4");
  child.Tap("3");
  child.Tap("Delete");
  child.Tap("2");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSEqnTest, EqualNumbersAreRightInAnyNotation) {
  struct Case {
    std::string answer, typed, shown;
    bool isCorrect;
  };
  const Case cases[] = {
      {"2,5", "2.5", "2.5", true},  {"2.5", "2.50", "2.50", true}, {"42", "1234567", "12345", false},
      {"1.5", "1.5.", "1.5", true}, {"0", ".", ".", false},        {"0", "0", "0", true},
      {" 7 ", "07", "07", true},
  };
  for (const Case& example : cases) {
    StyleDriver child({.question_type = "eqn", .a = example.answer}, "maths", Window::Kind::NoDrawing,
                      /*inAssessment=*/true);
    child.Type(example.typed);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), example.shown);  // the placement test doesn't clear the answer
    EXPECT_EQ(child.IsCorrect(), example.isCorrect) << example.typed << " for " << example.answer;
  }
}
