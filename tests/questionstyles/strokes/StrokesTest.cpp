#include <gtest/gtest.h>

#include "engine/input/CancelledTouches.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/strokes/QSGrid.h"

// What a style reports about the child's last stroke
constexpr int notMarked = 0, right = 1, wrong = -1;

static void Cut(StyleDriver& child, Vec2 from, Vec2 to) {
  child.Drag({*child.Find("drawingCanvas"), from}, {*child.Find("drawingCanvas"), to});
}

TEST(QSChopTest, CutMustGoThroughTheCentreAtTheRightAngle) {
  struct Case {
    std::string cut;
    std::string angle;  // of the right cut, in degrees counter-clockwise from the vertical
    Vec2 from, to;      // relative to the centre of the picture
    int status;
  };
  const Case cases[] = {
      {"upwards", "0", {0, -220}, {4, 220}, right},
      {"downwards", "360", {0, 220}, {0, -220}, right},
      {"across", "270", {-220, 0}, {220, 0}, right},
      {"from corner to corner", "-45", {160, 160}, {-160, -160}, right},
      {"upwards instead of from corner to corner", "-45", {-18, -220}, {18, 220}, wrong},
      {"slightly too slanted", "0", {-35, 220}, {35, -220}, wrong},
      {"through the side of the picture", "0", {200, -220}, {200, 220}, wrong},
      {"too short", "0", {0, 150}, {0, -150}, notMarked},
      {"beside the picture", "0", {400, 220}, {400, -220}, notMarked},
      {"between the wrong corners", "45", {160, 160}, {-160, -160}, wrong},
      {"slightly beside the centre", "0", {60, 260}, {70, -260}, wrong},
      {"slightly beside the centre, upwards", "0", {70, -260}, {60, 260}, wrong},
      {"ends soon after the centre", "0", {8, 300}, {20, -100}, right},
      {"starts shortly before the centre", "0", {20, -100}, {8, 300}, right},
      {"long, and therefore allowed to miss the centre by more", "90", {-600, 60}, {500, 40}, right},
      {"the same from right to left", "90", {500, 40}, {-600, 60}, right},
  };
  for (const Case& example : cases) {
    StyleDriver child({.question_type = "chop", .a = "#shape_square", .b = example.angle});
    Cut(child, example.from, example.to);
    child.Wait(1.6);
    EXPECT_EQ(child.style->SubmitStatus(), example.status) << example.cut;
  }
}

TEST(QSChopTest, PictureIsUprightForTheNextCut) {
  StyleDriver child({.question_type = "chop", .a = "#shape_square", .b = "90|0"});  // first across, then downwards
  Cut(child, {-220, 0}, {220, 0});
  Cut(child, {0, 220}, {0, -220});  // does nothing, because the halves are still moving apart
  child.Wait(0.8);
  child.Picture("chop-split");
  child.Wait(0.8);

  EXPECT_FALSE(child.HasAnswered());
  for (const char* half : {"leftSide", "rightSide"}) {
    EXPECT_NEAR(std::remainder(child.Find(half)->CanvasRotation(), 360), 0, 0.1);
  }
}

TEST(QSChopTest, AnimationsOfTheQuestionScreenContinueDuringACut) {
  StyleDriver child({.question_type = "chop", .a = "#shape_square", .b = "90|0"});
  const Tween animation = Tweens::Number(*child.screen, 0, 1, /*seconds=*/5, [](float) {});
  Cut(child, {-220, 0}, {220, 0});
  child.Wait(1.6);
  EXPECT_TRUE(animation.IsRunning());
}

static Vec2 OnGrid(StyleDriver& child, int column, int row) {
  return child.Find("sheet")->LocalToCanvas().Point(child.Style<QSGrid>().PointPosition({column, row}));
}

struct GridTask {
  std::string toDraw;          // points and lines, such as "(5,5)|(1,1),(3,2)"
  std::string printed;         // what's on the grid at first
  int mistakesUntilWrong = 1;  // any before that don't count
};
// The child can draw points and lines on a grid whose axes are at its edges.
static Question GridQuestion(const GridTask& task) {
  return {.question_type = "grid",
          .a = task.toDraw,
          .b = task.printed,
          .c = "SIMPLEAXIS",
          .d = std::to_string(task.mistakesUntilWrong) + "|lines,points"};
}

TEST(QSGridTest, SlidingTapDrawsThePointWhereItStarted) {
  StyleDriver child(GridQuestion({.toDraw = "(5,5)"}));
  const Vec2 point = OnGrid(child, 5, 5);
  const Vec2 nextPoint = OnGrid(child, 6, 5);
  child.Drag(Lerp(point, nextPoint, 0.4f), Lerp(point, nextPoint, 0.6f));
  child.Wait(1.6);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSGridTest, DrawingOnAnAxisOrOverSomethingElseIsNotAMistake) {
  StyleDriver child(GridQuestion({.toDraw = "(5,5)|(1,1),(3,2)", .printed = "(7,7),(9,7){red}"}));
  child.Tap(OnGrid(child, 3, 0));                        // on an axis, where the child can't draw
  child.Drag(OnGrid(child, 9, 7), OnGrid(child, 7, 7));  // the printed line
  for (int times = 0; times < 2; ++times) {
    child.Tap(OnGrid(child, 5, 5));  // a right point, and again in the same place
    child.Wait(0.8);
  }
  EXPECT_FALSE(child.HasAnswered());
}

TEST(QSGridTest, AuthorsCanAllowAMistake) {
  StyleDriver child(GridQuestion({.toDraw = "(5,5)|(1,1),(3,2)", .mistakesUntilWrong = 2}));
  const Vec2 wrongPoint = OnGrid(child, 1, 1);  // only a line should start there
  child.Tap(wrongPoint);
  child.TapAt(wrongPoint + Vec2(10, 0));  // ignored as a double tap
  child.Wait(0.5);
  EXPECT_FALSE(child.HasAnswered());
  child.Tap(OnGrid(child, 2, 2));
  EXPECT_TRUE(child.IsWrong()) << "the second mistake counts";
}

TEST(QSGridTest, LineCanBeDrawnFromEitherEndAndWrongOnesDisappear) {
  StyleDriver child(GridQuestion({.toDraw = "(1,1),(3,2)", .printed = "(7,7),(9,7){red}"}));
  for (int times = 0; times < 2; ++times) {
    child.Drag(OnGrid(child, 1, 1), OnGrid(child, 3, 3));
    EXPECT_TRUE(child.IsWrong()) << "the line ends at the wrong point";
  }
  child.Drag(OnGrid(child, 3, 2), OnGrid(child, 1, 1));
  child.Picture("grid-drawn");
  child.Wait(4.2);  // until the wrong lines have faded
  EXPECT_TRUE(child.IsCorrect());
  EXPECT_EQ(child.Find("drawings")->ChildCount(), 2u) << "the printed line and the right one";
}

TEST(QSGridTest, PointOutsideTheGridIsNotExpected) {
  StyleDriver child(GridQuestion({.toDraw = "(5,5)|(0,3)"}));  // columns begin at 1
  child.Tap(OnGrid(child, 5, 5));
  child.Wait(1.6);
  EXPECT_TRUE(child.IsCorrect());
}

// In these styles, the answer is marked as soon as the finger lifts.
TEST(StrokeTest, CancelledTouchIsNotAMistake) {
  using Way = std::vector<Hand::Target>;
  auto cut = [](StyleDriver& child) {
    const SceneObject& canvas = *child.Find("drawingCanvas");
    return Way{{canvas, {160, 160}}, {canvas, {-160, -160}}};
  };
  auto line = [](StyleDriver& child) { return Way{OnGrid(child, 1, 1), OnGrid(child, 3, 3)}; };
  auto path = [](StyleDriver&) { return Way{"Tile1", "Tile5", "Tile6", "Tile7", "Tile11", "Tile12"}; };
  const std::pair<Question, std::function<Way(StyleDriver&)>> cases[] = {
      {{.question_type = "chop", .a = "#shape_square", .b = "45"}, cut},
      {{.question_type = "grid", .a = "(1,1),(3,2)", .c = "SIMPLEAXIS", .d = "1|lines"}, line},
      {{.question_type = "maze", .a = "R5", .b = "a|b|c|d|e|f", .c = "too|few"}, path}};

  for (const auto& [question, wayOf] : cases) {
    StyleDriver child(question);
    const Way way = wayOf(child);
    child.Press(way.front());
    for (const Hand::Target& point : way) child.MoveTo(point);
    Input::ReportPointerCancelled(0);
    child.Release();
    EXPECT_FALSE(child.HasAnswered()) << question.question_type;

    child.Stroke(way);
    EXPECT_TRUE(child.IsWrong()) << question.question_type;
  }
}

TEST(QSHighlightTest, StrokeHighlightsOrErasesAndOnlyLettersCount) {
  StyleDriver child({.question_type = "highlight", .a = "A {big}[,] {old} dog"}, "english");
  const Ref<Text> paragraph = child.Get<Text>("paragraph");
  auto letter = [&](int index) {  // in "A big, old dog"
    return paragraph->object->LocalToCanvas().Point(paragraph->Layout().Characters().at(index).box.Centre());
  };
  child.Stroke({letter(2), letter(12)});  // "big, old do"
  child.Picture("highlight-painted");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());

  child.Stroke({letter(12), letter(11)});  // starts on a highlighted letter, so it erases "do"
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());

  child.Tap(letter(3));  // erases the "i" of "big"
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
}
