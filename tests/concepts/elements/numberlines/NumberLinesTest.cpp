#include <gmock/gmock.h>

#include "concepts/elements/numberlines/CEHopNumberLine.h"
#include "concepts/elements/numberlines/CELabelNumberLine.h"
#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/PageFixture.h"
#include "concepts/scrolling/around/TBButton.h"
#include "engine/values/Chars.h"

TEST(LessonFraction, ReadsAndWritesImproperFractionsAndMixedNumbers) {
  const struct {
    const char *text, *improper, *mixed;
    double value;
  } cases[] = {{"3/4", "3/4", "3/4", 0.75},
               {" 1 1/2", "3/2", "1 1/2", 1.5},
               {"-1 3/4", "-7/4", "-1 3/4", -1.75},
               {"-8/4", "-8/4", "-2", -2},
               {"0/4", "0/4", "0", 0},
               {"1/0", "1/1", "1", 1},
               {"+2.5", "5/2", "2 1/2", 2.5},
               {"", "0/1", "0", 0},
               {"a/b", "0/1", "0", 0}};  // anything that isn't a number counts as 0
  for (const auto& [text, improper, mixed, value] : cases) {
    Fraction fraction(text);
    EXPECT_EQ(fraction.ToMixed(), mixed);
    EXPECT_EQ(Fraction::GetDecimalFromFraction(fraction), value) << text;
    EXPECT_EQ(fraction.ToImproper(), improper);
  }
}

TEST(LessonFraction, IsInvalidIfASpaceOrSlashIsMisplaced) {
  constexpr char invalidFraction[] = "-1 -1/-1";
  for (const char* text : {"1/2/3", "1 2 3", "1 1/2 "}) EXPECT_EQ(Fraction(text).ToString(), invalidFraction) << text;
}

TEST(LessonFraction, FindsTheSimplestFractionAndAlwaysEnds) {
  constexpr char noFraction[] = "-1 -1/1";
  const std::pair<double, const char*> cases[] = {{0.333333, "1/3"}, {3.14159, "355/113"},   {2.999999, "3/1"},
                                                  {1e-8, "0/1"},     {INFINITY, noFraction}, {NAN, noFraction}};
  for (auto [value, text] : cases) EXPECT_EQ(Fraction::RealToFraction(value).ToString(), text);
}

class LessonNumberLines : public ScrollingPageFixture {
 protected:
  Ref<CENumberLine> line;

  void OpenLine(const std::string& lines) {
    OpenLesson("your turn\n" + lines);
    line = Nth<CENumberLine>();
    ASSERT_TRUE(ScrollTo(app, *page, *line->object));
  }
  // Returns a point on the line. Its marks are counted from 1, so on a line that starts at 0, At(3) is the number 2.
  Vec2 At(double division) { return line->axis->LocalToCanvas().Point({line->DivisionToX(division), 0}); }
  // Returns all labels, such as "0, _, 2". Hidden ones are "_".
  std::string Labels() {
    std::vector<std::string> texts;
    for (const auto& label : line->labelList) {
      const bool isVisible = label->label->Opacity() > 0;
      texts.push_back(isVisible ? label->PlainText() : "_");
    }
    return Chars::Join(texts, ", ");
  }
  size_t HopCount() { return line->object->GetAllInSubtree<NumberLineHop>().size(); }
};

// A line from 0 to 4. At first, the arrow points at 0, and only the labels at both ends are visible.
class LessonArrow : public LessonNumberLines {
 protected:
  Ref<Graphic> arrow;

  LessonArrow() {
    OpenLine("line: Find 3. | 0..4 | 3\n  set hideLabels: yes");
    arrow = Nth<CELabelNumberLine>()->arrow;
  }
  Vec2 AtNumber(double number) { return At(number + 1); }
};

TEST_F(LessonNumberLines, LabelsFollowTheFirstValueAndTheStep) {
  const std::pair<const char*, const char*> cases[] = {{"0..1 by 0.25 | 1", "0, 0.25, 0.50, 0.75, 1"},
                                                       {"0..1 by 1/4 | 1", "0, 1/4, 2/4, 3/4, 1"},
                                                       {"1/2..7/6 by 1/3 | 7/6", "3/6, 5/6, 7/6"},
                                                       {"2000..-1000 by -1000 | 0", "2,000, 1,000, 0, -1,000"}};
  for (auto [written, labels] : cases) {
    OpenLine(std::string("line: Find it. | ") + written);
    EXPECT_EQ(Labels(), labels);
  }
}

TEST_F(LessonNumberLines, FractionsCanBeNegative) {
  for (auto [answer, mark] : {std::pair("-1/4", 8), {"-1", 5}, {"-1 1/4", 4}}) {
    OpenLine(std::string("line: Find it. | -2..1 by 1/4 | ") + answer);
    Drag(Nth<CELabelNumberLine>()->arrow, At(mark));
    Tap("gradeButton");
    EXPECT_TRUE(line->markedCorrect) << answer;
  }
}

// The record contains the smallest and the largest right answer.
TEST_F(LessonNumberLines, AnswerCanBeFoundEvenIfItsMaximumIsMissing) {
  for (const char* written : {"0..4 | 3", "0..1 by 1/4 | 3/4"}) {
    OpenLine(std::string("line: Find it. | ") + written + "\n  set maxTargetValue: 0");
    Drag(Nth<CELabelNumberLine>()->arrow, At(4));
    Tap("gradeButton");
    EXPECT_TRUE(line->markedCorrect) << written;
  }
}

TEST_F(LessonArrow, MovesToATapOnceItIsSelected) {
  Tap(AtNumber(2));
  EXPECT_EQ(line->CurrentValue(), 0) << "the arrow isn't selected yet";

  app.Tap(arrow);
  Tap(arrow);  // a quick second tap mustn't put the arrow down again
  Tap(AtNumber(2));
  EXPECT_EQ(line->CurrentValue(), 2);
}

TEST_F(LessonArrow, StaysWhenTheChildScrollsThePage) {
  Tap(arrow);
  const float position = page->scrollView->Position().y;
  Drag(AtNumber(2), AtNumber(2) - Vec2(0, 150));
  EXPECT_GT(page->scrollView->Position().y, position);
  EXPECT_EQ(line->CurrentValue(), 0);
}

TEST_F(LessonArrow, ShowsAHiddenLabelFromTheCheckUntilItMoves) {
  Drag(arrow, AtNumber(2));
  EXPECT_EQ(Labels(), "0, _, _, _, 4");
  Tap("gradeButton");
  EXPECT_TRUE(line->markedIncorrect);
  EXPECT_EQ(Labels(), "0, _, 2, _, 4");
  app.PictureInAllShapes("lesson-label-line");

  Drag(arrow, AtNumber(3));
  EXPECT_EQ(Labels(), "0, _, _, _, 4");
  Tap("gradeButton");
  EXPECT_TRUE(line->markedCorrect);
}

TEST_F(LessonArrow, CanStayOnTheLeftEndOfTheLineButNotOnTheRight) {
  // The line begins one step before its first label, and ends one step after its last.
  Drag(arrow, AtNumber(2));
  Drag(arrow, AtNumber(5));
  EXPECT_EQ(line->CurrentValue(), 2) << "it goes back from the right end";

  Drag(arrow, AtNumber(-0.8));
  EXPECT_EQ(line->CurrentValue(), -1);
  Tap("moveLeftButton");
  EXPECT_EQ(line->CurrentValue(), -1);
  for (int i = 0; i < 7; i++) Tap("moveRightButton");
  EXPECT_EQ(line->CurrentValue(), 4);
}

TEST_F(LessonArrow, IsSelectedByASlidingTap) {
  Drag(arrow, AtNumber(2));
  app.Wait(0.3);  // or the next tap would be ignored as a double tap
  const Vec2 edgeOfArrow = arrow->object->Position() + Vec2(44, 0);
  Drag(edgeOfArrow, edgeOfArrow + Vec2(12, 0));
  EXPECT_EQ(line->CurrentValue(), 2) << "a sliding tap doesn't move the arrow";
  Tap(AtNumber(3));
  EXPECT_EQ(line->CurrentValue(), 3) << "but it selects the arrow, so the next tap moves it";
}

TEST_F(LessonNumberLines, HopButtonsNeverLeaveTheLine) {
  OpenLine("hops: Add 3. | 0..5 | 0 to 3 | +2, -1");
  EXPECT_EQ(app.Get<TBButton>("hop0")->PlainText(), "+ 2");
  EXPECT_FALSE(app.Get<TBButton>("hop1")->Interactable());
  // 0 + 2 + 2 - 1. The first and the fourth tap would lead to -1 and 6.
  for (const char* button : {"hop1", "hop0", "hop0", "hop0", "hop1"}) Tap(button);
  EXPECT_EQ(line->CurrentValue(), 3);
  EXPECT_EQ(HopCount(), 3u);
  app.PictureInAllShapes("lesson-hops");
  Tap("resetButton");
  EXPECT_EQ(line->CurrentValue(), 0);
  EXPECT_EQ(HopCount(), 0u);
}

TEST_F(LessonNumberLines, FreeHopsEndOnMarksOfTheLine) {
  OpenLine("hops: Hop. | 0..2 by 1/4 | 0 to 3/4");
  Drag(At(1), At(1.4));   // the nearest mark is still the first
  Drag(At(1), At(10.5));  // beyond the last mark
  EXPECT_EQ(HopCount(), 0u);

  Tap(At(3));  // selects the line
  Drag(At(1), At(6.3));
  EXPECT_EQ(HopCount(), 1u) << "a drag makes a hop even after a tap has selected the line";
  EXPECT_EQ(line->CurrentValue(), 1.25);

  Tap(At(5));    // selects the line again
  Tap(At(3.7));  // hops back to the nearest mark, which is the fourth
  EXPECT_EQ(HopCount(), 2u);
  EXPECT_EQ(line->CurrentValue(), 0.75);
  app.Picture("lesson-free-hops");
  Tap("gradeButton");
  EXPECT_TRUE(line->markedCorrect);
}

TEST_F(LessonNumberLines, FreeHopSnapsToADecimalMark) {
  OpenLine("hops: Hop. | 0.25..2.25 by 0.5 | 0.25 to 0.75");
  Drag(At(1), At(1.95));
  EXPECT_EQ(line->CurrentValue(), 0.75);
  app.Picture("lesson-upright-labels");
}

TEST_F(LessonNumberLines, NumberLineExampleShowsItsHops) {
  const std::tuple<const char*, size_t, double> cases[] = {
      {"93 to 100", 1, 100}, {"90 to 99 | +3", 3, 99}, {"90 to 97 | +3", 3, 97}, {"99 to 95 | -1", 4, 95}};
  for (const auto& [written, hopCount, end] : cases) {
    OpenLine(std::string("show hops: 90..100 | ") + written);
    EXPECT_EQ(HopCount(), hopCount) << written;
    EXPECT_EQ(line->CurrentValue(), end) << written;
  }
  app.Picture("lesson-shown-hops");
}
