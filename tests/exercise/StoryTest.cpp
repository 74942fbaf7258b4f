#include "concepts/LessonPlayer.h"
#include "concepts/paged/PagedConceptManager.h"
#include "exercise/ExerciseFixture.h"
#include "network/NetworkManager.h"
#include "support/backend/TestBackend.h"

class Story : public ExerciseFixture {};

TEST_F(Story, IsShownNextToTheQuestionsThatNeedIt) {
  SignIn("english", R"({"english":{"assessmentDone":true}})");
  const std::vector<ListedLesson> lessons = LessonPlayer::AllLessons();
  const int withStory = std::ranges::find(lessons, "lost-hat", &ListedLesson::name)->id;
  constexpr int withoutLesson = 7001;
  const struct {
    int conceptId, showHide;  // with 1, the question needs the story
    bool isShown;
  } cases[] = {{withStory, 1, true}, {withStory, 1, true}, {withStory, 0, false}, {withoutLesson, 1, false}};
  std::vector<Question> questions = Sevens(std::size(cases));
  for (size_t i = 0; i < questions.size(); ++i) {
    questions[i].concept_id = cases[i].conceptId;
    questions[i].show_hide = cases[i].showHide;
  }
  Play("xADay", questions);

  const auto story = screen->exampleFrame->Find("Concept")->Get<PagedConceptManager>();
  for (const auto& [conceptId, showHide, isShown] : cases) {
    EXPECT_EQ(screen->exampleFrame->IsActive(), isShown);
    EXPECT_EQ(story->PageCount(), isShown ? 4 : 0);
    if (isShown) {
      EXPECT_TRUE(story->currentPage->GetInSubtree<Text>()->GetText().starts_with("Tom lost"));
      EXPECT_FALSE(story->scroll->IsEnabled()) << "the whole story is visible";
      EXPECT_GE(screen->exampleFrame->Scale().x, 0.6f) << "a six-year-old can read it";
      Picture("english-story");
    }
    AnswerAndGoOn("7");
  }
}

// While the story is still loading, the child saves the question as tricky in the help menu, which leads to the next.
TEST_F(Story, DoesntAffectTheNextQuestionIfItLoadsLate) {
  SignIn("english", R"({"assessmentDone":true,"autoRead":false})");
  TestBackend backend;
  SceneObject::Create("network", &Stage::Lasting())->Add<NetworkManager>()->internetIsAvailable = true;
  std::vector<Question> questions = Sevens(4);
  constexpr int withStory = 1;
  questions[withStory].show_hide = 1;
  Play("xADay", questions);

  screen->LoadNextQuestion(/*leavingQuestion=*/0);
  ASSERT_EQ(screen->questionIndex, withStory);
  ASSERT_FALSE(screen->questionStyle) << "the story is still loading";
  screen->SaveAsTricky(withStory, questions[withStory].id);
  app.Wait(0.5);
  EXPECT_EQ(screen->questionIndex, withStory + 1);
  EXPECT_EQ(screen->answers->ChildCount(), 1u) << "there must be only one question's answers";
}
