// Tests matching halves, mazes, and the question with a curtain.
#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "ui/DraggablePiece.h"

TEST(QSMatchTest, AHalfThatIsPutBackOrDroppedOnNothingIsNotMarked) {
  for (int round = 0; round < 5; ++round) {
    StyleDriver child({.question_type = "match", .a = "1", .b = "2", .c = "3", .d = "4"});
    for (const Ref<DraggablePiece>& half : child.style->object->GetAllInSubtree<DraggablePiece>()) {
      const Vec2 home = half->object->Position();
      child.Stroke({half, home + Vec2(40, 0), home});
      child.Settle();
      child.Drag(half, Vec2(900, 1050));
      child.Settle();
      EXPECT_LT(Distance(half->object->Position(), home), 0.1f);
      EXPECT_TRUE(half->IsEnabled());
    }
    EXPECT_FALSE(child.HasAnswered());
  }
}

TEST(QSMazeTest, APathIsMarkedWhenTheFingerLifts) {
  struct Case {
    std::string key;
    std::vector<int> cells;
    int status;
  };
  const Case cases[] = {
      // An unknown path name means the first path.
      {"R5", {0, 1, 5, 6, 10, 11, 12, 13}, 1},
      {"r2", {1, 2, 3, 4, 8, 12}, 1},
      {"R5", {1, 5, 9, 5, 6, 10, 11, 12}, 1},  // going back shortens the path
      {"R5", {1, 5, 6, 7, 11, 12}, -1},
      {"R5", {12, 11, 10, 6, 5, 1}, -1},
      {"R5", {1, 5, 6, 10, 11}, 0},
  };
  for (const Case& one : cases) {
    StyleDriver child({.question_type = "maze", .a = one.key, .b = "a|b|c|d|e|f", .c = "too|few"});
    std::vector<Hand::Target> way;
    for (int cell : one.cells)
      way.push_back(cell == 0 ? "StartBack" : cell == 13 ? "EndBack" : "Tile" + std::to_string(cell));
    const Vec2 before = child.Find("Tile1")->LocalPosition();
    child.Stroke(way);
    EXPECT_EQ(child.style->SubmitStatus(), one.status) << testing::PrintToString(one.cells);
    EXPECT_EQ(child.Find("Tile1/Cover")->IsActive(), one.status == 1);
    EXPECT_EQ(child.Find("Tile1")->LocalPosition() == before, one.status != 1);
  }
}

TEST(QSMazeTest, MazeContainsNoRudeWords) {
  for (int round = 0; round < 30; ++round) {
    StyleDriver child({.question = "glasses", .question_type = "mazespell"}, "spell");
    std::string rows;
    for (int cell = 1; cell <= 15; ++cell) {
      rows += child.Find("Tile" + std::to_string(cell))->GetInSubtree<Text>()->GetText();
      if (cell % 5 == 0) rows += ' ';
    }
    EXPECT_FALSE(rows.contains("ASS")) << rows;
  }
}

// The placement test doesn't clear the path after each stroke.
TEST(QSMazeTest, PathCanBeStartedAgainInThePlacementTest) {
  StyleDriver child({.question_type = "maze", .a = "R5", .b = "a|b|c|d|e|f", .c = "too|few"}, "maths",
                    Window::Kind::NoDrawing, true);
  child.Stroke({"Tile2", "Tile3"});
  EXPECT_FALSE(child.HasAnswered());
  child.Stroke({"Tile1", "Tile5", "Tile6", "Tile10", "Tile11", "Tile12"});
  EXPECT_TRUE(child.IsCorrect());
}

static const Question curtainRow = {.id = 7,
                                    .question = "Look!|What was it?",
                                    .question_type = "timer",
                                    .a = "4",
                                    .b = "4|5|6|7|8",
                                    .c = "3|1",
                                    .d = "2"};

TEST(QSTimerTest, EachLookHasItsOwnTimeUntilNoneAreLeft) {
  StyleDriver child(curtainRow);
  EXPECT_EQ(child.screen->audioToRead, std::vector<std::string>{"timer_questionA_eng"});
  const std::pair<double, std::string> views[] = {
      {3, "Look again\n(2 looks left)"}, {1, "Look again\n(1 look left)"}, {1, "Look again"}};
  const char* button = "revealButton";
  for (const auto& [seconds, caption] : views) {
    child.Tap(std::exchange(button, "rewindButton"));
    child.Wait(seconds + 0.3);
    child.Picture("timer-view");
    EXPECT_FALSE(child.Find("mcStage")->IsActive());
    child.Wait(0.4);
    ASSERT_TRUE(child.Find("mcStage")->IsActive());
    // The child may still be counting with a finger on the screen, so the first taps are ignored.
    child.TapAt(child.Find("mcStage/Square/option1")->Position());
    EXPECT_FALSE(child.HasAnswered());
    EXPECT_EQ(child.Get<Text>("peekAgainLabel")->GetText(), caption);
  }
  EXPECT_FALSE(child.Get<Button>("rewindButton")->IsPressable());
  EXPECT_EQ(child.screen->questionLabel->GetText(), "What was it?");
  EXPECT_EQ(child.screen->audioToRead, std::vector<std::string>{"7_questionB"});
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSTimerTest, SpeakerReappearsAfterALook) {
  for (bool isRead : {true, false}) {
    StyleDriver child(curtainRow);
    const Ref<SceneObject> speaker = child.screen->questionSpeaker->object;
    speaker->SetActive(isRead);
    child.Tap("revealButton");
    child.Wait(4);
    EXPECT_EQ(speaker->IsActive(), isRead);
  }
}

TEST(QSTimerTest, TooManyLooksMakeTheAnswerWrongInThePlacementTest) {
  for (int looks : {3, 4}) {
    StyleDriver child(curtainRow, "maths", Window::Kind::NoDrawing, true);
    for (int look = 0; look < looks; ++look) {
      child.Tap(look == 0 ? "revealButton" : "rewindButton");
      child.Wait(4);
    }
    child.AnswerRight();
    EXPECT_EQ(child.IsCorrect(), looks == 3);
  }
}
