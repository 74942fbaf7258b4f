#include "concepts/elements/tiles/CLJoining.h"
#include "concepts/elements/tiles/CLOrdering.h"
#include "concepts/elements/tiles/CLSorting.h"
#include "concepts/scrolling/PageFixture.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"

class TileTasksTest : public ScrollingPageFixture {
 protected:
  bool SaysIncomplete() { return page->responseMessage->GetText() == Terms::messageIncompleteConceptInteraction(); }

  CLOrdering& OpenNumbersWithLockedThree() {
    return OpenTask<CLOrdering>("order: Order. | 1 | 2 | 3 | 4\n  set frame 3 lockInPosition: yes");
  }
  // Returns the numbers in the row that the child fills, such as "1 _ 3 _".
  static std::string Row(const CLOrdering& task) {
    std::vector<std::string> numbers;
    for (const Ref<OrderingSocket>& socket : task.targetSockets) {
      const Ref<CFOrderingTile> tile = socket->CurrentTile();
      numbers.push_back(tile ? std::to_string(tile->order) : "_");
    }
    return Chars::Join(numbers, " ");
  }

  struct Opposites {
    CLJoining& task;
    Ref<CFJoining> hot = task.TilesGroup1[0], up = task.TilesGroup1[1], wet = task.TilesGroup1[2];
    Ref<CFJoining> cold = task.TilesGroup2[0], down = task.TilesGroup2[1], dry = task.TilesGroup2[2];
  };
  Opposites OpenOpposites(const std::string& settings = "") {
    return {OpenTask<CLJoining>("join: Join. | hot = cold | up = down | wet = dry\n" + settings)};
  }

  struct WordTypes {
    CLSorting& task;
    Ref<CFSortingTile> cat = task.OptionTiles[0], hat = task.OptionTiles[1], run = task.OptionTiles[2];
    Ref<SortingBox> nouns = task.AnswerTiles[0], verbs = task.AnswerTiles[1];
  };
  WordTypes OpenWordTypes(const std::string& settings = "") {
    return {OpenTask<CLSorting>("sort: Sort. | Nouns: cat, hat | Verbs: run\n" + settings)};
  }
};

TEST_F(TileTasksTest, OrderingTilesSwapOrMakeRoom) {
  auto& task = OpenNumbersWithLockedThree();
  const auto& tiles = task.tiles;
  const auto& targets = task.targetSockets;
  EXPECT_EQ(Row(task), "_ _ 3 _");

  Drag(tiles[0], targets[1]);
  Drag(tiles[1], targets[1]);
  EXPECT_EQ(Row(task), "_ 2 3 _") << "a tile from the start replaces the one in the target";
  EXPECT_EQ(tiles[0]->CurrentSocket(), tiles[0]->startSocket);

  Drag(tiles[0], targets[3]);
  Drag(tiles[0], targets[1]);
  EXPECT_EQ(Row(task), "_ 1 3 2") << "a tile from another target swaps places";
}

TEST_F(TileTasksTest, OrderingTileDroppedOnALockedOneGoesToTheNearestFreeSocket) {
  auto& task = OpenNumbersWithLockedThree();
  const SceneObject& lockedTile = *task.targetSockets[2]->object;
  const Hand::Target nearItsLeftEdge = {lockedTile, {-110, -40}};
  Drag(task.tiles[3], nearItsLeftEdge);
  EXPECT_EQ(Row(task), "_ 4 3 _");
}

TEST_F(TileTasksTest, IncompleteOrderIsMarkedButDoesntCountAsAMistake) {
  auto& task = OpenNumbersWithLockedThree();
  Drag(task.tiles[0], task.targetSockets[0]);
  Drag(task.tiles[1], task.targetSockets[3]);
  Check();
  EXPECT_TRUE(SaysIncomplete());
  EXPECT_FALSE(task.hasBeenAnsweredIncorrectly);
  EXPECT_TRUE(task.tiles[1]->incorrectIcon->IsActive());
  app.Picture("lesson-ordering");
}

TEST_F(TileTasksTest, ResetKeepsOrderingTilesThatWereMarkedAsRight) {
  auto& task = OpenNumbersWithLockedThree();
  Drag(task.tiles[0], task.targetSockets[0]);
  Drag(task.tiles[1], task.targetSockets[3]);
  Check();
  Drag(task.tiles[3], task.targetSockets[1]);
  EXPECT_EQ(Row(task), "1 4 3 2");
  Reset();
  EXPECT_EQ(Row(task), "1 _ 3 _");
  for (int i : {1, 3}) EXPECT_EQ(task.tiles[i]->CurrentSocket(), task.tiles[i]->startSocket) << i;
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
  auto tapWithSlidingFinger = [&](const Ref<CFOrderingTile>& tile) { Drag(tile, {*tile->object, {20, 10}}); };
  Drag(task.tiles[1], task.targetSockets[0]);
  EXPECT_EQ(Row(task), "2 _ _");

  tapWithSlidingFinger(task.tiles[0]);
  EXPECT_TRUE(task.tiles[0]->selected);
  tapWithSlidingFinger(task.tiles[1]);
  EXPECT_EQ(Row(task), "1 _ _") << "the selected tile takes the place of the one that was tapped next";
  EXPECT_EQ(task.tiles[1]->CurrentSocket(), task.tiles[1]->startSocket);
}

TEST_F(TileTasksTest, PairsAreJoinedByTapsOrByDraggingToTheHeightOfTheOtherTile) {
  const auto [task, hot, up, wet, cold, down, dry] = OpenOpposites();
  Tap(hot);
  Tap(up);  // changes nothing, because it's in the same column
  Tap(cold);
  EXPECT_EQ(hot->attachedToTile, cold);

  const Hand::Target farToTheRightOfDry = {*dry->object, {300, 10}};
  Drag(up, farToTheRightOfDry);
  EXPECT_EQ(up->attachedToTile, dry);
  Drag(wet, dry);
  EXPECT_FALSE(up->attachedToTile) << "a new line replaces the old one";
  EXPECT_FALSE(up->connectingLine->object->IsActive());
  EXPECT_FALSE(up->depressed) << "it no longer looks joined";

  Check();
  EXPECT_TRUE(SaysIncomplete());
  EXPECT_FALSE(hot->correct) << "pairs are only marked once all tiles are joined";
}

TEST_F(TileTasksTest, JoiningTaskKeepsRightPairsAndUndoesWrongOnes) {
  const auto [task, hot, up, wet, cold, down, dry] = OpenOpposites();
  Drag(hot, cold);
  Drag(dry, up);
  Drag(down, wet);
  Check();
  EXPECT_TRUE(task.hasBeenAnsweredIncorrectly);
  EXPECT_TRUE(cold->correctIcon->IsActive() && down->incorrectIcon->IsActive());
  app.Picture("lesson-joining");

  Reset();
  EXPECT_FALSE(up->attachedToTile || down->attachedToTile || down->incorrectIcon->IsActive());
  Drag(up, cold);
  EXPECT_EQ(cold->attachedToTile, hot);
}

TEST_F(TileTasksTest, TileStaysSelectedWhenItsLineIsUndoneUntilTheNextTap) {
  const auto [task, hot, up, wet, cold, down, dry] = OpenOpposites();
  Drag(hot, cold);
  Tap(hot);
  EXPECT_FALSE(hot->attachedToTile);
  EXPECT_TRUE(hot->selected);
  Tap(hot);
  EXPECT_FALSE(hot->selected);

  Tap(up);
  Tap(down);
  EXPECT_EQ(up->attachedToTile, down);
  EXPECT_FALSE(hot->attachedToTile);
}

TEST_F(TileTasksTest, JoiningTaskCanStartWithASolvedPairAndASelectedTile) {
  // Frames 1 to 3 are hot, up and wet, and frames 4 to 6 are cold, down and dry.
  const std::string hotIsJoinedToCold = "  set frame 1 attachedTo: 1\n  set frame 1 correct: yes\n";
  const std::string downIsSelected = "  set frame 5 selected: yes";
  const auto [task, hot, up, wet, cold, down, dry] = OpenOpposites(hotIsJoinedToCold + downIsSelected);
  app.Picture("lesson-joining-begun");
  Tap(up);
  EXPECT_EQ(up->attachedToTile, down);

  Drag(hot, dry);
  Reset();
  EXPECT_EQ(hot->attachedToTile, cold) << "a right pair stays";
  EXPECT_FALSE(up->attachedToTile);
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

TEST_F(TileTasksTest, ResetOnlyKeepsTilesThatWereInTheirBoxFromTheStart) {
  const auto [task, cat, hat, run, nouns, verbs] = OpenWordTypes("  set frame 1 startInCategory: yes");
  Drag(hat, verbs);
  Drag(run, verbs);
  Reset();
  EXPECT_TRUE(cat->IsSorted());
  Check();
  EXPECT_TRUE(SaysIncomplete());
}

TEST_F(TileTasksTest, CheckSendsWronglySortedTilesBackAndKeepsRightOnes) {
  const auto [task, cat, hat, run, nouns, verbs] = OpenWordTypes("  set frame 1 startInCategory: yes");
  Drag(hat, verbs);
  Drag(run, verbs);
  Check();
  EXPECT_FALSE(SaysIncomplete());
  EXPECT_LT(Distance(hat->object->Position(), hat->marker->Position()), 1);

  Check();
  EXPECT_TRUE(SaysIncomplete()) << "the hat is missing now";
  Tap(run);
  EXPECT_TRUE(run->IsSorted()) << "a tap doesn't take a right tile out of its box";
  Tap(hat);  // so that the picture also shows a selected tile
  app.Picture("lesson-sorting");
}

TEST_F(TileTasksTest, TileBetweenTwoBoxesGoesIntoTheNearerHighlightedOne) {
  auto isHighlighted = [](const Ref<SortingBox>& box) { return box->fill->GetColor() == box->FillColor; };
  auto& task = OpenWordTypes().task;
  const auto& boxes = task.AnswerTiles;
  const float boundary = (boxes[0]->object->Corners()[0].y + boxes[1]->object->Corners()[1].y) / 2;
  const float justAboveAndBelow[] = {boundary + 20, boundary - 20};
  for (int nearer : {0, 1}) {
    const int other = 1 - nearer;
    const Ref<CFSortingTile> tile = task.OptionTiles[nearer];
    app.Press(tile);
    app.MoveTo(Vec2(boxes[0]->object->Position().x, justAboveAndBelow[nearer]));
    EXPECT_TRUE(isHighlighted(boxes[nearer])) << nearer;
    EXPECT_FALSE(isHighlighted(boxes[other])) << nearer;
    app.Release();
    app.Settle();
    EXPECT_EQ(tile->bottomIndex, nearer);
    Reset();
  }
}

// Each box grows while a tile passes over it, and pushes the next one away.
TEST_F(TileTasksTest, TileCanBeDraggedQuicklyAcrossAFullBox) {
  auto& task = OpenTask<CLSorting>("sort down: Sort. | Mass: g, kg | Capacity: ml, litres\n  set shuffled: no");
  const auto& tiles = task.OptionTiles;
  const Ref<SortingBox> mass = task.AnswerTiles[0], capacity = task.AnswerTiles[1];
  for (int i : {1, 2}) Drag(tiles[i], capacity);
  const Rect box = mass->object->CanvasBounds();
  const Vec2 wellInside(box.Right() - box.width / 5, box.Centre().y);
  Drag(tiles[3], wellInside);  // from the right, across the full box
  EXPECT_EQ(tiles[3]->bottomIndex, mass->index);
}

TEST_F(TileTasksTest, TappingATileInABoxMovesTheSelectedTileThere) {
  const auto [task, cat, hat, run, nouns, verbs] = OpenWordTypes();
  Drag(cat, verbs);
  Tap(hat);
  Tap(cat);
  EXPECT_EQ(cat->bottomIndex, verbs->index);
  EXPECT_EQ(hat->bottomIndex, verbs->index);
  Tap(cat);
  EXPECT_FALSE(cat->IsSorted()) << "if no tile is selected, a tapped tile goes back";
}

TEST_F(TileTasksTest, FullBoxRefusesFurtherTilesAndLeavesRoomForTheOtherBoxes) {
  auto& task = OpenTask<CLSorting>("sort down: Sort. | Even: 2, 4, 6, 8 | Odd: 1 | Zero: 0");
  const Ref<SortingBox> firstBox = task.AnswerTiles[0];
  const Ref<SortingBox> lastBox = task.AnswerTiles[2];
  for (int i : {5, 4, 3, 2, 1, 0}) Drag(task.OptionTiles[i], firstBox);
  EXPECT_EQ(firstBox->TileCount(), 5) << "there's no space for the sixth";

  const float rightEdgeOfLastBox = lastBox->object->Corners()[2].x;
  const float rightEdgeOfTask = task.object->Corners()[2].x;
  EXPECT_LE(rightEdgeOfLastBox, rightEdgeOfTask + 1);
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
