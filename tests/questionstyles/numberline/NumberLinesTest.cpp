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
  } cases[] = {
      {"nladd", "3,7", "10", false},  // both are on the short line
      {"nladd", "12", "10", true},    // 12 isn't on the short line
      {"nladd", "3", "", true},       // not requested
      {"nltap", "10", "10", false},   // 10 is still on the short line
      {"nltap", "3", "10.0", true},   // nltap only accepts the exact text "10"
  };
  for (const auto& [code, numbers, requestedLength, isLong] : cases) {
    NumberLineChild child({.question_type = code, .a = numbers, .b = requestedLength});
    const bool hasLabel20 = bool(child.Label(20));
    EXPECT_EQ(hasLabel20, isLong) << code << " " << numbers << " " << requestedLength;
  }
}

TEST(NumberLinesTest, NumberAfterASpaceIsNotABlank) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9, 7", .b = "10"});
  EXPECT_EQ(child.TextAt(3)->GetText(), "_");
  EXPECT_EQ(child.TextAt(7)->GetText(), "7");
}

TEST(NumberLinesTest, BlankTakesTwoDigits) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9", .b = "10"});
  child.Type("712");
  EXPECT_EQ(child.TextAt(3)->GetText(), "71");
  child.Tap("Done");
  EXPECT_TRUE(child.IsWrong());
  for (int i = 0; i < 2; ++i) child.PressKey(Key::Backspace);
  EXPECT_EQ(child.TextAt(3)->GetText(), "_");
}

TEST(NumberLinesTest, RightNumberStaysInItsBlank) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9", .b = "10"});
  child.Type("3");
  child.Tap("Done");
  EXPECT_EQ(child.Selected(), 9) << "the next blank";

  child.PressKey(Key::Tab);
  EXPECT_EQ(child.Selected(), 3) << "after the last blank, Tab goes back to the first";
  child.Type("5");
  EXPECT_EQ(child.TextAt(3)->GetText(), "3");
}

TEST(NumberLinesTest, DoubleTabOnlyMovesToTheNextBlank) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9", .b = "10"});
  ASSERT_EQ(child.Selected(), 3);
  for (int presses = 0; presses < 2; ++presses) child.PressKey(Key::Tab);
  EXPECT_EQ(child.Selected(), 9);
}

TEST(NumberLinesTest, ReturnDoesNothingWhileTheBlankIsEmpty) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9", .b = "10"});
  child.Type("3");
  for (int presses = 0; presses < 2; ++presses) child.PressKey(Key::Return);
  EXPECT_EQ(child.Selected(), 9);
  EXPECT_FALSE(child.HasAnswered()) << "the second press has marked the empty blank";
}

TEST(NumberLinesTest, ClosingTheKeypadAlsoMarksTheAnswer) {
  NumberLineChild child({.question_type = "nladd", .a = "3,9", .b = "10"});
  child.Type("3");
  child.Tap("Done");
  child.Type("9");
  const Vec2 besideTheKeypad = {850, -300};
  child.Tap({*child.style->object, besideTheKeypad});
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

TEST(NumberLinesTest, WrongNumberIsRedForAMomentAfterEachTap) {
  constexpr Color red = {1, 0, 0, 1};
  NumberLineChild child({.question_type = "nltap", .a = "4,4,5", .b = "10"});
  for (int taps = 0; taps < 2; ++taps) {  // the second tap starts the time again
    child.Tap(child.Label(2));
    EXPECT_TRUE(child.IsWrong());
    child.Wait(0.4);
    EXPECT_EQ(child.TextAt(2)->GetColor(), red);
  }
  child.Wait(0.4);
  EXPECT_EQ(child.TextAt(2)->GetColor(), Palette::surface);
}

TEST(NumberLinesTest, AnswerThatIsListedTwiceCountsOnce) {
  constexpr Color green = {0, 1, 0, 1};
  NumberLineChild child({.question_type = "nltap", .a = "4,4,5", .b = "10"});
  for (int taps = 0; taps < 2; ++taps) child.Tap(child.Label(4));
  EXPECT_FALSE(child.HasAnswered()) << "the 5 is missing";
  EXPECT_EQ(child.TextAt(4)->GetColor(), green);
  child.Tap(child.Label(5));
  EXPECT_TRUE(child.IsCorrect());
}

static std::vector<Ref<DragTile>> TilesWith(StyleDriver& child, const std::string& number) {
  std::vector<Ref<DragTile>> tiles = child.Style<QSNLConsecutive>().tiles;
  std::erase_if(tiles, [&](const Ref<DragTile>& tile) { return tile->value != number; });
  return tiles;
}

TEST(NumberLinesTest, NewTileReplacesTheOneWithTheSameNumber) {
  // The neighbours of 5 are 4 and 6. The question adds another 6, and a 9.
  StyleDriver child({.question_type = "nlconsecutive", .a = "5", .b = "6,9"});
  const std::vector<Ref<DragTile>> sixes = TilesWith(child, "6");
  ASSERT_EQ(sixes.size(), 2u);
  for (const Ref<DragTile>& six : sixes) {
    child.Drag(six, "spaceAfter");
    child.Settle();
  }
  EXPECT_LT(Distance(sixes[0]->object->LocalPosition(), *sixes[0]->home), 1) << "the first 6 should have gone home";
}

TEST(NumberLinesTest, TappedTileNeedsAFreeSpace) {
  StyleDriver child({.question_type = "nlconsecutive", .a = "5", .b = "6,9"});
  const Ref<DragTile> four = TilesWith(child, "4").at(0);
  const Ref<DragTile> six = TilesWith(child, "6").at(0);
  const Ref<DragTile> nine = TilesWith(child, "9").at(0);
  child.Drag(six, "spaceAfter");
  child.Settle();
  child.Tap(nine);  // goes to the free space, before the 5
  EXPECT_TRUE(child.IsWrong());

  child.Tap(four);  // there's no free space for it
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_TRUE(four->IsAtHome());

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

TEST(NumberLinesTest, DoneIsIgnoredWhileNoPieceOfTheCutLineIsInARow) {
  StyleDriver child({.question_type = "nlsectioning", .b = "20"});
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
}

TEST(NumberLinesTest, PieceStaysInItsRowUnlessItIsDroppedOffTheBoard) {
  StyleDriver child({.question_type = "nlsectioning", .b = "20"});
  const Ref<SceneObject> piece = child.Find("pieceFrom0");
  const Vec2 home = piece->Position();
  child.Drag(piece, "row1");
  child.Settle();
  child.Drag(piece, "doneButton");  // off the board
  child.Settle();
  EXPECT_LT(Distance(piece->Position(), home), 1);

  child.Drag(piece, "row1");
  child.Settle();
  const auto piecesInRows =
      std::ranges::count_if(child.Style<QSNLSectioning>().Segments(), &QSNLSectioning::Segment::sorted);
  EXPECT_EQ(piecesInRows, 1);
}

TEST(NumberLinesTest, LinesJoinTheThreePiecesInEachRow) {
  StyleDriver child({.question_type = "nlsectioning", .b = "20"});
  auto& style = child.Style<QSNLSectioning>();
  ASSERT_EQ(style.Segments().size(), 2u * 3) << "a line up to 20 is cut into six pieces, for two rows";
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
  EXPECT_EQ(style.Lines().size(), 2u * 2) << "there's no line from one row to the next";
}

TEST(NumberLinesTest, TakingAPieceOutMakesTheCutLineWrong) {
  StyleDriver child({.question_type = "nlsectioning", .b = "20"});
  child.AnswerRight();
  ASSERT_TRUE(child.IsCorrect());
  child.Drag("pieceFrom0", {*child.style->object, {-400, -200}});  // out of its row
  child.Settle();
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
}

TEST(NumberLinesTest, EachSliderScaleHasItsOwnSteps) {
  // Authors write positions in twelfths of the bar, from 0 to 12, or as the marks of a number line, from 1 to 11. The
  // slider counts the places where it can stop, from 0.
  const struct {
    const char *scale, *startPosition, *rightPosition;
    int steps, start, answer;                          // the slider's values
  } cases[] = {{"#BASIC", "6", "12", 2, 1, 2},         // stops at 0, 6 and 12
               {"#THIRDS", "0|#bee", "7", 3, 0, 1},    // stops at 0, 4, 8 and 12, and 7 means the stop before it
               {"#QUARTERS", "#bee", "9", 4, 2, 3},    // stops at 0, 3, 6, 9 and 12, and starts at 6 by default
               {"#0TO10", "1", "6", 10, 0, 5},         // stops at each mark
               {"#0TO100DIV5", "3", "11", 5, 1, 5},    // stops at every other mark: 1, 3, 5, 7, 9 and 11
               {"#NULLCOMPASS", "12", "0", 2, 2, 0}};  // stops at 0, 6 and 12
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
