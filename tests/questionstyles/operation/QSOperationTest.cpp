#include <gtest/gtest.h>

#include "engine/input/CancelledTouches.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/operation/QSOperationUSA.h"

namespace {

class Pupil : public StyleDriver {
 public:
  Pupil(const std::string& code, const std::string& b, const std::string& c, const std::string& d, const std::string& a)
      : StyleDriver({.question_type = code, .a = a, .b = b, .c = c, .d = d}) {}

  // Returns a row's cells from left to right. Rows are counted from the top, without the lines between them.
  std::vector<QSOperation::Tile> Row(int row) {
    for (const Ref<SceneObject>& child : Sum().equation->Children())
      if (auto cells = child->GetAllInSubtree<QSOperationInputTile>(); !cells.empty() && row-- == 0) return cells;
    return {};
  }
  std::string Written(int row) {
    std::string text;
    for (const auto& cell : Row(row)) text += cell->MainText().empty() ? "_" : cell->MainText();
    return text;
  }
  void Keys(const std::string& keys) {
    for (char key : keys) Type(std::string(1, key));
  }
  void StartAgain() {
    Tap("resetButton");
    Tap("clearButton");
  }
  QSOperation& Sum() { return Style<QSOperation>(); }
};

TEST(QSOperationTest, SumsAreFilledFromTheRightAndDivisionsFromTheLeft) {
  const struct {
    std::string b, c, d, a, keys;
    std::vector<std::string> rows;
  } cases[] = {
      {"8", "*", "7", "56|HELP", "65", {"8", "×7", "56"}},
      {"3.45", "+", "12", "15.45", "5451", {"345", "+120_", "1545"}},
      {"96", "/", "4", "24", "24", {"24", "496"}},
      {"23", "x", "45", "115|920|1035", "5110295301", {"__23", "×_45", "__115", "+_920", "_1035"}},
      {"156", "/", "12", "13|12|36|36|0", "123636013", {"_13", "12156", "12_", "_36", "_36", "__0"}},
      {"5", "+", "5", "10", "01", {"5", "+5", "10"}},
  };
  for (const auto& [b, c, d, a, keys, rows] : cases) {
    Pupil child("operation", b, c, d, a);
    child.Keys(keys + "9");  // all cells are full, so the last key does nothing
    for (int i = 0; i < std::ssize(rows); ++i) EXPECT_EQ(child.Written(i), rows[i]) << b << c << d;
    child.PressKey(Key::Return);
    EXPECT_TRUE(child.IsCorrect()) << b << c << d;
  }
}

TEST(QSOperationTest, LinesInALongDivisionSpanTheirOwnDigits) {
  Pupil child("operation", "856", "/", "4", "214|8|5|4|16|16|0");
  const auto sixteen = child.Row(6);
  const Ref<SceneObject> row = sixteen.back()->object->Parent();
  const auto bar = row->Parent()->Child(row->SiblingIndex() + 1)->Find("Drawing")->Corners();
  EXPECT_NEAR(bar[0].x, sixteen[sixteen.size() - 2]->object->Corners()[0].x, 1);
  EXPECT_NEAR(bar[3].x, sixteen.back()->object->Corners()[3].x, 1);
}

TEST(QSOperationTest, OnlyWrongDigitsTurnRedUntilTheyAreTapped) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
  child.Keys("25");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  child.Tap(child.Find("doneButton")->Position());
  EXPECT_FALSE(child.HasAnswered()) << "a double tap isn't a second mistake";
  const auto answer = child.Row(2);
  EXPECT_EQ(answer[0]->Script->GetColor(), BrandColor::ErrorRed);
  EXPECT_FALSE(answer[1]->incorrect);

  child.Tap("eraserButton");
  child.Tap(answer[0]);
  child.Keys("6");
  EXPECT_EQ(answer[0]->Fill()->GetColor(), BrandColor::Purple);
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
  ASSERT_TRUE(child.Row(2)[0]->incorrect);
  child.Keys("6");
  EXPECT_EQ(child.Row(2)[0]->Fill()->GetColor(), BrandColor::Purple);
}

TEST(QSOperationTest, PrintedDigitsNeverChangeButCanHaveSmallOnes) {
  Pupil child("operation", "52", "/", "4", "13");
  EXPECT_FALSE(child.Sum().superscriptButton->IsPressable());
  const auto two = child.Row(1)[2];
  child.Tap(two);
  child.Keys("123");
  child.Tap("superscriptButton");  // the button stays on
  child.PressKey(Key::Backspace);
  child.Tap("strikethroughButton");
  EXPECT_EQ(two->Superscript->GetText(), "1");
  EXPECT_TRUE(two->IsStruckThrough());

  child.Tap("remainderButton");
  child.Tap(two);
  child.Tap("remainderButton");
  child.Keys("1");
  EXPECT_EQ(child.Written(1), "452");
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
  sum.StartAgain();
  EXPECT_EQ(sum.Written(1), "+_4");
  EXPECT_FALSE(sum.Sum().resetButton->toggledOn);
}

TEST(QSOperationTest, ArrowsAndTabMoveTheSelection) {
  Pupil child("operation", "123", "+", "4", "127");
  for (Key key : {Key::Right, Key::Left, Key::Left, Key::Tab}) {
    child.PressKey(key);
    child.Wait(0.3);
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

TEST(QSOperationTest, StrokesAreDrawnOverCellsAndDigitsAreReadFromThem) {
  Pupil child("operation", "3", "+", "4", "7");
  const auto& lines = child.Sum().canvas->lines;
  const SceneObject &three = *child.Row(0)[0]->object, &answer = *child.Row(2)[0]->object;
  child.Stroke({three, {three, {150, 0}}});
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_TRUE(child.Sum().resetButton->toggledOn);

  child.Stroke({{answer, {-30, 40}}, {answer, {30, 40}}, {answer, {-10, -45}}});
  child.Wait(1.2);
  EXPECT_EQ(child.Written(2), "7");
  EXPECT_EQ(lines.size(), 1u);

  child.Tap("eraserButton");
  child.Stroke({answer, three});
  child.Wait(1.2);
  EXPECT_TRUE(lines.empty());
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOperationTest, CrossedOutDigitsStayCrossedOutWhenTheSumMoves) {
  for (const auto& [code, b, c, d, a, button] : {std::array{"operation", "37", "/", "5", "7|2", "remainderButton"},
                                                 std::array{"operationusa", "38", "+", "24", "62", "addButton"}}) {
    Pupil child(code, b, c, d, a);
    const SceneObject& digit = *child.Row(1)[1]->object;
    child.Stroke({{digit, {-50, -50}}, {digit, {50, 50}}});
    const Ref<Line> line = child.Sum().canvas->lines.at(0);
    const Vec2 place = digit.Position();
    child.Tap(button);
    EXPECT_GT(Distance(digit.Position(), place), 20) << code;
    EXPECT_LT(Distance(line->object->ConvertPointTo(digit, line->Points().back()), {50, 50}), 2) << code;
  }
}

TEST(QSOperationTest, DrawingsPushedOffTheSheetByANewRowAreDeleted) {
  Pupil child("operationusa", "38", "+", "24", "62");
  const SceneObject& sheet = *child.Sum().canvas->object;
  child.Stroke({{sheet, {0, 20 - sheet.Height() / 2}}, {sheet, {60, 20 - sheet.Height() / 2}}});
  child.Stroke({{sheet, {0, 0}}, {sheet, {60, 0}}});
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
    child.Wait(1.2);
    EXPECT_EQ(child.Written(2), "72") << slide;
  }
  child.Keys("8");
  EXPECT_EQ(child.Written(2), "82");
}

// Touches the object with a palm. The device cancels such touches.
void Palm(Pupil& child, const SceneObject& object, float way) {
  Input::ReportPointerPressed(0, object.CanvasCentre());
  Input::ReportPointerMoved(0, object.CanvasCentre() + Vec2(way, 0));
  child.Frame();
  Input::ReportPointerCancelled(0);
  child.Wait(1.2);
}

TEST(QSOperationTest, PalmDoesntChangeDigits) {
  Pupil child("operation", "38", "+", "24", "62");
  child.Keys("25");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  for (const auto& cell : child.Row(2)) {  // a red digit, and a white one on purple
    const Color digit = cell->Script->GetColor(), fill = cell->Fill()->GetColor();
    for (float way : {0.f, 30.f, 300.f}) {
      Palm(child, *cell->object, way);
      EXPECT_EQ(cell->Script->GetColor(), digit) << cell->MainText() << " " << way;
      EXPECT_EQ(cell->Fill()->GetColor(), fill) << cell->MainText() << " " << way;
    }
  }
}

TEST(QSOperationTest, PalmDoesntDrawOnTheSheet) {
  Pupil child("operation", "38", "+", "24", "62");
  for (const SceneObject* object : {child.Sum().canvas->object.Get(), child.Row(0)[0]->object.Get()})
    for (float way : {0.f, 90.f}) {
      Palm(child, *object, way);
      EXPECT_TRUE(child.Sum().canvas->lines.empty()) << object->name << " " << way;
    }
}

TEST(QSOperationTest, UnreadableDrawingIsNotAMistake) {
  for (double pause : {0.0, 1.5}) {
    Pupil child("operation", "35", "+", "37", "72");
    child.Keys("2");
    const SceneObject& tens = *child.Row(2)[0]->object;
    child.Stroke({{tens, {-40, 40}}, {tens, {40, -40}}, {tens, {40, 40}}, {tens, {-40, -40}}, {tens, {-40, 40}}});
    child.Wait(pause);  // the drawing disappears after a second
    const Vec2 done = child.Find("doneButton")->Position();
    child.TapAt(done);
    EXPECT_TRUE(Tweens::IsTweening(tens)) << pause;
    child.TapAt(done);
    EXPECT_FALSE(child.HasAnswered()) << pause;
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsWrong()) << "the cell must be empty";
  }
}

TEST(QSOperationTest, DoneAsksOnceAboutEachUnreadableDrawing) {
  Pupil child("operation", "335", "+", "437", "772");
  auto scribble = [&](const SceneObject& cell) {
    child.Stroke({{cell, {-40, 40}}, {cell, {40, -40}}, {cell, {40, 40}}, {cell, {-40, -40}}, {cell, {-40, 40}}});
  };
  child.Keys("2");
  for (int column : {0, 1}) scribble(*child.Row(2)[column]->object);
  child.Wait(1.5);
  for (int column : {1, 0}) {
    child.Tap("doneButton");
    EXPECT_FALSE(child.HasAnswered());
    EXPECT_TRUE(Tweens::IsTweening(*child.Row(2)[column]->object)) << column;
    child.Settle();
  }
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong()) << "the cells must be empty";

  scribble(*child.Row(2)[0]->object);
  child.Wait(1.5);
  child.StartAgain();
  child.Keys("2");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong()) << "cleared drawings aren't asked about";
}

// A small digit is hardly half as high as its cell, and its first stroke can be as short as a tap that slides. Long
// sums also have smaller cells.
TEST(QSOperationTest, ASmallDigitKeepsItsFirstStroke) {
  const std::vector<Vec2> ring = {{12, 18}, {6, 27}, {-4, 29}, {-13, 24}, {-14, 12}, {-6, 4}, {5, 5}, {12, 14}};
  const std::pair<char, std::vector<std::vector<Vec2>>> digits[] = {
      {'4', {{{-4, 28}, {-14, -2}, {16, -2}}, {{8, 16}, {6, -30}}}}, {'9', {ring, {{13, 28}, {11, -30}}}}};
  for (const auto& [digit, strokes] : digits) {
    for (const char* answers : {"214", "214|8|5|4|16|16|0"}) {
      Pupil child("operation", "856", "/", "4", answers);
      const SceneObject& cell = *child.Row(0).back()->object;
      for (const std::vector<Vec2>& stroke : strokes) {
        std::vector<Hand::Target> way;
        for (Vec2 place : stroke) way.push_back({cell, place * 0.85f});
        child.Stroke(way);
      }
      child.Wait(1.2);
      EXPECT_EQ(child.Written(0).back(), digit) << answers;
    }
  }
}

// A handwritten digit is only read after a second. By then, an impatient child may be in another cell, or on the
// keypad.
TEST(QSOperationTest, LateHandwrittenDigitDoesntChangeTheSelectedCell) {
  const struct {
    std::string before;
    bool taps;
    std::string written;
  } cases[] = {{"", true, "7_7_"}, {"", false, "7_72"}, {"25", true, "7_72"}};  // in the last case, 7 replaces a 5
  for (const auto& [before, taps, written] : cases) {
    Pupil child("operation", "3335", "+", "4437", "7772");
    child.Keys(before);
    const auto answer = child.Row(2);
    const SceneObject &cell = *answer[0]->object, &next = *answer[2]->object;
    child.Stroke({{cell, {-38, 54}}, {cell, {38, 56}}, {cell, {-8, -55}}});
    if (taps) child.Drag(next, {next, {0, -16}});  // small fingers slide
    else child.Keys("2");
    child.Wait(1.2);
    EXPECT_EQ(answer[2]->Outline()->Style().color, BrandColor::Purple);
    child.Keys("7");
    EXPECT_EQ(child.Written(2), written);
  }
}

TEST(QSOperationTest, SelectedCellIsStillMarkedAfterAnUnreadableDrawing) {
  Pupil child("operation", "35", "+", "37", "72");
  const auto tens = child.Row(2)[0];
  child.Tap(tens);
  std::vector<Hand::Target> tremble;  // a finger that rests on the cell, but trembles
  for (int i = 0; i < 60; ++i) tremble.push_back({*tens->object, {float(i * 7 % 11), float(i * 5 % 9)}});
  child.Stroke(tremble);
  child.Wait(1.2);
  EXPECT_EQ(tens->Outline()->Style().color, BrandColor::Purple);
  child.Keys("7");
  EXPECT_EQ(child.Written(2), "7_");
}

TEST(QSOperationTest, DoneIncludesADigitThatIsStillBeingRead) {
  for (const char* code : {"operation", "operationusa"}) {
    Pupil child(code, "35", "+", "37", "72");
    child.Keys("2");
    const SceneObject& tens = *child.Row(2)[0]->object;
    child.Stroke({{tens, {-40, 40}}, {tens, {40, -40}}, {tens, {40, 40}}, {tens, {-40, -40}}, {tens, {-40, 40}}});
    child.Tap("doneButton");
    EXPECT_FALSE(child.HasAnswered()) << "an unreadable drawing isn't a mistake";
    child.Settle();  // until the cell has stopped wiggling

    child.Stroke({{tens, {-30, 40}}, {tens, {30, 40}}, {tens, {-10, -45}}});
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect()) << code;
  }
}

TEST(QSOperationTest, HandwrittenDigitCanStartNextToItsCell) {
  Pupil child("operation", "35", "+", "37", "72");
  const SceneObject &tens = *child.Row(2)[0]->object, &ones = *child.Row(2)[1]->object;
  child.Stroke({{ones, {-68, 30}}, {ones, {0, 56}}, {ones, {40, 20}}, {ones, {-45, -50}}, {ones, {50, -50}}});
  child.Stroke({{tens, {-68, 80}}, {tens, {30, 80}}, {tens, {-10, -45}}});
  child.Wait(1.2);
  EXPECT_EQ(child.Written(2), "72");
  EXPECT_TRUE(child.Sum().canvas->lines.empty());
}

TEST(QSOperationTest, HandwrittenRemainderIsReadToo) {
  Pupil child("operation", "38", "/", "5", "7|3");
  child.Keys("7");
  child.Tap("remainderButton");
  const SceneObject& cell = *child.Sum().remainder->object;
  const std::vector<Hand::Target> seven = {{cell, {-30, 40}}, {cell, {30, 40}}, {cell, {-10, -45}}};
  child.Stroke(seven);
  child.Tap("remainderButton");  // hides the remainder
  child.Tap("remainderButton");
  child.Wait(1.2);
  EXPECT_EQ(child.Sum().remainder->MainText(), "");

  child.Stroke(
      {{cell, {-25, 45}}, {cell, {25, 45}}, {cell, {0, 8}}, {cell, {25, -12}}, {cell, {5, -45}}, {cell, {-28, -38}}});
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOperationTest, KeyReplacesAHandwrittenDigit) {
  Pupil child("operation", "3", "+", "4", "7");
  const SceneObject& answer = *child.Row(2)[0]->object;
  child.Stroke({{answer, {0, 40}}, {answer, {0, 0}}, {answer, {0, -40}}});
  child.Keys("7");
  child.Wait(1.2);
  EXPECT_EQ(child.Written(2), "7");
}

TEST(QSOperationTest, DoubleTapDoesntUndoTheFirstTap) {
  Pupil child("operation", "37", "/", "5", "7|2");
  auto tapTwice = [&](const char* button) {
    const Vec2 place = child.Find(button)->Position();
    child.Tap(button);
    child.TapAt(place);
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
    std::string a, keys;  // typed from right to left
    bool isCorrect;
  } cases[] = {{"2.50", "5.2", true},     {"2.05", "5.2", false}, {"3.0", ".3", true}, {"12.5", "521", false},
               {"10.050", "50.01", true}, {"0", "00", true},      {"100", "1", false}};
  for (const auto& [a, keys, isCorrect] : cases) {
    Pupil child("operationusa", "10", "x", "1", a);
    child.Keys(keys);
    child.PressKey(Key::Return);
    EXPECT_EQ(child.IsCorrect(), isCorrect) << keys << " for " << a;
  }
  EXPECT_EQ(QSOperationUSA::ProcessTrailingZeros(" 010,050"), "10.05");
}

TEST(QSOperationUSATest, UpToThreeRegroupingRowsCanBeAddedAndRemoved) {
  Pupil child("operationusa", "38", "+", "24", "62");
  for (int row = 1; row <= 3; ++row) {
    child.Tap("addButton");
    child.Tap(child.Row(0)[0]);
    child.Keys(std::to_string(row));
  }
  EXPECT_FALSE(child.Style<QSOperationUSA>().addButton->ActiveSelf());
  child.Picture("operationusa-regrouping");
  child.Tap("bin1");
  EXPECT_EQ(child.Row(0)[0]->Subscript->GetText(), "3");
  EXPECT_EQ(child.Row(1)[0]->Subscript->GetText(), "1");

  child.Tap(child.Row(2)[0]);
  child.Tap("addButton");  // deselects the printed digit
  child.Keys("2");
  EXPECT_EQ(child.Written(3), "38");
  EXPECT_EQ(child.Written(5), "_2");
  child.StartAgain();
  EXPECT_EQ(child.Written(0), "38");
}

}  // namespace
