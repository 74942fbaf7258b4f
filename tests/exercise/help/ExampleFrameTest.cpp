// Tests moving and resizing the worked example, and the walkthrough of the screen's controls.
#include "engine/storage/StoredSettings.h"
#include "exercise/ExerciseFixture.h"
#include "localisation/Terms.h"

class ExampleFrameTest : public ExerciseFixture {
 protected:
  ExampleFrameTest() { SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.5","autoRead":false})"); }

  // Returns questions like those of Sevens. The first has a picture.
  static std::vector<Question> SevensWithPicture(int count) {
    std::vector<Question> questions = Sevens(count);
    questions[0].question = "#array_2_5 How many?";
    return questions;
  }
  // Plays questions with typed answers. `hasExample` says which of them show an example.
  void PlayWithExamples(std::vector<bool> hasExample, const std::string& exercise = "xADay") {
    std::vector<Question> questions = Sevens(int(hasExample.size()));
    for (size_t i = 0; i < questions.size(); ++i) {
      questions[i].question_type = "eqn";
      if (hasExample[i]) questions[i].question = "#array_2_5 How many?";
    }
    Play(exercise, questions);
    app.Wait(0.6);
  }
  void TypeAnswer() {
    app.Type("7");
    app.PressKey(Key::Return);
    app.Wait(1.7);
  }
  static void EnableWalkthroughs() { BuildSettings::Instance->disableWalkthroughs = false; }
  std::string WalkthroughTitle() {  // empty if it's closed
    return screen->walkthrough->object->IsActive() ? screen->walkthrough->tooltip->title->GetText() : "";
  }
  float Scale() { return screen->exampleFrame->Scale().x; }
  Vec2 TopRightOfExample() { return screen->exampleFrame->Corners()[2]; }
  Vec2 BottomLeftOfExample() { return screen->exampleFrame->Corners()[0]; }
};

TEST_F(ExampleFrameTest, ExampleGrowsAndShrinksFromItsTopRightCorner) {
  PlayWithExamples({true, true});
  const float initialScale = Scale();
  const Vec2 corner = TopRightOfExample();
  Picture("example-small");
  app.Tap("resizeHandle");
  app.Wait(0.5);
  EXPECT_EQ(Scale(), 1);
  app.Picture("example-large");

  // The handle is at the bottom left corner, and can also be dragged.
  app.Drag("resizeHandle", corner - Vec2(500, 100));
  EXPECT_NEAR(BottomLeftOfExample().x, corner.x - 500, 1);
  app.Drag("resizeHandle", corner);
  EXPECT_EQ(Scale(), initialScale);
  EXPECT_LT(Distance(TopRightOfExample(), corner), 1);
}

TEST_F(ExampleFrameTest, ExampleStaysOnTheScreenUntilTheNextQuestionResetsIt) {
  PlayWithExamples({true, true});
  const float initialScale = Scale();
  const Vec2 corner = TopRightOfExample();

  const Vec2 bottomLeftOfScreen(2, 2);
  app.Drag("moveHandle", bottomLeftOfScreen);
  constexpr float margin = 20;
  EXPECT_NEAR(BottomLeftOfExample().y, margin * initialScale, 1);
  app.Tap("resizeHandle");
  app.Wait(0.5);
  EXPECT_GT(BottomLeftOfExample().x, 0);
  EXPECT_GT(BottomLeftOfExample().y, 0);

  TypeAnswer();
  EXPECT_LT(Distance(TopRightOfExample(), corner), 1);
  EXPECT_EQ(Scale(), initialScale);
}

TEST_F(ExampleFrameTest, PictureStartsLargerForTheYoungest) {
  const std::vector<Question> questions = SevensWithPicture(1);
  for (auto [age, scale] : {std::pair(5, 0.7f), {9, 0.6f}}) {
    const UtcTime dateOfBirth = Clock::Utc() - std::chrono::days(366 * age + 9);
    CurrentStateManager::SetJsonProperty("dateOfBirth", ToUnixSeconds(dateOfBirth), "universal");
    Play("xADay", questions);
    EXPECT_FLOAT_EQ(Scale(), scale) << age;
    app.Picture("example-at-" + std::to_string(age));
  }
}

TEST_F(ExampleFrameTest, PictureKeepsItsUsualSizeNextToTheAnswersInEveryWindow) {
  constexpr float usualScale = 0.6f;
  const std::string longText =
      "#array_2_5 You see two rows of dots, and each has as many as the other. How many are there?";
  const std::tuple<const char*, std::string, const char*> cases[] = {{"eqn", "#array_2_5 How many?", "10"},
                                                                     {"eqn", longText, "10"},
                                                                     {"multiplechoice", "#array_2_5 How many?", "10"},
                                                                     {"multiplechoice", longText, "10"},
                                                                     {"tf", "#array_2_5 There are 10.", "true"}};
  for (const auto& [type, text, answer] : cases) {
    Question question = Sevens(1)[0];
    question.question_type = type;
    question.question = text;
    question.a = answer;
    if (question.question_type == "multiplechoice") {
      question.b = "7";
      question.c = "8";
      question.d = "9";
    }
    for (auto [width, height] : {std::pair(1280, 727), {1024, 768}, {1560, 720}}) {
      app.App().Resize(width, height);
      Play("xADay", {question});
      EXPECT_GE(Scale(), usualScale - 0.001f) << type << " at " << width << ": there's too little room";
    }
    app.PictureInAllShapes("example-" + question.question_type + (text == longText ? "-long" : ""));
  }
}

TEST_F(ExampleFrameTest, ExampleShrinksBackToItsPlaceBelowALongQuestion) {
  app.App().Resize(1024, 768);
  std::vector<Question> questions = Sevens(1);
  questions[0].question_type = "eqn";
  questions[0].question = "#array_2_5 You see two rows of dots, and each has as many as the other. How many are there?";
  Play("xADay", questions);
  const Vec2 corner = TopRightOfExample();
  EXPECT_LT(corner.y, screen->questionLabel->object->CanvasBounds().Bottom() + 1);
  for (int tap = 0; tap < 2; ++tap) {
    app.Tap("resizeHandle");
    app.Wait(1);
  }
  EXPECT_LT(Distance(TopRightOfExample(), corner), 1);
}

// In a 4:3 window, the example is on the left, so it could grow beyond the edge of the screen.
TEST_F(ExampleFrameTest, EnlargedExampleStaysOnTheScreenAndQuickTapsDontMoveIt) {
  app.App().Resize(1024, 768);
  const std::vector<Question> questions = SevensWithPicture(1);
  Play("xADay", questions);
  const Vec2 corner = TopRightOfExample();
  for (float pause : {0.05f, 0.1f, 0.15f, 0.25f, 0.35f}) {
    app.Tap("resizeHandle");
    app.Wait(pause);
    EXPECT_GT(BottomLeftOfExample().x, 0);
    app.Tap("resizeHandle");
    app.Wait(0.5);
    EXPECT_LT(Distance(TopRightOfExample(), corner), 1) << pause;
  }
}

TEST_F(ExampleFrameTest, SpokenExampleCannotBeEnlarged) {
  Walkthrough::MarkCompleted("exampleFrame");
  std::vector<Question> questions = Sevens(1);
  questions[0].question = "@seven@ Which number do you hear?";
  Play("xADay", questions);
  app.Wait(2);
  ASSERT_TRUE(screen->exampleFrame->Find("Audio")->IsActive());
  for (const char* part : {"resizeHandle", "moveHandle"}) EXPECT_FALSE(screen->exampleFrame->Find(part)->IsActive());
  EXPECT_FALSE(screen->exampleResizer->toolTip->IsActive());
}

TEST_F(ExampleFrameTest, DrawersTabNeverCoversTheShrinkButton) {
  for (auto [width, height] : {std::pair(1280, 727), {1024, 768}, {1560, 720}}) {
    app.App().Resize(width, height);
    PlayWithExamples({true});
    const float initialScale = Scale();
    const SceneObject& resizeHandle = *screen->exampleResizer->object;

    // Puts the resize handle just above the drawer's tab, at the edge of the screen.
    const Vec2 fromResizeToMoveHandle = app.Find("moveHandle")->CanvasCentre() - resizeHandle.CanvasCentre();
    const Vec2 aboveTab = Vec2(Stage::Size().x / 2, 0);
    app.Drag("moveHandle", aboveTab + fromResizeToMoveHandle);
    for (float scale : {1.f, initialScale}) {
      const Vec2 visibleCentre = resizeHandle.CanvasToLocal(screen->exampleResizer->disc->CanvasCentre());
      app.Tap({resizeHandle, visibleCentre});
      app.Wait(0.6);
      EXPECT_FLOAT_EQ(Scale(), scale) << width;
    }
  }
}

TEST_F(ExampleFrameTest, SlidingTapOnTheHandleCountsAsATap) {
  PlayWithExamples({true});
  const float initialScale = Scale();
  for (float scale : {1.f, initialScale}) {
    app.Drag("resizeHandle", app.Find("resizeHandle")->CanvasCentre() + Vec2(15, 10));
    app.Wait(0.5);
    EXPECT_FLOAT_EQ(Scale(), scale);
  }
}

TEST_F(ExampleFrameTest, TheNextQuestionEndsAResizeDrag) {
  PlayWithExamples({true, false, false});
  app.Press("resizeHandle");
  app.MoveTo(Vec2(900, 500));
  TypeAnswer();
  app.Release();
  EXPECT_FALSE(app.Find("resizeStopper")->IsActive()) << "it covers the whole screen during a drag, and takes all taps";
}

TEST_F(ExampleFrameTest, TipFollowsTheWalkthroughAndDisappearsAfterShrinking) {
  PlayWithExamples({true, true, true});
  const Ref<SceneObject> tip = screen->exampleResizer->toolTip;
  EXPECT_FALSE(tip->IsActive());
  Walkthrough::MarkCompleted("exampleFrame");
  TypeAnswer();
  app.Wait(1);
  EXPECT_EQ(tip->GetInSubtree<Text>()->GetText(), Terms::labelTapToMakeBigger());
  app.Picture("example-tip");
  for (bool isShown : {true, false, false}) {
    app.Tap("resizeHandle");
    app.Wait(2);
    EXPECT_EQ(tip->IsActive(), isShown);
  }
  EXPECT_TRUE(CurrentStateManager::GetJsonProperty("exampleFrameToolTipShown", productSection, false));
}

// In a 4:3 window, one answer option is partly behind the tip, and mustn't get the tap.
TEST_F(ExampleFrameTest, TappingTheTipDoesWhatItSays) {
  Walkthrough::MarkCompleted("exampleFrame");
  app.App().Resize(1024, 768);
  const std::vector<Question> questions = SevensWithPicture(2);
  Play("xADay", questions);
  app.Wait(2.5);
  const float initialScale = Scale();
  for (float scale : {1.f, initialScale}) {
    app.Tap(screen->exampleResizer->toolTip->Corners()[0] + Vec2(60, 6));
    app.Wait(2);
    EXPECT_FLOAT_EQ(Scale(), scale);
  }
}

TEST_F(ExampleFrameTest, TipOfALargeExampleFitsOnAWidePhone) {
  Walkthrough::MarkCompleted("exampleFrame");
  app.App().Resize(1560, 720);
  PlayWithExamples({true});
  app.Tap("resizeHandle");
  app.Wait(2.5);
  ASSERT_TRUE(screen->exampleResizer->toolTip->IsActive());
  EXPECT_GE(screen->exampleResizer->toolTip->Corners()[0].y, -0.1f);
}

TEST_F(ExampleFrameTest, RotatingTheWindowShrinksTheExampleAndUpdatesTheTip) {
  Walkthrough::MarkCompleted("exampleFrame");
  PlayWithExamples({true});
  app.Tap("resizeHandle");
  app.Wait(2);
  const Ref<Text> tip = screen->exampleResizer->toolTip->GetInSubtree<Text>();
  ASSERT_EQ(tip->GetText(), Terms::labelTapToMakeSmaller());
  app.App().Resize(768, 1024);
  app.Wait(0.5);
  ASSERT_LT(Scale(), 1);
  EXPECT_EQ(tip->GetText(), Terms::labelTapToMakeBigger());
}

TEST_F(ExampleFrameTest, PlacementTestExplainsSkippingThenResizingThenMoving) {
  EnableWalkthroughs();
  PlayWithExamples({true, true}, "assessment");
  EXPECT_EQ(WalkthroughTitle(), Terms::walkthroughTitleSkipButton());
  app.Picture("lesson-skip");
  const Vec2 besideTheTip(300, 500);
  app.Tap(besideTheTip);
  app.Wait(0.7);
  EXPECT_EQ(screen->skipButton->Scale().x, 1);

  EXPECT_EQ(WalkthroughTitle(), Terms::walkthroughTitleExampleFrame());
  app.Picture("lesson-resize");
  app.Press("resizeHandle");  // small fingers tend to slide
  app.MoveTo(app.Find("resizeHandle")->CanvasCentre() + Vec2(15, 0));
  app.Release();
  app.Wait(1);
  EXPECT_EQ(WalkthroughTitle(), Terms::walkthroughTitleExampleFrameMove());
  app.Picture("lesson-move");
  app.Drag("moveHandle", Vec2(300, 900));
  EXPECT_EQ(WalkthroughTitle(), "");
  EXPECT_TRUE(screen->questionStyle->IsKeyboardInteractionEnabled());

  PlayWithExamples({true, true}, "assessment");
  EXPECT_EQ(WalkthroughTitle(), "") << "each walkthrough is only shown once";
}

TEST_F(ExampleFrameTest, CompletedWalkthroughIsSavedEvenIfTheListOfThemIsDamaged) {
  CurrentStateManager::SetJsonProperty(StateKeys::walkthroughsCompleted, Json("damaged"));
  Walkthrough::MarkCompleted("exampleFrame");
  EXPECT_TRUE(CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted).Has("exampleFrame"));
}

// If the child answers on the letter keyboard, the example is smaller in a narrow window, and grows in a wide one.
TEST_F(ExampleFrameTest, WalkthroughFollowsTheExampleWhenTheWindowIsRotated) {
  EnableWalkthroughs();
  app.App().Resize(1024, 768);
  Play("xADay", {{.id = 1, .question = "#cat Type its name.", .question_type = "typete", .a = "cat"}});
  app.Wait(1);
  app.App().Resize(1280, 727);
  app.Wait(0.5);
  ASSERT_EQ(WalkthroughTitle(), Terms::walkthroughTitleExampleFrame());
  const float rightOfOverlay = screen->walkthrough->overlayLeft->Corners()[2].x;
  EXPECT_LT(rightOfOverlay, screen->exampleResizer->disc->Corners()[0].x);
}

TEST_F(ExampleFrameTest, NewQuestionClosesTheWalkthroughWithoutCompletingIt) {
  EnableWalkthroughs();
  PlayWithExamples({true, true, false, false});
  for (bool hasNextQuestionExample : {true, false}) {
    screen->CheckAnswer(true);
    app.Wait(2);
    const size_t queuedWalkthroughs = screen->walkthrough->GetWalkthroughQueue().size();
    EXPECT_EQ(queuedWalkthroughs, hasNextQuestionExample ? 1 : 0);
  }
  EXPECT_EQ(WalkthroughTitle(), "");
  EXPECT_FALSE(Walkthrough::IsCompleted("exampleFrame"));

  ASSERT_EQ(screen->questionIndex, 2);
  TypeAnswer();
  EXPECT_EQ(screen->questionIndex, 3) << "the closed walkthrough still keeps the child from answering";
}

// After a tap on "Next", the tip moves away from under the finger. A child who can't read keeps tapping in the same
// place, and may hit a wrong answer.
TEST_F(ExampleFrameTest, WrongAnswerDuringTheWalkthroughIsNotAMistake) {
  EnableWalkthroughs();
  const std::vector<Question> questions = SevensWithPicture(1);
  Play("xADay", questions);
  app.Wait(1.6);
  app.Tap(screen->walkthrough->tooltip->nextButton);
  app.Wait(1);
  ASSERT_EQ(WalkthroughTitle(), Terms::walkthroughTitleExampleFrameMove());
  for (int quickTap = 0; quickTap < 3; ++quickTap) Answer("8");
  app.Wait(0.5);
  EXPECT_EQ(WalkthroughTitle(), "");
  EXPECT_EQ(screen->incorrectCount, 0);

  Answer("8");
  app.Wait(0.5);
  EXPECT_EQ(screen->incorrectCount, 1);
}

// In the placement test, the first answer is final, so a tap that was meant for the walkthrough mustn't be one.
TEST_F(ExampleFrameTest, TapDuringTheWalkthroughOnlyClosesItInThePlacementTest) {
  EnableWalkthroughs();
  Walkthrough::MarkCompleted("skipButton");
  const std::vector<Question> questions = SevensWithPicture(2);
  Play("assessment", questions);
  app.Wait(1.6);
  app.Tap(screen->walkthrough->tooltip->nextButton);
  app.Wait(1);
  ASSERT_EQ(WalkthroughTitle(), Terms::walkthroughTitleExampleFrameMove());
  for (double pause : {0.0, 0.5}) {  // the second round of taps may have been meant for the tip's "Next" button
    app.Wait(pause);
    for (const char* answer : {"7", "8"}) TapOptionInHaste(answer);
    EXPECT_EQ(WalkthroughTitle(), "");
    EXPECT_FALSE(screen->isSubmitted);
    EXPECT_TRUE(screen->attempts.empty());
  }
  app.Wait(0.5);
  Answer("7");
  EXPECT_TRUE(screen->isSubmitted);
}

TEST_F(ExampleFrameTest, WalkthroughClosesForOtherMenusAndComesBackLater) {
  EnableWalkthroughs();
  for (const char* opener : {"helpButton", "drawer/tab"}) {
    PlayWithExamples({true, true});
    app.Wait(1);
    ASSERT_EQ(WalkthroughTitle(), Terms::walkthroughTitleExampleFrame());
    app.Tap(opener);
    EXPECT_TRUE(screen->IsHelpMenuOpen() || screen->toolbar->IsOpen());
    EXPECT_EQ(WalkthroughTitle(), "");
    EXPECT_FALSE(Walkthrough::IsCompleted("exampleFrame"));
  }
}

TEST_F(ExampleFrameTest, WalkthroughWaitsUntilTheToolsAreClosed) {
  EnableWalkthroughs();
  PlayWithExamples({false, true});
  app.Type("7");
  app.PressKey(Key::Return);
  app.Tap("drawer/tab");
  app.Wait(2);
  ASSERT_EQ(screen->questionIndex, 1);
  EXPECT_EQ(WalkthroughTitle(), "");
  app.Tap("toolsButton");
  app.Wait(1);
  EXPECT_EQ(WalkthroughTitle(), "");
  app.Tap("exitToolsButton");
  app.Wait(1);
  EXPECT_EQ(WalkthroughTitle(), Terms::walkthroughTitleExampleFrame());
}

TEST_F(ExampleFrameTest, ThirdSampleQuestionExplainsHelpOnce) {
  EnableWalkthroughs();
  for (bool isFirstTime : {true, false}) {
    PlayWithExamples({false, false, false, false}, "sampleQuestions");
    TypeAnswer();
    TypeAnswer();
    EXPECT_EQ(WalkthroughTitle(), isFirstTime ? Terms::walkthroughTitleOpenHelpOptions() : "");
    if (!isFirstTime) break;
    app.Picture("lesson-help");
    app.Tap(screen->walkthrough->tooltip->nextButton);
    EXPECT_TRUE(screen->IsHelpMenuOpen());
    EXPECT_EQ(WalkthroughTitle(), "");
  }
}
