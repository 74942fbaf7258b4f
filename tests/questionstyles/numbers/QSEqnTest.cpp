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
  };
  const Case cases[] = {
      {"2,5", "2.5", "2.5"},    // the answer can have a comma
      {"2.5", "2.50", "2.50"},  // a zero at the end
      {"1.5", "1.5.", "1.5"},   // there can't be a second point
      {" 7 ", "07", "07"},      // a zero at the start
      {"0", "0", "0"},          // nothing but a zero
  };
  for (const Case& example : cases) {
    // The placement test keeps the answer in the box.
    StyleDriver child({.question_type = "eqn", .a = example.answer}, "maths", Window::Kind::NoDrawing,
                      /*inAssessment=*/true);
    child.Type(example.typed);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), example.shown);
    EXPECT_TRUE(child.IsCorrect()) << example.typed << " for " << example.answer;
  }
}

TEST(QSEqnTest, OnlyFiveDigitsFitIntoTheBox) {
  // The placement test keeps the answer in the box.
  StyleDriver child({.question_type = "eqn", .a = "42"}, "maths", Window::Kind::NoDrawing, /*inAssessment=*/true);
  child.Type("1234567");
  child.PressKey(Key::Return);
  EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), "12345");
  EXPECT_TRUE(child.IsWrong());
}

TEST(QSEqnTest, APointAloneIsNotZero) {
  // The placement test keeps the answer in the box.
  StyleDriver child({.question_type = "eqn", .a = "0"}, "maths", Window::Kind::NoDrawing, /*inAssessment=*/true);
  child.Type(".");
  child.PressKey(Key::Return);
  EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), ".");
  EXPECT_TRUE(child.IsWrong());
}
