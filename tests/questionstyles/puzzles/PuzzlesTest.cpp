// Tests matching halves, mazes, and the question with a curtain.
#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "ui/DraggablePiece.h"

TEST(QSMatchTest, AHalfThatIsPutBackOrDroppedOnNothingIsNotMarked) {
  for (int round = 0; round < 5; ++round) {
    StyleDriver child({.question_type = "match", .a = "1", .b = "2", .c = "3", .d = "4"});
    for (const Ref<DraggablePiece>& half : child.style->object->GetAllInSubtree<DraggablePiece>()) {
      const Vec2 home = half->object->Position();
      child.Stroke({half, home + Vec2(40, 0), home});  // puts it back
      child.Settle();
      child.Drag(half, Vec2(900, 1050));  // where nothing is
      child.Settle();
      EXPECT_LT(Distance(half->object->Position(), home), 0.1f);
      EXPECT_TRUE(half->IsEnabled());
    }
    EXPECT_FALSE(child.HasAnswered());
  }
}

// The numbers of the places before the first cell of the maze and after the last one.
constexpr int mazeStart = 0, mazeEnd = 13;

static void DrawPath(StyleDriver& child, const std::vector<int>& cells) {
  std::vector<Hand::Target> stroke;
  for (int cell : cells) {
    if (cell == mazeStart) stroke.push_back("StartBack");
    else if (cell == mazeEnd) stroke.push_back("EndBack");
    else stroke.push_back("Tile" + std::to_string(cell));
  }
  child.Stroke(stroke);
}

TEST(QSMazeTest, APathIsMarkedWhenTheFingerLifts) {
  // The maze has three rows of four cells: 1 to 4, 5 to 8, and 9 to 12. Path R5 is 1, 5, 6, 10, 11, 12.
  constexpr int notMarked = 0, right = 1, wrong = -1;
  struct Case {
    std::string path;
    std::vector<int> cells;
    int status;
  };
  const Case cases[] = {
      {"R5", {mazeStart, 1, 5, 6, 10, 11, 12, mazeEnd}, right},
      {"r2", {1, 2, 3, 4, 8, 12}, right},          // an unknown name means the first path
      {"R5", {1, 5, 9, 5, 6, 10, 11, 12}, right},  // going back shortens the path
      {"R5", {1, 5, 6, 7, 11, 12}, wrong},         // through another cell
      {"R5", {12, 11, 10, 6, 5, 1}, wrong},        // backwards
      {"R5", {1, 5, 6, 10, 11}, notMarked},        // unfinished
  };
  for (const Case& example : cases) {
    StyleDriver child({.question_type = "maze", .a = example.path, .b = "a|b|c|d|e|f", .c = "too|few"});
    DrawPath(child, example.cells);
    EXPECT_EQ(child.style->SubmitStatus(), example.status) << testing::PrintToString(example.cells);
  }
}

TEST(QSMazeTest, OnlyTheRightPathStaysOnTheBoard) {
  struct Case {
    std::vector<int> cells;
    bool stays;
  };
  for (const auto& [cells, stays] : {Case{{1, 5, 6, 10, 11, 12}, true},  // right
                                     Case{{1, 5, 6, 7, 11, 12}, false},  // wrong
                                     Case{{1, 5, 6, 10, 11}, false}}) {  // unfinished
    StyleDriver child({.question_type = "maze", .a = "R5", .b = "a|b|c|d|e|f", .c = "too|few"});
    const Ref<SceneObject> firstCell = child.Find("Tile1");
    const Vec2 positionBefore = firstCell->LocalPosition();
    DrawPath(child, cells);

    // Cells on the path are tinted, and moved a little, so that they look pressed.
    const bool isTinted = firstCell->Find("Cover")->IsActive();
    const bool hasMoved = firstCell->LocalPosition() != positionBefore;
    EXPECT_EQ(isTinted, stays) << testing::PrintToString(cells);
    EXPECT_EQ(hasMoved, stays) << testing::PrintToString(cells);
  }
}

TEST(QSMazeTest, MazeContainsNoRudeWords) {
  for (int round = 0; round < 30; ++round) {
    StyleDriver child({.question = "glasses", .question_type = "mazespell"}, "spell");
    std::string rows;
    constexpr int columns = 5;
    for (int cell = 1; cell <= 3 * columns; ++cell) {
      rows += child.Find("Tile" + std::to_string(cell))->GetInSubtree<Text>()->GetText();
      const bool isEndOfRow = cell % columns == 0;
      if (isEndOfRow) rows += ' ';
    }
    EXPECT_FALSE(rows.contains("ASS")) << rows;
  }
}

// The placement test doesn't clear the path after each stroke.
TEST(QSMazeTest, PathCanBeStartedAgainInThePlacementTest) {
  StyleDriver child({.question_type = "maze", .a = "R5", .b = "a|b|c|d|e|f", .c = "too|few"}, "maths",
                    Window::Kind::NoDrawing, /*inAssessment=*/true);
  child.Stroke({"Tile2", "Tile3"});
  EXPECT_FALSE(child.HasAnswered());
  child.Stroke({"Tile1", "Tile5", "Tile6", "Tile10", "Tile11", "Tile12"});
  EXPECT_TRUE(child.IsCorrect());
}

// The curtain opens on a 4, first for three seconds, and then twice more for one second.
static const Question curtainRow = {.id = 7,
                                    .question = "Look!|What was it?",
                                    .question_type = "timer",
                                    .a = "4",
                                    .b = "4|5|6|7|8",
                                    .c = "3|1",
                                    .d = "2"};

TEST(QSTimerTest, EachLookHasItsOwnTimeUntilNoneAreLeft) {
  StyleDriver child(curtainRow);  // has one look for three seconds, and two more for one second each
  struct Look {
    const char* button;
    double seconds;
    std::string nextCaption;
  };
  const Look looks[] = {{"revealButton", 3, "Look again\n(2 looks left)"},
                        {"rewindButton", 1, "Look again\n(1 look left)"},
                        {"rewindButton", 1, "Look again"}};
  const Ref<SceneObject> answers = child.Find("mcStage");
  for (const auto& [button, seconds, nextCaption] : looks) {
    child.Tap(button);
    child.Wait(seconds + 0.3);
    child.Picture("timer-view");
    EXPECT_FALSE(answers->IsActive()) << "the child could still look";
    child.Wait(0.4);
    EXPECT_TRUE(answers->IsActive());
    EXPECT_EQ(child.Get<Text>("peekAgainLabel")->GetText(), nextCaption);
  }
  EXPECT_FALSE(child.Get<Button>("rewindButton")->IsPressable());
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSTimerTest, FirstTapsOnTheAnswersAreIgnored) {
  StyleDriver child(curtainRow);
  for (auto [button, secondsOfLook] : {std::pair("revealButton", 3), {"rewindButton", 1}, {"rewindButton", 1}}) {
    child.Tap(button);
    child.Wait(secondsOfLook + 0.7);  // the answers have just appeared, but the child may still count with a finger

    ASSERT_TRUE(child.Find("mcStage")->IsActive());
    child.TapAt(child.Find("mcStage/Square/option1")->Position());
    EXPECT_FALSE(child.HasAnswered());
  }
}

TEST(QSTimerTest, QuestionIsAskedAfterTheFirstLook) {
  StyleDriver child(curtainRow);
  EXPECT_EQ(child.screen->audioToRead, std::vector<std::string>{"timer_questionA_eng"})
      << "it asks the child to tap the curtain";
  child.Tap("revealButton");
  child.Wait(4);
  EXPECT_EQ(child.screen->questionLabel->GetText(), "What was it?");
  EXPECT_EQ(child.screen->audioToRead, std::vector<std::string>{"7_questionB"});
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
    StyleDriver child(curtainRow, "maths", Window::Kind::NoDrawing, /*inAssessment=*/true);
    for (int look = 0; look < looks; ++look) {
      child.Tap(look == 0 ? "revealButton" : "rewindButton");
      child.Wait(4);
    }
    child.AnswerRight();
    EXPECT_EQ(child.IsCorrect(), looks == 3) << "the question allows two further looks after the first";
  }
}
