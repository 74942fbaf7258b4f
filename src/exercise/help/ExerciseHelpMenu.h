// Help with the running question: its hint, the lesson of its concept, and keeping it as a tricky question. The
// question screen decides which of the three buttons are there.
#pragma once

#include <string>

#include "concepts/paged/PagedConceptManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"
#include "ui/buttons/CTAButton.h"

class ExerciseManager;
class ScrollingConceptManager;

class ExerciseHelpMenu : public Component {
 public:
  Optional<ExerciseManager> exerciseManager;  // the scene fills it
  Ref<Button> hintButton, explanationButton, trickyQuestionsButton;
  Color selectedBorderColor, selectedColor, unselectedBorderColor, unselectedColor;

  Ref<AudioSource> hintAudioSource;
  Ref<SceneObject> hintModal, hintTextArea;
  Ref<Image> hintImage;
  Ref<Text> hintText;
  Ref<FormulaText> latexHintText;
  Callback<> hintOverride;  // of a style that gives its own hint

  Ref<SceneObject> explanationModal;
  Ref<PagedConceptManager> conceptManager;
  Ref<Text> conceptTitle;
  Ref<CTAButton> nextButton, previousButton;

  Ref<SceneObject> scrollingExplanationModal;
  Template scrollingPage;  // large, and so made only when it is asked for
  Ref<ScrollingConceptManager> scrollingConceptManager;

  // "hint", "explanation", "explanationScrolling", "trickyQuestions", or empty for none.
  const std::string& PastSelection() const { return pastSelection; }
  bool ChangeSelection(const std::string& selection);  // opens the menu; false: that is shown already
  void Close() { object->SetActive(false); }

  void ShowHint();
  void HintPressed();
  void SpeakerPressed() { hintReading = ReadHint(true); }

  Task<void> ChooseExplanation();
  Task<void> ShowExplanation();
  Task<void> ShowScrollingExplanation();
  int PageIndex() const { return conceptManager->PageIndex(); }
  void ChangePage(int offset);
  void NextPagePressed();
  void RefreshNavigationButtons();

  void AskWhetherTricky();
  void AddToTrickyQuestions(int questionIndex, int64_t questionId);
  void TakeOutOfTrickyQuestions(int64_t questionId);

  void ExplanationPressed() { ChooseExplanation(); }
  void OnEnable() override;   // typing stops
  void OnDisable() override;  // and goes on; the voices stop

  FIELDS(exerciseManager, hintButton, explanationButton, trickyQuestionsButton, selectedBorderColor, selectedColor,
         unselectedBorderColor, unselectedColor, hintAudioSource, hintModal, hintTextArea, hintImage, hintText,
         latexHintText, explanationModal, conceptManager, conceptTitle, nextButton, previousButton,
         scrollingExplanationModal, scrollingPage)
  ACTIONS(Close, ShowHint, HintPressed, SpeakerPressed, ExplanationPressed, ChangePage, NextPagePressed,
          AskWhetherTricky)

 private:
  std::string pastSelection;
  int64_t pastQuestionId = 0;
  int visit = 0;  // counts closings and changes of option: what arrives for an earlier one is dropped
  Routine hintReading;

  void ShowAsSelected(const Button& option, bool isSelected) const;
  Routine ReadHint(bool childAsked);
  void StopHint();
  void StopExplanations();
};
