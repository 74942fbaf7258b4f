#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/choice/QSTrueFalse.h"

TEST(QSTrueFalseTest, OnlyTrueIsTrue) {
  for (auto [a, isTrue] : {std::pair{" true ", true}, {"TRUE", true}, {"false", false}, {"yes", false}, {"", false}}) {
    StyleDriver child({.question = "A triangle has three sides.", .question_type = "tf", .a = a});
    child.Tap(isTrue ? "falseButton" : "trueButton");
    EXPECT_TRUE(child.IsWrong()) << a;
    child.Tap(isTrue ? "trueButton" : "falseButton");
    EXPECT_TRUE(child.IsCorrect()) << a;
  }
}

TEST(QSTrueFalseTest, MistakeIsRecordedAndTheRightButtonStaysPressed) {
  struct Case {
    const char *answer, *rightButton, *rightFace, *wrongButton, *mistake;
  };
  for (const Case& example : {Case{"true", "trueButton", "trueFace", "falseButton", "False"},
                              Case{"false", "falseButton", "falseFace", "trueButton", "True"}}) {
    StyleDriver child({.question_type = "tf", .a = example.answer});
    child.Tap(example.wrongButton);
    EXPECT_TRUE(child.IsWrong());
    EXPECT_EQ(child.style->AnswerChosen(), example.mistake);

    const Ref<SceneObject> face = child.Find(example.rightFace);
    const float bottomBefore = face->OffsetsFromAnchors().bottom;
    child.Tap(example.rightButton);
    child.Wait(0.5);
    EXPECT_LT(face->OffsetsFromAnchors().bottom, bottomBefore) << "the button has popped up again";

    child.Tap(example.wrongButton);
    EXPECT_TRUE(child.IsCorrect()) << "a later tap has changed the answer";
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
