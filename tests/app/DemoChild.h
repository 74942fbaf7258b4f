// Creates a child with some days of work behind them, as the demo does: placed, on target, and with stars to spend.
#pragma once

#include "EveryProduct.h"
#include "app/SceneList.h"
#include "core/Util.h"
#include "demo/Demo.h"
#include "flow/menu/MainMenuNavigation.h"
#include "login/signin/LoginStudent.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "support/Finish.h"
#include "support/GuestChild.h"

class DemoChild : public GuestChild, public EveryProduct {
 protected:
  static constexpr char familyChild[] = "ida8", pupil[] = "ned6", pin[] = "2468";

  bool KnowsAnswer(const Question&) override { return true; }

  // Starts the demo and stops at the first screen.
  void StartDemo() {
    product = GetParam();
    const Deployment offline = Deployment::Get();
    GoOnline();
    const Deployment online = Deployment::Get();

    // The demo sends the earlier days' work straight to the service, so the app stays offline.
    Deployment::Get() = offline;
    PlayDays();
    Deployment::Get() = online;

    Random::Seed(Seed());
    Open(product);
    app->UseLongFrames();
  }
  void LogIn(const std::string& username) {
    const auto login = app->Get<LoginStudent>("studentLoginView");
    login->studentLoginView->Show(false);
    login->username->inputField->SetText(username);
    login->password->inputField->SetText("otter4");
    login->StudentLoginOnClick();
    app->Wait(0.1);
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
  }

  Ref<MainMenuNavigation> Menu() { return Stage::Scene().GetInSubtree<MainMenuNavigation>(); }
  // Returns the names of the drawer's entries that this child has.
  std::vector<std::string> MenuEntries() {
    Menu()->drawer->Show();  // some entries only decide when the drawer opens whether to show
    app->Wait(0.5);
    std::vector<std::string> names;
    for (const Ref<SceneObject>& entry : app->Find("drawer/entries")->Children())
      if (entry->ActiveSelf()) names.push_back(entry->name);
    Menu()->drawer->Hide();
    app->Wait(0.5);
    return names;
  }

  // Opens a scene from anywhere, with the parameters that the previous scene would pass on.
  void Enter(const std::string& scene) {
    while (SceneParameters::sceneLoading) app->Wait(0.1);
    const SceneParameters::Parameters parameters = ParametersOf(scene);
    while (SceneParameters::sceneLoading) app->Wait(0.1);
    SceneParameters::LoadScene(scene, parameters);
    WaitForLoad();
  }

 private:
  void PlayDays() {
    Services::People people = Services::People::Read("tests/app/demo.txt");
    people.AddTo(backend->Service());
    const UtcTime now = Clock::Utc();
    const TemporaryFolder earlierDevice;
    WholeApp earlier({.product = product, .dataFolder = earlierDevice.path, .firstScene = ""});
    earlier.Wait(1);
    Random::Seed(Seed());
    Demo::PlayDaysInRunningApp(backend->Service(), people);
    Clock::SetUtc(now);
  }

  SceneParameters::Parameters ParametersOf(const std::string& scene) {
    const bool isLesson = scene.ends_with("ConceptExplanation");
    const bool isResults = scene.starts_with("Results");
    const bool isPartOfExercise = isLesson || isResults || scene == "ExerciseIntro" || scene == "Questions";
    if (!isPartOfExercise) return {};

    SceneParameters::Parameters next = {.exercise = "xADay"};
    if (product == "tables") next.exercise = "learn";
    if (product == "spell") next.exercise = "revise";
    if (scene == "ExerciseIntro") return next;

    next.questions = QuestionsOf(next.exercise);
    if (isLesson) next.conceptId = AnyLesson(scene == "ConceptExplanation" ? "paged" : "scrolling");
    if (isResults) next.responses = AnswersWithOneMistake(next.questions);
    if (scene == "ResultsBaseline") next.exercise = "assessment";
    return next;
  }
  std::vector<Question> QuestionsOf(const ExerciseKind& exercise) {
    if (product == "tables") return Finish(QuestionSchedulerManager::GetTimesTablesQuestions(table));
    return Finish(QuestionSchedulerManager::GetScheduledExerciseData(exercise)).questions;
  }
  static std::vector<QuestionResponse> AnswersWithOneMistake(const std::vector<Question>& questions) {
    std::vector<QuestionResponse> responses;
    for (const Question& question : questions) responses.push_back({.question = question, .timeTaken = 5});
    if (responses.size() > 1) responses[1].grade = 1;
    return responses;
  }
  // Returns the ID of a random lesson of this form, from this product if it has one.
  int AnyLesson(const std::string& form) {
    std::vector<ListedLesson> lessons = LessonPlayer::AllLessons();
    std::erase_if(lessons, [&](const ListedLesson& lesson) { return lesson.form != form; });
    Random::Shuffle(lessons);
    const auto ownLesson = std::ranges::find(lessons, Util::GetProductIdFromName(product), &ListedLesson::product);
    return ownLesson == lessons.end() ? lessons.at(0).id : ownLesson->id;
  }
};
