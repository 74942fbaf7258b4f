#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/input/CancelledTouches.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/operation/QSOperationUSA.h"

namespace {

class Pupil : public StyleDriver {
 public:
  // Asks for a sum: Pupil("operation", "38", "+", "24", "62"). The answer can also have a remainder, such as "7|2", or
  // all the rows of a long multiplication or division.
  Pupil(const std::string& code, const std::string& firstNumber, const std::string& sign,
        const std::string& secondNumber, const std::string& answer)
      : StyleDriver({.question_type = code, .a = answer, .b = firstNumber, .c = sign, .d = secondNumber}) {}

  // Returns a row's cells from left to right. Rows are counted from the top, without the lines between them.
  std::vector<QSOperation::Tile> Row(int index) {
    std::vector<std::vector<QSOperation::Tile>> rows;
    for (const Ref<SceneObject>& child : Sum().equation->Children()) {
      const auto cells = child->GetAllInSubtree<QSOperationInputTile>();
      if (!cells.empty()) rows.push_back(cells);
    }
    return index < std::ssize(rows) ? rows[index] : std::vector<QSOperation::Tile>();
  }
  // Returns a row's text, with "_" for each empty cell.
  std::string Written(int row) {
    std::string text;
    for (const auto& cell : Row(row)) text += cell->MainText().empty() ? "_" : cell->MainText();
    return text;
  }
  // Types each character on its own.
  void Keys(const std::string& keys) {
    for (char key : keys) Type(std::string(1, key));
  }
  // Draws a line through these points, which are relative to the cell's middle.
  void Write(const SceneObject& cell, const std::vector<Vec2>& points) {
    std::vector<Target> stroke;
    for (Vec2 point : points) stroke.push_back({cell, point});
    Stroke(stroke);
  }
  void WriteSeven(const SceneObject& cell) { Write(cell, {{-30, 40}, {30, 40}, {-10, -45}}); }
  // Draws something that isn't a digit.
  void Scribble(const SceneObject& cell) { Write(cell, {{-40, 40}, {40, -40}, {40, 40}, {-40, -40}, {-40, 40}}); }
  // Waits until a drawing has been read, which takes a second.
  void WaitUntilRead() { Wait(1.2); }
  void StartAgain() {
    Tap("resetButton");
    Tap("clearButton");
  }
  QSOperation& Sum() { return Style<QSOperation>(); }

  // True if the child can start again, because there's something to clear.
  bool HasSomethingToClear() { return Sum().resetButton->toggledOn; }

  // A digit of the answer is red while it's wrong. Once it's filled in, it's white on purple.
  static bool IsShownAsWrong(const QSOperation::Tile& cell) { return cell->Script->GetColor() == BrandColor::ErrorRed; }
  static bool IsShownAsFilled(const QSOperation::Tile& cell) { return cell->Fill()->GetColor() == BrandColor::Purple; }
  // Doesn't work for filled cells, which always have a purple outline.
  static bool IsSelected(const QSOperation::Tile& emptyCell) {
    return emptyCell->Outline()->Style().color == BrandColor::Purple;
  }
};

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

TEST(QSOperationTest, DoneIsIgnoredWhileTheAnswerIsEmpty) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
}

TEST(QSOperationTest, DoubleTapOnDoneIsOnlyOneMistake) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Keys("25");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  child.TapAt(child.Find("doneButton")->Position());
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

TEST(QSOperationTest, SlidingTapSelectsAWorkingCellWithoutDrawing) {
  Pupil child("operation", "23", "x", "45", "115|920|1035");
  const auto hundreds = child.Row(2)[2];
  child.Drag(hundreds, {*hundreds->object, {0, -32}});
  child.Keys("1");
  EXPECT_EQ(hundreds->MainText(), "1");
  EXPECT_TRUE(child.Sum().canvas->lines.empty());
}

TEST(QSOperationTest, StrokeIsDrawnOverAPrintedDigitButReadFromAnAnswerCell) {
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

TEST(QSOperationTest, EraserRemovesDrawnLinesButNoDigits) {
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

TEST(QSOperationTest, CrossedOutDigitsStayCrossedOutWhenTheSumMoves) {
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

TEST(QSOperationTest, DrawingsPushedOffTheSheetByANewRowAreDeleted) {
  Pupil child("operationusa", "38", "+", "24", "62");
  const SceneObject& sheet = *child.Sum().canvas->object;
  const float nearBottom = 20 - sheet.Height() / 2;
  child.Write(sheet, {{0, nearBottom}, {60, nearBottom}});
  child.Write(sheet, {{0, 0}, {60, 0}});
  ASSERT_EQ(child.Sum().canvas->lines.size(), 2u);
  child.Tap("addButton");
  EXPECT_EQ(child.Sum().canvas->lines.size(), 1u);
}

TEST(QSOperationTest, SlidingTapSelectsTheCellWithoutWriting) {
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

// Touches the object with a palm. The device cancels such touches.
void TouchWithPalm(Pupil& child, const SceneObject& object, float slide) {
  Input::ReportPointerPressed(0, object.CanvasCentre());
  Input::ReportPointerMoved(0, object.CanvasCentre() + Vec2(slide, 0));
  child.Frame();
  Input::ReportPointerCancelled(0);
  child.WaitUntilRead();
}

TEST(QSOperationTest, PalmDoesntChangeDigits) {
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

TEST(QSOperationTest, PalmDoesntDrawOnTheSheet) {
  Pupil child("operation", "38", "+", "24", "62");
  for (const SceneObject* object : {child.Sum().canvas->object.Get(), child.Row(0)[0]->object.Get()}) {
    for (float slide : {0.f, 90.f}) {
      TouchWithPalm(child, *object, slide);
      EXPECT_TRUE(child.Sum().canvas->lines.empty()) << object->name << " " << slide;
    }
  }
}

TEST(QSOperationTest, UnreadableDrawingIsNotAMistakeUntilDoneIsTappedAgain) {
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

TEST(QSOperationTest, DoneAsksOnceAboutEachUnreadableDrawing) {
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

// A small digit is hardly half as high as its cell, and its first stroke can be as short as a tap that slides. Long
// sums also have smaller cells.
TEST(QSOperationTest, ASmallDigitKeepsItsFirstStroke) {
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

// A handwritten digit is only read after a second. By then, an impatient child may be in another cell, or on the
// keypad. Here, they write a 7 in the first of four cells, go on to the third one, and type a 7 there.
TEST(QSOperationTest, LateHandwrittenDigitDoesntChangeTheSelectedCell) {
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

TEST(QSOperationTest, SelectedCellIsStillMarkedAfterAnUnreadableDrawing) {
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

TEST(QSOperationTest, DoneIncludesADigitThatIsStillBeingRead) {
  for (const char* code : {"operation", "operationusa"}) {
    Pupil child(code, "35", "+", "37", "72");
    child.Keys("2");
    child.WriteSeven(*child.Row(2)[0]->object);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect()) << code;
  }
}

TEST(QSOperationTest, DigitCanBeWrittenAgainAfterAnUnreadableDrawing) {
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

TEST(QSOperationTest, HandwrittenDigitCanStartNextToItsCell) {
  Pupil child("operation", "35", "+", "37", "72");
  const SceneObject& tens = *child.Row(2)[0]->object;
  const SceneObject& ones = *child.Row(2)[1]->object;
  child.Write(ones, {{-68, 30}, {0, 56}, {40, 20}, {-45, -50}, {50, -50}});
  child.Write(tens, {{-68, 80}, {30, 80}, {-10, -45}});
  child.WaitUntilRead();
  EXPECT_EQ(child.Written(2), "72");
  EXPECT_TRUE(child.Sum().canvas->lines.empty());
}

TEST(QSOperationTest, HandwrittenRemainderIsReadToo) {
  Pupil child("operation", "38", "/", "5", "7|3");
  child.Keys("7");
  child.Tap("remainderButton");
  child.Write(*child.Sum().remainder->object,
              {{-25, 45}, {25, 45}, {0, 8}, {25, -12}, {5, -45}, {-28, -38}});  // a three
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOperationTest, HidingTheRemainderDiscardsADigitThatIsStillBeingRead) {
  Pupil child("operation", "38", "/", "5", "7|3");
  child.Tap("remainderButton");
  child.WriteSeven(*child.Sum().remainder->object);
  child.Tap("remainderButton");  // hides the remainder
  child.Tap("remainderButton");
  child.WaitUntilRead();
  EXPECT_EQ(child.Sum().remainder->MainText(), "");
}

TEST(QSOperationTest, KeyReplacesAHandwrittenDigit) {
  Pupil child("operation", "3", "+", "4", "7");
  child.Write(*child.Row(2)[0]->object, {{0, 40}, {0, 0}, {0, -40}});  // a one
  child.Keys("7");
  child.WaitUntilRead();
  EXPECT_EQ(child.Written(2), "7");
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

TEST(QSOperationTest, OnlyDigitsOfTheAnswerMustBeTyped) {
  Pupil child("operation", "1,200", "+", "50", "1,250");
  child.Keys("0521");
  EXPECT_EQ(child.Written(2), "1,250");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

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

TEST(QSOperationUSATest, ADigitThatIsCrossedOutCanBeCleared) {
  Pupil child("operationusa", "38", "+", "24", "62");
  child.Tap(child.Row(0)[0]);
  child.Tap("strikethroughButton");
  EXPECT_TRUE(child.HasSomethingToClear());
}

TEST(QSOperationUSATest, SpacesAndZerosAtTheEndsDontChangeANumber) {
  EXPECT_EQ(QSOperationUSA::ProcessTrailingZeros(" 010,050"), "10.05") << "a comma is a decimal point";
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

}  // namespace
