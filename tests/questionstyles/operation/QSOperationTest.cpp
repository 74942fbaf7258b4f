// Tests written sums that are filled in with the keys and buttons.
#include <gtest/gtest.h>

#include "Pupil.h"
#include "engine/tweens/Tween.h"

TEST(QSOperationTest, SumsAreFilledFromTheRightAndDivisionsFromTheLeft) {
  const struct {
    std::string firstNumber, sign, secondNumber, answer;
    std::vector<std::string> keys;  // for each row that the child fills in, in the order in which the app selects them
    std::vector<std::string> rows;  // all rows from top to bottom
  } cases[] = {
      {"5", "+", "5", "10", {"01"}, {"5", "+5", "10"}},
      // Authors may add "|HELP", which means nothing here.
      {"8", "*", "7", "56|HELP", {"65"}, {"8", "×7", "56"}},
      {"9", "+", "3", "12|4", {"21"}, {"9", "+3", "12"}},  // a sum has no rows for more numbers
      // The points aren't in cells. 12 becomes "12.0 ", so that they're below each other.
      {"3.45", "+", "12", "15.45", {"5451"}, {"345", "+120_", "1545"}},
      {"23", "x", "45", "115|920|1035", {"511", "029", "5301"}, {"__23", "×_45", "__115", "+_920", "_1035"}},
      // The answer is in the first row, and the divisor is in front of the second.
      {"96", "/", "4", "24", {"24"}, {"24", "496"}},
      // In a long division, the answer comes after the working rows.
      {"156", "/", "12", "13|12|36|36|0", {"12", "36", "36", "0", "13"}, {"_13", "12156", "12_", "_36", "_36", "__0"}},
  };
  for (const auto& [firstNumber, sign, secondNumber, answer, keys, rows] : cases) {
    SCOPED_TRACE(firstNumber + sign + secondNumber);
    Pupil child("operation", firstNumber, sign, secondNumber, answer);
    for (const std::string& rowKeys : keys) child.Keys(rowKeys);
    child.Keys("9");  // all cells are full, so this does nothing
    for (int i = 0; i < std::ssize(rows); ++i) EXPECT_EQ(child.Written(i), rows[i]);

    child.PressKey(Key::Return);
    EXPECT_TRUE(child.IsCorrect());
  }
}

TEST(QSOperationTest, OnlyDigitsOfTheAnswerMustBeTyped) {
  Pupil child("operation", "1,200", "+", "50", "1,250");
  child.Keys("0521");
  EXPECT_EQ(child.Written(2), "1,250");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOperationTest, ArrowsAndTabMoveTheSelection) {
  Pupil child("operation", "123", "+", "4", "127");
  const auto answer = child.Row(2);
  constexpr int hundreds = 0, tens = 1, ones = 2;
  EXPECT_TRUE(child.IsSelected(answer[ones])) << "a sum begins with the ones";
  for (auto [key, selected] : {std::pair{Key::Right, ones},  // there's no cell to the right
                               {Key::Left, tens},
                               {Key::Left, hundreds},
                               {Key::Tab, tens}}) {
    child.PressKey(key);
    child.Wait(0.3);
    for (int cell : {hundreds, tens, ones}) EXPECT_EQ(child.IsSelected(answer[cell]), cell == selected);
  }
  child.Keys("2");
  EXPECT_EQ(child.Written(2), "_2_");
}

TEST(QSOperationTest, LinesInALongDivisionSpanTheirOwnDigits) {
  Pupil child("operation", "856", "/", "4", "214|8|5|4|16|16|0");
  const auto sixteen = child.Row(6);
  const SceneObject& tens = *sixteen[sixteen.size() - 2]->object;
  const SceneObject& ones = *sixteen.back()->object;
  const Ref<SceneObject> row = ones.Parent();
  const Ref<SceneObject> lineBelow = row->Parent()->Child(row->SiblingIndex() + 1)->Find("Drawing");
  constexpr int left = 0, right = 3;  // corners
  EXPECT_NEAR(lineBelow->Corners()[left].x, tens.Corners()[left].x, 1);
  EXPECT_NEAR(lineBelow->Corners()[right].x, ones.Corners()[right].x, 1);
}

// --- Marking

TEST(QSOperationTest, DoneIsIgnoredWhileTheAnswerIsEmpty) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
}

TEST(QSOperationTest, OnlyWrongDigitsTurnRedUntilTheyAreTapped) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Keys("25");
  child.Tap("doneButton");
  const auto answer = child.Row(2);
  EXPECT_TRUE(child.IsShownAsWrong(answer[0]));
  EXPECT_FALSE(answer[1]->incorrect);

  child.Tap("eraserButton");  // a tap selects a cell even with the eraser
  child.Tap(answer[0]);
  EXPECT_FALSE(child.IsShownAsWrong(answer[0]));
  child.Keys("6");
  EXPECT_TRUE(child.IsShownAsFilled(answer[0]));
}

TEST(QSOperationTest, KeysReplaceTheRedDigitsAfterAMistake) {
  Pupil child("operation", "348", "+", "29", "377");
  child.Keys("864");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  child.Keys("7739");  // there's no red digit left for the last key
  EXPECT_EQ(child.Written(2), "377");
}

TEST(QSOperationTest, EmptyCellIsOnlyRedUntilItIsFilled) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Keys("2");
  child.Tap("doneButton");
  const auto emptyCell = child.Row(2)[0];
  ASSERT_TRUE(emptyCell->incorrect);
  child.Keys("6");
  EXPECT_TRUE(child.IsShownAsFilled(emptyCell));
}

TEST(QSOperationTest, DoubleTapOnDoneIsOnlyOneMistake) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Keys("25");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  child.TapAt(child.Find("doneButton")->Position());
  EXPECT_FALSE(child.HasAnswered());
}

// --- The remainder

TEST(QSOperationTest, WrongRemainderIsMarked) {
  Pupil child("operation", "37", "/", "5", "7|2");
  child.Keys("7");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  EXPECT_TRUE(Tweens::IsTweening(*child.Sum().remainderButton->object)) << "the remainder is missing";
  child.Wait(0.5);

  child.Tap("remainderButton");
  child.Keys("3");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  const Ref<Text> written = child.Sum().remainder->Script;
  EXPECT_EQ(written->GetColor(), BrandColor::ErrorRed);

  child.PressKey(Key::Backspace);
  child.Keys("2");
  EXPECT_NE(written->GetColor(), BrandColor::ErrorRed);
  child.Wait(0.5);
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOperationTest, ArrowsMoveBetweenTheLastDigitAndTheRemainder) {
  Pupil child("operation", "137", "/", "4", "34|1");
  child.Tap("remainderButton");  // also selects the remainder
  child.PressKey(Key::Left);
  child.Wait(0.3);
  EXPECT_TRUE(child.IsSelected(child.Row(0).back()));
  child.PressKey(Key::Right);
  child.Wait(0.3);
  child.Keys("1");
  EXPECT_EQ(child.Sum().remainder->MainText(), "1");
}

TEST(QSOperationTest, StartingAgainRemovesTheRemainder) {
  Pupil division("operation", "37", "/", "5", "7|2");
  division.Keys("7");
  division.Tap("doneButton");
  EXPECT_TRUE(division.IsWrong()) << "the remainder is missing";
  division.Tap("remainderButton");
  division.Keys("2");

  division.StartAgain();
  division.Keys("79");  // the 9 mustn't go into a hidden cell
  division.Tap("remainderButton");
  division.Keys("2");
  division.Tap("doneButton");
  EXPECT_TRUE(division.IsCorrect());
}

TEST(QSOperationTest, KeysGoIntoTheAnswerOnceTheRemainderIsHiddenAgain) {
  Pupil child("operation", "52", "/", "4", "13");
  child.Tap("remainderButton");  // shows the remainder
  const auto printedTwo = child.Row(1)[2];
  child.Tap(printedTwo);
  child.Tap("remainderButton");  // hides it
  child.Keys("1");
  EXPECT_EQ(child.Written(1), "452") << "the printed digits never change";
  EXPECT_EQ(child.Written(0), "1_");
}

// --- Notes on the question

TEST(QSOperationTest, StartingAgainClearsTheBlanksInTheQuestion) {
  Pupil sum("operation", "123", "+", "4", "127");
  sum.Tap(sum.Row(1)[1]);
  sum.Keys("0");
  EXPECT_EQ(sum.Written(1), "+04");
  EXPECT_TRUE(sum.HasSomethingToClear());
  sum.StartAgain();
  EXPECT_EQ(sum.Written(1), "+_4");
  EXPECT_FALSE(sum.HasSomethingToClear());
}

TEST(QSOperationTest, PrintedDigitCanBeCrossedOutAndHaveTwoSmallDigits) {
  Pupil child("operation", "52", "/", "4", "13");
  EXPECT_FALSE(child.Sum().superscriptButton->IsPressable()) << "no printed digit is selected yet";
  const auto two = child.Row(1)[2];  // after the 4 and the 5
  child.Tap(two);
  child.Keys("123");
  EXPECT_EQ(two->Superscript->GetText(), "12") << "there's only room for two";

  child.Tap("superscriptButton");  // doesn't switch small digits off, because a printed digit takes no others
  child.PressKey(Key::Backspace);
  EXPECT_EQ(two->Superscript->GetText(), "1");
  child.Tap("strikethroughButton");
  EXPECT_TRUE(two->IsStruckThrough());
}

TEST(QSOperationTest, WorkingRowsGetFullDigitsAfterASmallOneOnAPrintedDigit) {
  for (const char* code : {"operation", "operationusa"}) {
    Pupil child(code, "156", "/", "12", "13|12|36|36|0");
    child.Tap(child.Row(1)[2]);
    child.Keys("1");
    const auto working = child.Row(2).at(1);
    child.Tap(working);
    child.Keys("2");
    EXPECT_EQ(working->MainText(), "2") << code;
  }
}

TEST(QSOperationTest, DoubleTapDoesntUndoTheFirstTap) {
  Pupil child("operation", "37", "/", "5", "7|2");
  auto tapTwice = [&](const char* button) {
    const Vec2 position = child.Find(button)->Position();
    child.Tap(button);
    child.TapAt(position);
  };
  tapTwice("remainderButton");
  EXPECT_TRUE(child.Sum().remainderRow->ActiveSelf());
  child.Keys("2");
  child.Tap("resetButton");
  tapTwice("clearButton");  // it's in a dialog, in front of the remainder button
  EXPECT_FALSE(child.Sum().remainderRow->ActiveSelf());

  const auto seven = child.Row(1)[2];
  child.Tap(seven);
  tapTwice("subscriptButton");
  tapTwice("strikethroughButton");
  child.Keys("1");
  EXPECT_EQ(seven->Subscript->GetText(), "1");
  EXPECT_TRUE(seven->IsStruckThrough());
}
