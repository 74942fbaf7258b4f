#include "concepts/LessonPlayer.h"
#include "concepts/elements/boxes/CEFractionInput.h"
#include "concepts/elements/boxes/CETextInput.h"
#include "concepts/elements/counters/CEArrays.h"
#include "concepts/elements/counters/CETenFrame.h"
#include "concepts/elements/diagrams/CEClock.h"
#include "concepts/elements/tables/CETable.h"
#include "concepts/elements/tasks/CLMultipleChoice.h"
#include "concepts/elements/tiles/CLOrdering.h"
#include "concepts/elements/tiles/CLSorting.h"
#include "concepts/scrolling/PageFixture.h"
#include "engine/objects/Stage.h"
#include "engine/values/Random.h"
#include "localisation/Terms.h"

class ImpatientChild : public ScrollingPageFixture {
 protected:
  // Returns a random point on the lesson's sheet. The buttons next to the sheet would leave the lesson.
  Vec2 PointOnSheet() { return {Stage::Size().x / 2 + Random::Whole(-590, 590), float(Random::Whole(20, 1000))}; }
  Vec2 PointInToolbox() { return {PointOnSheet().x, 80}; }

  void TapOrDragAnywhere() {
    const bool isInToolbox = Random::Whole(0, 4) == 0;
    const Vec2 start = isInToolbox ? PointInToolbox() : PointOnSheet();
    app.Press(start);
    const bool drags = Random::Whole(0, 3) == 0;
    if (drags) app.MoveTo(start + Vec2(Random::Whole(-300, 300), Random::Whole(-200, 300)));
    app.Release();
  }

  void TapTwice(const SceneObject& object) {
    const Vec2 centre = object.CanvasCentre();
    app.TapAt(centre);
    app.Wait(0.1);
    app.TapAt(centre);
    app.Settle();
  }

  // Acts thirty times. Drags can move the page, so it scrolls back to the layout after every ten.
  void PlayWildlyOn(const Layout& layout) {
    const float top = page->PageY(*layout.object) + 200;
    for (int i = 0; i < 30 && layout.TaskCount() > 0; i++) {
      const bool scrollsBack = i % 10 == 0;
      if (scrollsBack) page->scrollView->SetVerticalPosition(std::clamp(page->ScrollPositionForTop(top), 0.02f, 1.f));
      TapOrDragAnywhere();
    }
  }
  int SolvedTaskCount() {
    int count = 0;
    for (const Ref<Layout>& layout : page->page->GetAllInSubtree<Layout>()) count += layout->markedCorrect;
    for (const Ref<Element>& element : page->page->GetAllInSubtree<Element>()) {
      const bool isOnlyPartOfTask = element->Type() == ConceptConstants::elementTextInputInline;
      if (!isOnlyPartOfTask) count += element->markedCorrect;
    }
    return count;
  }
};

TEST_F(ImpatientChild, MovesOneTileWithTwoTaps) {
  auto& task = OpenTask<CLSorting>("sort: Sort. | Nouns: cat, hat | Verbs: run");
  const Ref<CFSortingTile> cat = task.OptionTiles[0];
  const Ref<CFSortingTile> hat = task.OptionTiles[1];
  const Ref<SortingBox> nouns = task.AnswerTiles[0];
  TapTwice(*cat->object);
  TapTwice(*nouns->Content().object);
  EXPECT_TRUE(cat->IsSorted());

  Drag(hat, nouns);
  TapTwice(*cat->object);
  EXPECT_FALSE(cat->IsSorted());
  EXPECT_TRUE(hat->IsSorted()) << "the second tile has moved up, under the finger";
}

TEST_F(ImpatientChild, ChecksOnceWithTwoTaps) {
  auto& task = OpenTask<CLSorting>("sort: Sort. | Nouns: cat, hat | Verbs: run");
  const Ref<CFSortingTile> cat = task.OptionTiles[0];
  const Ref<CFSortingTile> hat = task.OptionTiles[1];
  const Ref<CFSortingTile> run = task.OptionTiles[2];
  const Ref<SortingBox> nouns = task.AnswerTiles[0];
  const Ref<SortingBox> verbs = task.AnswerTiles[1];
  Drag(cat, verbs);  // wrong
  Drag(hat, nouns);
  Drag(run, verbs);
  TapTwice(*page->toolbox->gradeButton->object);
  EXPECT_TRUE(task.hasBeenAnsweredIncorrectly);
  EXPECT_NE(page->responseMessage->GetText(), Terms::messageIncompleteConceptInteraction())
      << "the first check has sent the wrong tile back, so a second one would find the answer incomplete";
}

TEST_F(ImpatientChild, OpensTheMenuWithTwoTaps) {
  OpenLesson("A sentence.");
  TapTwice(*page->menuButton);
  EXPECT_TRUE(page->menuPanel->IsActive());
}

TEST_F(ImpatientChild, CanStillPressCheckAfterDoubleTappingTheLastFreeSpace) {
  auto& task = OpenTask<CLOrdering>("order: Order. | 1 | 2 | 3");
  for (int i : {0, 1}) Drag(task.tiles[i], task.targetSockets[i]);
  Tap(task.tiles[2]);
  TapTwice(*task.targetSockets[2]->object);
  EXPECT_TRUE(page->toolbox->IsActive()) << "the second tap must neither close the toolbox nor take the tile out again";
  Check();
  EXPECT_TRUE(task.markedCorrect);
}

TEST_F(ImpatientChild, IsToldToChooseACellBeforeTheCheck) {
  auto& table = OpenTask<CETable>("pick: Tap the numbers below 4.\n  ?1 | ?2 | ?3 | 4");
  Check();
  EXPECT_FALSE(table.hasBeenAnsweredIncorrectly);
  EXPECT_EQ(page->responseMessage->GetText(), Terms::messageIncompleteConceptInteraction());
}

// Cells don't move, so a quick tap on the next cell is meant for that cell.
TEST_F(ImpatientChild, ChoosesEachCellWithOneTapOrTwo) {
  auto& table = OpenTask<CETable>("pick: Tap the numbers below 4.\n  ?1 | ?2 | ?3 | 4");
  for (const Ref<CFTableCell>& cell : table.cells)
    if (cell->record.correct) TapTwice(*cell->object);
  Check();
  EXPECT_TRUE(table.markedCorrect);
}

TEST_F(ImpatientChild, FillsEachCellOfATenFrameWithOneTapOrTwo) {
  auto& frame = OpenTask<CETenFrame>("tenframe: Make 7. | 3 to 7");
  TapTwice(*frame.cells[3]->object);  // the first free cell
  EXPECT_EQ(frame.CurrentValue(), 4);

  // Just left and right of the line between two cells
  app.TapAt(frame.cells[5]->object->CanvasCentre() + Vec2(20, 0));
  app.TapAt(frame.cells[6]->object->CanvasCentre() - Vec2(20, 0));
  EXPECT_EQ(frame.CurrentValue(), 6);
}

TEST_F(ImpatientChild, MovesTheClockByOneHourWithTwoTaps) {
  auto& clock = OpenTask<CEClock>("clock: Set it. | 3:15");
  Tap(clock.handle->knob);  // gives the clock the focus, so that the page doesn't move any more
  TapTwice(*clock.hourButtonFrame->Find("addHour"));
  EXPECT_EQ(clock.CurrentValue(), 60);
  Tap("addMinute");
  EXPECT_EQ(clock.CurrentValue(), 65) << "a tap on another button isn't a third tap";
}

TEST_F(ImpatientChild, TypesADigitTwice) {
  auto& task = OpenTask<CETextInput>("number: 5 + 6 = __ | 11");
  Tap(task.object);
  TapTwice(*page->numberPad->object->Find("keys/1"));
  Check();
  EXPECT_TRUE(task.markedCorrect);
}

TEST_F(ImpatientChild, SkipsNoBoxOfAFractionByDoubleTapping) {
  auto& task = OpenTask<CEFractionInput>("fraction: Write it. | 3/4");
  Tap(task.numerator);
  const Ref<SceneObject> keys = page->fractionNumberPad->object->Find("keys");
  Tap(keys->Find("3"));
  TapTwice(*keys->Find("answerButton"));
  Tap(keys->Find("4"));
  EXPECT_EQ(task.denominator->EnteredValue(), 4);
}

TEST_F(ImpatientChild, CannotAnswerWhileThePageIsDarkBehindAStar) {
  OpenLesson("your turn\nchoice: A? | 1 | 2\nchoice: B? | 3 | 4");
  const Ref<CLMultipleChoice> firstTask = Nth<CLMultipleChoice>(0);
  const Ref<CLMultipleChoice> secondTask = Nth<CLMultipleChoice>(1);
  const Ref<Frame> rightOption = firstTask->frames[0];
  const Ref<Frame> wrongOption = secondTask->frames[1];
  ASSERT_TRUE(ScrollTo(app, *page, *rightOption->object));
  app.Tap(rightOption);
  for (bool isDark : {true, false}) {
    app.Wait(1);
    app.TapAt(wrongOption->object->CanvasCentre());
    EXPECT_EQ(secondTask->hasBeenAnsweredIncorrectly, !isDark);
  }
}

TEST_F(ImpatientChild, CanStopTheGlidingPageWithoutAnswering) {
  auto& task = OpenTask<CLMultipleChoice>("choice: A? | 1 | 2");
  for (bool isGliding : {true, false}) {
    if (isGliding) page->scrollView->SetVelocity({0, 1000});
    Tap(task.frames[1]);
    EXPECT_EQ(task.hasBeenAnsweredIncorrectly, !isGliding);
  }
}

TEST_F(ImpatientChild, GetsOneStarForACheckWhileTheToolboxStillRises) {
  // With a second task below, the section isn't finished, so the toolbox closes after the star.
  auto& task = OpenTask<CEArrays>("array: Make it. | 1 x 2\nchoice: B? | 3 | 4");
  Tap(task.staticTiles[0]);
  page->toolbox->SlideOut();
  app.Wait(1);

  app.Tap(task.staticTiles[1]);  // makes the toolbox rise again
  app.Wait(0.25);
  const Vec2 checkButton = page->toolbox->gradeButton->object->CanvasCentre();
  app.TapAt(checkButton);
  app.Wait(4);
  app.TapAt(checkButton);  // the child is still impatient, but the button has gone
  app.Wait(4);
  EXPECT_EQ(page->TotalStars, 1);
  EXPECT_FALSE(page->toolbox->IsActive());
}

// If a handler fails, the error is logged, and that fails the test.
TEST_F(ImpatientChild, TapsAndDragsAnywhereWithoutBreakingATaskOrEarningAStarTwice) {
  for (const ListedLesson& listed : LessonPlayer::AllLessons()) {
    if (!listed.IsSample() || listed.form != "scrolling") continue;
    SCOPED_TRACE(listed.name);
    Random::Seed(listed.id);
    page->LoadConcept(listed.id);
    ASSERT_TRUE(WaitForLesson(app));
    page->sections.clear();  // so that unfinished sections don't stop the page
    page->loadQuestionsButton->SetPressable(false);

    const int starsBefore = page->TotalStars;
    for (const Ref<Layout>& layout : page->page->GetAllInSubtree<Layout>()) PlayWildlyOn(*layout);
    EXPECT_EQ(page->TotalStars - starsBefore, SolvedTaskCount());
  }
}
