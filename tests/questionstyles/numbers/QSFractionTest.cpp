#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/numbers/QSFraction.h"

TEST(QSFractionTest, MixedNumberCanBeTypedByTouch) {
  StyleDriver child({.question_type = "fraction", .a = "1 3/4"});
  auto& style = child.Style<QSFraction>();
  constexpr float right = 180, left = 0;  // where the arrow on the key points
  EXPECT_EQ(style.SelectedField(), style.integer);
  EXPECT_EQ(style.arrow->Rotation(), right);

  child.Tap("1");
  child.Tap("Arrow");
  child.Tap("4");
  child.Tap("denominator");
  EXPECT_EQ(style.arrow->Rotation(), left) << "the whole number comes after the denominator";
  child.Tap("3");

  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  EXPECT_EQ(style.SelectedField(), style.integer);
  EXPECT_EQ(style.numerator->label->GetText(), "");

  for (const char* key : {"1", "Arrow", "3", "Arrow", "4", "doneButton"}) child.Tap(key);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSFractionTest, OnlyTheMissingNumbersAreTyped) {
  struct Case {
    std::string answer;  // the numbers after an "s" are given
    std::string option;  // "=" also accepts equal fractions
    std::string typed;   // at each "/", the child presses Tab
    bool isCorrect;
  };
  const Case cases[] = {
      {"3/4", "", "3/4", true},
      {"3/4", "", "6/8", false},
      {"1/2", "=", "3/6", true},
      {"1/2", "=", "0/0", false},
      {"1/2", "=", "1/3", false},
      {"1 s3/4", "", "1/4", true},
      {"s3/4", "", "4", true},
      {"s1 s3/s4", "", "1/3/4", true},
      {"s3/s4", "", "3/4", true},
      {"1234/5", "", "1234/5", true},
      {"1 / 2", "", "1/2", true},
      {"1/2", "=", "1500000000/3000000000", false},
      {"99999/100000", "=", "99999/100000", true},  // the products need more than 32 bits
      {"1/65536", "=", "65536/1", false},
  };
  for (const Case& example : cases) {
    StyleDriver child({.question_type = "fraction", .a = example.answer, .b = example.option});
    for (char key : example.typed) {
      if (key == '/') child.PressKey(Key::Tab);
      else child.Type({key});
    }
    child.PressKey(Key::Return);
    EXPECT_EQ(child.IsCorrect(), example.isCorrect) << example.typed << " for " << example.answer;
  }
}

TEST(QSFractionTest, FractionCanBeTypedWithASpaceAndASlash) {
  for (const std::string written : {"3/4", "1 3/4"}) {
    StyleDriver child({.question_type = "fraction", .a = written});
    for (char key : written) child.Type({key});
    child.PressKey(Key::Return);
    EXPECT_TRUE(child.IsCorrect()) << written;
  }
}

TEST(QSFractionTest, ReturnMovesToTheNextNumber) {
  StyleDriver child({.question_type = "fraction", .a = "1 3/4"});
  for (const char* number : {"1", "3", "4"}) {
    EXPECT_FALSE(child.HasAnswered());
    child.Type(number);
    for (int presses = 0; presses < 2; ++presses) child.PressKey(Key::Return);
  }
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSFractionTest, ReturnAlsoMovesToTheNextNumberAfterAMistake) {
  StyleDriver child({.question_type = "fraction", .a = "3/4"});
  for (const char* denominator : {"5", "4"}) {
    for (const char* number : {"3", denominator}) {
      child.Type(number);
      child.PressKey(Key::Return);
    }
    const bool isRight = denominator == std::string("4");
    EXPECT_EQ(child.IsCorrect(), isRight);
  }
}

TEST(QSFractionTest, WholeFractionIsTypedAgainAfterAMistake) {
  StyleDriver child({.question_type = "fraction", .a = "3/4"});
  for (const char* key : {"3", "/", "5"}) child.Type(key);
  child.PressKey(Key::Return);
  ASSERT_TRUE(child.IsWrong());
  for (const char* key : {"3", "/", "4"}) child.Type(key);
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSFractionTest, LongNumbersGetCommas) {
  StyleDriver child({.question_type = "fraction", .a = "s1/2000"});  // the child only types the denominator
  auto& style = child.Style<QSFraction>();
  EXPECT_FALSE(child.Find("Arrow")->IsActive()) << "there's no other number to go to";
  child.Type("12345");
  EXPECT_EQ(style.denominator->label->GetText(), "12,345");
  child.PressKey(Key::Backspace);
  child.PressKey(Key::Backspace);
  EXPECT_EQ(style.denominator->label->GetText(), "123");
}
