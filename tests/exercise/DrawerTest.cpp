// Tests the drawer at the bottom of the question screen.
#include "ExerciseFixture.h"

class DrawerTest : public ExerciseFixture {};

TEST_F(DrawerTest, ExerciseCanBeLeftThroughTheDrawer) {
  SignInAndPlay(Sevens(2));
  auto pressExit = [&] {
    app.Tap("drawer/tab");
    app.Wait(0.5);
    app.Tap("drawer/buttons/exitButton");
    app.Wait(0.5);
  };
  pressExit();
  EXPECT_FALSE(screen->toolbar->IsOpen());
  app.Tap("choiceModal/modal/buttons/secondaryButton");  // "Keep going"
  app.Wait(0.5);
  EXPECT_EQ(Scenes::Active(), "Questions");

  pressExit();
  app.Tap("choiceModal/modal/buttons/primaryButton");  // "Exit"
  app.Wait(0.5);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

// On a slow device, a second tap comes before the loading overlay covers the button.
TEST_F(DrawerTest, SecondTapOnSkipDoesntCountTheOpenQuestionAsCorrect) {
  SignInAndPlay(Sevens(3), "trickyQuestions");
  AnswerAndGoOn("7");
  app.Tap("drawer/tab");
  app.Wait(0.5);
  const auto skipButton = app.Get<Button>("drawer/buttons/skipButton");
  skipButton->Press();
  skipButton->Press();
  app.Wait(1);
  EXPECT_EQ(Scenes::Active(), "Results");
  EXPECT_EQ(Grades(), std::vector{0}) << "only the first question was answered";
}

TEST_F(DrawerTest, DrawerOpensIfItsTabIsDraggedHighEnough) {
  SignInAndPlay(Sevens(2));
  auto dragTabTo = [&](float y) {
    app.Press("drawer/tab");
    app.MoveTo({Stage::Size().x / 2, y});
    app.Release();
    app.Wait(1);
  };
  dragTabTo(85);  // the drawer rises twice as high as the finger, but that's still too low to open it
  EXPECT_FALSE(screen->toolbar->IsOpen());
  dragTabTo(95);
  EXPECT_TRUE(screen->toolbar->IsOpen());
}

TEST_F(DrawerTest, SlidingTapOnTheDrawersTabCountsAsATap) {
  SignInAndPlay(Sevens(1));
  for (bool opens : {true, false}) {
    app.Press("drawer/tab");
    app.MoveTo(Input::PointerPosition() + Vec2(0, 15));
    app.Release();
    app.Wait(0.5);
    EXPECT_EQ(screen->toolbar->IsOpen(), opens);
  }
}

TEST_F(DrawerTest, DrawerStaysAtTheBottomOfAResizedWindow) {
  SignInAndPlay(Sevens(1));
  for (auto [width, height] : {std::pair(768, 1024), {1280, 727}}) {
    app.App().Resize(width, height);
    app.Wait(0.1);
    for (float lowerEdge : {0.f, -screen->toolbar->object->Height()}) {
      app.Tap("drawer/tab");
      app.Wait(0.5);
      EXPECT_NEAR(screen->toolbar->object->Corners()[0].y, lowerEdge, 1) << width;
    }
  }
}
