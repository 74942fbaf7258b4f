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

// Types a fraction, with Tab instead of each "/", and returns true if that's right.
static bool IsFractionRight(const Question& question, const std::string& typed) {
  StyleDriver child(question);
  for (char key : typed) {
    if (key == '/') child.PressKey(Key::Tab);
    else child.Type({key});
  }
  child.PressKey(Key::Return);
  return child.IsCorrect();
}

TEST(QSFractionTest, OnlyTheMissingNumbersAreTyped) {
  struct Case {
    std::string answer;  // the numbers after an "s" are given
    std::string typed;
  };
  const Case cases[] = {
      {"3/4", "3/4"},
      {"1234/5", "1234/5"},
      {"1 / 2", "1/2"},
      {"1 s3/4", "1/4"},
      {"s3/4", "4"},
      // If all numbers were given, there would be nothing to type, so the child types them all.
      {"s3/s4", "3/4"},
      {"s1 s3/s4", "1/3/4"},
  };
  for (const auto& [answer, typed] : cases) {
    EXPECT_TRUE(IsFractionRight({.question_type = "fraction", .a = answer}, typed)) << typed << " for " << answer;
  }
}

TEST(QSFractionTest, EqualFractionsAreOnlyAcceptedIfTheAuthorAllowsThem) {
  struct Case {
    std::string answer, typed;
    bool isRight;
  };
  const Case cases[] = {
      {"1/2", "3/6", true},
      {"1/2", "1/3", false},
      {"1/2", "0/0", false},
      {"1/2", "1500000000/3000000000", false},  // the denominator doesn't fit into 32 bits
      {"99999/100000", "99999/100000", true},   // to compare these, the app needs more than 32 bits
      {"1/65536", "65536/1", false},
  };
  for (const auto& [answer, typed, isRight] : cases) {
    const Question question = {.question_type = "fraction", .a = answer, .b = "="};  // "=" allows them
    EXPECT_EQ(IsFractionRight(question, typed), isRight) << typed << " for " << answer;
  }
  EXPECT_FALSE(IsFractionRight({.question_type = "fraction", .a = "3/4"}, "6/8")) << "without the \"=\"";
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
    for (int presses = 0; presses < 2; ++presses) child.PressKey(Key::Return);  // the second press changes nothing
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
