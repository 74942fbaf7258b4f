// The scene of a paged lesson. Turns the pages, shows the stars that are earned, and passes them on to the questions.
#pragma once

#include "concepts/ConceptFeedbackView.h"
#include "concepts/paged/PagedConceptManager.h"
#include "ui/dialogs/GenericPopup.h"

class PreExerciseManager : public Component {
 public:
  Ref<AudioSource> starCollected;
  Ref<SceneObject> starCounter, starIcon;
  Ref<Image> starOverlay;
  Ref<Group> incorrectStar;
  Ref<CTAButton> nextButton, previousButton;
  Ref<PagedConceptManager> conceptManager;
  Ref<Text> title;
  Ref<ConceptFeedbackView> conceptFeedbackView;
  Ref<GenericPopup> confirmationPopup;
  float minButtonWidth = 0;

  void NextPressed();
  void ChangePage(int offset);
  void ExitPressed();
  void ReturnToLearningZone();
  int StarsEarned() const { return starsEarned; }

  void Start() override;

  FIELDS(starCollected, starCounter, starIcon, starOverlay, incorrectStar, nextButton, previousButton, conceptManager,
         title, conceptFeedbackView, confirmationPopup, minButtonWidth)
  ACTIONS(NextPressed, ChangePage, ExitPressed)

 private:
  int starsEarned = 0;
  bool isLeaving = false;  // the child is already leaving, so other ways out are ignored
  Tween starAnimation;
  double startTime = 0;  // in game time, which doesn't count while the device is asleep

  Task<void> OpenLesson();
  Task<void> LoadTitle();
  bool HasNextPage() const;
  void RefreshNavigationButtons();
  void ResizeButtons();
  void Finish();
  void StoreResult() const;
  void EarnStar();
  void PrepareStar();
  void OnStarAnimationEnded();
  void ShowIncorrectStar();
};
