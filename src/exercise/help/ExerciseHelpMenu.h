// Help with the current question: its hint, the lesson about its concept, and saving it as a tricky question. The
// question screen decides which of the three buttons are visible.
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
  OptionalRef<ExerciseManager> exerciseManager;  // set by the scene
  Ref<Button> hintButton, explanationButton, trickyQuestionsButton;
  Color selectedBorderColor, selectedColor, unselectedBorderColor, unselectedColor;

  Ref<AudioSource> hintAudioSource;
  Ref<SceneObject> hintModal, hintTextArea, hintSpeaker;
  Ref<Image> hintImage;
  Ref<Text> hintText;
  Ref<FormulaText> latexHintText;
  Callback<> hintOverride;  // set by styles that have their own hint

  Ref<SceneObject> explanationModal;
  Ref<PagedConceptManager> conceptManager;
  Ref<Text> conceptTitle;
  Ref<CTAButton> nextButton, previousButton;

  Ref<SceneObject> scrollingExplanationModal;
  Template scrollingPage;  // large, so it's only created when needed
  Ref<ScrollingConceptManager> scrollingConceptManager;

  // Returns what was selected last, and still is if the menu is open: "hint", "explanation", "explanationScrolling",
  // "trickyQuestions", or an empty text for none. The Help button selects the hint, or nothing if there's no hint.
  const std::string& PastSelection() const { return pastSelection; }
  // Opens the menu. Returns false if this was already selected for the current question.
  bool ChangeSelection(const std::string& selection);
  void Close() { object->SetActive(false); }

  void ShowHint();
  void HintPressed();
  void HintSpeakerPressed() { hintReading = ReadHint(true); }

  Task<void> OpenExplanation();
  Task<void> ShowExplanation();
  Task<void> ShowScrollingExplanation();
  int PageIndex() const { return conceptManager->PageIndex(); }
  void ChangePage(int offset);
  void NextPagePressed();
  void RefreshNavigationButtons();

  void OfferToSaveAsTricky();
  void AddToTrickyQuestions(int questionIndex, int64_t questionId);
  void RemoveFromTrickyQuestions(int64_t questionId);

  void ExplanationPressed() { OpenExplanation(); }
  void OnEnable() override;   // disables typing
  void OnDisable() override;  // enables typing, and stops reading the hint or lesson

  FIELDS(exerciseManager, hintButton, explanationButton, trickyQuestionsButton, selectedBorderColor, selectedColor,
         unselectedBorderColor, unselectedColor, hintAudioSource, hintModal, hintTextArea, hintSpeaker, hintImage,
         hintText, latexHintText, explanationModal, conceptManager, conceptTitle, nextButton, previousButton,
         scrollingExplanationModal, scrollingPage)
  ACTIONS(Close, ShowHint, HintPressed, HintSpeakerPressed, ExplanationPressed, ChangePage, NextPagePressed,
          OfferToSaveAsTricky)

 private:
  std::string pastSelection;
  int64_t pastQuestionId = 0;
  int visit = 0;  // changes when the menu closes or another option is selected, to ignore anything that arrives late
  Routine hintReading;

  void ShowPanel(const std::string& selection);
  void SetOptionSelected(const Button& option, bool isSelected) const;
  bool IsWordSearch() const;
  void ShowHintPicture(const std::string& name);
  void ShowHintText(const std::string& text);
  Routine ReadHint(bool childAsked);
  void ShowExplanationError();
  void StopHintSpeech();
  void StopExplanationSpeech();
};
