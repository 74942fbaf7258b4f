#include "ZoneFixture.h"
#include "localisation/Terms.h"
#include "state/FeatureFlags.h"
#include "state/progress/StreakSaverManager.h"

namespace {

class Tours : public ZoneFixture {
 protected:
  static constexpr double secondsUntilTour = 6;  // after the main menu opens
  Ref<Walkthrough> tour;
  Ref<SceneObject> highlighted;  // 100 units wide

  void MakeTour() {
    SignIn("maths");
    tour = Instantiate<Walkthrough>({"ui/Walkthrough"}, &Stage::Scene());
    highlighted = SceneObject::Create("highlighted", &Stage::Scene());
    highlighted->SetPosition({400, 500});
    tour->SetUpDismissAction();
    app.Frame();
  }
  static bool IsRemembered(const char* id) {
    return CurrentStateManager::GetJsonProperty("walkthroughsCompleted", "universal").Has(id);
  }
};

}  // namespace

TEST_F(Tours, StepsFollowEachOther) {
  MakeTour();
  std::string events;
  auto note = [&](const char* event) { return Callback<>(tour.Get(), [&events, event] { events += event; }); };
  auto addSecondStep = [&] {
    events += "first done, ";
    tour->AddToWalkthroughQueue({.id = "second", .objectsToHighlight = {highlighted}, .onShow = note("second, ")});
  };
  tour->onFinalDismiss = note("end");
  tour->AddToWalkthroughQueue({.id = "nothing", .objectsToHighlight = {}});
  tour->AddToWalkthroughQueue({.id = "first",
                               .objectsToHighlight = {highlighted},
                               .onDismiss = {tour.Get(), addSecondStep},
                               .onShow = note("first, "),
                               .delayInSeconds = 0.5f});
  app.Wait(0.4);
  EXPECT_EQ(events, "");

  app.Wait(0.8);
  app.Tap("nextButton");
  app.Wait(0.1);
  EXPECT_TRUE(IsRemembered("first"));
  EXPECT_FALSE(IsRemembered("second"));

  tour->Dismiss(false);
  EXPECT_EQ(events, "first, first done, second, end");
}

// For example, the end of a step may open another screen.
TEST_F(Tours, StepCanCancelTheTourWhenItEnds) {
  MakeTour();
  bool reachedEnd = false;
  tour->onFinalDismiss = {tour.Get(), [&] { reachedEnd = true; }};
  tour->AddToWalkthroughQueue(
      {.id = "step", .objectsToHighlight = {highlighted}, .onDismiss = {tour.Get(), [&] { tour->CancelAll(); }}});
  tour->Dismiss(/*fadeOut=*/false);
  EXPECT_TRUE(tour->GetWalkthroughQueue().empty());
  EXPECT_FALSE(reachedEnd);
}

TEST_F(Tours, FinishedStepIsRememberedEvenIfTheChildsDocumentIsLost) {
  MakeTour();
  tour->AddToWalkthroughQueue({.id = "step", .objectsToHighlight = {highlighted}});
  tour->Dismiss(/*fadeOut=*/false);
  CurrentStateManager::SetJsonProperty("walkthroughsCompleted", Json::Object(), "universal");
  EXPECT_TRUE(Walkthrough::IsCompleted("step"));
  EXPECT_EQ(StoredSettings::GetNumber("5walkthroughstep"), 1) << "devices already have settings with such names";
}

TEST_F(Tours, FrameLeavesAGapAroundItsTarget) {
  MakeTour();
  tour->AddToWalkthroughQueue({.id = "any", .objectsToHighlight = {highlighted}});
  app.Wait(1);
  constexpr float leftEdgeOfTarget = 350, gap = 20;
  EXPECT_EQ(tour->overlayLeft->Width(), leftEdgeOfTarget - gap);
}

TEST_F(Tours, ControlsBehindTheOverlayWorkOnceTheFrameIsInPlace) {
  MakeTour();
  auto behind = Instantiate<CTAButton>({"ui/CTAButton"}, &Stage::Scene());
  behind->object->SetAsFirstSibling();
  behind->object->SetPosition({1600, 150});
  int presses = 0;
  behind->button->onClick.Add(tour.Get(), [&] { ++presses; });
  tour->AddToWalkthroughQueue({.id = "any", .objectsToHighlight = {highlighted}});
  for (int expectedPresses : {0, 1}) {
    app.Wait(0.3);
    app.TapAt({1600, 150});
    EXPECT_EQ(presses, expectedPresses);
    app.Wait(0.7);
  }
  EXPECT_FALSE(tour->touchStopper->object->ActiveSelf());
}

TEST_F(Tours, StepEndsIfItsTargetDisappears) {
  MakeTour();
  bool ended = false;
  tour->onFinalDismiss = {tour.Get(), [&] { ended = true; }};
  tour->AddToWalkthroughQueue({.id = "gone", .objectsToHighlight = {highlighted}, .delayInSeconds = 1});
  Destroy(*highlighted);
  app.Wait(1.5);
  EXPECT_TRUE(ended);
  EXPECT_FALSE(IsRemembered("gone"));
  EXPECT_FALSE(tour->object->IsActive());
}

TEST_F(Tours, BubbleFindsSpaceNextToItsTarget) {
  MakeTour();
  Tooltip& bubble = *tour->tooltip;
  tour->object->SetActive(true);
  using enum Tooltip::ArrowDirection;
  // The arrow points from the bubble to the target, so with an arrow to the left, the bubble is on the right.
  struct {
    std::string targetIs;
    Vec2 target;
    Tooltip::ArrowDirection preferred, chosen;
    float width = 100;
  } cases[] = {{"in the middle", {400, 500}, Left, Left},
               {"at the right edge", {1850, 500}, Left, Right},
               {"at the left edge", {100, 500}, Right, Left},
               {"at the bottom", {900, 100}, Up, Down},
               {"at the top", {900, 1040}, Down, Up},
               {"so far left that a bubble below must be shifted", {60, 600}, Up, Up},
               {"too wide for a bubble beside it", {960, 300}, Left, Down, 900}};
  for (auto& [targetIs, target, preferred, chosen, width] : cases) {
    SCOPED_TRACE(targetIs);
    highlighted->SetSize({width, 100});
    highlighted->SetPosition(target);
    bubble.ShowTooltip(highlighted, preferred, "Tap here.", "Look!", /*fadeIn=*/false, {}, /*showNextButton=*/true);
    EXPECT_EQ(bubble.Direction(), chosen);
    const auto corners = bubble.object->Corners();
    EXPECT_GE(corners[0].x, -0.01f);
    EXPECT_GE(corners[0].y, -0.01f);
    EXPECT_LE(corners[2].x, Stage::Size().x + 0.01f);
    EXPECT_LE(corners[2].y, Stage::Size().y + 0.01f);

    // The arrow stays next to the target's middle.
    const Vec2 arrow = bubble.arrow->Position();
    const bool isBeside = chosen == Left || chosen == Right;
    if (isBeside) EXPECT_NEAR(arrow.y, target.y, 0.1f);
    else EXPECT_NEAR(arrow.x, target.x, 0.1f);
  }
}

TEST_F(Tours, FirstExerciseIsFollowedByATourOfTheLearningZone) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
  SetWork({{assessment}});
  Open(secondsUntilTour);
  auto canPathScroll = [this] { return zone->learningPath->scrollView->horizontal; };
  EXPECT_FALSE(canPathScroll()) << "the exercise must stay in the tour's frame";

  app.Tap("walkthrough/touchStopper");  // a tap anywhere
  app.Wait(1);
  Picture("tour-gauge");
  EXPECT_TRUE(zone->targetOverviewButton->IsActive());
  app.Tap("targetOverviewButton");
  app.Wait(1);
  EXPECT_TRUE(zone->walkthrough->GetWalkthroughQueue().empty());  // the tour waits until the child closes the dialog

  app.Tap("targetOverviewPopup/modal/closeButton");
  app.Wait(1.5);
  Picture("tour-menu");
  EXPECT_EQ(zone->walkthrough->tooltip->title->GetText(), Terms::walkthroughTitleOpenMainMenu());
  app.Tap("mainMenuButton");
  app.Wait(0.5);
  EXPECT_TRUE(canPathScroll());
  EXPECT_FALSE(zone->walkthrough->object->IsActive());

  Open(secondsUntilTour);  // the tour is only shown once
  EXPECT_FALSE(zone->walkthrough->object->IsActive());
}

TEST_F(Tours, TipDisappearsWhenTheChildOpensSomethingElse) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":-1})");
  SetWork({{assessment}});
  Open(secondsUntilTour);
  app.Tap("walkthrough/touchStopper");
  const auto isOpen = [&](const char* dialog) { return zone->object->Find(dialog)->IsActive(); };
  const auto tip = [&] {
    return zone->walkthrough->object->IsActive() ? zone->walkthrough->tooltip->title->GetText() : "";
  };
  app.Wait(1);
  EXPECT_EQ(tip(), Terms::walkthroughTitleTargetGauge());

  app.Tap(zone->completedExercises.back()->GetInSubtree<Button>());
  app.Wait(1);
  EXPECT_TRUE(isOpen("previousExerciseRecordPopup"));
  EXPECT_EQ(tip(), "");

  app.Tap("previousExerciseRecordPopup/modal/closeButton");
  app.Wait(1.5);
  EXPECT_EQ(tip(), Terms::walkthroughTitleOpenMainMenu());

  app.Tap("targetOverviewButton");
  app.Wait(1);
  EXPECT_TRUE(isOpen("targetOverviewPopup"));
  EXPECT_EQ(tip(), "");
}

TEST_F(Tours, StreakSaverTipClosesTogetherWithTheTargetDialog) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7"})");
  MarkTourAsSeen();
  CurrentStateManager::SetJsonProperty("streakSaverEnabled", true, "universal");
  FeatureFlags::SetStreakSaverEnabled(true);
  StreakSaverManager::SetFirstStreakSaverEarned(true);
  Open();
  zone->ShowStreakSaverWalkthroughIfRequired();
  app.Wait(3);
  ASSERT_TRUE(zone->walkthrough->tooltip->object->IsActive());
  app.Tap("targetOverviewPopup/modal/closeButton");
  app.Wait(1);
  EXPECT_FALSE(zone->targetOverviewPopup->object->IsActive());
  EXPECT_FALSE(zone->walkthrough->object->IsActive());
}
