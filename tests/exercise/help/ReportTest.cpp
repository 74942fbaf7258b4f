#include "concepts/LessonPlayer.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "exercise/ExerciseFixture.h"
#include "localisation/Terms.h"
#include "support/backend/TestBackend.h"
#include "ui/adultcheck/PinModalManager.h"

class ReportTest : public ExerciseFixture {
 protected:
  std::unique_ptr<TestBackend> backend;

  ReportTest() {
    SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.5","autoRead":false})");
    backend = std::make_unique<TestBackend>();
    UserManager::student->id = 101;
    UserManager::student->api_token = "token-101";
    const auto network = SceneObject::Create("network", &Stage::Lasting())->Add<NetworkManager>();
    network->internetIsAvailable = true;
    network->verifiedBy = "parent";
  }

  void Send(ReportForm& form, const std::string& message) {
    app.Tap(form.Input());
    app.Type(message);
    app.Tap(form.primaryButton);
    app.Wait(1);
  }
  // Opens the form directly. In the app, an adult must first enter their PIN or pass the parental gate.
  ReportQuestion& OpenForm() {
    screen->toolbar->reportQuestionModal->ShowPopup();
    app.Wait(0.5);
    return *screen->toolbar->reportQuestionModal;
  }
  // Opens a scrolling lesson, which is followed by an exercise, and starts to read it.
  Ref<ScrollingConceptManager> OpenLesson(int conceptId) {
    Scenes::SetList({{"Lesson", "concepts/ScrollingConceptExplanation"}, {"Questions", "exercise/Questions"}});
    SceneParameters::LoadScene("Lesson", {.questions = Sevens(1), .conceptId = conceptId, .exercise = "xADay"});
    app.Wait(2);
    const auto lesson = Stage::Scene().GetInSubtree<ScrollingConceptManager>();
    app.Tap(lesson->conceptTitleModal->primaryButton);
    app.Wait(1);
    return lesson;
  }
  // Returns the IDs that the child's document has, such as "[1,2]".
  static std::string ReportedIds(const std::string& property, const std::string& member) {
    return CurrentStateManager::GetJsonProperty<Json>(property, productSection, Json::Object())[member].Write();
  }
  // If no adult has been verified yet, this opens the PIN dialog or the parental gate. Otherwise, it opens the form.
  void PressReportButton() {
    app.Tap(screen->toolbar->tab);
    app.Wait(0.5);
    app.Tap("reportQuestionButton");
    app.Wait(1);
  }
};

TEST_F(ReportTest, ReportedQuestionIsSentAndSkipped) {
  Play("xADay", Sevens(3));
  ReportQuestion& form = OpenForm();
  EXPECT_FALSE(form.primaryButton->Interactable()) << "nothing has been written yet";
  Picture("report-form");
  Send(form, "Wrong answer");
  EXPECT_EQ(backend->ReceivedBodies("reportquestion").size(), 1u);
  EXPECT_EQ(screen->choiceModal->title->GetText(), Terms::titleThankYouForReportingThisQuestion());
  app.Picture("report-thanks");

  app.Tap(screen->choiceModal->primaryButton);
  constexpr int rightAtThirdAttempt = 2;  // a question that the child couldn't answer would count as 3
  EXPECT_EQ(screen->responses.at(0).grade, rightAtThirdAttempt);
  EXPECT_FALSE(form.object->IsActive());
}

TEST_F(ReportTest, LongReportIsCut) {
  constexpr size_t maxLength = 1023;
  Play("xADay", Sevens(3));
  Send(OpenForm(), std::string(1500, 'm'));
  const std::vector<Json> sent = backend->ReceivedBodies("reportquestion");
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_TRUE(sent[0].Write().contains('"' + std::string(maxLength, 'm') + '"'));
}

TEST_F(ReportTest, ReportedQuestionsAreRememberedForTheDay) {
  Set("reportedQuestions", Json::Parse(R"({"questionIds":[9],"currentDay":3})"));  // reported on an earlier day
  Play("xADay", Sevens(3));
  for (const char* message : {"Wrong answer", "This one too"}) {
    Send(OpenForm(), message);
    app.Tap(screen->choiceModal->primaryButton);
  }
  EXPECT_EQ(ReportedIds("reportedQuestions", "questionIds"), "[1,2]");
}

TEST_F(ReportTest, FormIsHiddenByTheThankYouMessageAndVisibleAgainWhenReopened) {
  Play("xADay", Sevens(3));
  ReportQuestion& form = OpenForm();
  Send(form, "Wrong answer");
  EXPECT_EQ(form.modal->Get<Group>()->Opacity(), 0);
  EXPECT_FLOAT_EQ(form.background->Opacity(), 0.6f) << "it's only hidden for the screenshot";
  app.Tap(screen->choiceModal->primaryButton);
  EXPECT_EQ(OpenForm().modal->Get<Group>()->Opacity(), 1);
}

TEST_F(ReportTest, FailedReportIsNotRemembered) {
  Set("reportedQuestions", "damaged");
  Play("xADay", Sevens(3));
  backend->server.AnswerNext("POST", "/api/reportquestion", {.status = 200, .body = "{{"});
  for (bool isOnline : {true, false}) {
    NetworkManager::Instance->internetIsAvailable = isOnline;
    Send(OpenForm(), "Wrong answer");
    const std::string message =
        isOnline ? Terms::messageReportQuestionError() : Terms::messageReportQuestionErrorOffline();
    EXPECT_EQ(screen->choiceModal->messageText->GetText(), message);
    app.Tap(screen->choiceModal->closeButton);
    app.Wait(0.5);
  }
  EXPECT_EQ(screen->questionIndex, 2);
  EXPECT_EQ(ReportedIds("reportedQuestions", "questionIds"), "null");
}

TEST_F(ReportTest, PinOpensTheFormAndTypingThereDoesntAnswerTheQuestion) {
  std::vector<Question> questions = Sevens(2);
  questions[0].question_type = "eqn";
  Play("xADay", questions);
  // The app first sends a wrong PIN, to find out if there is one. The second reply is for the parent's PIN.
  const std::string parentsPin = fmt::format(R"({{"authenticated":true,"type":{}}})", int(Constants::Parent));
  for (const std::string& data : {std::string(R"({"authenticated":false})"), parentsPin})
    backend->server.AnswerNext("POST", "/api/unlockadultbypin",
                               {.body = fmt::format(R"({{"error":false,"data":{}}})", data)});
  PressReportButton();
  ReportQuestion& form = *screen->toolbar->reportQuestionModal;
  EXPECT_FALSE(form.object->IsActive());

  app.Tap(screen->pinModalManager->pinModal->boxes);
  app.Type("1234");
  app.Tap(screen->pinModalManager->pinModal->primaryButton);
  app.Wait(1);
  ASSERT_TRUE(form.object->IsActive());
  EXPECT_FALSE(screen->questionStyle->IsKeyboardInteractionEnabled());

  app.Tap(form.Input());
  app.Type("It is 7");
  app.TapAt({40, 500});  // outside the form
  app.Wait(0.5);
  ASSERT_TRUE(form.object->IsActive());
  EXPECT_EQ(form.Input()->GetText(), "It is 7");

  app.Tap(form.closeButton);
  app.Wait(0.5);
  EXPECT_TRUE(screen->questionStyle->IsKeyboardInteractionEnabled());
  EXPECT_TRUE(backend->ReceivedBodies("reportquestion").empty());
}

TEST_F(ReportTest, GuestsParentCanReportAfterTheParentalGate) {
  UserManager::student->id = 0;
  UserManager::student->api_token = " ";
  NetworkManager::Instance->verifiedBy = "";
  Play("xADay", Sevens(2));
  PressReportButton();
  ParentalGate& gate = *screen->pinModalManager->parentalGate;
  ASSERT_TRUE(gate.object->IsActive());
  gate.boxes->BeginTyping();
  app.Type(gate.correctCode);
  app.Tap(gate.primaryButton);
  app.Wait(1);

  Send(*screen->toolbar->reportQuestionModal, "Wrong answer");
  EXPECT_EQ(screen->choiceModal->title->GetText(), Terms::titleThankYouForReportingThisQuestion());
}

TEST_F(ReportTest, ReportingALessonLeadsToItsQuestions) {
  const std::vector<ListedLesson> lessons = LessonPlayer::AllLessons();
  const int id = std::ranges::find(lessons, "arrays", &ListedLesson::name)->id;
  const Ref<ScrollingConceptManager> lesson = OpenLesson(id);
  lesson->reportConceptModal->ShowPopup();
  app.Wait(0.5);
  Send(*lesson->reportConceptModal, "A dot is missing");
  EXPECT_EQ(ReportedIds("reportedConcepts", "conceptIds"), fmt::format("[{}]", id));

  app.Tap(lesson->choiceModal->primaryButton);
  app.Wait(2);
  EXPECT_EQ(Scenes::Active(), "Questions");
}
