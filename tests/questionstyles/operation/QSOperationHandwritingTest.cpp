// Tests digits that a child writes into the cells with a finger.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "Pupil.h"
#include "engine/tweens/Tween.h"

TEST(QSOperationHandwritingTest, DoneIncludesADigitThatIsStillBeingRead) {
  for (const char* code : {"operation", "operationusa"}) {
    Pupil child(code, "35", "+", "37", "72");
    child.Keys("2");
    child.WriteSeven(*child.Row(2)[0]->object);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect()) << code;
  }
}

TEST(QSOperationHandwritingTest, HandwrittenDigitCanStartNextToItsCell) {
  Pupil child("operation", "35", "+", "37", "72");
  const SceneObject& tens = *child.Row(2)[0]->object;
  const SceneObject& ones = *child.Row(2)[1]->object;
  child.Write(ones, {{-68, 30}, {0, 56}, {40, 20}, {-45, -50}, {50, -50}});
  child.Write(tens, {{-68, 80}, {30, 80}, {-10, -45}});
  child.WaitUntilRead();
  EXPECT_EQ(child.Written(2), "72");
  EXPECT_TRUE(child.Sum().canvas->lines.empty());
}

// A small digit is hardly half as high as its cell, and its first stroke can be as short as a tap that slides. Long
// sums also have smaller cells.
TEST(QSOperationHandwritingTest, ASmallDigitKeepsItsFirstStroke) {
  using Points = std::vector<Vec2>;
  auto shrink = [](Points points) {
    for (Vec2& point : points) point = point * 0.85f;
    return points;
  };
  const Points angle = {{-4, 28}, {-14, -2}, {16, -2}};
  const Points ring = {{12, 18}, {6, 27}, {-4, 29}, {-13, 24}, {-14, 12}, {-6, 4}, {5, 5}, {12, 14}};
  const std::pair<char, std::vector<Points>> digits[] = {{'4', {angle, {{8, 16}, {6, -30}}}},
                                                         {'9', {ring, {{13, 28}, {11, -30}}}}};
  for (const auto& [digit, strokes] : digits) {
    for (const char* answers : {"214", "214|8|5|4|16|16|0"}) {
      Pupil child("operation", "856", "/", "4", answers);
      for (const Points& stroke : strokes) child.Write(*child.Row(0).back()->object, shrink(stroke));
      child.WaitUntilRead();
      EXPECT_EQ(child.Written(0).back(), digit) << answers;
    }
  }
}

TEST(QSOperationHandwritingTest, KeyReplacesAHandwrittenDigit) {
  Pupil child("operation", "3", "+", "4", "7");
  child.Write(*child.Row(2)[0]->object, {{0, 40}, {0, 0}, {0, -40}});  // a one
  child.Keys("7");
  child.WaitUntilRead();
  EXPECT_EQ(child.Written(2), "7");
}

// A handwritten digit is only read after a second. By then, an impatient child may be in another cell, or on the
// keypad. Here, they write a 7 in the first of four cells, go on to the third one, and type a 7 there.
TEST(QSOperationHandwritingTest, LateHandwrittenDigitDoesntChangeTheSelectedCell) {
  const struct {
    std::string keysBefore;
    bool tapsThirdCell;  // or else, types a 2 into the last cell, which selects the third one
    std::string written;
  } cases[] = {{"", true, "7_7_"}, {"", false, "7_72"}, {"25", true, "7_72"}};  // in the last case, 7 replaces a 5
  for (const auto& [keysBefore, tapsThirdCell, written] : cases) {
    Pupil child("operation", "3335", "+", "4437", "7772");
    child.Keys(keysBefore);
    const auto answer = child.Row(2);
    const SceneObject& thirdCell = *answer[2]->object;

    child.Write(*answer[0]->object, {{-38, 54}, {38, 56}, {-8, -55}});  // a seven
    if (tapsThirdCell) child.Drag(thirdCell, {thirdCell, {0, -16}});    // small fingers slide
    else child.Keys("2");
    child.WaitUntilRead();
    EXPECT_TRUE(child.IsSelected(answer[2])) << "the cell should still be selected";
    child.Keys("7");
    EXPECT_EQ(child.Written(2), written);
  }
}

TEST(QSOperationHandwritingTest, HandwrittenRemainderIsReadToo) {
  Pupil child("operation", "38", "/", "5", "7|3");
  child.Keys("7");
  child.Tap("remainderButton");
  child.Write(*child.Sum().remainder->object,
              {{-25, 45}, {25, 45}, {0, 8}, {25, -12}, {5, -45}, {-28, -38}});  // a three
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOperationHandwritingTest, HidingTheRemainderDiscardsADigitThatIsStillBeingRead) {
  Pupil child("operation", "38", "/", "5", "7|3");
  child.Tap("remainderButton");
  child.WriteSeven(*child.Sum().remainder->object);
  child.Tap("remainderButton");  // hides the remainder
  child.Tap("remainderButton");
  child.WaitUntilRead();
  EXPECT_EQ(child.Sum().remainder->MainText(), "");
}

// --- Unreadable drawings

TEST(QSOperationHandwritingTest, DigitCanBeWrittenAgainAfterAnUnreadableDrawing) {
  for (const char* code : {"operation", "operationusa"}) {
    Pupil child(code, "35", "+", "37", "72");
    child.Keys("2");
    const SceneObject& tens = *child.Row(2)[0]->object;
    child.Scribble(tens);
    child.Tap("doneButton");
    child.Settle();  // until the cell has stopped wiggling

    child.WriteSeven(tens);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect()) << code;
  }
}

TEST(QSOperationHandwritingTest, SelectedCellIsStillMarkedAfterAnUnreadableDrawing) {
  Pupil child("operation", "35", "+", "37", "72");
  const auto tens = child.Row(2)[0];
  child.Tap(tens);
  std::vector<Vec2> tremble;  // a finger that rests on the cell, but trembles
  for (int i = 0; i < 60; ++i) tremble.emplace_back(float(i * 7 % 11), float(i * 5 % 9));
  child.Write(*tens->object, tremble);
  child.WaitUntilRead();
  EXPECT_TRUE(child.IsSelected(tens));
  child.Keys("7");
  EXPECT_EQ(child.Written(2), "7_");
}

TEST(QSOperationHandwritingTest, UnreadableDrawingIsNotAMistakeUntilDoneIsTappedAgain) {
  for (const char* code : {"operation", "operationusa"}) {
    for (double pause : {0.0, 1.5}) {
      SCOPED_TRACE(fmt::format("{} {}", code, pause));
      Pupil child(code, "35", "+", "37", "72");
      child.Keys("2");
      const SceneObject& tens = *child.Row(2)[0]->object;
      child.Scribble(tens);
      child.Wait(pause);  // the drawing disappears after a second

      const Vec2 doneButton = child.Find("doneButton")->Position();
      child.TapAt(doneButton);
      EXPECT_TRUE(Tweens::IsTweening(tens)) << "the cell should wiggle";
      child.TapAt(doneButton);  // comes too soon, so it's ignored as a double tap
      EXPECT_FALSE(child.HasAnswered());

      child.Tap("doneButton");  // the child wants to leave the cell empty
      EXPECT_TRUE(child.IsWrong());
    }
  }
}

TEST(QSOperationHandwritingTest, DoneAsksOnceAboutEachUnreadableDrawing) {
  Pupil child("operation", "335", "+", "437", "772");
  child.Keys("2");
  for (int column : {0, 1}) child.Scribble(*child.Row(2)[column]->object);
  child.Wait(1.5);
  for (int column : {1, 0}) {
    child.Tap("doneButton");
    EXPECT_FALSE(child.HasAnswered());
    EXPECT_TRUE(Tweens::IsTweening(*child.Row(2)[column]->object)) << column;
    child.Settle();
  }
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong()) << "the cells must be empty";

  child.Scribble(*child.Row(2)[0]->object);
  child.Wait(1.5);
  child.StartAgain();
  child.Keys("2");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong()) << "cleared drawings aren't asked about";
}
