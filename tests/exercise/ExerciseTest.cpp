// Tests an exercise from its first question to its results.
#include "ExerciseFixture.h"
#include "PlayingChild.h"
#include "engine/scenes/Platform.h"
#include "state/AudioManager.h"

class ExerciseTest : public ExerciseFixture {
 protected:
  // Returns true if the question's place in the row of stars has this picture.
  bool HasStarPicture(int question, const std::string& picture) {
    return screen->starGroup->Child(question)->Get<Image>()->GetPicture().name == picture;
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

// --- Impatient children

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
