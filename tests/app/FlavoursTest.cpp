#include <gtest/gtest.h>

#include "app/Flavours.h"
#include "app/SampleRows.h"
#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/HostPage.h"
#include "engine/scenes/Scenes.h"
#include "engine/text/Text.h"
#include "exercise/ExerciseManager.h"
#include "state/UserManager.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"

class FlavoursTest : public testing::Test {
 protected:
  TemporaryFolder folder;
  std::optional<WholeApp> app;

  ~FlavoursTest() { Deployment::Get().hasAccounts = true; }

  void Open(const std::string& product, FlavourRequest flavour) {
    Flavours::Choose(flavour);
    app.emplace(AppOptions{.product = product, .dataFolder = folder.path});
    app->onFrame = [] {
      const auto screen = Stage::Scene().GetInSubtree<ExerciseManager>();
      ASSERT_FALSE(screen && screen->showingWalkthrough) << "visitors don't need a walkthrough";
    };
    app->Wait(6);
  }

  void AnswerAll() {
    constexpr int maxHalfSeconds = 600;  // ends the test if the exercise doesn't
    for (int i = 0; i < maxHalfSeconds && Scenes::Active() == "Questions"; ++i) {
      const auto screen = Stage::Scene().GetInSubtree<ExerciseManager>();
      app->Wait(0.5);
      if (screen && screen->questionStyle && !screen->isSubmitted) screen->CheckAnswer(true);
    }
  }
};

TEST_F(FlavoursTest, AVisitorTriesFiveQuestionsOfEachProductAndGoesOnToTheApp) {
  for (const std::string& product : SampleRows::products) {
    SCOPED_TRACE(product);
    constexpr int schoolYear = 3;  // some of its tables questions have pictures that can be enlarged
    Open(product, {FlavourRequest::SampleQuestions, schoolYear});
    ASSERT_EQ(Scenes::Active(), "Questions");
    EXPECT_EQ(Stage::Scene().GetInSubtree<ExerciseManager>()->questions.size(), 5u);
    app->Picture("try-" + product);
    AnswerAll();
    app->Wait(3);
    ASSERT_EQ(Scenes::Active(), "ResultsSampleContent");
    EXPECT_EQ(app->Get<Text>("labelScore")->GetText(), "5 / 5");
    app->Tap("startLearningButton");
    app->Wait(5);
    EXPECT_EQ(Scenes::Active(), "Login");
    EXPECT_FALSE(UserManager::student);
    app.reset();
  }
}

// While this object exists, the app is embedded in a school's web page.
class SchoolPage {
 public:
  SchoolPage() {
    HostPage::Use(&page);
    Deployment::Get().embeddingPages = {page.origin};
  }
  ~SchoolPage() {
    HostPage::Use(nullptr);
    Deployment::Get().embeddingPages.clear();
  }
  SchoolPage(const SchoolPage&) = delete;

  void Send(const std::string& message) { page.sent.push_back({page.origin, message}); }
  Json LastReceived() const { return Json::Parse(page.received.back()); }

 private:
  HostPage::FakePage page = {.origin = "https://school.example"};
};

// The English app must be able to show a maths lesson that the page sends.
TEST_F(FlavoursTest, PreviewCanShowALessonOfAnotherProduct) {
  SchoolPage page;
  Open("english", {FlavourRequest::PreviewExtras});
  EXPECT_EQ(Scenes::Active(), "Splash");
  page.Send(R"({"call":"ReceiveConceptData","data":{"conceptId":1070,"productId":1,"autoLoadNextScene":true}})");
  app->Wait(5);
  EXPECT_EQ(Scenes::Active(), "ScrollingConceptExplanation");
  EXPECT_EQ(SceneParameters::questions.size(), 15u) << "an exercise with 15 of its questions follows each lesson";
  EXPECT_TRUE(BuildSettings::IsCurrentProduct(Constants::MATHS));
}

// Without accounts, the results can't offer to sign up, so the button tells the page to continue.
TEST_F(FlavoursTest, ContinueButtonNotifiesTheEmbeddingPage) {
  SchoolPage page;
  Deployment::Get().hasAccounts = false;
  page.Send(R"({"call":"NoLogin"})");  // the app only starts once the page has signed a child in, or sent this
  constexpr int schoolYear = 4;
  Open("english", {FlavourRequest::SampleQuestions, schoolYear});
  AnswerAll();
  app->Wait(3);
  EXPECT_FALSE(app->Find("accountButtons")->IsActive());
  app->Tap("startLearningButton");
  app->Wait(2);
  EXPECT_EQ(page.LastReceived().Write(), R"({"call":"TriggerModalOnWebpage","data":{"stars":5}})");
  EXPECT_EQ(Scenes::Active(), "ResultsSampleContent");
}

// Otherwise, the child would wait on the splash screen forever.
TEST_F(FlavoursTest, WholeAppStartsOnItsOwnIfItCantOpenWhatThePageSends) {
  const std::pair<const char*, const char*> cases[] = {
      {"a lesson of another product",
       R"({"call":"ReceiveConceptData","data":{"conceptId":2070,"productId":2,"autoLoadNextScene":true}})"},
      {"a question that no longer exists",
       R"({"call":"ReceiveQuestionData","data":{"questionIDs":[1],"autoLoadNextScene":true}})"},
  };
  for (const auto& [what, message] : cases) {
    SCOPED_TRACE(what);
    SchoolPage page;
    page.Send(message);
    Open("maths", {FlavourRequest::WholeApp});
    app->Wait(5);
    EXPECT_EQ(Scenes::Active(), "Login");
    app.reset();
  }
}
