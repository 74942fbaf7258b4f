#include "concepts/LeavingLesson.h"

#include "localisation/Terms.h"

GenericPopup::Content LeavingLesson(const Callback<>& leave, const Callback<>& stay) {
  return {.title = Terms::messageConfirmation(),
          .message = Terms::messageWarningStarsWillNotBeSaved(),
          .primaryButtonText = Terms::buttonExit(),
          .secondaryButtonText = Terms::buttonContinue(),
          // Who can't read presses the blue one.
          .primaryButtonColour = GenericButton::ButtonColour::White,
          .secondaryButtonColour = GenericButton::ButtonColour::Blue,
          .primaryTextColour = GenericButton::TextColour::Grey,
          .secondaryTextColour = GenericButton::TextColour::White,
          .primaryButtonOnClick = leave,
          .secondaryButtonOnClick = stay,
          .closeButtonOnClick = stay};
}
