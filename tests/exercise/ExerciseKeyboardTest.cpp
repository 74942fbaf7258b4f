// Tests answering with the computer's keyboard, and the ring around what has the focus.
#include "ExerciseFixture.h"
#include "exercise/help/ExerciseBottomMenu.h"
#include "flow/overlays/LoadingIndicator.h"

class ExerciseKeyboardTest : public ExerciseFixture {};

TEST_F(ExerciseKeyboardTest, ReturnSubmitsATypedAnswerEvenIfTheFocusRingWasShown) {
  SignInAndPlay({{.id = 1, .question = "7 × 6 =", .question_type = "eqn", .a = "42"}});
  app.PressKey(Key::Escape);  // "Done" is disabled, so the focus ring goes to a button next to the answers
  app.Type("3");              // hides the ring
  app.PressKey(Key::Return);
  app.Wait(1);
  EXPECT_EQ(screen->incorrectCount, 1);
}

TEST_F(ExerciseKeyboardTest, ReturnClosesTheTipAfterTheSecondMistake) {
  SignInAndPlay({{.id = 1, .question = "7 × 6 =", .question_type = "eqn", .a = "42"}});
  for (const std::string wrongAnswer : {"3", "4"}) {
    app.Type(wrongAnswer);
    app.PressKey(Key::Return);
    app.Wait(1);
  }
  ASSERT_TRUE(screen->choiceModal->object->IsActive());
  for (int i = 0; i < 2; ++i) {  // the first press only moves the focus ring to the button
    app.PressKey(Key::Return);
    app.Wait(1);
  }
  EXPECT_FALSE(screen->choiceModal->object->IsActive());

  app.Type("42");
  app.PressKey(Key::Return);
  app.Wait(2);
  EXPECT_EQ(Grades(), std::vector{2});
}

// These question styles keep a wrong answer on the screen, so another Return could submit it again.
TEST_F(ExerciseKeyboardTest, PressingReturnRepeatedlyIsOneMistake) {
  const Question questions[] = {
      {.id = 1, .question = "Add.", .question_type = "operation", .a = "62", .b = "38", .c = "+", .d = "24"},
      {.id = 1, .question = "Which is missing?", .question_type = "nladd", .a = "3", .b = "10"}};
  auto pressReturn = [&](int times) {
    for (int i = 0; i < times; ++i) {
      app.PressKey(Key::Return);
      app.Wait(0.1);
    }
  };
  for (const Question& question : questions) {
    SignInAndPlay({question});
    app.Type("4");
    pressReturn(6);
    EXPECT_EQ(screen->incorrectCount, 1) << question.question_type;
    app.Wait(0.5);
    pressReturn(1);
    EXPECT_EQ(screen->incorrectCount, 2) << question.question_type;

    app.Wait(1);
    pressReturn(1);  // only moves the focus ring to "Continue"
    app.Wait(1);
    pressReturn(4);
    EXPECT_FALSE(screen->choiceModal->object->IsActive());
    EXPECT_EQ(screen->incorrectCount, 2) << question.question_type;
  }
}

// --- Behind dialogs, the drawer and the loading overlay

TEST_F(ExerciseKeyboardTest, FocusRingPressesNothingBehindADialog) {
  SignInAndPlay({{.id = 1, .question = "7 × 6 =", .question_type = "eqn", .a = "42"}});
  app.Type("3");
  app.PressKey(Key::Return);
  app.Wait(1);

  app.Type("4");
  app.PressKey(Key::Escape);  // moves the focus ring to "Done"
  app.PressKey(Key::Return);  // presses it, and the second mistake opens a dialog
  app.Wait(1);
  for (bool isOpen : {true, false}) {  // the first press only moves the focus ring into the dialog
    ASSERT_TRUE(screen->choiceModal->object->IsActive());
    app.PressKey(Key::Return);
    app.Wait(1);
    EXPECT_EQ(screen->choiceModal->object->IsActive(), isOpen);
  }
}

TEST_F(ExerciseKeyboardTest, FocusRingIsVisibleWhileTheDrawerIsOpen) {
  SignInAndPlay(Sevens(1));
  app.Tap("drawer/tab");
  app.Wait(1);
  app.PressKey(Key::Tab);
  app.Frame();
  ASSERT_TRUE(app.Find("KeyboardNavigation/ring")->IsActive());
  EXPECT_LT(app.Find("KeyboardNavigation/ring")->Width(), 1000);  // the ring isn't around the backdrop
}

TEST_F(ExerciseKeyboardTest, NothingIsTypedBehindTheDrawer) {
  SignInAndPlay({{.id = 1, .question = "3 + 4", .question_type = "eqn", .a = "7"}});
  const auto drawer = app.Get<ExerciseBottomMenu>("drawer");
  drawer->Open(0);
  app.Type("8");
  drawer->Close(0, false);
  app.Type("7");
  EXPECT_EQ(app.Get<Text>("answerLabel")->GetText(), "7");
}

// Some children press Return twice on "Start".
TEST_F(ExerciseKeyboardTest, KeysDontAnswerAQuestionBehindTheLoadingOverlay) {
  SignInAndPlay({{.id = 1, .question = "3 + 4", .question_type = "eqn", .a = "7"}});
  InstantiateLasting({"flow/LoadingIndicator"});
  LoadingIndicator::Instance->Show();
  app.Wait(0.1);
  app.Type("8");
  app.PressKey(Key::Return);
  LoadingIndicator::Instance->Hide();
  app.Wait(2);
  app.Type("7");
  EXPECT_EQ(app.Get<Text>("answerLabel")->GetText(), "7");
  EXPECT_EQ(screen->incorrectCount, 0);
}
