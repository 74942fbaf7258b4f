// At the end of a lesson, asks the child how it was, sends the answer and opens the questions.
//
//   <use template="concepts/ConceptFeedbackView" name="conceptFeedbackView"/>      conceptFeedbackView->Show();
#pragma once

#include <vector>

#include "core/content/Dictionaries.h"
#include "engine/ui/View.h"
#include "engine/widgets/TextField.h"
#include "engine/widgets/Toggle.h"
#include "ui/buttons/CTAButton.h"

class ConceptFeedbackView : public Component {
 public:
  Ref<Dictionaries> dictionaries;
  std::vector<Ref<Toggle>> ratingToggles;  // from the saddest to the happiest
  Ref<TextField> feedbackInput;
  Ref<Text> errorMessage, title;
  Ref<CTAButton> primaryButton, secondaryButton;
  Ref<View> buttonView, messageView;
  Ref<SceneObject> skipButton, messageButton;
  Color activeBorderColor, activeIconColor, inactiveBorderColor, inactiveIconColor;
  Vec2 smallToggleIconSize{60, 60}, smallToggleSize{92, 98};
  int characterLimit = 200;

  // `hints` is the number of hints that the child opened in the lesson.
  void Show(int hints = 0);
  void TogglePressed();
  void ShowMessageView();
  void ValidateFeedback();
  void GoToQuestions();

  void Start() override;

  FIELDS(dictionaries, ratingToggles, feedbackInput, errorMessage, title, primaryButton, secondaryButton, buttonView,
         messageView, skipButton, messageButton, activeBorderColor, activeIconColor, inactiveBorderColor,
         inactiveIconColor)
  ACTIONS(TogglePressed, ShowMessageView, ValidateFeedback, GoToQuestions)

 private:
  int selectedRating = 0;  // 1 is the saddest, 0 means none is selected yet
  int hintsUsed = 0;
  bool isLeaving = false;

  bool IsRatingSelected() const { return selectedRating > 0; }
  bool HasBadWord() const;
  void UpdateToggleLook(const Toggle& toggle) const;
  void ShowButtons();
  void Send() const;
};
