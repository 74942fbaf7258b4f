#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"

TEST(QSTextTest, UnitIsShownButNotTyped) {
  struct Case {
    std::string answer, behind, before, typed, shown;
    bool isCorrect;
  };
  const Case cases[] = {
      {"1234.5", "cm", "", "1234..5", "1,234.5 cm", true},
      {"12,345", "", "£", "12345", "£ 12,345", true},
      {"12", "m2", "", "12", "12 m2", true},
      {"12", "centimetres", "£", "12", "12 centimetres", true},
      {"0.50", " L ", "", ".5", ".5 ℓ", true},
      {"0", "", "", ".", ".", false},
      {"123456789", "", "", "1234567891", "123,456,789", true},
      {"123456789", "", "", "123456788", "123,456,788", false},
  };
  for (const Case& example : cases) {
    StyleDriver child({.question_type = "text", .a = example.answer, .b = example.behind, .c = example.before}, "maths",
                      Window::Kind::NoDrawing, /*inAssessment=*/true);
    child.Type(example.typed);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), example.shown);
    EXPECT_EQ(child.IsCorrect(), example.isCorrect) << example.typed;
  }
}

TEST(QSTextTest, MistakeClearsTheBoxAndTheFirstOneIsRecorded) {
  StyleDriver child({.question_type = "text", .a = "3", .c = "£"});
  for (const char* key : {"7", "8"}) {
    child.Tap(key);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsWrong());
  }
  EXPECT_EQ(child.style->AnswerChosen(), "7");
  child.Tap("3");
  child.Tap("Delete");
  EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), "");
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
