#include <gmock/gmock.h>

#include "concepts/LessonPlayer.h"
#include "concepts/elements/boxes/CEFractionInput.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/TaskPlayer.h"
#include "core/Util.h"
#include "core/content/AssetManager.h"
#include "exercise/ExerciseFixture.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"

class HelpMenuTest : public ExerciseFixture {
 protected:
  HelpMenuTest() {
    SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.5","autoRead":false})");
    const std::optional<Student> child = UserManager::student;
    InstantiateLasting({"state/UserManager"});  // this signs the child out
    UserManager::student = child;
  }

  ExerciseHelpMenu& Menu() { return *screen->helpMenu; }
  void OpenLessonOf(int conceptId) {
    std::vector<Question> questions = Sevens(2);
    questions[0].concept_id = conceptId;
    Play("xADay", questions);
    app.Tap("helpButton");
    app.Tap("Options/Explanation");
    app.Wait(1);
  }
  static int IdOfLesson(const std::string& name) {
    const std::vector<ListedLesson> lessons = LessonPlayer::AllLessons();
    return std::ranges::find(lessons, name, &ListedLesson::name)->id;
  }
  Json Saved() { return Json::Parse(Students().GetStudentFromId(UserManager::student->id)->json); }
  void SaveAsTricky(double secondsInDialog) {
    app.Tap("helpButton");
    app.Tap("TrickyQuestions");
    app.Wait(secondsInDialog);
    app.Tap(screen->choiceModal->primaryButton);
  }
  static std::vector<int64_t> TrickyQuestions() {
    return CurrentStateManager::GetJsonPropertyList(StateKeys::trickyQuestions);
  }
};

TEST_F(HelpMenuTest, HintCanBeATextAPictureOrAFormula) {
  const struct {
    std::string hint, text;
    bool hasPicture, hasFormula;
  } cases[] = {{"#array_2_5 Count on.|Start at 4.", "Count on.\nStart at 4.", true, false},
               {"#array_2_5", "", true, false},
               {"#nowhere Count on.", "Count on.", false, false},
               {"Find {{1/2}} of it.", "", false, true}};
  std::vector<Question> questions = Sevens(std::size(cases) + 1);
  for (size_t i = 0; i < std::size(cases); ++i) questions[i].hint = cases[i].hint;
  Play("xADay", questions);
  for (const auto& [hint, text, hasPicture, hasFormula] : cases) {
    app.Tap("helpButton");
    app.Tap(app.Find("Sidebar/ExitButton")->Position());  // a quick second tap mustn't close the menu again
    ASSERT_TRUE(screen->IsHelpMenuOpen());
    const std::string shownText = Menu().hintText->object->IsActive() ? Menu().hintText->GetText() : "";
    EXPECT_EQ(shownText, text);
    EXPECT_EQ(Menu().hintImage->object->IsActive(), hasPicture) << hint;
    EXPECT_EQ(Menu().latexHintText->object->IsActive(), hasFormula) << hint;
    if (screen->questionIndex == 0) Picture("help-hint");
    app.Tap("hintYesButton");
    AnswerAndGoOn("7");
  }
  app.Tap("helpButton");
  EXPECT_FALSE(Menu().hintModal->IsActive()) << "the last question has no hint";
}

TEST_F(HelpMenuTest, StoredHintIsReadOfflineAndOnlyTheSpeakerReportsMissingClips) {
  Set("autoRead", true);
  SceneObject::Create("network", &Stage::Lasting())->Add<NetworkManager>()->internetIsAvailable = false;
  std::vector<Question> questions = Sevens(3);
  for (Question& question : questions) question.hint = "Count on.";
  Play("xADay", questions);
  Clip stored = Util::LoadAudioClip("fanfare");
  stored.name = "1_hint";
  AssetManager::SetQuestionAudio({stored});

  app.Tap("helpButton");
  EXPECT_TRUE(Menu().hintAudioSource->IsPlaying());
  app.Tap("helpIcon");
  EXPECT_FALSE(screen->IsReadingAloud());
  app.Tap("helpButton");
  EXPECT_FALSE(screen->IsReadingAloud()) << "the hint is only read automatically once";
  app.Tap("helpIcon");

  AnswerAndGoOn("7");
  app.Tap("helpButton");  // the next hint has no clip
  app.Wait(0.5);
  EXPECT_FALSE(screen->choiceModal->object->IsActive());
  app.Tap("hintSpeaker");
  app.Wait(0.5);
  EXPECT_EQ(screen->choiceModal->title->GetText(), Terms::messageFeatureUnavailableOffline());
}

TEST_F(HelpMenuTest, PagedLessonCanBeTurnedByButtonsAndDots) {
  OpenLessonOf(IdOfLesson("equal-groups"));
  ASSERT_GT(Menu().conceptManager->PageCount(), 1);
  EXPECT_FALSE(Menu().previousButton->Interactable());
  Picture("help-paged");
  app.Tap(Menu().nextButton);
  EXPECT_EQ(Menu().PageIndex(), 1);
  app.Tap(Menu().previousButton);
  EXPECT_EQ(Menu().PageIndex(), 0);

  app.Tap(Menu().conceptManager->pageButtons.back());
  EXPECT_EQ(Menu().nextButton->label->GetText(), Terms::buttonGotIt());
  app.Tap(Menu().nextButton);
  EXPECT_FALSE(screen->IsHelpMenuOpen());
}

TEST_F(HelpMenuTest, AScrollingLessonOpensInTheMenu) {
  OpenLessonOf(IdOfLesson("arrays"));
  ASSERT_TRUE(Menu().scrollingConceptManager);
  EXPECT_TRUE(Menu().scrollingConceptManager->ConceptLoaded);
  Picture("help-scrolling");
  app.Tap("Sidebar/ExitButton");
  AnswerAndGoOn("7");
  EXPECT_EQ(screen->questionIndex, 1);
}

TEST_F(HelpMenuTest, ScrollingLessonLeadsBackToTheQuestionAtItsEnd) {
  OpenLessonOf(IdOfLesson("arrays"));
  const Ref<ScrollingConceptManager> lesson = Menu().scrollingConceptManager;
  app.Tap(lesson->conceptTitleModal->primaryButton);
  app.Wait(0.5);
  lesson->scrollView->SetVerticalPosition(0);
  app.Wait(0.5);
  app.Picture("help-scrolling-end");
  app.Tap(lesson->loadQuestionsButton);
  app.Wait(0.5);
  EXPECT_FALSE(screen->IsHelpMenuOpen());
  AnswerAndGoOn("7");
  EXPECT_EQ(screen->questionIndex, 1);
}

TEST_F(HelpMenuTest, TabAndReturnWorkOnTheNumberPadOfALesson) {
  constexpr int commonFactors = 1125;
  OpenLessonOf(commonFactors);
  const Ref<ScrollingConceptManager> lesson = Menu().scrollingConceptManager;
  app.Tap(lesson->conceptTitleModal->primaryButton);
  const Ref<CEFractionInput> answer = lesson->page->GetInSubtree<CEFractionInput>();
  ASSERT_TRUE(ScrollTo(app, *lesson, *answer->object));
  app.Tap(answer->numerator);
  app.Wait(1);
  for (Key key : {Key::Digit2, Key::Tab, Key::Digit5, Key::Return}) app.PressKey(key);
  EXPECT_TRUE(answer->markedCorrect);
  EXPECT_TRUE(screen->IsHelpMenuOpen());
}

TEST_F(HelpMenuTest, ConceptWithoutALessonShowsAMessage) {
  constexpr int withoutLesson = 1999;
  OpenLessonOf(withoutLesson);
  EXPECT_FALSE(Menu().explanationModal->IsActive());
  EXPECT_EQ(screen->choiceModal->title->GetText(), Terms::messageSorryThereWasAnError());
}

TEST_F(HelpMenuTest, QuestionIsOnlySavedAsTrickyOnce) {
  Set("trickyQuestions", Json::List({1}));
  Play("xADay", Sevens(2));
  SaveAsTricky(/*secondsInDialog=*/0.5);
  EXPECT_THAT(TrickyQuestions(), testing::ElementsAre(1));
  EXPECT_TRUE(screen->responses.at(0).markedTricky);
  EXPECT_EQ(screen->responses.at(0).grade, 3) << "without a right answer, it counts like three mistakes";
  EXPECT_FALSE(screen->IsHelpMenuOpen());
}

// The child gives the right answer, and then opens the help menu before the next question appears.
TEST_F(HelpMenuTest, SavingAQuestionLateDoesntSaveTheNextOne) {
  Set("trickyQuestions", Json::List({9}));  // saved on another day
  Play("xADay", Sevens(3));
  Answer("7");
  SaveAsTricky(/*secondsInDialog=*/1.5);  // in the meantime, the second question appears behind the dialog
  EXPECT_THAT(TrickyQuestions(), testing::ElementsAre(9, 1));
  EXPECT_EQ(Saved()["maths"]["trickyQuestions"], Json::List({9, 1}))
      << "it must be saved now, because the child may leave at any moment";
  EXPECT_EQ(screen->questionIndex, 1);
  EXPECT_FALSE(screen->markedTricky);
}

TEST_F(HelpMenuTest, RemovedTrickyQuestionIsNotAskedAgain) {
  Set("trickyQuestions", Json::List({1, 2}));
  Play("trickyQuestions", Sevens(2));
  app.Tap("helpButton");
  app.Tap("TrickyQuestions");
  app.Wait(0.5);
  app.Tap(screen->choiceModal->secondaryButton);
  EXPECT_THAT(TrickyQuestions(), testing::ElementsAre(2));
  EXPECT_EQ(Saved()["maths"]["trickyQuestions"], Json::List({2}));
  EXPECT_FALSE(screen->IsHelpMenuOpen());
  EXPECT_EQ(screen->questionIndex, 0);
}
