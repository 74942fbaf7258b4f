// A signed-in child on the real question screen, with the shipped content. Picture saves a picture if the environment
// variable PICTURES names a folder.
#pragma once

#include "../scheduling/SchedulingFixture.h"
#include "exercise/ExerciseManager.h"
#include "flow/SceneLoading.h"
#include "questionstyles/choice/QSMultipleChoice.h"
#include "support/AppDriver.h"

class ExerciseFixture : public SchedulingFixture {
 protected:
  // Pass this to SignIn for a child who has finished the placement test.
  static constexpr char placed[] = R"({"assessmentDone":true,"kelvraAge":"6.5"})";

  AppDriver app;
  Ref<ExerciseManager> screen;

  ExerciseFixture() {
    usesShippedContent = true;
    SceneParameters::loader = LoadSceneWithOverlay;
    Scenes::SetList({{"Questions", "exercise/Questions"},
                     {"Results", "exercise/Results"},
                     {"ResultsSampleContent", "exercise/ResultsSampleContent"},
                     {"ResultsBaseline", "exercise/ResultsBaseline"},
                     {"MainMenu", "ui/CloseButton"},  // any small layout, in place of the real scene
                     {"Login", "ui/CloseButton"}});
  }
  ~ExerciseFixture() {
    SceneParameters::loader = nullptr;
    SceneParameters::sceneLoading = false;
  }

  // Also disables the walkthrough of the screen's controls, which some tests enable again.
  void SignIn(const std::string& productName, const std::string& members = "{}", const std::string& country = "eng") {
    SchedulingFixture::SignIn(productName, members, country);
    BuildSettings::Instance->disableWalkthroughs = true;
  }

  // Opens the question screen.
  void Play(const std::string& exercise, std::vector<Question> questions,
            std::vector<QuestionResponse> responses = {}) {
    SceneParameters::LoadScene(
        "Questions", {.questions = questions, .responses = responses, .exercise = ExerciseKind::Called(exercise)});
    FindScreen();
  }
  void SignInAndPlay(std::vector<Question> questions, const std::string& exercise = "xADay") {
    SignIn("maths", placed);
    Play(exercise, questions);
  }
  void FindScreen() {
    app.Wait(0.5);
    screen = Stage::Scene().GetInSubtree<ExerciseManager>();
    if (screen && screen->questionIndex < 0) app.Wait(1);
  }

  // Waits for the main menu, which opens after the collected stars have landed.
  void WaitForMainMenu() {
    for (int i = 0; i < 200 && Scenes::Active() != "MainMenu"; ++i) app.Wait(0.1);
    EXPECT_EQ(Scenes::Active(), "MainMenu");
  }
  // Returns the number of mistakes in each question, once the results are open.
  std::vector<int> Grades() const {
    std::vector<int> grades;
    for (const QuestionResponse& response : SceneParameters::responses) grades.push_back(response.grade);
    return grades;
  }

  // Returns multiple-choice questions. The right answer is "7", and the wrong ones are "8" and "9".
  static std::vector<Question> Sevens(int count) {
    std::vector<Question> questions;
    for (int i = 1; i <= count; ++i)
      questions.push_back({.id = i,
                           .concept_id = 1001,
                           .question_number = i,
                           .question = "What is 3 + 4?",
                           .question_type = "multiple choice",
                           .a = "7",
                           .b = "8",
                           .c = "9",
                           .d = "6"});
    return questions;
  }
  // Returns the name of the button with this text. If there's none, a tap on the result fails and shows the text.
  std::string OptionNamed(const std::string& text) {
    for (const auto& option : screen->questionStyle->object->GetAllInSubtree<QSMultipleChoice::MCButton>())
      if (option->value == text) return option->object->name;
    return "the option " + text;
  }
  // Taps this option immediately, without waiting until presses are accepted.
  void TapOptionInHaste(const std::string& text) { app.TapAt(app.Find(OptionNamed(text))->Position()); }
  void Answer(const std::string& text) { app.Tap(OptionNamed(text)); }
  void AnswerAndGoOn(const std::string& text) {
    Answer(text);
    app.Wait(1.2);
  }

  void Picture(const std::string& name) { app.PictureInAllShapes(name); }
};
