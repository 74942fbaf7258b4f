#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/gaps/QSInsertType.h"
#include "questionstyles/gaps/QSPWSent.h"

static std::string TypedInGap(StyleDriver& child, int gap) {
  return child.Find("Space" + std::to_string(gap))->GetInSubtree<Text>()->GetText();
}

TEST(InsertTypeTest, GapTakesNoMoreLettersThanItsAnswerHas) {
  StyleDriver child({.question_type = "inserttype", .a = "{cat} {little}"}, "english");
  child.Type("iiiii");
  EXPECT_EQ(TypedInGap(child, 0), "iii");
}

TEST(InsertTypeTest, LetterThatIsTooWideForTheGapIsRefusedWithASound) {
  StyleDriver child({.question_type = "inserttype", .a = "{cat} {little}"}, "english");
  for (int presses = 0; presses < 2; ++presses) child.PressKey(Key::Tab);  // there's no gap after the second
  child.Type("mmmmmm");  // as many letters as "little" has, but wider ones
  EXPECT_TRUE(TypedInGap(child, 1).starts_with("mm"));
  EXPECT_LT(TypedInGap(child, 1).size(), 6u);
  EXPECT_TRUE(child.Style<QSInsertType>().fullSpaceSound->IsPlaying());
}

TEST(InsertTypeTest, DoneMovesToTheNextGapAndAllDashesAreAccepted) {
  StyleDriver child({.question_type = "inserttype", .a = "{1–2} or {re-do}"}, "english");
  child.Tap("Space1");
  child.Type("re-do");
  child.Tap("Done");
  EXPECT_FALSE(child.HasAnswered()) << "the first gap is still empty";
  child.Type("1-2");
  child.Tap("Done");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(InsertTypeTest, MistakeCanBeConfirmedByKeyboardButNotByPressingReturnRepeatedly) {
  StyleDriver child({.question_type = "inserttype", .a = "{Tom} ran."}, "english");
  child.Type("tom");
  for (int presses = 0; presses < 6; ++presses) child.PressKey(Key::Return);
  EXPECT_FALSE(child.HasAnswered());
  child.Wait(0.5);
  child.PressKey(Key::Return);
  child.Wait(0.1);
  EXPECT_TRUE(child.IsWrong());
}

TEST(InsertTypeTest, MistakeMustBeConfirmedExceptInThePlacementTest) {
  for (bool inAssessment : {false, true}) {
    StyleDriver child({.question_type = "inserttype", .a = "{Tom} ran."}, "english", TestWindowKind(), inAssessment);
    child.Type("tom");
    child.Tap("Done");
    EXPECT_EQ(child.HasAnswered(), inAssessment);
    if (!inAssessment) child.Tap("ConfirmYes");
    EXPECT_TRUE(child.IsWrong());
  }
}

TEST(InsertTypeTest, DoubleTapOnDoneDoesntMarkTheNextGap) {
  // In the placement test, a mistake counts without being confirmed.
  StyleDriver child({.question_type = "inserttype", .a = "{It} {ran}."}, "english", TestWindowKind(),
                    /*inAssessment=*/true);
  child.Tap("Space1");
  child.Type("r");  // unfinished, so it would be a mistake
  child.Tap("Space0");
  child.Type("It");
  for (int taps = 0; taps < 2; ++taps) child.TapAt(child.Find("Done")->CanvasCentre());
  EXPECT_FALSE(child.HasAnswered());

  child.Type("an");
  child.Tap("Done");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(PWSentTest, EachGapHasItsOwnChoicesAndDoneNeedsThemAll) {
  StyleDriver child({.question_type = "pwsent", .a = "{the cat|a} {cat| dog } {{{1/2}}|{{1/3}}}"}, "english");
  child.Tap("WordOption: the cat");
  child.Tap("WordOption: cat");
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered()) << "the last gap is still empty";

  for (const Ref<QSPWSent::Space>& option : child.Style<QSPWSent>().options->GetAllInSubtree<QSPWSent::Space>()) {
    if (option->Value() == "{{1/2}}") child.Tap(option);
  }
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(PWSentTest, WrongChoiceCanBeReplaced) {
  StyleDriver child({.question_type = "pwsent", .a = "{the cat|a} {cat| dog }"}, "english");
  child.Tap("WordOption: the cat");
  child.Tap("WordOption: dog");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());

  child.Settle();
  child.Tap("Space1");
  child.Tap("WordOption: cat");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(PWSentTest, GapWithoutChoicesIsLeftOutAndSlashesAreIgnored) {
  StyleDriver child({.id = 77, .question_type = "pwsent", .a = "{the cat|a} {|} {c/at| dog }"}, "english");
  child.IgnorePastErrors("Question 77");  // the app logs that a gap has no choices
  const Ref<SceneObject> first = child.Find("Space0");
  const Ref<SceneObject> second = child.Find("Space1");
  const float distance = second->LocalPosition().x - first->LocalPosition().x;
  EXPECT_GE(distance, (first->Width() + second->Width()) / 2) << "the gaps overlap";

  child.Tap("WordOption: the cat");
  child.Tap("WordOption: cat");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(PWSentTest, TextShrinksIfAChoiceIsWiderThanTheLine) {
  StyleDriver child({.question_type = "pwsent", .a = "{" + std::string(20, 'w') + "-" + std::string(20, 'w') + "|a}"},
                    "english");
  EXPECT_GT(child.Find("Space0")->Width(), 1000);
  EXPECT_LE(child.Find("Space0")->Width(), child.Find("paragraph")->Width());
}
