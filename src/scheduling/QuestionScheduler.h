// The screen between choosing an exercise and playing it: what it is about, and the buttons that start it. For times
// tables the child chooses a table here, and developers choose any questions.
#pragma once

#include <string>
#include <vector>

#include "data/records/Question.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/ui/View.h"
#include "engine/widgets/DropDown.h"
#include "engine/widgets/TextField.h"
#include "engine/widgets/Toggle.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "scheduling/tables/TablesSelection.h"
#include "ui/buttons/CTAButton.h"

class QuestionScheduler : public Component {
 public:
  Ref<CTAButton> backButton, primaryButton, secondaryButton;
  Ref<Graphic> background, outline;  // of the icon, in the colours of the exercise
  Ref<Text> messageText, titleText;
  Ref<TablesSelection> tablesSelection;
  Ref<View> exerciseIconView, exerciseView, learnIconView, learnView;
  // Patterns, one for each kind of exercise.
  Ref<SceneObject> addedExtrasIcon, baselineIcon, learnIcon, newThisWeekIcon, newWordsIcon, powerUpIcon, reviseIcon,
      sampleQuestionsIcon, trickyQuestionsIcon, xADayIcon;

  std::vector<Question> practiceQuestions, questions, testQuestions;
  bool questionsLoaded = false;

  void Start() override;
  Task<void> StartButtonPressed();
  void BackButtonPressed();
  void SetTitleText(const std::string& title) { ShowText(titleText, title); }
  void SetMessageText(const std::string& message) { ShowText(messageText, message); }

  // --- The developers' form (QuestionTester.cpp)
  Ref<SceneObject> questionTester;
  Ref<TextField> conceptId, countryCode, questionIds, questionNumber;
  Ref<DropDown> questionType;  // its first option stands for none
  Ref<Toggle> showExplanation;
  Ref<Text> errorLog;
  Task<void> LoadQuestionTesterForm();
  Task<void> ValidateInputs();

  FIELDS(backButton, primaryButton, secondaryButton, background, outline, messageText, titleText, tablesSelection,
         exerciseIconView, exerciseView, learnIconView, learnView, addedExtrasIcon, baselineIcon, learnIcon,
         newThisWeekIcon, newWordsIcon, powerUpIcon, reviseIcon, sampleQuestionsIcon, trickyQuestionsIcon, xADayIcon,
         questionTester, conceptId, countryCode, questionIds, questionNumber, questionType, showExplanation, errorLog)
  ACTIONS(BackButtonPressed)

 private:
  int64_t unixTimeOnSceneOpen = 0;

  // --- Opening
  Task<void> Open();
  void ShowLoading();
  void LogPresses(const Ref<CTAButton>& button, const char* event);
  Ref<SceneObject> IconPattern() const;
  Task<void> ShowIcon(Ref<View> panel);
  void ShowButtons();
  static void ShowText(const Ref<Text>& text, const std::string& content);

  // --- Going on
  void StartTest();
  void StartPractice();
  Task<void> StartTable(int table);
  void LogTimeSpent(const char* page) const;
  Task<std::vector<Question>> TesterQuestions();
};
