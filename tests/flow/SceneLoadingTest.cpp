#include "FlowTest.h"
#include "engine/input/Pointer.h"
#include "engine/tweens/Tween.h"
#include "localisation/Terms.h"

class SceneLoadingTest : public FlowTest {};

TEST_F(SceneLoadingTest, SecondLoadIsIgnoredWithAllItsParameters) {
  SceneParameters::LoadScene("Results", {.conceptId = 7, .exercise = "xADay"});
  SceneParameters::LoadScene("Questions", {.exercise = "trickyQuestions"});
  EXPECT_EQ(SceneParameters::exercise.Name(), "xADay");
  app->Wait(0.1);
  EXPECT_EQ(Scenes::Active(), "Results");
  EXPECT_EQ(SceneParameters::lastScene, "Login");
  EXPECT_FALSE(SceneParameters::sceneLoading);
}

TEST_F(SceneLoadingTest, LoadWithExistingParametersReplacesAnEarlierOne) {
  GoTo("Results");
  SceneParameters::conceptStars = 3;
  SceneParameters::LoadSceneWithExistingParameters("Questions");
  SceneParameters::LoadSceneWithExistingParameters("MainMenu");
  EXPECT_TRUE(SceneParameters::sceneLoading);
  app->Wait(0.1);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(SceneParameters::conceptStars, 3);
  EXPECT_FALSE(SceneParameters::sceneLoading);

  // It must also hide the earlier one's overlay.
  SceneParameters::LoadSceneWithExistingParameters("Questions");
  SceneParameters::showLoadingIndicator = false;
  SceneParameters::LoadSceneWithExistingParameters("Results");
  app->Wait(4);
  EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());
}

TEST_F(SceneLoadingTest, OverlayStaysUntilTheNewSceneIsReady) {
  SceneParameters::LoadScene("Questions");
  app->Wait(0.1);
  {
    ScopedLoadingOverlay cover;
    ScopedLoadingHold hold;
    app->Wait(4);
    EXPECT_TRUE(LoadingIndicator::Instance->IsShowing());
  }
  app->Wait(0.1);
  EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());
}

TEST_F(SceneLoadingTest, OldSceneContinuesAfterAFailedLoad) {
  SceneParameters::LoadScene("Nowhere");
  app->Wait(4);
  app->ExpectError("Nowhere");
  EXPECT_EQ(Scenes::Active(), "Login");
  EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());

  GoTo("Results");
  EXPECT_EQ(Scenes::Active(), "Results");
}

// The gauge's needle goes on moving while another scene is being loaded.
TEST_F(SceneLoadingTest, StopsAllTweensButTheGaugesNeedle) {
  auto ring = Tweens::Number(*AppDelegate::Instance, 0, 1, 5, [](float) {});
  auto needle = Tweens::Number(*AppDelegate::Instance, 0, 1, 5, [](float) {}).Id("targetGaugeNeedle");
  SceneParameters::LoadScene("Results", {.showLoadingIndicator = false});
  app->Wait(0.1);
  EXPECT_FALSE(ring.IsRunning());
  EXPECT_TRUE(needle.IsRunning());
}

TEST_F(SceneLoadingTest, LoadsWithoutTheOverlayOnRequest) {
  SceneParameters::LoadScene("Results", {.showLoadingIndicator = false});
  app->Wait(0.1);
  EXPECT_EQ(Scenes::Active(), "Results");
  EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());
}

// --- The loading overlay

class LoadingIndicatorTest : public FlowTest {
 protected:
  LoadingIndicator& overlay = *LoadingIndicator::Instance;
  std::string Message() { return overlay.messageText->GetText(); }
};

// Each message takes 1.6 seconds to slide in, wait and slide out.
TEST_F(LoadingIndicatorTest, MessageIsShownForItsFullTime) {
  overlay.Show({}, /*isModal=*/false, {"One"}, "Two");
  overlay.Hide();
  app->Wait(0.1);
  EXPECT_EQ(Message(), "One");
  overlay.Show("Results", /*isModal=*/true, {"Dropped"});  // does nothing while there are messages
  app->Wait(1.7);
  EXPECT_EQ(Message(), "Two");
  app->Wait(1.3);
  EXPECT_TRUE(overlay.IsShowing());
  app->Wait(0.3);
  EXPECT_FALSE(overlay.IsShowing());
}

// If the old Hide was still in effect, the overlay would disappear during the new messages.
TEST_F(LoadingIndicatorTest, ShowingAgainDuringTheSlideOutCancelsIt) {
  overlay.Show("Pet");
  overlay.Hide();
  app->Wait(1.95);  // the message is over, and the overlay is sliding out
  ASSERT_TRUE(overlay.IsShowing());
  ASSERT_NE(overlay.container->AnchoredPosition(), Vec2());

  overlay.Show({}, /*isModal=*/false, {"One"}, "Two");
  app->Wait(0.1);
  EXPECT_EQ(overlay.container->AnchoredPosition(), Vec2());
  overlay.Hide();
  app->Wait(2);
  EXPECT_TRUE(overlay.IsShowing()) << "the second message isn't over yet";
  app->Wait(2);
  EXPECT_FALSE(overlay.IsShowing());
}

// Some overlay styles slide in from the side, so the new scene could show before they cover it.
TEST_F(LoadingIndicatorTest, CoversANewSceneFromItsFirstFrame) {
  for (const char* scene : {"BakeryBlast", "Pet", "Results"}) {
    SCOPED_TRACE(scene);
    SceneParameters::LoadScene(scene);
    for (int frame = 0; frame < 60 && Scenes::Active() != scene; ++frame) app->Frame();
    EXPECT_EQ(Scenes::Active(), scene);
    EXPECT_TRUE(overlay.IsShowing());
    EXPECT_EQ(overlay.container->AnchoredPosition(), Vec2());
    app->Wait(4);
    EXPECT_FALSE(overlay.IsShowing());
  }
}

TEST_F(LoadingIndicatorTest, EachSceneHasItsOwnOverlay) {
  constexpr Color32 sky = {0, 204, 255}, blue = {0, 123, 253}, translucentGrey = {103, 103, 103, 156};
  struct Case {
    std::string scene, exercise, view;
    bool isModal;
    Color32 colour;
    std::string message;
  };
  const std::vector<Case> cases = {{"MonkeyMania", "", "", false, sky, Terms::loadingGamesMonkeyMania()},
                                   {"Questions", "xADay", "", false, blue, Terms::loadingPersonalisingYourQuestions()},
                                   {"Questions", "tricky", "", false, blue, "Mine"},
                                   {"MainMenu", "", "games", false, blue, Terms::loadingYourGames()},
                                   {"MainMenu", "", "", false, blue, "Mine"},
                                   {"Results", "", "", false, blue, Terms::loadingCalculatingYourResults()},
                                   {"", "", "", true, translucentGrey, "Mine"}};
  for (const auto& [scene, exercise, view, isModal, colour, message] : cases) {
    SCOPED_TRACE(scene + exercise + view);
    SceneParameters::exercise = ExerciseKind::Called(exercise);
    SceneParameters::viewToShow = view;
    std::set<std::string> messages;  // each time, the overlay picks one at random
    for (int i = 0; i < 12; ++i) {
      overlay.Show(scene, isModal, {"Mine"});
      app->Wait(0.05);
      messages.insert(overlay.modalMessageText->GetText());
      EXPECT_EQ(Color32(overlay.container->Get<Image>()->GetColor()), colour);
      EXPECT_EQ(overlay.messageText->object->ActiveSelf(), !isModal);
      overlay.Hide();
      app->Wait(2.5);
    }
    EXPECT_THAT(messages, testing::Contains(message));
  }
}

TEST_F(LoadingIndicatorTest, HalfPercentagesAreRoundedToEven) {
  const std::pair<float, const char*> cases[] = {{0, "0%"}, {0.125f, "12%"}, {0.375f, "38%"}, {1, "100%"}};
  for (const auto& [fraction, text] : cases) {
    overlay.ShowProgress(fraction);
    EXPECT_EQ(overlay.percentageText->GetText(), text);
  }
}

// --- The offline flag

class OfflineFlagTest : public FlowTest {
 protected:
  bool IsFullyVisible() {
    const Ref<Group>& badge = OfflineFlag::Instance->offlineFlagButton;
    return badge->object->IsActive() && badge->Opacity() == 1;
  }
};

TEST_F(OfflineFlagTest, IsOnlyShownInSomeScenes) {
  EXPECT_TRUE(IsFullyVisible());
  GoTo("Questions");
  EXPECT_FALSE(IsFullyVisible());
  OfflineFlag::Instance->Show();
  app->Wait(1);
  EXPECT_FALSE(IsFullyVisible());
  GoTo("MainMenu");
  EXPECT_TRUE(IsFullyVisible());
}

TEST_F(OfflineFlagTest, HasItsOwnPlaceInTheLearningZone) {
  const Ref<SceneObject> badge = OfflineFlag::Instance->offlineFlagButton->object;
  const Vec2 positionInCorner = {-200, -80}, positionInLearningZone = {-260, -115};
  EXPECT_EQ(badge->AnchoredPosition(), positionInCorner);
  GoTo("MainMenu");
  EXPECT_EQ(badge->AnchoredPosition(), positionInLearningZone);
}

TEST_F(OfflineFlagTest, ExplanationStaysOpenAfterADoubleTap) {
  GoTo("MainMenu");
  app->Tap("offlineFlagButton");
  app->TapAt(Input::PointerPosition());  // some children tap twice
  EXPECT_TRUE(OfflineFlag::Instance->explanationPopup->IsActive());
  app->Wait(0.5);
  app->Tap("explanationPopup/card/closeButton");
  EXPECT_FALSE(OfflineFlag::Instance->explanationPopup->IsActive());
}

// Loading a scene interrupts the flag while it fades out.
TEST_F(OfflineFlagTest, NeverStaysHalfVisible) {
  NetworkManager::Instance->internetIsAvailable = true;
  OfflineFlag::Instance->Hide(false);
  app->Wait(0.1);
  GoTo("MainMenu");
  EXPECT_FALSE(OfflineFlag::Instance->offlineFlagButton->object->IsActive());

  OfflineFlag::Instance->Show();
  app->Wait(0.1);
  GoTo("Results");
  EXPECT_TRUE(IsFullyVisible());
}
