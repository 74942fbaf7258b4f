// Plays one question in its style, without the question screen.
//
//   StyleDriver child({.question = "6 × 7 =", .question_type = "eqn", .a = "42"}, "tables");
//   child.Type("4");
//   child.Type("2");
//   child.PressKey(Key::Return);
//   EXPECT_TRUE(child.IsRight());
//
// Taps, drags and keys: see Hand.h. Picture checks the screen.
#pragma once

#include "questionstyles/StyleTestScreen.h"
#include "support/AppDriver.h"
#include "support/ProductSettings.h"

// The product is set before the app starts, and stays until it has ended.
struct ProductOfStyle {
  ProductSettings settings;
};

class StyleDriver : private ProductOfStyle, public AppDriver {
 public:
  explicit StyleDriver(Question question, const std::string& product = "maths", Window::Kind window = WindowOfTests(),
                       bool inAssessment = false);

  // By the style's StylePlayer.
  void AnswerRight();
  bool AnswerWrong();

  // What the screen does with an answer: a wrong one is taken back, so that the child can try again. Fails the test
  // when nothing was answered.
  bool IsRight();
  bool IsWrong() { return !IsRight(); }
  bool HasAnswered() const { return style->SubmitStatus() != 0; }

  template <class T>
  T& Style() {
    return dynamic_cast<T&>(*style);
  }

  Ref<StyleTestScreen> screen;
  Ref<QuestionStyle> style;
};
