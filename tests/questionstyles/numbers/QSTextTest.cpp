#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"

TEST(QSTextTest, UnitIsShownButNotTyped) {
  struct Case {
    std::string answer, unitBehind, unitBefore, typed, shown;
  };
  const Case cases[] = {
      {"1234.5", "cm", "", "1234..5", "1,234.5 cm"},
      {"12,345", "", "£", "12345", "£ 12,345"},
      {"12", "m2", "", "12", "12 m2"},
      {"12", "centimetres", "£", "12", "12 centimetres"},  // only one unit is shown
      {"0.50", " L ", "", ".5", ".5 ℓ"},                   // a plain l would look like a 1
  };
  for (const auto& [answer, unitBehind, unitBefore, typed, shown] : cases) {
    // The placement test keeps the answer in the box.
    StyleDriver child({.question_type = "text", .a = answer, .b = unitBehind, .c = unitBefore}, "maths",
                      Window::Kind::NoDrawing, /*inAssessment=*/true);
    child.Type(typed);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), shown);
    EXPECT_TRUE(child.IsCorrect()) << typed;
  }
}

TEST(QSTextTest, EveryDigitOfALongNumberCounts) {
  struct Case {
    std::string answer, typed, shown;
    bool isCorrect;
  };
  const Case cases[] = {
      {"123456789", "1234567891", "123,456,789", true},  // there's no room for a tenth digit
      {"123456789", "123456788", "123,456,788", false},
  };
  for (const auto& [answer, typed, shown, isCorrect] : cases) {
    // The placement test keeps the answer in the box.
    StyleDriver child({.question_type = "text", .a = answer}, "maths", Window::Kind::NoDrawing, /*inAssessment=*/true);
    child.Type(typed);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), shown);
    EXPECT_EQ(child.IsCorrect(), isCorrect) << typed;
  }
}

TEST(QSTextTest, PointAloneDoesntCountAsZero) {
  StyleDriver child({.question_type = "text", .a = "0"}, "maths", Window::Kind::NoDrawing, /*inAssessment=*/true);
  child.Type(".");
  child.PressKey(Key::Return);
  EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), ".");
  EXPECT_FALSE(child.IsCorrect());
}

TEST(QSTextTest, MistakeClearsTheBoxAndTheFirstOneIsRecorded) {
  StyleDriver child({.question_type = "text", .a = "3", .c = "£"});
  const Ref<Text> answer = child.Get<Text>("answerLabel");
  for (const char* key : {"7", "8"}) {
    child.Tap(key);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsWrong());
    EXPECT_EQ(answer->GetText(), "");
  }
  EXPECT_EQ(child.style->AnswerChosen(), "7");
}

TEST(QSTextTest, UnitDisappearsWithTheLastDigit) {
  StyleDriver child({.question_type = "text", .a = "3", .c = "£"});
  const Ref<Text> answer = child.Get<Text>("answerLabel");
  child.Tap("3");
  EXPECT_EQ(answer->GetText(), "£ 3");
  child.Tap("Delete");
  EXPECT_EQ(answer->GetText(), "");
}

TEST(QSTextTest, CaretIsBeforeTheUnit) {
  StyleDriver child({.question_type = "text", .a = "12", .b = "cm"});
  child.Tap("1");
  child.Wait(0.1);
  const Ref<Text> answer = child.Get<Text>("answerLabel");
  const Ref<SceneObject> caret = answer->object->Child(0);
  const float startOfUnit = answer->Layout().CaretAt(2).x;  // the text is "1 cm"
  EXPECT_LT(caret->LocalPosition().x, startOfUnit);
}
