#include "games/shared/StopPopup.h"

#include "localisation/Terms.h"

void Games::ShowStopPopup(ChoiceModal& modal, const std::string& title, const std::string& message, bool collectsStars,
                          Callback<> stop, Callback<> keepPlaying) {
  using Icon = CTAButton::ButtonIcon;
  using Colour = CTAButton::ColourTheme;
  // The expected button is blue, because children who can't read press the blue one.
  const Colour stopColour = collectsStars ? Colour::Blue : Colour::White;
  const Colour playColour = collectsStars ? Colour::White : Colour::Blue;
  modal.ShowPopup({.title = title,
                   .message = message,
                   .primaryLabel = collectsStars ? Terms::buttonCollectMyStars() : Terms::buttonQuit(),
                   .secondaryLabel = Terms::buttonKeepPlaying(),
                   .primaryRightIcon = collectsStars ? Icon::StarIcon : Icon::None,
                   .secondaryRightIcon = Icon::ArrowRight,
                   .primaryColour = stopColour,
                   .secondaryColour = playColour,
                   .primaryButtonOnClick = stop,
                   .secondaryButtonOnClick = keepPlaying,
                   .closeButtonOnClick = keepPlaying,
                   .ignoreBackgroundOnClick = true});
}
