#include "concepts/elements/counters/CEArrays.h"
#include "concepts/elements/counters/CENumberTile.h"
#include "concepts/elements/counters/CERekenrek.h"
#include "concepts/elements/counters/CETenFrame.h"
#include "concepts/elements/placevalue/CEPlaceValue.h"
#include "concepts/scrolling/PageFixture.h"
#include "engine/values/Chars.h"

class LessonCountersTest : public ScrollingPageFixture {};

TEST_F(LessonCountersTest, ArrayIsRightAnywhereUnlessRotatedOrWithGaps) {
  // The child needs two rows of three. The grid's first row has tiles 0 to 4, its second 5 to 9, and its third 10
  // to 14.
  auto& array = OpenTask<CEArrays>("array: Make it. | 2 x 3");
  const std::pair<const char*, std::vector<int>> wrongAnswers[] = {{"nothing", {}},
                                                                   {"three rows of two", {0, 1, 5, 6, 10, 11}},
                                                                   {"with a gap", {0, 1, 3, 5, 6, 8}},
                                                                   {"one tile too many", {0, 1, 2, 5, 6, 7, 8}}};
  for (const auto& [mistake, tiles] : wrongAnswers) {
    Reset();
    for (int tile : tiles) Tap(array.staticTiles[tile]);
    Check();
    ASSERT_FALSE(array.markedCorrect) << mistake;
  }

  // Sweeps over the right tiles. Going back from tile 9 to 8 empties tile 9 again.
  std::vector<Hand::Target> sweep;
  for (int tile : {6, 7, 8, 9, 8, 13, 12, 11}) sweep.push_back(array.staticTiles[tile]);
  app.Stroke(sweep);
  EXPECT_EQ(array.selectedTileIndices, (std::vector{6, 7, 8, 13, 12, 11}));
  Check();
  EXPECT_TRUE(array.markedCorrect);

  Tap(array.staticTiles[0]);
  EXPECT_FALSE(array.IsFilled(0)) << "the right answer can't be changed";
}

TEST_F(LessonCountersTest, QuickDragSkipsNoTilesAndShakyTapKeepsTheOthers) {
  auto& array = OpenTask<CEArrays>("array: Make it. | 2 x 8");  // 10 columns
  Drag(array.staticTiles[0], array.staticTiles[7]);
  EXPECT_EQ(array.selectedTileIndices, (std::vector{0, 1, 2, 3, 4, 5, 6, 7}));

  Drag(array.staticTiles[10], {*array.staticTiles[10]->object, {25, 10}});
  EXPECT_EQ(array.selectedTileIndices, (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 10}));

  // Slides over the edge between tiles 12 and 11, which only fills the tile where the finger went down.
  Drag({*array.staticTiles[12]->object, {-40, 0}}, {*array.staticTiles[11]->object, {35, 0}});
  EXPECT_EQ(array.selectedTileIndices, (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 10, 12}));
}

TEST_F(LessonCountersTest, TappedLooseCounterGoesToTheFirstFreeTileAndBack) {
  auto& array = OpenTask<CEArrays>("array: Make it. | 2 x 3 | loose\n  set lockedValueCoordinates: (0,0)");
  const Ref<UnsortedCounter> counter = array.unsortedCounters[0];
  Tap(counter);
  EXPECT_EQ(counter->index, 1) << "tile 0 is locked, so tile 1 is the first free one";

  constexpr int outside = -1;
  for (int tile : {outside, 1}) {
    Drag(counter, {*counter->object, {20, 10}});
    EXPECT_EQ(counter->index, tile) << "a sliding tap";
  }
}

TEST_F(LessonCountersTest, LooseCounterGoesToTheTileItIsDroppedOn) {
  auto& array = OpenTask<CEArrays>("array: Make it. | 2 x 3 | loose\n  set lockedValueCoordinates: (0,0)");
  const auto& counters = array.unsortedCounters;
  Drag(counters[0], array.staticTiles[1]);
  app.Press(counters[0]);
  for (int tile : {5, 1}) app.MoveTo(array.staticTiles[tile]);
  app.Release();
  app.Settle();
  EXPECT_EQ(counters[0]->index, 1) << "put back where it was";

  Drag(counters[1], {*array.staticTiles[7]->object, {-30, 30}});
  Drag(counters[2], array.staticTiles[1]);  // replaces the first counter
  Drag(counters[3], array.staticTiles[0]);  // locked
  EXPECT_EQ(array.selectedTileIndices, (std::vector{7, 1}));
  for (int i : {0, 3}) EXPECT_LT(Distance(counters[i]->object->LocalPosition(), counters[i]->initialPosition), 1);
  app.Picture("lesson-array");
}

// The grid has five rows of two cells. The given 3 covers the lowest row, and one cell of the row above it.
class LessonNumberTiles : public ScrollingPageFixture {
 protected:
  CENumberTile& task = OpenTask<CENumberTile>("tiles: Make 10. | 3 to 10 | 2, 7, 1, 4");
  const Ref<NumberTileOption> two = task.options[0], seven = task.options[1], four = task.options[3];
  const SceneObject& grid = *task.tileFramesContainer->object;

  // Returns the middle of a row, counted from the bottom.
  Hand::Target Row(int row) const { return {grid, {0, HeightOfRow(row)}}; }
  static float HeightOfRow(int row) { return (row - 2) * CENumberTile::cellDistance; }  // above the grid's centre
};

TEST_F(LessonNumberTiles, OnlyFitOnFreeCells) {
  Drag(two, Row(1));
  EXPECT_EQ(task.CurrentTileValue(), 3) << "one of the cells is covered";
  Drag(two, Row(4));
  EXPECT_EQ(task.CurrentTileValue(), 3 + 2);
  app.Picture("lesson-number-tiles");
}

TEST_F(LessonNumberTiles, HaveAPreviewThatShowsWhereTheyWouldGo) {
  app.Press(two);
  for (int row : {2, 4}) {
    app.MoveTo(Row(row));
    const SceneObject& preview = *task.temporaryTileOptionContainer;
    ASSERT_EQ(preview.ChildCount(), 2u);
    EXPECT_NEAR(preview.Child(0)->ConvertPointTo(grid, {}).y, HeightOfRow(row), 1);
  }
  app.Release();
}

TEST_F(LessonNumberTiles, CanBePickedUpAgainAndReset) {
  Drag(two, Row(4));
  Tap(two);
  EXPECT_EQ(task.CurrentTileValue(), 3);
  EXPECT_EQ(task.SelectedTileOption(), two);
  Reset();
  EXPECT_FALSE(task.SelectedTileOption());
}

TEST_F(LessonNumberTiles, StayOnTheGridAfterADoubleTap) {
  Tap(seven);
  const Vec2 freeCell = grid.LocalToCanvas().Point({10, 40});
  for (int i = 0; i < 2; i++) app.TapAt(freeCell);  // the second tap mustn't pick it up again
  EXPECT_EQ(task.CurrentTileValue(), 10);
  Check();
  EXPECT_TRUE(task.markedCorrect);
}

TEST_F(LessonNumberTiles, CoverTheTappedCell) {
  constexpr int tappedCell = 4;
  const Vec2 nearItsCorner = {5, 5};
  Tap(four);
  Tap({*grid.Child(tappedCell), nearItsCorner});
  EXPECT_EQ(task.CurrentTileValue(), 3 + 4);
  EXPECT_EQ(std::ranges::count(four->cells, tappedCell), 1);
}

TEST_F(LessonNumberTiles, AreSelectedByASlidingTap) {
  Drag(seven, {*seven->object, {20, 10}});
  EXPECT_EQ(task.SelectedTileOption(), seven);
}

// Only the beads on the left of each row count. Beads 0 to 9 are in the first row, and 10 to 19 in the second.
TEST_F(LessonCountersTest, BeadPushesTheBeadsInItsWay) {
  auto& frame = OpenTask<CERekenrek>("beads: Show 3. | 3 of 20\n  set startingValue: 17");
  Tap(frame.beads[13]);
  EXPECT_EQ(frame.CurrentValue(), 13) << "it goes to the right with beads 14 to 16";
  Tap(frame.beads[18]);
  EXPECT_EQ(frame.CurrentValue(), 19) << "it goes to the left with beads 13 to 17";

  Drag(frame.beads[2], {*frame.beads[2]->object, {100, 0}});
  EXPECT_EQ(frame.CurrentValue(), 19) << "the bead wasn't moved past the middle";
  Drag(frame.beads[2], {*frame.beads[2]->object, {200, 0}});
  EXPECT_EQ(frame.CurrentValue(), 11) << "it goes to the right with beads 3 to 9";

  Reset();
  EXPECT_EQ(frame.CurrentValue(), 17);
  Drag(frame.beads[15], {*frame.beads[15]->object, {20, 10}});
  EXPECT_EQ(frame.CurrentValue(), 15) << "a sliding tap";
}

TEST_F(LessonCountersTest, TenFrameEitherAddsOrTakesAwayCounters) {
  const struct {
    int starting, surplus, answer;  // the surplus counters are already there, but the child can take them away
    std::vector<int> taps;          // on cells, which are numbered from 0
    int value;
  } cases[] = {{3, 0, 7, {0, 9, 5, 5}, 4},  // counter 0 is given, and the one in cell 5 is removed again
               {5, 3, 9, {6}, 7},           // removes a surplus counter
               {5, 3, 4, {6, 0, 1, 1}, 4},  // crosses out counter 0; surplus counters don't count here
               {8, 0, 5, {7, 8}, 7}};       // crosses out counter 7; cell 8 is empty
  for (const auto& [starting, surplus, answer, taps, value] : cases) {
    auto& frame = OpenTask<CETenFrame>(fmt::format(
        "tenframe: Do it. | {} to {}\n  set surplusCounterQuantityTenFrame: {}", starting, answer, surplus));
    for (int cell : taps) Tap(frame.cells[cell]);
    EXPECT_EQ(frame.CurrentValue(), value) << starting << " to " << answer;
  }
  app.Picture("lesson-ten-frame");
}

TEST_F(LessonCountersTest, SlidingTapCrossesOutACounterOfATenFrame) {
  auto& frame = OpenTask<CETenFrame>("tenframe: Do it. | 8 to 5");
  const Ref<TenFrameCell> lastCounter = frame.cells[7];
  for (int value : {7, 8}) {  // the second tap restores the counter
    Drag(lastCounter, {*lastCounter->object, {10, 20}});
    EXPECT_EQ(frame.CurrentValue(), value);
  }
}

TEST_F(LessonCountersTest, QuickTapsAddEveryBlockAndCarry) {
  auto& table = OpenTask<TCETable>("blocks: Build it. | 102\n  set startingValue: 98\n  set buttonsActive: yes");
  const Ref<TBButton> onesButton = table.Panel()->GetButton(2);
  for (int i = 0; i < 3; i++) app.Tap(onesButton);
  Check();
  EXPECT_EQ(table.CurrentValue(), 101);
  EXPECT_TRUE(table.incorrectIcon->IsActive());

  app.Tap(onesButton);
  Reset();
  EXPECT_EQ(table.CurrentValue(), 98);
  EXPECT_FALSE(table.incorrectIcon->IsActive());

  for (int i = 0; i < 4; i++) app.Tap(onesButton);
  app.Picture("lesson-blocks");
  Check();
  EXPECT_TRUE(table.markedCorrect);
}

TEST_F(LessonCountersTest, BlocksStartWithTheSameNumberAgainIfTheirHundredsAreHidden) {
  ConceptData lesson = LessonOf("your turn\nblocks: Build it. | 25");  // only has tens and ones
  LastLayoutOf(lesson).frames.at(0).elements.at(0).startingValue = 123;
  Open(lesson);
  const Ref<TCETable> table = Nth<TCETable>();
  ASSERT_TRUE(ScrollTo(app, *page, *table->object));
  EXPECT_EQ(table->CurrentValue(), 23);
  Reset();
  EXPECT_EQ(table->CurrentValue(), 23);
}

// A six-year-old who adds blocks one by one taps about five times a second. The second of two taps within 0.25 seconds
// is ignored as a double tap, unless a third follows within 0.4 seconds.
TEST_F(LessonCountersTest, DoubleTapAddsOneBlockButMoreQuickTapsAllCount) {
  const struct {
    int taps;
    double pause, nextPause;  // these alternate
    int blocks;
  } cases[] = {{2, 0.15, 0.15, 1}, {5, 0.15, 0.15, 5}, {6, 0.2, 0.25, 6}, {2, 0.3, 0.3, 2}};
  for (const auto& [taps, pause, nextPause, blocks] : cases) {
    auto& table = OpenTask<TCETable>("blocks: Build it. | 9\n  set buttonsActive: yes");
    const Ref<TBButton> onesButton = table.Panel()->GetButton(2);
    for (int i = 0; i < taps; i++) {
      app.Tap(onesButton);
      app.Wait(i % 2 == 0 ? pause : nextPause);
    }
    app.Settle();
    EXPECT_EQ(table.CurrentValue(), blocks) << taps << " taps, " << pause << " s apart";
  }
}

// The child starts with 97. The answer has no hundreds, so the table only shows tens and ones.
class LessonBlocks : public ScrollingPageFixture {
 protected:
  TCETable& table = OpenTask<TCETable>("blocks: Build it. | 25\n  set startingValue: 97");
  const Ref<TableColumn> tens = table.columns[1], ones = table.columns[2];
  const Ref<TBButton> onesButton = table.Panel()->GetButton(2);

  void DragAwayAndBack(const Hand::Target& start, const Hand::Target& away) {
    app.Press(start);
    app.MoveTo(away);
    app.MoveTo(start);
    app.Release();
    app.Settle();
  }
};

TEST_F(LessonBlocks, CanOnlyBeAddedToTheirOwnColumn) {
  Drag(onesButton, tens);
  EXPECT_EQ(table.CurrentValue(), 97) << "dropped in the wrong column";
  const Vec2 buttonCentre = onesButton->object->CanvasCentre();
  DragAwayAndBack(buttonCentre, buttonCentre + Vec2(0, 200));
  EXPECT_EQ(table.CurrentValue(), 97) << "put back on its button";
  Drag(onesButton, ones);
  EXPECT_EQ(table.CurrentValue(), 98);
}

TEST_F(LessonBlocks, CannotBeAddedToAFullTable) {
  for (int i = 0; i < 3; i++) Tap(onesButton);
  EXPECT_EQ(table.CurrentValue(), 99) << "there is no column for hundreds";
  EXPECT_FALSE(onesButton->Interactable());
}

TEST_F(LessonBlocks, AreTakenAwayByATapOrByDraggingThemOut) {
  Drag(tens, {*tens->object, {60, 60}});
  EXPECT_EQ(table.CurrentValue(), 97) << "dropped in its own column";
  Drag(tens, ones);
  EXPECT_EQ(table.CurrentValue(), 87);

  Tap(ones);
  EXPECT_EQ(table.CurrentValue(), 86);
  Drag(ones, {*ones->object, {20, 10}});
  EXPECT_EQ(table.CurrentValue(), 85) << "a sliding tap";
  DragAwayAndBack(ones, tens);
  EXPECT_EQ(table.CurrentValue(), 85) << "put back where it was";
}

TEST_F(LessonBlocks, AreTakenAwayIfDroppedWhereTheToolboxCoversTheirColumn) {
  // Scrolls until the table's bottom edge is 10 above the bottom of the view, and so behind the toolbox.
  const float heightAboveViewBottom = table.object->Corners()[0].y - page->viewport->Corners()[0].y;
  const float scrollRange = page->page->Height() - page->viewport->Height();
  const float moveDownBy = (heightAboveViewBottom - 10) / scrollRange;
  page->scrollView->SetVerticalPosition(page->scrollView->Position().y + moveDownBy);
  app.Settle();

  const Vec2 columnCentre = ones->object->CanvasCentre();
  const Vec2 onToolbox = {columnCentre.x, page->toolbox->object->CanvasCentre().y};
  Drag(columnCentre, onToolbox);
  EXPECT_EQ(table.CurrentValue(), 96);
}

TEST_F(LessonCountersTest, PlaceValueChartShowsTheColumnsThatItsNumbersNeed) {
  const struct {
    int start, answer;  // in thousandths
    int minimumColumns;
    bool addsLeftColumnsFirst;
    std::string labels;
  } cases[] = {{0, 0, 0, false, "0 0"},  // there are always at least two columns
               {305'000, 305'000, 2, false, "300 0 5"},
               {12'000, 3'000'000, 2, false, "0 0 10 2"},  // the answer needs a column for thousands
               {50, 50, 3, true, "0 0 0.05"},              // ones, tenths and hundredths
               {50, 50, 3, false, "0 0.05 0"},             // tenths to thousandths, because there are no smaller places
               {1'234'567, 12, 2, false, "1000 200 30 4 0.5"}};  // there's only room for five columns
  for (const auto& [start, answer, minimumColumns, addsLeftColumnsFirst, labels] : cases) {
    ConceptData lesson = LessonOf("your turn\nplaces: Build it. | 30");
    CDElement& chart = LastLayoutOf(lesson).frames[0].elements[0];
    chart.startingValue = start;
    chart.finalValues = {answer};
    chart.minimumColumns = minimumColumns;
    chart.wholeLabelsAfterModel = addsLeftColumnsFirst;  // in a chart, this field has another meaning
    Open(lesson);

    std::vector<std::string> shown;
    for (const Ref<TableColumn>& column : page->page->GetAllInSubtree<TableColumn>())
      shown.push_back(column->label->GetText());
    EXPECT_EQ(Chars::Join(shown, " "), labels);
  }
  ScrollTo(app, *page, *Nth<CEPlaceValue>()->object);
  app.Picture("lesson-place-value");
}

TEST_F(LessonCountersTest, TenFrameExampleHasTheRemovedCountersCrossedOut) {
  auto& frame = OpenTask<CETenFrame>("show tenframe: 9 to 6");
  for (int i = 0; i < 10; i++) {
    const bool isRemoved = i >= 6 && i < 9;
    EXPECT_EQ(frame.cells[i]->strikeThrough->IsActive(), isRemoved) << i;
  }
}
