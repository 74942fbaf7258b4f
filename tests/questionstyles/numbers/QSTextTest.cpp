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
  for (const Case& one : cases) {
    StyleDriver child({.question_type = "text", .a = one.answer, .b = one.behind, .c = one.before}, "maths",
                      Window::Kind::NoDrawing, true);
    child.Type(one.typed);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.Get<Text>("answerLabel")->GetText(), one.shown);
    EXPECT_EQ(child.IsCorrect(), one.isCorrect) << one.typed;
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
  EXPECT_LT(answer->object->Child(0)->LocalPosition().x, answer->Layout().CaretAt(2).x);
}
