#include "concepts/elements/tiles/CLJoining.h"
#include "concepts/elements/tiles/CLOrdering.h"
#include "concepts/elements/tiles/CLSorting.h"
#include "concepts/scrolling/PageFixture.h"
#include "localisation/Terms.h"

class TileTasksTest : public ScrollingPageFixture {
 protected:
  bool SaysIncomplete() { return page->responseMessage->GetText() == Terms::messageIncompleteConceptInteraction(); }
};

TEST_F(TileTasksTest, OrderingTilesSwapOrMakeRoomAndStayOnceRight) {
  auto& task = OpenTask<CLOrdering>("order: Order. | 1 | 2 | 3 | 4\n  set frame 3 lockInPosition: yes");
  const auto& tiles = task.tiles;
  const auto& targets = task.targetSockets;
  EXPECT_EQ(targets[2]->CurrentTile(), tiles[2]);

  Drag(tiles[0], targets[1]);
  Drag(tiles[1], targets[1]);
  EXPECT_EQ(tiles[0]->CurrentSocket(), tiles[0]->startSocket) << "a tile from the start replaces the one in the target";
  Drag(tiles[0], targets[3]);
  Drag(tiles[0], targets[1]);
  EXPECT_EQ(targets[3]->CurrentTile(), tiles[1]) << "a tile from another target swaps places";
  Drag(tiles[0], targets[0]);
  Check();
  EXPECT_TRUE(SaysIncomplete());
  EXPECT_FALSE(task.hasBeenAnsweredIncorrectly);
  EXPECT_TRUE(tiles[1]->incorrectIcon->IsActive());
  app.Picture("lesson-ordering");

  Drag(tiles[3], {*targets[2]->object, {-110, -40}});
  EXPECT_EQ(targets[1]->CurrentTile(), tiles[3]) << "the socket of a locked tile is ignored";

  Reset();
  for (int i : {0, 2}) EXPECT_EQ(tiles[i]->CurrentSocket(), targets[i]) << i << " was right or locked";
  for (int i : {1, 3}) EXPECT_EQ(tiles[i]->CurrentSocket(), tiles[i]->startSocket) << i;
}

TEST_F(TileTasksTest, FeedbackDisappearsWhenATileIsTouched) {
  auto& task = OpenTask<CLOrdering>("order: Order. | 1 | 2 | 3");
  Drag(task.tiles[0], task.targetSockets[0]);
  Check();
  EXPECT_TRUE(page->responseArea->object->IsActive());
  Tap(task.tiles[1]);
  EXPECT_FALSE(page->responseArea->object->IsActive());
}

TEST_F(TileTasksTest, SlidingTapCountsAsATap) {
  auto& task = OpenTask<CLOrdering>("order: Order. | 1 | 2 | 3");
  const auto& tiles = task.tiles;
  Drag(tiles[1], task.targetSockets[0]);
  for (int i : {0, 1}) Drag(tiles[i], {*tiles[i]->object, {20, 10}});
  EXPECT_EQ(task.targetSockets[0]->CurrentTile(), tiles[0]);
  EXPECT_EQ(tiles[1]->CurrentSocket(), tiles[1]->startSocket);
}

TEST_F(TileTasksTest, JoiningTaskKeepsRightPairsAndUndoesWrongOnes) {
  auto& task = OpenTask<CLJoining>("join: Join. | hot = cold | up = down | wet = dry");
  const auto &left = task.TilesGroup1, &right = task.TilesGroup2;
  Tap(left[0]);
  Tap(left[1]);
  Tap(right[0]);
  EXPECT_EQ(left[0]->attachedToTile, right[0]) << "a tap in the same group changes nothing";

  Drag(left[1], {*right[2]->object, {300, 10}});
  Drag(left[2], right[2]);
  EXPECT_FALSE(left[1]->attachedToTile);
  EXPECT_FALSE(left[1]->connectingLine->object->IsActive());
  Check();
  EXPECT_TRUE(SaysIncomplete());
  EXPECT_FALSE(left[0]->correct);

  Drag(right[2], left[1]);
  Drag(right[1], left[2]);
  Check();
  EXPECT_TRUE(task.hasBeenAnsweredIncorrectly);
  EXPECT_TRUE(right[0]->correctIcon->IsActive() && right[1]->incorrectIcon->IsActive());
  app.Picture("lesson-joining");

  Reset();
  EXPECT_FALSE(left[1]->attachedToTile || right[1]->attachedToTile || right[1]->incorrectIcon->IsActive());
  Drag(left[1], right[0]);
  EXPECT_EQ(right[0]->attachedToTile, left[0]);
}

TEST_F(TileTasksTest, TileStaysSelectedWhenItsLineIsUndoneUntilTheNextTap) {
  auto& task = OpenTask<CLJoining>("join: Join. | hot = cold | up = down | wet = dry");
  const auto &left = task.TilesGroup1, &right = task.TilesGroup2;
  Drag(left[0], right[0]);
  Tap(left[0]);
  EXPECT_FALSE(left[0]->attachedToTile);
  EXPECT_TRUE(left[0]->selected);
  Tap(left[0]);
  EXPECT_FALSE(left[0]->selected);
  Tap(left[1]);
  Tap(right[1]);
  EXPECT_EQ(left[1]->attachedToTile, right[1]);
  EXPECT_FALSE(left[0]->attachedToTile);
}

TEST_F(TileTasksTest, JoiningTaskCanStartWithASolvedPairAndASelectedTile) {
  auto& task = OpenTask<CLJoining>(
      "join: Join. | hot = cold | up = down | wet = dry\n  set frame 1 attachedTo: 1\n  set frame 1 correct: yes\n"
      "  set frame 5 selected: yes");
  const auto &left = task.TilesGroup1, &right = task.TilesGroup2;
  app.Picture("lesson-joining-begun");
  Tap(left[1]);
  EXPECT_EQ(left[1]->attachedToTile, right[1]);
  Drag(left[0], right[2]);
  Reset();
  EXPECT_EQ(left[0]->attachedToTile, right[0]) << "a right pair stays";
  EXPECT_FALSE(left[1]->attachedToTile);
}

TEST_F(TileTasksTest, JoiningTaskNeverStartsWithAllPairsSideBySide) {
  std::string lines = "your turn\n";
  for (const char* word : {"join", "join down"}) {
    for (int i = 0; i < 6; i++) lines += fmt::format("{}: Join. | hot = cold | up = down\n", word);
  }
  OpenLesson(lines);
  for (const Ref<CLJoining>& task : page->page->GetAllInSubtree<CLJoining>()) {
    const auto& first = *task->TilesGroup1[0];
    EXPECT_NE(first.object->SiblingIndex(), first.targetTile->object->SiblingIndex());
  }
}

TEST_F(TileTasksTest, RemovingASortedTileMakesTheTaskIncomplete) {
  auto& task = OpenTask<CLSorting>("sort: Sort. | Nouns: cat, hat | Verbs: run\n  set frame 1 startInCategory: yes");
  const auto& tiles = task.OptionTiles;
  Drag(tiles[1], task.AnswerTiles[1]);
  Drag(tiles[2], task.AnswerTiles[1]);
  Reset();
  EXPECT_TRUE(tiles[0]->IsSorted()) << "it was in its box from the start";
  Check();
  EXPECT_TRUE(SaysIncomplete());

  // "hat" isn't a verb.
  Drag(tiles[1], task.AnswerTiles[1]);
  Drag(tiles[2], task.AnswerTiles[1]);
  Check();
  EXPECT_FALSE(SaysIncomplete());
  EXPECT_LT(Distance(tiles[1]->object->Position(), tiles[1]->marker->Position()), 1) << "the wrong tile has gone back";

  Check();
  EXPECT_TRUE(SaysIncomplete());
  Tap(tiles[2]);
  EXPECT_TRUE(tiles[2]->IsSorted()) << "it was marked as right";
  Tap(tiles[1]);
  app.Picture("lesson-sorting");
}

TEST_F(TileTasksTest, TileBetweenTwoBoxesGoesIntoTheNearerHighlightedOne) {
  auto& task = OpenTask<CLSorting>("sort: Sort. | Nouns: cat, hat | Verbs: run");
  const auto& boxes = task.AnswerTiles;
  const float boundary = (boxes[0]->object->Corners()[0].y + boxes[1]->object->Corners()[1].y) / 2;
  const float justAboveAndBelow[] = {boundary + 20, boundary - 20};
  for (int nearer : {0, 1}) {
    const int other = 1 - nearer;
    const Ref<CFSortingTile> tile = task.OptionTiles[nearer];
    app.Press(tile);
    app.MoveTo(Vec2(boxes[0]->object->Position().x, justAboveAndBelow[nearer]));
    EXPECT_EQ(boxes[nearer]->fill->GetColor(), boxes[nearer]->FillColor) << nearer;
    EXPECT_NE(boxes[other]->fill->GetColor(), boxes[other]->FillColor) << nearer;
    app.Release();
    app.Settle();
    EXPECT_EQ(tile->bottomIndex, nearer);
    Reset();
  }
}

TEST_F(TileTasksTest, TappingATileInABoxMovesTheSelectedTileThere) {
  auto& task = OpenTask<CLSorting>("sort: Sort. | Nouns: cat, hat | Verbs: run");
  const auto& tiles = task.OptionTiles;
  Drag(tiles[0], task.AnswerTiles[1]);
  Tap(tiles[1]);
  Tap(tiles[0]);
  EXPECT_EQ(tiles[0]->bottomIndex, 1);
  EXPECT_EQ(tiles[1]->bottomIndex, 1);
  Tap(tiles[0]);
  EXPECT_FALSE(tiles[0]->IsSorted()) << "if no tile is selected, a tapped tile goes back";
}

TEST_F(TileTasksTest, FullBoxRefusesFurtherTiles) {
  auto& task = OpenTask<CLSorting>("sort down: Sort. | Even: 2, 4, 6, 8 | Odd: 1 | Zero: 0");
  for (int i : {5, 4, 3, 2, 1, 0}) Drag(task.OptionTiles[i], task.AnswerTiles[0]);
  EXPECT_EQ(task.AnswerTiles[0]->TileCount(), 5) << "there's no space for the sixth";
  EXPECT_LE(task.AnswerTiles[2]->object->Corners()[2].x, task.object->Corners()[2].x + 1);
  Check();
  EXPECT_TRUE(SaysIncomplete());
  app.Picture("lesson-sorting-down");
}

TEST_F(TileTasksTest, SevenTilesAreInTwoColumns) {
  auto& task = OpenTask<CLSorting>("sort: Sort. | Even: 2, 4, 6, 8 | Odd: 1, 3, 5");
  for (int row = 0; row < 3; row++) {
    const Ref<CFSortingTile> left = task.OptionTiles[row];
    const Ref<CFSortingTile> right = task.OptionTiles[row + 4];
    const Vec2 distance = right->object->Position() - left->object->Position();
    EXPECT_GT(distance.x, left->Width());
    EXPECT_NEAR(distance.y, 0, 0.1);
  }
  app.Picture("lesson-sorting-seven");
}
