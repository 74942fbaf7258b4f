#include "concepts/elements/diagrams/CEClock.h"
#include "concepts/elements/diagrams/CEFractionDiagram.h"
#include "concepts/scrolling/PageFixture.h"

class LessonDiagrams : public ScrollingPageFixture {
 protected:
  template <class T>
  Ref<T> OpenTask(const std::string& lines) {
    OpenLesson("your turn\n" + lines);
    EXPECT_TRUE(ScrollTo(app, *page, *Nth<T>()->object));
    return Nth<T>();
  }
  static Vec2 Towards(const SceneObject& round, float turn) {
    const float angle = 2 * std::numbers::pi_v<float> * turn;
    return round.Position() + Vec2(std::sin(angle), std::cos(angle)) * 130;
  }
  void Turn(const CEClock& clock, const std::vector<float>& minutes) {
    app.Press(clock.handle->knob);
    for (float minute : minutes) app.MoveTo(Towards(*clock.dial, minute / 60));
    app.Release();
    app.Settle();
  }
};

TEST_F(LessonDiagrams, NumberOfPartsIsLimitedToWhatFits) {
  const std::tuple<const char*, int, bool, size_t> cases[] = {{"Bar", 1, false, 2},      {"Bar", 13, false, 12},
                                                              {"Bar", 25, false, 20},    {"Bar", 40, true, 40},
                                                              {"Circle", 30, false, 16}, {"Star", 4, false, 0}};
  ConceptData lesson = LessonOf("show shade: 1/2 | bar");
  for (auto [shape, asked, twentyFrame, parts] : cases) {
    CDElement& record = lesson.layouts[1].frames.at(0).elements.at(0);
    std::tie(record.imageName, record.maxValue, record.twentyFrame) = std::tie(shape, asked, twentyFrame);
    Open(lesson);
    EXPECT_EQ(Nth<CEFractionDiagram>()->segments.size(), parts) << shape << asked;
  }
}

TEST_F(LessonDiagrams, LockedSectorsCountButCannotChange) {
  auto circle = OpenTask<CEFractionDiagram>(
      "shade: Shade. | 2/3 | circle\n  set startingValue: 1\n"
      "  set textType: Percentage");
  Tap(Towards(*circle->background->object, 0.2f));
  Tap("minusButton");
  EXPECT_EQ(circle->label->GetText(), "33.3\\%");
  for (int i = 0; i < 2; i++) app.TapAt(Towards(*circle->background->object, 0.7f));
  EXPECT_TRUE(circle->segments[2]->filled) << "a double tap counts once";
  app.PictureInAllShapes("lesson-circle");
  Tap("gradeButton");
  app.Wait(4);
  Tap(Towards(*circle->background->object, 0.5f));
  EXPECT_TRUE(circle->markedCorrect);
  EXPECT_EQ(circle->CurrentValue(), 2);
}

TEST_F(LessonDiagrams, DragTogglesEachCellOnce) {
  auto bar = OpenTask<CEFractionDiagram>("shade: Shade. | 3/20 | bar\n  set textType: Fraction");
  auto cell = [&](int index) { return bar->segments[index]->object->Position(); };
  app.Press(cell(0));
  app.MoveTo(cell(8));
  app.MoveTo(cell(2));
  app.Release();
  EXPECT_EQ(bar->CurrentValue(), 9);
  app.Picture("lesson-bar");
  app.Drag(cell(8), cell(3));
  EXPECT_EQ(bar->CurrentValue(), 3);

  for (auto [slide, tapped] : {std::pair(16, 4), std::pair(32, 6)}) {
    const Vec2 edge = (cell(tapped) + cell(tapped + 1)) / 2;
    app.Drag(edge - Vec2(8, 0), edge + Vec2(slide - 8, 0));
    EXPECT_TRUE(bar->segments[tapped]->filled) << slide;
    EXPECT_FALSE(bar->segments[tapped + 1]->filled) << "a sliding tap over the edge by " << slide;
  }
}

TEST_F(LessonDiagrams, HourHandFollowsTheMinuteHandAcrossTheHour) {
  auto clock = OpenTask<CEClock>("clock: Set it. | 23:59\n  set startingValue: 655");
  Turn(*clock, {1.5f});
  EXPECT_EQ(clock->CurrentValue(), 11 * 60 + 2);
  Turn(*clock, {57.5f});
  EXPECT_EQ(clock->CurrentValue(), 10 * 60 + 58);
  Tap("addMinute");
  Tap("gradeButton");
  app.PictureInAllShapes("lesson-digital-clock");

  clock = OpenTask<CEClock>("clock: Set it. | 1:00\n  set numberOfSteps: 60");
  Turn(*clock, {15, 29, 35, 40, 45, 50});
  EXPECT_EQ(clock->CurrentValue(), 60);
}

TEST_F(LessonDiagrams, ClockHandsAreMarkedSeparately) {
  auto clock = OpenTask<CEClock>("clock: Set it. | 3:15\n  set startingValue: 257\n  set showArrow: yes");
  Tap("gradeButton");
  EXPECT_TRUE(clock->minuteGrade->correct->IsActive() && clock->hourGrade->incorrect->IsActive());
  app.PictureInAllShapes("lesson-clock");
  Tap("addMinute");
  EXPECT_TRUE(clock->minuteHandGhost->IsActive());
  Tap("resetButton");
  Tap("subtractHour");
  Tap("gradeButton");
  app.Wait(4);
  Tap("addHour");
  EXPECT_TRUE(clock->markedCorrect);
  EXPECT_EQ(clock->CurrentValue(), 195);
}

TEST_F(LessonDiagrams, ModelsInsideOptionsAreDrawnAndDontBlockTaps) {
  ConceptData lesson = LessonOf("your turn\nchoice: Which are they? | ?1 | ?2 | ?3 | 4");
  CDLayout& choice = lesson.layouts[lesson.layouts.size() - 2];
  choice.height = 720;
  int option = 0;
  for (const char* model : {"show clock: 3:30", "show shade: 1/4 | circle", "show parts: 4 + 6 = 10"}) {
    CDElement& record = choice.frames.at(option++).elements.at(0) = LessonOf(model).layouts[1].frames.at(0).elements[0];
    record.width = record.height = 300;
  }
  Open(lesson);
  Ref<Layout> layout = Nth<CEClock>()->Parent()->Parent();
  ASSERT_TRUE(ScrollTo(app, *page, *layout->object));
  EXPECT_EQ(Nth<CEClock>()->CurrentValue(), 210);
  app.Picture("lesson-models-in-options");
  for (int right : {0, 1, 2}) Tap(layout->frames[right]);
  EXPECT_TRUE(layout->markedCorrect);
}
