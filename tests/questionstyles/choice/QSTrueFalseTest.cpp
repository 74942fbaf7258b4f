#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/choice/QSTrueFalse.h"

TEST(QSTrueFalseTest, OnlyTrueIsTrue) {
  for (auto [a, isTrue] : {std::pair{" true ", true}, {"TRUE", true}, {"false", false}, {"yes", false}, {"", false}}) {
    StyleDriver child({.question = "A triangle has three sides.", .question_type = "tf", .a = a});
    const char* rightButton = isTrue ? "trueButton" : "falseButton";
    const char* wrongButton = isTrue ? "falseButton" : "trueButton";
    child.Tap(wrongButton);
    EXPECT_TRUE(child.IsWrong()) << a;
    EXPECT_EQ(child.style->AnswerChosen(), isTrue ? "False" : "True");

    const Ref<SceneObject> face = child.Find(isTrue ? "trueFace" : "falseFace");
    const float bottom = face->OffsetsFromAnchors().bottom;
    child.Tap(rightButton);
    child.Wait(0.5);
    EXPECT_LT(face->OffsetsFromAnchors().bottom, bottom) << "the button of the right answer stays pressed";
    child.Tap(wrongButton);
    EXPECT_TRUE(child.IsCorrect()) << a << ": later taps don't change the answer";
  }
}

TEST(QSTrueFalseTest, CanBePlayedByKeyboard) {
  StyleDriver child({.question_type = "tf", .a = "false"});
  child.PressKey(Key::Tab);
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsWrong());
  child.PressKey(Key::Right);
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsCorrect());
}
