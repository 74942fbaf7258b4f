#include <gmock/gmock.h>

#include "ExerciseFixture.h"
#include "PlayingChild.h"
#include "core/helpers/StringExtensions.h"
#include "engine/scenes/Platform.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Pattern.h"
#include "exercise/help/ExerciseBottomMenu.h"
#include "flow/overlays/LoadingIndicator.h"
#include "state/AudioManager.h"

namespace {

class ExerciseTest : public ExerciseFixture {
 protected:
  void SignInAndPlay(std::vector<Question> questions, const std::string& exercise = "xADay") {
    SignIn("maths", placed);
    Play(exercise, questions);
  }
  std::vector<int> Grades() const {
    std::vector<int> grades;
    for (const QuestionResponse& response : SceneParameters::responses) grades.push_back(response.grade);
    return grades;
  }
  // Returns true if the question's place in the row of stars has this picture.
  bool HasStarPicture(int question, const std::string& picture) {
    return screen->starGroup->Child(question)->Get<Image>()->GetPicture() == Assets::LoadPicture(picture);
  }
  // Returns five questions that can be answered in this way, spread evenly over the whole content.
  static std::vector<Question> FiveQuestionsFor(PlayingChild::Hands hands) {
    std::vector<Question> playable = Finish(QuestionDAO::Instance->GetAllQuestions());
    std::erase_if(playable, [&](const Question& question) { return !PlayingChild::Knows(question, hands); });
    std::vector<Question> questions;
    for (int i = 0; i < 5; ++i) questions.push_back(playable.at(i * playable.size() / 5));
    return questions;
  }
};

}  // namespace

TEST_F(ExerciseTest, ExerciseCanBePlayedByTouchAloneOrByKeyboardAlone) {
  for (auto hands : {PlayingChild::Hands::Finger, PlayingChild::Hands::Keyboard}) {
    for (const std::string product : {"maths", "english", "tables", "spell"}) {
      SignIn(product, product == "tables" ? R"({"timesTablesData":{}})" : placed);
      Play("xADay", FiveQuestionsFor(hands));
      PlayingChild child(app, hands);
      for (int i = 0; i < 5; ++i) {
        ASSERT_EQ(screen->questionIndex, i) << product << " " << screen->questionData.question_type;
        child.AnswerRight(*screen);
        app.Wait(1.2);
      }

      app.Wait(1);
      ASSERT_EQ(Scenes::Active(), "Results") << product;
      EXPECT_EQ(Grades(), std::vector(5, 0));
      EXPECT_EQ(app.Get<Text>("labelScore")->GetText(), "5 / 5");
      child.Press("collectStars");
      WaitForMainMenu();
      EXPECT_EQ(CurrentStateManager::GetJsonProperty("starsThisWeek", productSection, 0), 5);
    }
  }
}

TEST_F(ExerciseTest, MistakeCostsTheStar) {
  SignInAndPlay(Sevens(2));
  Answer("8");
  EXPECT_TRUE(HasStarPicture(0, "starIncorrect"));
  AnswerAndGoOn("7");
  EXPECT_TRUE(HasStarPicture(0, "starIncorrect"));
  AnswerAndGoOn("7");
  app.Wait(1);
  EXPECT_EQ(Grades(), (std::vector{1, 0})) << "the number of mistakes in each question";
  EXPECT_EQ(SceneParameters::responses[0].attempts.size(), 2);
}

TEST_F(ExerciseTest, ThirdMistakeOffersToSaveTheQuestionAsTricky) {
  SignInAndPlay(Sevens(2));
  for (int tries = 0; tries < 2; ++tries) {
    Answer("9");
    app.Wait(0.5);
  }
  Picture("maths-second-mistake");
  app.Tap("choiceModal/modal/buttons/primaryButton");  // "Continue", after a tip
  app.Wait(0.5);

  Answer("6");
  app.Wait(0.5);
  Picture("maths-third-mistake");
  Set("trickyQuestions", Json::List({1}));             // it was already marked as tricky on another day
  app.Tap("choiceModal/modal/buttons/primaryButton");  // "Yes", to save the question
  app.Wait(0.5);
  EXPECT_EQ(screen->questionIndex, 1);
  AnswerAndGoOn("7");
  app.Wait(1);

  EXPECT_EQ(Grades(), (std::vector{3, 0}));
  EXPECT_EQ(SceneParameters::responses[0].incorrectInfo, "9") << "the first wrong answer";
  EXPECT_TRUE(SceneParameters::responses[0].markedTricky);
  EXPECT_EQ(CurrentStateManager::GetJsonPropertyList<int64_t>("trickyQuestions", productSection),
            std::vector<int64_t>{1});
}

// The third mistake ends the question, whether the child wants it or not. So a double tap must only count as one.
TEST_F(ExerciseTest, DoubleTapOnAWrongAnswerIsOneMistake) {
  SignIn("maths");
  Play("xADay", Sevens(2));
  Answer("8");
  app.Wait(0.15);
  TapOptionInHaste("8");
  EXPECT_EQ(screen->incorrectCount, 1);
}

// A new question's options or keypad appear in the same place as the last question's, so a late tap could hit them.
TEST_F(ExerciseTest, LateTapsDontAnswerTheNextQuestion) {
  std::vector<Question> questions = Sevens(3);
  questions[2] = {.id = 3, .question = "3 + 4 =", .question_type = "eqn", .a = "7"};
  SignInAndPlay(questions);
  auto waitForQuestion = [this](int index) {
    for (int frame = 0; frame < 90 && screen->questionIndex < index; ++frame) app.Frame();
  };
  Answer("7");
  waitForQuestion(1);
  for (double pause : {0.05, 0.25}) {
    app.Wait(pause);
    TapOptionInHaste("8");
    EXPECT_EQ(screen->incorrectCount, 0) << pause;
  }

  Answer("7");
  waitForQuestion(2);
  app.Wait(0.1);
  Input::ReportCharactersTyped("8");
  Input::ReportKeyPressed(Key::Return);
  app.Wait(0.4);
  Input::ReportKeyReleased(Key::Return);

  app.Type("7");
  app.PressKey(Key::Return);
  app.Wait(2);
  EXPECT_EQ(Grades(), (std::vector{0, 0, 0}));
}

// These question styles keep a wrong answer on the screen, so another Return could submit it again.
TEST_F(ExerciseTest, PressingReturnRepeatedlyIsOneMistake) {
  const Question questions[] = {
      {.id = 1, .question = "Add.", .question_type = "operation", .a = "62", .b = "38", .c = "+", .d = "24"},
      {.id = 1, .question = "Which is missing?", .question_type = "nladd", .a = "3", .b = "10"}};
  auto pressReturn = [&](int times) {
    for (int i = 0; i < times; ++i) {
      app.PressKey(Key::Return);
      app.Wait(0.1);
    }
  };
  for (const Question& question : questions) {
    SignInAndPlay({question});
    app.Type("4");
    pressReturn(6);
    EXPECT_EQ(screen->incorrectCount, 1) << question.question_type;
    app.Wait(0.5);
    pressReturn(1);
    EXPECT_EQ(screen->incorrectCount, 2) << question.question_type;

    app.Wait(1);
    pressReturn(1);  // only moves the focus ring to "Continue"
    app.Wait(1);
    pressReturn(4);
    EXPECT_FALSE(screen->choiceModal->object->IsActive());
    EXPECT_EQ(screen->incorrectCount, 2) << question.question_type;
  }
}

TEST_F(ExerciseTest, ReturnClosesTheTipAfterTheSecondMistake) {
  SignInAndPlay({{.id = 1, .question = "7 × 6 =", .question_type = "eqn", .a = "42"}});
  for (const std::string wrongAnswer : {"3", "4"}) {
    app.Type(wrongAnswer);
    app.PressKey(Key::Return);
    app.Wait(1);
  }
  ASSERT_TRUE(screen->choiceModal->object->IsActive());
  for (int i = 0; i < 2; ++i) {  // the first press only moves the focus ring to the button
    app.PressKey(Key::Return);
    app.Wait(1);
  }
  EXPECT_FALSE(screen->choiceModal->object->IsActive());

  app.Type("42");
  app.PressKey(Key::Return);
  app.Wait(2);
  EXPECT_EQ(Grades(), std::vector{2});
}

TEST_F(ExerciseTest, ReturnSubmitsATypedAnswerEvenIfTheFocusRingWasShown) {
  SignInAndPlay({{.id = 1, .question = "7 × 6 =", .question_type = "eqn", .a = "42"}});
  app.PressKey(Key::Escape);  // "Done" is disabled, so the focus ring goes to a button next to the answers
  app.Type("3");              // hides the ring
  app.PressKey(Key::Return);
  app.Wait(1);
  EXPECT_EQ(screen->incorrectCount, 1);
}

TEST_F(ExerciseTest, FocusRingPressesNothingBehindADialog) {
  SignInAndPlay({{.id = 1, .question = "7 × 6 =", .question_type = "eqn", .a = "42"}});
  app.Type("3");
  app.PressKey(Key::Return);
  app.Wait(1);

  app.Type("4");
  app.PressKey(Key::Escape);  // moves the focus ring to "Done"
  app.PressKey(Key::Return);  // presses it, and the second mistake opens a dialog
  app.Wait(1);
  for (bool isOpen : {true, false}) {  // the first press only moves the focus ring into the dialog
    ASSERT_TRUE(screen->choiceModal->object->IsActive());
    app.PressKey(Key::Return);
    app.Wait(1);
    EXPECT_EQ(screen->choiceModal->object->IsActive(), isOpen);
  }
}

TEST_F(ExerciseTest, FocusRingIsVisibleWhileTheDrawerIsOpen) {
  SignInAndPlay(Sevens(1));
  app.Tap("drawer/tab");
  app.Wait(1);
  app.PressKey(Key::Tab);
  app.Frame();
  ASSERT_TRUE(app.Find("KeyboardNavigation/ring")->IsActive());
  EXPECT_LT(app.Find("KeyboardNavigation/ring")->Width(), 1000);  // the ring isn't around the backdrop
}

// There's nothing to save: tricky questions have been saved already, and the others can't be.
TEST_F(ExerciseTest, QuestionsThatCannotBeSavedEndWithTheThirdMistake) {
  for (const std::string exercise : {"sampleQuestions", "trickyQuestions", "customAddedExtra"}) {
    SignInAndPlay(Sevens(2), exercise);
    const bool hasDialogAtTheEnd = exercise != "sampleQuestions";
    for (const bool opensDialog : {false, true, hasDialogAtTheEnd}) {
      Answer("8");
      app.Wait(0.5);
      const bool isDialogOpen = screen->choiceModal->object->ActiveSelf();
      EXPECT_EQ(isDialogOpen, opensDialog) << exercise << " after mistake " << screen->incorrectCount;
      if (isDialogOpen) app.Tap("choiceModal/modal/buttons/primaryButton");
      app.Wait(0.5);
    }
    EXPECT_EQ(screen->questionIndex, 1) << exercise;
  }
}

TEST_F(ExerciseTest, EachQuestionIsOnlyLeftOnce) {
  SignInAndPlay(Sevens(4));
  Answer("7");
  screen->LoadNextQuestion(0);  // a dialog or a menu may do this in the second after the right answer
  app.Wait(1.2);
  EXPECT_EQ(screen->questionIndex, 1);

  for (int tries = 0; tries < 3; ++tries) {
    if (screen->choiceModal->object->ActiveSelf()) app.Tap("choiceModal/modal/buttons/primaryButton");
    app.Wait(0.5);
    Answer("8");
    app.Wait(0.5);
  }
  screen->choiceModal->CloseButtonPressed();  // two taps on a dialog that's fading out
  screen->choiceModal->CloseButtonPressed();
  app.Wait(0.5);
  EXPECT_EQ(screen->questionIndex, 2);
  EXPECT_EQ(screen->responses.size(), 2);

  screen->CheckAnswer(true);  // the cheat button is pressed at the same time as an answer
  Answer("7");
  app.Wait(1.2);
  EXPECT_EQ(screen->questionIndex, 3);
  EXPECT_EQ(screen->responses[2].attempts.size(), 1);
}

TEST_F(ExerciseTest, ImprovedAnswerReplacesTheOldOne) {
  SignInAndPlay(Sevens(4), "trickyQuestions");
  AnswerAndGoOn("7");
  Answer("8");
  AnswerAndGoOn("7");
  app.Tap("drawer/tab");
  app.Wait(0.5);
  Picture("maths-drawer");
  app.Tap("drawer/buttons/skipButton");  // ends the exercise after two of the four questions
  app.Wait(1);
  EXPECT_EQ(Grades(), (std::vector{0, 1}));

  // To improve the score, the child answers the second question again, and then the last two.
  app.Tap("improveScore");
  app.Wait(0.5);
  app.Tap("noticeModal/modal/buttons/primaryButton");
  FindScreen();
  EXPECT_TRUE(HasStarPicture(0, "star"));
  EXPECT_EQ(screen->questionIndex, 1);
  AnswerAndGoOn("7");
  EXPECT_EQ(screen->responses[1].grade, 0);
  EXPECT_EQ(screen->responses[1].attempts.size(), 3);  // two of them are from before the score was improved
  EXPECT_EQ(screen->questionIndex, 2);
  AnswerAndGoOn("7");
  AnswerAndGoOn("7");
  app.Wait(1);
  EXPECT_EQ(Grades(), (std::vector{0, 0, 0, 0}));
}

TEST_F(ExerciseTest, TimeInTheBackgroundDoesntCountForTheQuestion) {
  SignInAndPlay(Sevens(2));
  Platform::QueuePauseEvent(true);
  app.Frame();
  Clock::Skip(std::chrono::hours(12));
  Platform::QueuePauseEvent(false);
  app.Wait(5);
  Clock::Skip(std::chrono::hours(9));  // the laptop was closed in the meantime, but the app got no event for it
  AnswerAndGoOn("7");
  EXPECT_NEAR(screen->responses.at(0).timeTaken, 5, 3);
}

TEST_F(ExerciseTest, DrawerOpensIfItsTabIsDraggedHighEnough) {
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

TEST_F(ExerciseTest, ExerciseCanBeLeftThroughTheDrawer) {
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

TEST_F(ExerciseTest, DrawerStaysAtTheBottomOfAResizedWindow) {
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

TEST_F(ExerciseTest, SlidingTapOnTheDrawersTabCountsAsATap) {
  SignInAndPlay(Sevens(1));
  for (bool opens : {true, false}) {
    app.Press("drawer/tab");
    app.MoveTo(Input::PointerPosition() + Vec2(0, 15));
    app.Release();
    app.Wait(0.5);
    EXPECT_EQ(screen->toolbar->IsOpen(), opens);
  }
}

// A text with a fraction or a power is shown by another label, which can draw them.
TEST_F(ExerciseTest, QuestionIsShownWithoutItsMarkup) {
  SignInAndPlay(Sevens(1));
  struct {
    std::string text, plainText, partOfFormulaText;
  } cases[] = {{"#cat Which one is it?|And now?", "Which one is it?", ""},
               {"Read this. §An example§ @spoken@", "Read this.", ""},
               {"What is {{1/2}} of 4?", "", "1"},
               {"What is 3^2?", "", "3"}};
  for (auto& [text, plainText, partOfFormulaText] : cases) {
    screen->SetQuestionText(text);
    EXPECT_EQ(screen->questionLabel->GetText(), plainText);
    const bool hasFormula = !partOfFormulaText.empty();
    EXPECT_EQ(screen->fractionQuestionLabel->object->ActiveSelf(), hasFormula) << text;
    EXPECT_THAT(screen->fractionQuestionLabel->GetText(), testing::HasSubstr(partOfFormulaText));
  }
}

TEST_F(ExerciseTest, EnglishSentenceIsBelowItsInstruction) {
  SignIn("english", placed);
  Play("xADay", Sevens(1));
  const std::pair<const char*, std::string> cases[] = {
      {"a sentence", "What kind of sentence is this?\nShut the door."},
      {"a part of a sentence", "Which word starts the command?\n… the soup."},
      {"short enough for large letters on one line", "You sleep in it. What is it?"},
      {"words to choose from instead of a sentence", "Which has the most beats: egg, tomato or cheese?"},
      {"too long for a line in a narrow window",
       "Which word is the adverb? The children played outside until it was dark."}};
  for (const auto& [what, textOnScreen] : cases) {
    screen->SetQuestionText(Pattern("\n").Replace(textOnScreen, " "));
    EXPECT_EQ(screen->questionLabel->GetText(), textOnScreen) << what;
  }

  screen->SetQuestionText("#sun This is correct: The sun is brighter than the moon.");
  EXPECT_FALSE(screen->questionLabel->GetText().contains('\n')) << "next to the picture, it would need a third line";
}

TEST_F(ExerciseTest, ExampleIsShownNextToTheQuestion) {
  struct {
    std::string product, question, d, shownPart;
  } cases[] = {{"maths", "#cat #dog How many?", "", "Bounds/Image"},
               {"maths", "§3 + 4 = 7§ What is 4 + 3?", "", "Label"},
               {"maths", "What do you hear? @a bell@", "", "Audio"},
               {"spell", "their", "They took their coats.", "Audio"},
               {"maths", "What is 3 + 4?", "", ""}};
  for (auto& [product, question, d, shownPart] : cases) {
    SignIn(product, placed);
    Play("xADay", {{.id = 1, .question = question, .question_type = "multiplechoice", .a = "A|B", .b = "C", .d = d}});
    EXPECT_EQ(screen->exampleFrameCanvas->ActiveSelf(), !shownPart.empty()) << question;
    for (const char* part : {"Bounds/Image", "Label", "Audio"})
      EXPECT_EQ(screen->exampleFrame->Find(part)->ActiveSelf(), part == shownPart) << question << part;
  }
}

TEST_F(ExerciseTest, KeysStayLargeAndInPlaceInANarrowWindow) {
  auto cornersOfKey = [&](const char* questionType, const char* question, const char* key) {
    SignIn("maths", placed);
    app.App().Resize(1280, 727);
    Play("xADay", {{.id = 1, .question = question, .question_type = questionType, .a = "4"}});
    app.App().Resize(1024, 768);
    app.Wait(0.1);
    const auto corners = screen->answers->Child(0)->Find(key)->Corners();
    const float height = corners[1].y - corners[0].y;
    EXPECT_GE(height, 96) << question;
    return corners;
  };
  EXPECT_EQ(cornersOfKey("eqn", "2 + 2 =", "numberpad/Digits1/1"),
            cornersOfKey("eqn", "#cat How many legs?", "numberpad/Digits1/1"));
  cornersOfKey("typete", "#cat Type its name.", "keyboard/Row1/Q");
}

TEST_F(ExerciseTest, LongQuestionPushesTheAnswersDownInANarrowWindow) {
  const std::string longText =
      "Green paint is blue and yellow in the ratio 3 : 2. You have 6 litres of blue, and lots of yellow in the shed. "
      "How many litres of green can you make?";
  auto topOfAnswers = [&] { return screen->answersArea->CanvasBounds().Top(); };
  for (const char* questionType : {"tf", "typete", "eqn", "multiple choice"}) {
    SignIn("maths", placed);
    app.App().Resize(1024, 768);
    std::vector<Question> questions = Sevens(2);
    questions[0].question = longText;
    questions[0].question_type = questionType;
    Play("xADay", questions);
    EXPECT_LE(topOfAnswers(), screen->questionLabel->object->CanvasBounds().Bottom() + 1) << questionType;
    app.PictureInAllShapes(std::string("long-question-") + questionType);
  }
  EXPECT_GT(screen->questionLabel->object->Height(), screen->questionLabelPosition->Height());
  const float topBelowLongQuestion = topOfAnswers();

  AnswerAndGoOn("7");
  EXPECT_FLOAT_EQ(screen->questionLabel->object->Height(), screen->questionLabelPosition->Height());
  EXPECT_GT(topOfAnswers(), topBelowLongQuestion) << "the next question is short";
}

// The sample-questions build shows only the questions, without the menu at the bottom.
TEST_F(ExerciseTest, SampleQuestionsEndInTheirOwnResults) {
  SignIn("maths", placed);
  BuildSettings::Instance->sampleQuestionsBuild = true;
  Play("sampleQuestions", Sevens(1));
  EXPECT_FALSE(screen->toolbar->object->ActiveSelf());
  AnswerAndGoOn("7");
  app.Wait(1);
  EXPECT_EQ(Scenes::Active(), "ResultsSampleContent");
  EXPECT_EQ(app.Get<Text>("labelScore")->GetText(), "1 / 1");
  Picture("sample-results");

  for (const auto& [grades, accuracy] : {std::pair(std::vector{0, 1, 0}, "67%"), {{}, "0%"}}) {
    std::vector<QuestionResponse> responses;
    for (int grade : grades) responses.emplace_back().grade = grade;
    SceneParameters::LoadScene("ResultsSampleContent", {.responses = responses});
    app.Wait(1);
    EXPECT_EQ(app.Get<Text>("labelAccuracy")->GetText(), accuracy);
  }
}

TEST_F(ExerciseTest, StarsFromTheLessonFlyToTheirCounter) {
  SignIn("maths", placed);
  SceneParameters::LoadScene("Questions", {.questions = Sevens(15), .conceptStars = 4, .exercise = "xADay"});
  SceneParameters::lastScene = "ConceptExplanation";
  FindScreen();
  app.Wait(1.2);
  Picture("maths-concept-stars");
  EXPECT_TRUE(screen->conceptStarOverlay->ActiveSelf());
  app.Wait(2.5);
  Picture("maths-concept-badge");
  EXPECT_FALSE(screen->conceptStarOverlay->ActiveSelf());
  EXPECT_EQ(screen->conceptStarsDisplay->GetInSubtree<Text>()->GetText(), "+4");
}

TEST_F(ExerciseTest, UnplayableQuestionsAreSkippedWithoutCostingAStar) {
  SignIn("maths");
  std::vector<Question> questions = Sevens(4);
  for (int index : {0, 2, 3})
    questions[index] = {.id = index + 1, .concept_id = 1001, .question_type = "multiple choice"};  // without answers
  Play("xADay", questions);
  EXPECT_EQ(screen->questionIndex, 1);
  AnswerAndGoOn("7");
  app.Wait(1);
  EXPECT_EQ(Scenes::Active(), "Results");
  for (int id : {1, 3, 4}) app.ExpectError(fmt::format("Question {} (multiplechoice)", id));
  ASSERT_EQ(SceneParameters::responses.size(), 4u);
  EXPECT_TRUE(std::ranges::all_of(SceneParameters::responses, &QuestionResponse::IsCorrectOnFirstAttempt));
}

TEST_F(ExerciseTest, MutingSoundsDoesntMuteTheQuestion) {
  SignIn("maths");
  AudioManager::FollowSoundSettings();
  Play("xADay", Sevens(2));
  CurrentStateManager::SetJsonProperty("muteSounds", true, productSection);
  Answer("7");
  app.Frame();
  EXPECT_TRUE(screen->correctSound->IsPlaying());
  EXPECT_EQ(screen->correctSound->EffectiveVolume(), 0);
  EXPECT_EQ(screen->questionAudioSource->EffectiveVolume(), 1);
}

TEST_F(ExerciseTest, NothingIsTypedBehindTheDrawer) {
  SignInAndPlay({{.id = 1, .question = "3 + 4", .question_type = "eqn", .a = "7"}});
  const auto drawer = app.Get<ExerciseBottomMenu>("drawer");
  drawer->Open(0);
  app.Type("8");
  drawer->Close(0, false);
  app.Type("7");
  EXPECT_EQ(app.Get<Text>("answerLabel")->GetText(), "7");
}

TEST_F(ExerciseTest, ChildsNameIsNotMarkup) {
  SignIn("maths", placed);
  UserManager::student->first_name = "<size=9999>W";
  EXPECT_EQ(ParseMarks("Well done, " + UserManager::DisplayName(), true).styles.size(), 1u);
}

// Some children press Return twice on "Start".
TEST_F(ExerciseTest, KeysDontAnswerAQuestionBehindTheLoadingOverlay) {
  SignInAndPlay({{.id = 1, .question = "3 + 4", .question_type = "eqn", .a = "7"}});
  InstantiateLasting({"flow/LoadingIndicator"});
  LoadingIndicator::Instance->Show();
  app.Wait(0.1);
  app.Type("8");
  app.PressKey(Key::Return);
  LoadingIndicator::Instance->Hide();
  app.Wait(2);
  app.Type("7");
  EXPECT_EQ(app.Get<Text>("answerLabel")->GetText(), "7");
  EXPECT_EQ(screen->incorrectCount, 0);
}
