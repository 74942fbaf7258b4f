#include "concepts/elements/diagrams/CEClock.h"
#include "concepts/elements/diagrams/CEFractionDiagram.h"
#include "concepts/scrolling/PageFixture.h"

class LessonDiagrams : public ScrollingPageFixture {
 protected:
  // Returns a point on the disc, at this fraction of a full turn from the top.
  static Vec2 PointOnDisc(const SceneObject& disc, float turn) {
    const float angle = 2 * std::numbers::pi_v<float> * turn;
    return disc.Position() + Vec2(std::sin(angle), std::cos(angle)) * 130;
  }
  void TurnMinuteHand(const CEClock& clock, const std::vector<float>& minutes) {
    app.Press(clock.handle->knob);
    for (float minute : minutes) app.MoveTo(PointOnDisc(*clock.dial, minute / 60));
    app.Release();
    app.Settle();
  }
};

// More than ten parts are in two rows, which must have the same length.
TEST_F(LessonDiagrams, NumberOfPartsIsLimitedToWhatFits) {
  const struct {
    const char* shape;
    int requestedParts;
    bool isTwentyFrame;
    size_t parts;
  } cases[] = {{"Bar", 1, false, 2},  {"Bar", 13, false, 12},    {"Bar", 25, false, 20},
               {"Bar", 40, true, 40}, {"Circle", 30, false, 16}, {"Star", 4, false, 0}};  // stars can't be divided
  ConceptData lesson = LessonOf("show shade: 1/2 | bar");
  for (const auto& [shape, requestedParts, isTwentyFrame, parts] : cases) {
    CDElement& record = LastLayoutOf(lesson).frames.at(0).elements.at(0);
    record.imageName = shape;
    record.maxValue = requestedParts;
    record.twentyFrame = isTwentyFrame;
    Open(lesson);
    EXPECT_EQ(Nth<CEFractionDiagram>()->segments.size(), parts) << shape << requestedParts;
  }
}

TEST_F(LessonDiagrams, LockedSectorsCountButCannotChange) {
  auto& circle = OpenTask<CEFractionDiagram>(
      "shade: Shade. | 2/3 | circle\n  set startingValue: 1\n"
      "  set textType: Percentage");
  constexpr float lockedSector = 0.2f, secondSector = 0.5f, lastSector = 0.7f;  // in turns from the top
  auto pointIn = [&](float sector) { return PointOnDisc(*circle.background->object, sector); };
  Tap(pointIn(lockedSector));
  Tap("minusButton");
  EXPECT_EQ(circle.label->GetText(), "33.3\\%");
  for (int i = 0; i < 2; i++) app.TapAt(pointIn(lastSector));
  EXPECT_TRUE(circle.segments[2]->filled) << "a double tap counts once";
  app.PictureInAllShapes("lesson-circle");

  Tap("gradeButton");
  app.Wait(4);  // the star for the right answer blocks taps for a while
  Tap(pointIn(secondSector));
  EXPECT_TRUE(circle.markedCorrect);
  EXPECT_EQ(circle.CurrentValue(), 2) << "a right answer can't be changed";
}

TEST_F(LessonDiagrams, DragTogglesEachCellOnce) {
  auto& bar = OpenTask<CEFractionDiagram>("shade: Shade. | 3/20 | bar\n  set textType: Fraction");
  auto cell = [&](int index) { return bar.segments[index]->object->Position(); };
  app.Press(cell(0));
  app.MoveTo(cell(8));
  app.MoveTo(cell(2));
  app.Release();
  EXPECT_EQ(bar.CurrentValue(), 9);
  app.Picture("lesson-bar");
  app.Drag(cell(8), cell(3));
  EXPECT_EQ(bar.CurrentValue(), 3);
}

TEST_F(LessonDiagrams, SlidingTapOverAnEdgeOnlyFillsTheCellWhereTheFingerWentDown) {
  auto& bar = OpenTask<CEFractionDiagram>("shade: Shade. | 3/20 | bar\n  set textType: Fraction");
  auto cell = [&](int index) { return bar.segments[index]->object->Position(); };
  for (auto [slideLength, tappedCell] : {std::pair(16, 4), std::pair(32, 6)}) {
    const Vec2 edge = (cell(tappedCell) + cell(tappedCell + 1)) / 2;
    const Vec2 start = edge - Vec2(8, 0);
    app.Drag(start, start + Vec2(slideLength, 0));
    EXPECT_TRUE(bar.segments[tappedCell]->filled) << slideLength;
    EXPECT_FALSE(bar.segments[tappedCell + 1]->filled) << slideLength;
  }
}

TEST_F(LessonDiagrams, HourHandFollowsTheMinuteHandAcrossTheHour) {
  // The child turns the hand from 10:55 over the top, and then back.
  auto& clock = OpenTask<CEClock>("clock: Set it. | 23:59\n  set startingValue: 655");
  TurnMinuteHand(clock, {1.5f});
  EXPECT_EQ(clock.CurrentValue(), 11 * 60 + 2);
  TurnMinuteHand(clock, {57.5f});
  EXPECT_EQ(clock.CurrentValue(), 10 * 60 + 58);

  Tap("addMinute");
  EXPECT_EQ(clock.CurrentValue(), 10 * 60 + 59);
  Tap("gradeButton");
  EXPECT_TRUE(clock.markedIncorrect) << "only the minutes are right";
  app.PictureInAllShapes("lesson-digital-clock");
}

TEST_F(LessonDiagrams, ClockWithoutMinutesGoesToTheHourNearestToTheFinger) {
  auto& clock = OpenTask<CEClock>("clock: Set it. | 1:00\n  set numberOfSteps: 60");
  TurnMinuteHand(clock, {15, 29, 35, 40, 45, 50});  // from 12:00 to 12:50
  EXPECT_EQ(clock.CurrentValue(), 60);
}

TEST_F(LessonDiagrams, ClockHandsAreMarkedSeparately) {
  // The clock starts at 4:17, which it rounds to 4:15.
  auto& clock = OpenTask<CEClock>("clock: Set it. | 3:15\n  set startingValue: 257\n  set showArrow: yes");
  Tap("gradeButton");
  EXPECT_TRUE(clock.minuteGrade->correct->IsActive() && clock.hourGrade->incorrect->IsActive());
  app.PictureInAllShapes("lesson-clock");

  Tap("addMinute");
  Tap("resetButton");  // back to 4:15
  Tap("subtractHour");
  Tap("gradeButton");
  app.Wait(4);     // the star for the right answer blocks taps for a while
  Tap("addHour");  // too late to change the right answer
  EXPECT_TRUE(clock.markedCorrect);
  EXPECT_EQ(clock.CurrentValue(), 3 * 60 + 15);
}

TEST_F(LessonDiagrams, GhostHandShowsWhereTheMinuteHandStarted) {
  auto& clock = OpenTask<CEClock>("clock: Set it. | 3:15\n  set startingValue: 257\n  set showArrow: yes");
  EXPECT_FALSE(clock.minuteHandGhost->IsActive());
  Tap("addMinute");
  EXPECT_TRUE(clock.minuteHandGhost->IsActive());
}

TEST_F(LessonDiagrams, ModelsInsideOptionsAreDrawnAndDontBlockTaps) {
  ConceptData lesson = LessonOf("your turn\nchoice: Which are they? | ?1 | ?2 | ?3 | 4");
  CDLayout& choice = LastLayoutOf(lesson);
  choice.height = 720;
  const char* models[] = {"show clock: 3:30", "show shade: 1/4 | circle", "show parts: 4 + 6 = 10"};
  for (size_t option = 0; option < std::size(models); option++) {
    CDElement model = LayoutOf(models[option]).frames.at(0).elements[0];
    model.width = model.height = 300;
    choice.frames.at(option).elements.at(0) = model;
  }
  Open(lesson);

  Ref<Layout> layout = Nth<CEClock>()->Parent()->Parent();
  ASSERT_TRUE(ScrollTo(app, *page, *layout->object));
  EXPECT_EQ(Nth<CEClock>()->CurrentValue(), 3 * 60 + 30);
  app.Picture("lesson-models-in-options");
  for (int option : {0, 1, 2}) Tap(layout->frames[option]);
  EXPECT_TRUE(layout->markedCorrect);
}
