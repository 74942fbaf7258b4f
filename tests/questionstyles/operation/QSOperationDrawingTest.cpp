// Tests lines that a child draws over a sum, and touches that must neither draw nor write anything.
#include <gtest/gtest.h>

#include "Pupil.h"
#include "engine/input/CancelledTouches.h"

TEST(QSOperationDrawingTest, StrokeIsDrawnOverAPrintedDigitButReadFromAnAnswerCell) {
  Pupil child("operation", "3", "+", "4", "7");
  const auto& lines = child.Sum().canvas->lines;
  const SceneObject& three = *child.Row(0)[0]->object;
  child.Stroke({three, {three, {150, 0}}});
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_TRUE(child.HasSomethingToClear());

  child.WriteSeven(*child.Row(2)[0]->object);
  child.WaitUntilRead();
  EXPECT_EQ(child.Written(2), "7");
  EXPECT_EQ(lines.size(), 1u);
}

TEST(QSOperationDrawingTest, EraserRemovesDrawnLinesButNoDigits) {
  Pupil child("operation", "3", "+", "4", "7");
  const SceneObject& three = *child.Row(0)[0]->object;
  const SceneObject& answer = *child.Row(2)[0]->object;
  child.Stroke({three, {three, {150, 0}}});
  child.WriteSeven(answer);
  child.WaitUntilRead();

  child.Tap("eraserButton");
  child.Stroke({answer, three});
  child.WaitUntilRead();
  EXPECT_TRUE(child.Sum().canvas->lines.empty());
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect()) << "the 7 has been erased";
}

TEST(QSOperationDrawingTest, CrossedOutDigitsStayCrossedOutWhenTheSumMoves) {
  // The button adds something to the sum, which moves the rest.
  for (const auto& [code, firstNumber, sign, secondNumber, answer, button] :
       {std::array{"operation", "37", "/", "5", "7|2", "remainderButton"},
        std::array{"operationusa", "38", "+", "24", "62", "addButton"}}) {
    Pupil child(code, firstNumber, sign, secondNumber, answer);
    const SceneObject& digit = *child.Row(1)[1]->object;
    child.Write(digit, {{-50, -50}, {50, 50}});
    const Ref<Line> line = child.Sum().canvas->lines.at(0);
    const Vec2 positionBefore = digit.Position();
    child.Tap(button);
    EXPECT_GT(Distance(digit.Position(), positionBefore), 20) << code;
    const Vec2 endOfLine = line->object->ConvertPointTo(digit, line->Points().back());
    EXPECT_LT(Distance(endOfLine, {50, 50}), 2) << code;
  }
}

TEST(QSOperationDrawingTest, DrawingsPushedOffTheSheetByANewRowAreDeleted) {
  Pupil child("operationusa", "38", "+", "24", "62");
  const SceneObject& sheet = *child.Sum().canvas->object;
  const float nearBottom = 20 - sheet.Height() / 2;
  child.Write(sheet, {{0, nearBottom}, {60, nearBottom}});
  child.Write(sheet, {{0, 0}, {60, 0}});
  ASSERT_EQ(child.Sum().canvas->lines.size(), 2u);
  child.Tap("addButton");
  EXPECT_EQ(child.Sum().canvas->lines.size(), 1u);
}

TEST(QSOperationDrawingTest, SlidingTapSelectsTheCellWithoutWriting) {
  Pupil child("operation", "35", "+", "37", "72");
  child.Keys("27");
  const SceneObject& tens = *child.Row(2)[0]->object;
  for (float slide : {16.f, 26.f, 36.f}) {
    child.Drag(tens, {tens, {0, -slide}});
    child.WaitUntilRead();
    EXPECT_EQ(child.Written(2), "72") << slide;
  }
  child.Keys("8");
  EXPECT_EQ(child.Written(2), "82");
}

TEST(QSOperationDrawingTest, SlidingTapSelectsAWorkingCellWithoutDrawing) {
  Pupil child("operation", "23", "x", "45", "115|920|1035");
  const auto hundreds = child.Row(2)[2];
  child.Drag(hundreds, {*hundreds->object, {0, -32}});
  child.Keys("1");
  EXPECT_EQ(hundreds->MainText(), "1");
  EXPECT_TRUE(child.Sum().canvas->lines.empty());
}

// Touches the object with a palm. The device cancels such touches.
static void TouchWithPalm(Pupil& child, const SceneObject& object, float slide) {
  Input::ReportPointerPressed(0, object.CanvasCentre());
  Input::ReportPointerMoved(0, object.CanvasCentre() + Vec2(slide, 0));
  child.Frame();
  Input::ReportPointerCancelled(0);
  child.WaitUntilRead();
}

TEST(QSOperationDrawingTest, PalmDoesntDrawOnTheSheet) {
  Pupil child("operation", "38", "+", "24", "62");
  for (const SceneObject* object : {child.Sum().canvas->object.Get(), child.Row(0)[0]->object.Get()}) {
    for (float slide : {0.f, 90.f}) {
      TouchWithPalm(child, *object, slide);
      EXPECT_TRUE(child.Sum().canvas->lines.empty()) << object->name << " " << slide;
    }
  }
}

TEST(QSOperationDrawingTest, PalmDoesntChangeDigits) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Keys("25");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  for (const auto& cell : child.Row(2)) {  // a red digit, and a white one on purple
    const Color digitColor = cell->Script->GetColor();
    const Color fillColor = cell->Fill()->GetColor();
    for (float slide : {0.f, 30.f, 300.f}) {
      TouchWithPalm(child, *cell->object, slide);
      EXPECT_EQ(cell->Script->GetColor(), digitColor) << cell->MainText() << " " << slide;
      EXPECT_EQ(cell->Fill()->GetColor(), fillColor) << cell->MainText() << " " << slide;
    }
  }
}
