// Tests adding an assignment, and picking one from the list.
#include "ZoneFixture.h"
#include "localisation/Terms.h"
#include "network/ConceptDocuments.h"

namespace {

class AddAssignment : public ZoneFixture {
 protected:
  std::unique_ptr<TestBackend> backend;
  Ref<LZAddAssignment> view;

  ~AddAssignment() { backend.reset(); }

  void OpenView() {
    SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7.2"})");
    MarkTourAsSeen();
    UserManager::student = Student{.id = 101, .username = "sam7", .api_token = "token-101"};
    backend = std::make_unique<TestBackend>();
    isOnline = true;
    Open();
    view = zone->addAssignmentPopup;
    view->assignedBy = Constants::Parent;
    view->Show();
    app.Wait(1);
  }
  Ref<LZAddAssignmentCell> Cell(int index) { return view->addAssignmentGrid->Child(index)->Get<LZAddAssignmentCell>(); }
  void Expand(int index) {
    app.Tap(Cell(index)->object->Find("expandButton"));
    app.Wait(0.5);
  }
  void OpenListOfAssignments() {
    app.Tap("displayedExercises/AddedExtraButton");
    app.Wait(1);
  }
  // Adds the first concept for later, returns to the path, and opens the list of assignments there.
  void AddAssignmentAndOpenList() {
    Expand(0);
    AddForLater(0);
    app.Tap(view->okPopup->okButton);
    app.Tap("addAssignmentPopup/card/closeButton");
    app.Wait(3);
    OpenListOfAssignments();
  }
  void AddForLater(int index) {
    app.Tap(Cell(index)->object->Find("details/completeLaterButton"));
    app.Wait(1);
  }
  size_t AssignmentCount() { return Finish(Questions().GetAssignments(101)).size(); }
};

}  // namespace

TEST_F(AddAssignment, OnlyTheLastTappedCellStaysOpen) {
  OpenView();
  Expand(0);
  app.Tap(Cell(1)->object->Find("expandButton"));
  app.Wait(0.1);
  Cell(0)->ToggleCell();  // both cells are still moving
  app.Wait(1);
  constexpr float detailsHeight = 250;
  EXPECT_EQ(Cell(0)->object->Height(), Cell(1)->object->Height() + detailsHeight);
  Picture("add-assignment");
}

TEST_F(AddAssignment, DoubleTapAddsOneAssignment) {
  OpenView();
  Cell(0)->CompleteLater();
  Cell(0)->CompleteLater();
  app.Wait(1);
  EXPECT_EQ(backend->ReceivedBodies("assignaddedextra").size(), 1);
  EXPECT_EQ(view->okPopup->messageText->GetText(), Terms::messageAssignmentCompleteLater());
}

TEST_F(AddAssignment, AssignmentCanBeAddedForLaterAndPickedFromTheList) {
  OpenView();
  const int conceptId = Cell(0)->conceptID;
  AddAssignmentAndOpenList();
  Picture("assignments");
  app.Tap("assignmentsGrid/LZAssignmentCell/letsGoButton");
  app.Wait(1);
  EXPECT_EQ(SceneParameters::exercise.Name(), "addedExtra");
  EXPECT_EQ(SceneParameters::conceptId, conceptId);
}

TEST_F(AddAssignment, ClosingTheListWhileALessonLoadsCancelsIt) {
  OpenView();
  AddAssignmentAndOpenList();
  zone->addedAssignmentPopup->object->GetInSubtree<LZAssignmentCell>()->LoadQuestions();
  zone->addedAssignmentPopup->ClosePopup(/*animate=*/false);
  app.Wait(1);
  EXPECT_EQ(nextScene, "");
}

TEST_F(AddAssignment, LowestCellScrollsIntoViewAndStaysOpenAfterADoubleTap) {
  OpenView();
  constexpr int lowest = 4;
  const Vec2 arrow = Cell(lowest)->dropDownArrow->Position();
  app.Tap(arrow);
  app.Tap(arrow);
  app.Wait(1);
  EXPECT_TRUE(Cell(lowest)->isExpanded);
  Picture("add-assignment-lowest");
  AddForLater(lowest);
  EXPECT_EQ(AssignmentCount(), 1);
}

// A concept can be added three times within 28 days, and only one assignment can be added a day.
TEST_F(AddAssignment, OnlyConfirmedAssignmentsCountTowardsTheLimits) {
  OpenView();
  Expand(0);
  for (const HttpAnswer& refusal : {HttpAnswer{.status = 500}, {.body = "<html>"}, {.body = R"({"error":true})"}}) {
    backend->server.AnswerNext("POST", "/api/assignaddedextra", refusal);
    AddForLater(0);
    EXPECT_EQ(zone->okPopup->messageText->GetText(), Terms::messageUnableToAddAssignment());
    app.Tap(zone->okPopup->okButton);
  }
  app.IgnorePastErrors("");
  EXPECT_EQ(AssignmentCount(), 0);

  auto skipNineDays = [] { Clock::SetUtc(Clock::Utc() + std::chrono::days(9)); };
  for (int time = 0; time < 3; ++time) {
    AddForLater(0);
    app.Tap(view->okPopup->okButton);
    skipNineDays();
  }
  EXPECT_EQ(AssignmentCount(), 3);

  AddForLater(0);  // refused, because the first time was only 27 days ago
  EXPECT_EQ(view->okPopup->messageText->GetText(), Terms::messageAssignmentCompletedThrice());
  EXPECT_EQ(AssignmentCount(), 3);
  app.Tap(view->okPopup->okButton);

  skipNineDays();
  AddForLater(0);  // allowed again
  EXPECT_EQ(AssignmentCount(), 4);
  app.Tap(view->okPopup->okButton);
  AddForLater(0);  // refused, because it's the same day
  EXPECT_EQ(AssignmentCount(), 4);
}

TEST_F(AddAssignment, AssignmentIsNotAddedTwiceIfTheReplyWasLost) {
  OpenView();
  Expand(0);
  const std::string today = Culture::Invariant().FormatDate(Clock::Utc());
  NetworkManager::Instance->AssignAssignment(101, "token-101", Cell(0)->conceptID, today, /*returnAssignment=*/true,
                                             Constants::Parent);
  app.Wait(1);
  backend->server.AnswerNext("POST", "/api/assignaddedextra", {.status = 500});
  AddForLater(0);
  EXPECT_EQ(view->okPopup->messageText->GetText(), Terms::messageAssignmentCompleteLater());
  EXPECT_EQ(AssignmentCount(), 1);
}

TEST_F(AddAssignment, ReplyAfterClosingShowsNoMessageAtTheNextOpening) {
  OpenView();
  Cell(0)->CompleteLater();
  view->CloseButtonOnClick();
  app.Wait(3);
  EXPECT_EQ(AssignmentCount(), 1);
  view->Show();
  app.Wait(1);
  EXPECT_FALSE(view->okPopup->object->IsActive());
}

TEST_F(AddAssignment, LimitStillCountsIfTheChildSearchesBeforeTheReply) {
  OpenView();
  Cell(0)->CompleteLater();
  view->ClearSearch();
  app.Wait(1);
  EXPECT_EQ(view->okPopup->messageText->GetText(), Terms::messageAssignmentCompleteLater());
  EXPECT_EQ(CurrentStateManager::GetJsonPropertyAs<int>(StateKeys::dayExtraAdded), Days::Today());
}

TEST_F(AddAssignment, LessonForNowWaitsOnThePathIfTheViewIsClosed) {
  OpenView();
  Cell(0)->CompleteNow();
  view->CloseButtonOnClick();
  app.Wait(4);
  EXPECT_EQ(nextScene, "");
  EXPECT_TRUE(OfferedExercises().contains("addedExtra")) << OfferedExercises();
}

TEST_F(AddAssignment, DoubleTapIsIgnoredWhileTheLessonIsLoading) {
  OpenView();
  // This concept has no scrolling lesson, but the reply that says so is slow. Then its paged lesson opens.
  const std::string scrollingLesson = "/" + ConceptDocumentKey(Cell(0)->conceptID, /*scrollingConcept=*/true);
  backend->server.AnswerNext("GET", scrollingLesson, {.status = 404, .delay = 0.5});
  Cell(0)->CompleteNow();
  auto isLessonRequested = [&] { return backend->server.Requests().back().path == scrollingLesson; };
  for (int i = 0; i < 200 && !isLessonRequested(); ++i) {
    Web::Wait(0.02);
    Web::Update();
  }
  ASSERT_TRUE(isLessonRequested());

  Cell(0)->CompleteNow();
  app.Wait(1);
  EXPECT_FALSE(zone->yesOrNoPopup->object->IsActive()) << "it says that only one assignment can be added a day";
  EXPECT_EQ(nextScene, "ConceptExplanation");
}

TEST_F(AddAssignment, ListGrowsWhileScrolling) {
  OpenView();
  ASSERT_GT(view->FilteredConcepts.size(), 10);
  EXPECT_EQ(view->addAssignmentGrid->ChildCount(), 10);
  view->conceptsScrollRect->SetVerticalPosition(0);
  app.Wait(0.5);
  EXPECT_GT(view->addAssignmentGrid->ChildCount(), 10);
}

TEST_F(AddAssignment, SearchFindsTitles) {
  OpenView();
  const size_t conceptCount = view->FilteredConcepts.size();
  auto search = [&](const std::string& text) {
    app.Tap("SearchInputText");
    app.Wait(0.1);
    app.Type(text);
    app.PressKey(Key::Return);
    app.Wait(0.5);
    return view->FilteredConcepts.size();
  };
  EXPECT_EQ(search(""), conceptCount);
  const Concept last = view->FilteredConcepts.back();
  for (const std::string& text : {last.title, last.title + " "}) {  // tablet keyboards add a space after each word
    EXPECT_LT(search(text), conceptCount);
    EXPECT_EQ(std::ranges::count(view->FilteredConcepts, last.id, &Concept::id), 1) << text;
  }

  EXPECT_EQ(search("zebra"), 0);
  Picture("add-assignment-nothing-found");
  app.Tap("clearIcon");
  app.Wait(0.5);
  EXPECT_EQ(view->FilteredConcepts.size(), conceptCount);
}

// The text field must be able to end its editing while the whole scene is being destroyed.
TEST_F(AddAssignment, SceneCanBeClosedWhileASearchIsBeingTyped) {
  OpenView();
  app.Tap("SearchInputText");
  app.Wait(0.1);
  app.Type("add");
  Scenes::Load("MainMenu");
  app.Wait(1);
  EXPECT_FALSE(view);
}

// Near the top of a long list, rows are added above, and as many are removed below, where one may be open.
TEST_F(AddAssignment, LongListDoesntJumpIfAnOpenRowIsRemoved) {
  OpenView();
  view->concepts.assign(100, Concept(view->concepts[0]));
  view->UpdateSearch("");
  while (view->firstConceptShown == 0) view->conceptsScrollRect->SetVerticalPosition(0);  // adds more rows
  app.Wait(0.1);
  Cell(LZAddAssignment::maxConceptsToShow - 1)->ToggleCell();
  app.Wait(0.5);
  view->conceptsScrollRect->SetVerticalPosition(0.9f);
  app.Wait(0.1);

  constexpr Vec2 nearTop(0, 0.96f);
  while (view->firstConceptShown > 0) {
    const Ref<SceneObject> visibleRow = Cell(5)->object;
    const float oldY = visibleRow->Position().y;
    view->CheckScrollRectPosition(nearTop);
    app.Wait(0.1);
    ASSERT_NEAR(visibleRow->Position().y, oldY, 1);
  }
  EXPECT_FALSE(view->currentExpandedCell) << "the open row must have been removed";
}

// Near the end of a long list, rows are added below, and as many are removed above. If the visible rows moved, the
// finger would still be near the end, and each of its movements would add more.
TEST_F(AddAssignment, LongListDoesntJumpUnderTheFinger) {
  OpenView();
  view->concepts.assign(100, Concept(view->concepts[0]));
  view->UpdateSearch("");
  auto scrollToEnd = [this] { view->conceptsScrollRect->SetVerticalPosition(0); };
  while (view->lastConceptShown < LZAddAssignment::maxConceptsToShow - 1) scrollToEnd();  // adds more rows
  ASSERT_EQ(view->firstConceptShown, 0);

  constexpr float justBeforeTheEnd = 0.06f;  // rows are added from 0.05
  view->conceptsScrollRect->SetVerticalPosition(justBeforeTheEnd);
  app.Wait(0.1);
  app.Press(Vec2(960, 300));
  app.MoveTo(Vec2(960, 600));
  EXPECT_EQ(view->firstConceptShown, LZAddAssignment::numConceptsToAdd) << "rows must have been added once";
  app.Release();
}
