#include <gtest/gtest.h>

#include "core/colours/Palette.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/numberline/QSNLAdd.h"
#include "questionstyles/numberline/QSNLConsecutive.h"
#include "questionstyles/numberline/QSNLSectioning.h"
#include "questionstyles/numberline/QSSliding.h"

class NumberLineChild : public StyleDriver {
 public:
  using StyleDriver::StyleDriver;

  Ref<SceneObject> Label(int number) {
    auto& line = Style<NumberLineStyle>();
    const bool isShort = line.layout10->ActiveSelf();
    return (isShort ? line.labels10 : line.labels20)->Child(number);
  }
  Ref<Text> TextAt(int number) { return Label(number)->GetInSubtree<Text>(); }
  int Selected() { return Style<QSNLAdd>().SelectedInput()->object->SiblingIndex(); }
};

TEST(NumberLinesTest, LongLineIsUsedUnlessTheShortOneIsRequestedAndSuffices) {
  const struct {
    const char *code, *numbers, *requestedLength;
    bool isLong;
  } cases[] = {{"nladd", "3,7", "10", false},
               {"nladd", "12", "10", true},
               {"nladd", "3", "", true},
               {"nltap", "10", "10", false},
               {"nltap", "3", "10.0", true}};
  for (const auto& [code, numbers, requestedLength, isLong] : cases) {
    NumberLineChild child({.question_type = code, .a = numbers, .b = requestedLength});
    EXPECT_EQ(bool(child.Label(20)), isLong) << code << " " << numbers << " " << requestedLength;
  }
}

TEST(NumberLinesTest, BlankAcceptsTwoDigitsAndLocksOnceRight) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9, 7", .b = "10"});
  EXPECT_EQ(child.TextAt(7)->GetText(), "7") << "it isn't a blank, because numbers with a space are ignored";

  child.Type("712");
  EXPECT_EQ(child.TextAt(3)->GetText(), "71");
  child.Tap("Done");
  EXPECT_TRUE(child.IsWrong());
  for (int i = 0; i < 2; ++i) child.PressKey(Key::Backspace);
  EXPECT_EQ(child.TextAt(3)->GetText(), "_");

  child.Type("3");
  child.Tap("Done");
  EXPECT_EQ(child.Selected(), 9) << "the next blank";
  child.PressKey(Key::Return);  // does nothing, because this blank is still empty
  EXPECT_FALSE(child.HasAnswered());

  // Tab wraps around to the locked blank, which keeps its number. The second Tab is ignored, because it comes too soon.
  for (int i = 0; i < 2; ++i) child.PressKey(Key::Tab);
  EXPECT_EQ(child.Selected(), 3);
  child.Type("5");
  child.Wait(0.4);
  child.Tap(child.Label(9));
  child.Type("9");
  child.Tap({*child.style->object, {850, -300}});  // closing the keypad also marks the answer
  EXPECT_TRUE(child.IsCorrect());
}

TEST(NumberLinesTest, ReturnMarksABlankSelectedWithTheFocusRing) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9", .b = "10"});
  for (Key key : {Key::Escape, Key::Return}) child.PressKey(key);  // shows the focus ring, and presses what it's on
  ASSERT_EQ(child.Selected(), 3);
  for (const char* number : {"3", "9"}) {
    child.Type(number);
    child.PressKey(Key::Return);
    child.Wait(0.4);
  }
  EXPECT_TRUE(child.IsCorrect());
}

TEST(NumberLinesTest, KeypadStaysInTheAnswerAreaWithoutCoveringTheNumbers) {
  NumberLineChild child({.question_type = "nladd", .a = "0,9,10,11,20", .b = "20"});
  const SceneObject& keypad = *child.Style<QSNLAdd>().popup->object;
  const SceneObject& area = *child.style->object;
  for (int number : {0, 9, 10, 11, 20}) {
    child.Tap(child.Label(number));
    const float bottomOfNumber = child.Label(number)->Corners()[0].y;
    for (Vec2 corner : keypad.Corners()) {
      EXPECT_TRUE(area.LocalRect().Contains(area.CanvasToLocal(corner))) << number;
      EXPECT_LT(corner.y, bottomOfNumber) << number;
    }
  }
}

TEST(NumberLinesTest, WrongTapTurnsRedBrieflyAndDuplicateAnswersCountOnce) {
  constexpr Color red = {1, 0, 0, 1}, green = {0, 1, 0, 1};
  NumberLineChild child({.question_type = "nltap", .a = "4,4,5", .b = "10"});
  for (int i = 0; i < 2; ++i) {
    child.Tap(child.Label(2));
    EXPECT_TRUE(child.IsWrong());
    child.Wait(0.4);
    EXPECT_EQ(child.TextAt(2)->GetColor(), red);
  }
  child.Wait(0.4);
  EXPECT_EQ(child.TextAt(2)->GetColor(), Palette::surface);

  for (int i = 0; i < 2; ++i) child.Tap(child.Label(4));
  EXPECT_FALSE(child.HasAnswered()) << "the 5 is missing";
  EXPECT_EQ(child.TextAt(4)->GetColor(), green);
  child.Tap(child.Label(5));
  EXPECT_TRUE(child.IsCorrect());
}

TEST(NumberLinesTest, NewTileReplacesTheOneWithTheSameNumber) {
  // The neighbours of 5 are 4 and 6. The question adds another 6, and a 9.
  StyleDriver child({.question_type = "nlconsecutive", .a = "5", .b = "6,9"});
  std::multimap<std::string, Ref<DragTile>> tiles;
  for (const Ref<DragTile>& tile : child.Style<QSNLConsecutive>().tiles) tiles.emplace(tile->value, tile);
  const Ref<DragTile> four = tiles.find("4")->second;
  const Ref<DragTile> nine = tiles.find("9")->second;
  const Ref<DragTile> six = tiles.lower_bound("6")->second;
  const Ref<DragTile> otherSix = std::next(tiles.lower_bound("6"))->second;

  for (const Ref<DragTile>& tile : {six, otherSix}) {
    child.Drag(tile, "spaceAfter");
    child.Settle();
  }
  EXPECT_LT(Distance(six->object->LocalPosition(), *six->home), 1);

  child.Tap(nine);  // goes to the free space, before the 5
  EXPECT_TRUE(child.IsWrong());
  child.Tap(four);  // there's no free space for it
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  child.Drag(nine, {*child.Find("spaceBefore"), {30, 0}});  // a tap during which the finger slides
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  child.Drag(four, "spaceBefore");
  EXPECT_TRUE(child.IsCorrect());
}

// Waits up to four seconds.
static bool WaitUntilFlashes(StyleDriver& child, const DragTile& tile) {
  const Ref<Graphic> face = tile.object->Find("Face")->Get<Graphic>();
  for (int waits = 0; waits < 40; ++waits) {
    child.Wait(0.1);
    if (face->GetColor() != Palette::surface) return true;
  }
  return false;
}

TEST(NumberLinesTest, CorrectingOneNeighbourAfterTheOtherIsNotAnotherMistake) {
  StyleDriver child({.question_type = "nlconsecutive", .a = "5", .b = "2,9"});
  auto put = [&child](const char* number, const char* space) {
    for (const Ref<DragTile>& tile : child.Style<QSNLConsecutive>().tiles) {
      if (tile->value == number) child.Drag(tile, space);
    }
    child.Settle();
  };
  put("2", "spaceBefore");
  put("9", "spaceAfter");
  EXPECT_TRUE(child.IsWrong());

  put("4", "spaceBefore");
  EXPECT_FALSE(child.HasAnswered());
  const Ref<DragTile> nine = child.Style<QSNLConsecutive>().TileIn(1);
  EXPECT_TRUE(WaitUntilFlashes(child, *nine)) << "the child may think that the question is done";
  put("2", "spaceAfter");
  EXPECT_TRUE(child.IsWrong()) << "another wrong number";
  put("6", "spaceAfter");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(NumberLinesTest, DoubleTapInOneSlowFrameLeavesTheTileInItsSpace) {
  StyleDriver child({.question_type = "nlconsecutive", .a = "5", .b = "6,9"});
  const Ref<DragTile> tile = child.Style<QSNLConsecutive>().tiles.front();
  const Vec2 position = tile->object->CanvasCentre();
  for (int taps = 0; taps < 2; ++taps) {
    Input::ReportPointerPressed(0, position);
    Input::ReportPointerReleased(0, position);
  }
  child.Settle();
  EXPECT_FALSE(tile->IsAtHome());
}

TEST(NumberLinesTest, CutLineOnlyAcceptsDroppedPiecesAndJoinsThem) {
  StyleDriver child({.question_type = "nlsectioning", .b = "20"});
  auto& style = child.Style<QSNLSectioning>();
  ASSERT_EQ(style.Segments().size(), 6u);
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered()) << "the Done button is disabled while the rows are empty";

  const Vec2 home = child.Find("pieceFrom0")->Position();
  child.Drag("pieceFrom0", "row1");
  child.Settle();
  child.Drag("pieceFrom0", "doneButton");  // drops the piece off the board
  child.Settle();
  EXPECT_LT(Distance(child.Find("pieceFrom0")->Position(), home), 1);

  child.Drag("pieceFrom0", "row1");
  child.Settle();
  const auto piecesInRows = std::ranges::count_if(style.Segments(), &QSNLSectioning::Segment::sorted);
  EXPECT_EQ(piecesInRows, 1);
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
  EXPECT_EQ(style.Lines().size(), 4u);  // there's no line from one row to the next

  child.Drag("pieceFrom0", {*child.style->object, {-400, -200}});  // out of its row
  child.Settle();
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
}

TEST(NumberLinesTest, EachSliderScaleHasItsOwnSteps) {
  const struct {
    const char *scale, *startPosition, *rightPosition;  // as authors write them; the default start is 6
    int steps, start, answer;                           // the slider's values
  } cases[] = {{"#BASIC", "6", "12", 2, 1, 2},      {"#THIRDS", "0|#bee", "7", 3, 0, 1},
               {"#QUARTERS", "#bee", "9", 4, 2, 3}, {"#0TO10", "1", "6", 10, 0, 5},
               {"#0TO100DIV5", "3", "11", 5, 1, 5}, {"#NULLCOMPASS", "12", "0", 2, 2, 0}};
  for (const auto& [scale, startPosition, rightPosition, steps, start, answer] : cases) {
    SCOPED_TRACE(scale);
    StyleDriver child({.question = scale, .question_type = "sliding", .a = startPosition, .b = rightPosition});
    Slider& slider = *child.Style<QSSliding>().slider;
    EXPECT_EQ(slider.Maximum(), steps);
    EXPECT_EQ(slider.Value(), start);
    child.Drag(slider.handle, slider.PositionOfValue(answer + 0.3f));  // it snaps to the nearest step
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect());
  }
}
