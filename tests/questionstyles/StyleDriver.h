// Plays one question in its style, without the question screen.
//
//   StyleDriver child({.question = "6 × 7 =", .question_type = "eqn", .a = "42"}, "tables");
//   child.Type("4");
//   child.Type("2");
//   child.PressKey(Key::Return);
//   EXPECT_TRUE(child.IsCorrect());
//
// See Hand.h for taps, drags and keys. Picture also runs the screen check.
#pragma once

#include "questionstyles/StyleTestScreen.h"
#include "support/AppDriver.h"
#include "support/ScopedProductSettings.h"

// Sets the product before the app starts, and restores it after the app has ended.
struct ProductOfStyle {
  ScopedProductSettings settings;
};

class StyleDriver : private ProductOfStyle, public AppDriver {
 public:
  explicit StyleDriver(Question question, const std::string& product = "maths", Window::Kind window = TestWindowKind(),
                       bool inAssessment = false);

  // These use the style's StylePlayer.
  void AnswerRight();
  bool AnswerWrong();

  // Returns true if the answer is right. Like the question screen, it takes back a wrong answer, so that the style can
  // be answered again. Fails the test if nothing has been answered.
  bool IsCorrect();
  bool IsWrong() { return !IsCorrect(); }
  bool HasAnswered() const { return style->SubmitStatus() != 0; }

  template <class T>
  T& Style() {
    return dynamic_cast<T&>(*style);
  }

  Ref<StyleTestScreen> screen;
  Ref<QuestionStyle> style;
};
