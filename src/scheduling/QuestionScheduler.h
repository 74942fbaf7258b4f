// The screen that's shown before an exercise: what it's about, and the buttons to start it. In times tables, the child
// also chooses a table here, and developers can choose any questions.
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
#include "scheduling/tables/TablesSelection.h"
#include "ui/buttons/CTAButton.h"

class QuestionScheduler : public Component {
 public:
  Ref<CTAButton> backButton, primaryButton, secondaryButton;
  Ref<Graphic> background, outline;  // of the icon, in the exercise's colours
  Ref<Text> messageText, titleText;
  Ref<TablesSelection> tablesSelection;
  Ref<View> exerciseIconView, exerciseView, learnIconView, learnView;
  // Templates, one for each kind of exercise. The screen shows a copy.
  Ref<SceneObject> addedExtrasIcon, baselineIcon, learnIcon, newThisWeekIcon, newWordsIcon, powerUpIcon, reviseIcon,
      sampleQuestionsIcon, trickyQuestionsIcon, xADayIcon;

  std::vector<Question> practiceQuestions, questions, testQuestions;
  bool questionsLoaded = false;

  void Start() override;
  Task<void> StartButtonPressed();
  void BackButtonPressed();
  void SetTitleText(const std::string& title) { SetTextOrHide(titleText, title); }
  void SetMessageText(const std::string& message) { SetTextOrHide(messageText, message); }

  // --- The developers' form (QuestionTester.cpp)
  Ref<SceneObject> questionTester;
  Ref<TextField> conceptId, countryCode, questionIds, questionNumber;
  Ref<DropDown> questionType;  // the first option means none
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
  void OpenPanel();
  void LogPresses(const Ref<CTAButton>& button, const char* event);
  Ref<SceneObject> IconTemplate() const;
  Task<void> ShowIcon(Ref<View> panel);
  void ListenToTables();
  void ShowButtons();
  void ShowPracticeAndTestButtons();
  static void SetTextOrHide(const Ref<Text>& text, const std::string& content);

  // --- Starting the exercise
  Task<std::string> SceneOfLesson(int lessonConceptId);
  void StartTest();
  void StartPractice();
  Task<void> StartTable(int table);
  void LogTimeSpent(const char* page) const;
  Task<std::vector<Question>> TesterQuestions();
};
