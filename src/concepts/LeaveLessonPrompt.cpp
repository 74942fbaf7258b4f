#include "concepts/LeaveLessonPrompt.h"

#include "localisation/Terms.h"

GenericPopup::Content LeaveLessonPrompt(const Callback<>& onLeave, const Callback<>& onStay) {
  return {.title = Terms::messageConfirmation(),
          .message = Terms::messageWarningStarsWillNotBeSaved(),
          .primaryButtonText = Terms::buttonExit(),
          .secondaryButtonText = Terms::buttonContinue(),
          // Children who can't read yet press the blue button, so that one continues the lesson.
          .primaryButtonColour = GenericButton::ButtonColour::White,
          .secondaryButtonColour = GenericButton::ButtonColour::Blue,
          .primaryTextColour = GenericButton::TextColour::Grey,
          .secondaryTextColour = GenericButton::TextColour::White,
          .primaryButtonOnClick = onLeave,
          .secondaryButtonOnClick = onStay,
          .closeButtonOnClick = onStay};
}
