// Tests moving and resizing the worked example, and the walkthrough of the screen's controls.
#include "engine/storage/StoredSettings.h"
#include "exercise/ExerciseFixture.h"
#include "localisation/Terms.h"

class ExampleFrameTest : public ExerciseFixture {
 protected:
  ExampleFrameTest() { SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.5","autoRead":false})"); }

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
  static void AllowLessons() { BuildSettings::Instance->disableWalkthroughs = false; }
  std::string Lesson() {
    return screen->walkthrough->object->IsActive() ? screen->walkthrough->tooltip->title->GetText() : "";
  }
  float Scale() { return screen->exampleFrame->Scale().x; }
};

TEST_F(ExampleFrameTest, ExampleGrowsFromItsCornerAndStaysOnTheScreen) {
  PlayWithExamples({true, true});
  const float small = Scale();
  const Vec2 corner = screen->exampleFrame->Corners()[2];
  Picture("example-small");
  app.Tap("resizeHandle");
  app.Wait(0.5);
  EXPECT_EQ(Scale(), 1);
  app.Picture("example-large");
  app.Drag("resizeHandle", corner - Vec2(500, 100));
  EXPECT_NEAR(screen->exampleFrame->Corners()[0].x, corner.x - 500, 1);
  app.Drag("resizeHandle", corner);
  EXPECT_EQ(Scale(), small);
  EXPECT_LT(Distance(screen->exampleFrame->Corners()[2], corner), 1);

  app.Drag("moveHandle", Vec2(2, 2));
  EXPECT_NEAR(screen->exampleFrame->Corners()[0].y, 20 * small, 1);
  app.Tap("resizeHandle");
  app.Wait(0.5);
  EXPECT_GT(screen->exampleFrame->Corners()[0].x, 0);
  EXPECT_GT(screen->exampleFrame->Corners()[0].y, 0);
  TypeAnswer();
  EXPECT_LT(Distance(screen->exampleFrame->Corners()[2], corner), 1);
  EXPECT_EQ(Scale(), small);
}

TEST_F(ExampleFrameTest, PictureStartsLargerForTheYoungest) {
  std::vector<Question> questions = Sevens(1);
  questions[0].question = "#array_2_5 How many?";
  for (auto [age, scale] : {std::pair(5, 0.7f), {9, 0.6f}}) {
    CurrentStateManager::SetJsonProperty("dateOfBirth", ToUnixSeconds(Clock::Utc() - std::chrono::days(366 * age + 9)),
                                         "universal");
    Play("xADay", questions);
    EXPECT_FLOAT_EQ(Scale(), scale) << age;
    app.Picture("example-at-" + std::to_string(age));
  }
}

TEST_F(ExampleFrameTest, PictureFitsNextToTheAnswersInEveryWindow) {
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
    if (question.question_type == "multiplechoice")
      std::tie(question.b, question.c, question.d) = std::tuple("7", "8", "9");
    for (auto [width, height] : {std::pair(1280, 727), {1024, 768}, {1560, 720}}) {
      app.App().Resize(width, height);
      Play("xADay", {question});
      EXPECT_GE(Scale(), 0.599f) << type << " at " << width;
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
  const Vec2 corner = screen->exampleFrame->Corners()[2];
  EXPECT_LT(corner.y, screen->questionLabel->object->CanvasBounds().Bottom() + 1);
  for (int tap = 0; tap < 2; ++tap) {
    app.Tap("resizeHandle");
    app.Wait(1);
  }
  EXPECT_LT(Distance(screen->exampleFrame->Corners()[2], corner), 1);
}

// In a 4:3 window, the example is on the left, so it could grow beyond the edge of the screen.
TEST_F(ExampleFrameTest, EnlargedExampleStaysOnTheScreenAndQuickTapsDontMoveIt) {
  app.App().Resize(1024, 768);
  std::vector<Question> questions = Sevens(1);
  questions[0].question = "#array_2_5 How many?";
  Play("xADay", questions);
  const Vec2 corner = screen->exampleFrame->Corners()[2];
  for (float pause : {0.05f, 0.1f, 0.15f, 0.25f, 0.35f}) {
    app.Tap("resizeHandle");
    app.Wait(pause);
    EXPECT_GT(screen->exampleFrame->Corners()[0].x, 0);
    app.Tap("resizeHandle");
    app.Wait(0.5);
    EXPECT_LT(Distance(screen->exampleFrame->Corners()[2], corner), 1) << pause;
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
    const float small = Scale();
    const Vec2 handle = app.Find("resizeHandle")->CanvasCentre(), move = app.Find("moveHandle")->CanvasCentre();
    // Puts the resize handle just above the drawer's tab, at the edge of the screen.
    app.Drag("moveHandle", move + Vec2(Stage::Size().x / 2, 0) - handle);
    for (float scale : {1.f, small}) {
      const SceneObject& handle = *screen->exampleResizer->object;
      app.Tap({handle, handle.CanvasToLocal(screen->exampleResizer->disc->CanvasCentre())});
      app.Wait(0.6);
      EXPECT_FLOAT_EQ(Scale(), scale) << width;
    }
  }
}

TEST_F(ExampleFrameTest, SlidingTapOnTheHandleCountsAsATap) {
  PlayWithExamples({true});
  const float small = Scale();
  for (float scale : {1.f, small}) {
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
  EXPECT_FALSE(app.Find("resizeStopper")->IsActive());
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
  EXPECT_TRUE(CurrentStateManager::GetJsonProperty("exampleFrameToolTipShown", "versioned", false));
}

// In a 4:3 window, one answer option is partly behind the tip, and mustn't get the tap.
TEST_F(ExampleFrameTest, TappingTheTipDoesWhatItSays) {
  Walkthrough::MarkCompleted("exampleFrame");
  app.App().Resize(1024, 768);
  std::vector<Question> questions = Sevens(2);
  questions[0].question = "#array_2_5 How many?";
  Play("xADay", questions);
  app.Wait(2.5);
  const float small = Scale();
  for (float scale : {1.f, small}) {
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
  AllowLessons();
  CurrentStateManager::SetJsonProperty(StateKeys::walkthroughsCompleted, Json("damaged"));
  PlayWithExamples({true, true}, "assessment");
  EXPECT_EQ(Lesson(), Terms::walkthroughTitleSkipButton());
  app.Picture("lesson-skip");
  app.Tap(Vec2(300, 500));
  app.Wait(0.7);
  EXPECT_EQ(screen->skipButton->Scale().x, 1);

  EXPECT_EQ(Lesson(), Terms::walkthroughTitleExampleFrame());
  app.Picture("lesson-resize");
  app.Press("resizeHandle");  // small fingers tend to slide
  app.MoveTo(app.Find("resizeHandle")->CanvasCentre() + Vec2(15, 0));
  app.Release();
  app.Wait(1);
  EXPECT_EQ(Lesson(), Terms::walkthroughTitleExampleFrameMove());
  app.Picture("lesson-move");
  app.Drag("moveHandle", Vec2(300, 900));
  EXPECT_EQ(Lesson(), "");
  EXPECT_TRUE(screen->questionStyle->IsKeyboardInteractionEnabled());

  PlayWithExamples({true, true}, "assessment");
  EXPECT_EQ(Lesson(), "");
}

// If the child answers on the letter keyboard, the example is smaller in a narrow window, and grows in a wide one.
TEST_F(ExampleFrameTest, WalkthroughFollowsTheExampleWhenTheWindowIsRotated) {
  AllowLessons();
  app.App().Resize(1024, 768);
  Play("xADay", {{.id = 1, .question = "#cat Type its name.", .question_type = "typete", .a = "cat"}});
  app.Wait(1);
  app.App().Resize(1280, 727);
  app.Wait(0.5);
  ASSERT_EQ(Lesson(), Terms::walkthroughTitleExampleFrame());
  EXPECT_LT(screen->walkthrough->overlayLeft->Corners()[2].x, screen->exampleResizer->disc->Corners()[0].x);
}

TEST_F(ExampleFrameTest, NewQuestionClosesTheWalkthroughWithoutCompletingIt) {
  AllowLessons();
  PlayWithExamples({true, true, false, false});
  for (size_t queued : {1, 0}) {
    screen->CheckAnswer(true);
    app.Wait(2);
    EXPECT_EQ(screen->walkthrough->GetWalkthroughQueue().size(), queued);
  }
  EXPECT_EQ(Lesson(), "");
  EXPECT_FALSE(Walkthrough::IsCompleted("exampleFrame"));
  TypeAnswer();
  EXPECT_EQ(screen->questionIndex, 3);
}

// After a tap on "Next", the tip moves away from under the finger. A child who can't read keeps tapping in the same
// place, and may hit a wrong answer.
TEST_F(ExampleFrameTest, WrongAnswerDuringTheWalkthroughIsNotAMistake) {
  AllowLessons();
  std::vector<Question> questions = Sevens(1);
  questions[0].question = "#array_2_5 How many?";
  Play("xADay", questions);
  app.Wait(1.6);
  app.Tap(screen->walkthrough->tooltip->nextButton);
  app.Wait(1);
  ASSERT_EQ(Lesson(), Terms::walkthroughTitleExampleFrameMove());
  for (int quickTap = 0; quickTap < 3; ++quickTap) Answer("8");
  app.Wait(0.5);
  EXPECT_EQ(Lesson(), "");
  EXPECT_EQ(screen->incorrectCount, 0);
  Answer("8");
  app.Wait(0.5);
  EXPECT_EQ(screen->incorrectCount, 1);
}

// In the placement test, the first answer is final, so a tap that was meant for the walkthrough mustn't be one.
TEST_F(ExampleFrameTest, TapDuringTheWalkthroughOnlyClosesItInThePlacementTest) {
  AllowLessons();
  Walkthrough::MarkCompleted("skipButton");
  std::vector<Question> questions = Sevens(2);
  questions[0].question = "#array_2_5 How many?";
  Play("assessment", questions);
  app.Wait(1.6);
  app.Tap(screen->walkthrough->tooltip->nextButton);
  app.Wait(1);
  ASSERT_EQ(Lesson(), Terms::walkthroughTitleExampleFrameMove());
  for (double pause : {0.0, 0.5}) {  // the second round of taps may have been meant for the tip's "Next" button
    app.Wait(pause);
    for (const char* answer : {"7", "8"}) app.TapAt(app.Find(OptionNamed(answer))->Position());
    EXPECT_EQ(Lesson(), "");
    EXPECT_FALSE(screen->isSubmitted);
    EXPECT_TRUE(screen->attempts.empty());
  }
  app.Wait(0.5);
  Answer("7");
  EXPECT_TRUE(screen->isSubmitted);
}

TEST_F(ExampleFrameTest, WalkthroughClosesForOtherMenusAndComesBackLater) {
  AllowLessons();
  for (const char* opener : {"helpButton", "drawer/tab"}) {
    PlayWithExamples({true, true});
    app.Wait(1);
    ASSERT_EQ(Lesson(), Terms::walkthroughTitleExampleFrame());
    app.Tap(opener);
    EXPECT_TRUE(screen->IsHelpMenuOpen() || screen->toolbar->IsOpen());
    EXPECT_EQ(Lesson(), "");
    EXPECT_FALSE(Walkthrough::IsCompleted("exampleFrame"));
  }
}

TEST_F(ExampleFrameTest, WalkthroughWaitsUntilTheToolsAreClosed) {
  AllowLessons();
  PlayWithExamples({false, true});
  app.Type("7");
  app.PressKey(Key::Return);
  app.Tap("drawer/tab");
  app.Wait(2);
  ASSERT_EQ(screen->questionIndex, 1);
  EXPECT_EQ(Lesson(), "");
  app.Tap("toolsButton");
  app.Wait(1);
  EXPECT_EQ(Lesson(), "");
  app.Tap("exitToolsButton");
  app.Wait(1);
  EXPECT_EQ(Lesson(), Terms::walkthroughTitleExampleFrame());
}

TEST_F(ExampleFrameTest, ThirdSampleQuestionExplainsHelpOnce) {
  AllowLessons();
  for (bool isFirstTime : {true, false}) {
    PlayWithExamples({false, false, false, false}, "sampleQuestions");
    TypeAnswer();
    TypeAnswer();
    EXPECT_EQ(Lesson(), isFirstTime ? Terms::walkthroughTitleOpenHelpOptions() : "");
    if (!isFirstTime) break;
    app.Picture("lesson-help");
    app.Tap(screen->walkthrough->tooltip->nextButton);
    EXPECT_TRUE(screen->IsHelpMenuOpen());
    EXPECT_EQ(Lesson(), "");
  }
}
