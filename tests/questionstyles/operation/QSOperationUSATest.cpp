#include <gtest/gtest.h>

#include "Pupil.h"
#include "questionstyles/operation/QSOperationUSA.h"

TEST(QSOperationUSATest, TheAnswerIsMarkedAsOneNumber) {
  const struct {
    std::string answer, keys;  // typed from right to left
    bool isCorrect;
  } cases[] = {{"2.50", "5.2", true},     {"2.05", "5.2", false}, {"3.0", ".3", true}, {"12.5", "521", false},
               {"10.050", "50.01", true}, {"0", "00", true},      {"100", "1", false}};
  for (const auto& [answer, keys, isCorrect] : cases) {
    Pupil child("operationusa", "10", "x", "1", answer);
    child.Keys(keys);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.IsCorrect(), isCorrect) << keys << " for " << answer;
  }
}

TEST(QSOperationUSATest, SpacesAndZerosAtTheEndsDontChangeANumber) {
  EXPECT_EQ(QSOperationUSA::ProcessTrailingZeros(" 010,050"), "10.05") << "a comma is a decimal point";
}

TEST(QSOperationUSATest, OnlyAZeroThatTheNumberNeedsIsShownAsMissing) {
  Pupil child("operationusa", "1.00", "+", "1.05", "2.05");
  constexpr int ones = 0, point = 1, tenths = 2, hundredths = 3;
  child.Keys("5");
  child.Tap(child.Row(2)[point]);
  child.Keys(".2");
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsWrong());
  const auto answer = child.Row(2);
  for (int cell : {ones, point, tenths, hundredths}) EXPECT_EQ(child.IsShownAsWrong(answer[cell]), cell == tenths);

  Pupil other("operationusa", "1.50", "+", "1.00", "2.50");
  other.Tap(other.Row(2)[tenths]);
  other.Keys("6.2");
  other.PressKey(Key::Return);
  EXPECT_TRUE(other.IsWrong());
  EXPECT_FALSE(other.IsShownAsWrong(other.Row(2)[hundredths])) << "2.5 is the same as 2.50";
}

TEST(QSOperationUSATest, AMistakeOnlyClearsTheNotesNextToTheNumbers) {
  Pupil child("operationusa", "48", "+", "7", "55");
  child.Tap(child.Row(1)[1]);
  child.Keys("154");  // a note next to the 7, and then the answer
  EXPECT_EQ(child.Written(1), "+17");
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsWrong());
  EXPECT_EQ(child.Written(1), "+_7");
  EXPECT_EQ(child.Written(2), "45");
}

TEST(QSOperationUSATest, ADigitThatIsCrossedOutCanBeCleared) {
  Pupil child("operationusa", "38", "+", "24", "62");
  child.Tap(child.Row(0)[0]);
  child.Tap("strikethroughButton");
  EXPECT_TRUE(child.HasSomethingToClear());
}

// --- Rows for regrouping

TEST(QSOperationUSATest, UpToThreeRegroupingRowsCanBeAddedAndRemoved) {
  Pupil child("operationusa", "38", "+", "24", "62");
  for (int row = 1; row <= 3; ++row) {
    child.Tap("addButton");  // adds a row at the top
    child.Tap(child.Row(0)[0]);
    child.Keys(std::to_string(row));
  }
  EXPECT_FALSE(child.Style<QSOperationUSA>().addButton->ActiveSelf()) << "there can't be a fourth row";
  child.Picture("operationusa-regrouping");

  child.Tap("bin1");  // removes the middle row
  EXPECT_EQ(child.Row(0)[0]->Subscript->GetText(), "3");
  EXPECT_EQ(child.Row(1)[0]->Subscript->GetText(), "1");
  EXPECT_EQ(child.Written(2), "38");
}

TEST(QSOperationUSATest, DoubleTapAddsOrRemovesOnlyOneRow) {
  Pupil child("operationusa", "38", "+", "24", "62");
  auto doubleTap = [&child](const char* name) {
    constexpr Vec2 upperHalf(0, 30);  // after a row was removed, the next bin is slightly higher
    const SceneObject& button = *child.Find(name);
    const Vec2 position = button.LocalToCanvas().Point(upperHalf);
    child.Tap({button, upperHalf});
    child.TapAt(position);
  };
  doubleTap("addButton");
  EXPECT_EQ(child.Written(1), "38") << "there's one row above the numbers";
  child.Tap("addButton");
  doubleTap("bin0");
  EXPECT_EQ(child.Written(1), "38") << "one of the two rows is left";
}

TEST(QSOperationUSATest, KeysGoIntoTheAnswerAfterAddingARow) {
  Pupil child("operationusa", "38", "+", "24", "62");
  const auto printedThree = child.Row(0)[0];
  child.Tap(printedThree);
  child.Tap("addButton");
  child.Keys("2");
  constexpr int firstNumber = 1, answer = 3;  // the new row is at the top
  EXPECT_EQ(child.Written(firstNumber), "38");
  EXPECT_EQ(child.Written(answer), "_2");
}

TEST(QSOperationUSATest, StartingAgainRemovesTheRegroupingRows) {
  Pupil child("operationusa", "38", "+", "24", "62");
  child.Tap("addButton");
  child.Tap(child.Row(0)[0]);
  child.Keys("1");
  child.StartAgain();
  EXPECT_EQ(child.Written(0), "38");
}
