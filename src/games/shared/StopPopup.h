#pragma once

#include <string>

#include "ui/dialogs/ChoiceModal.h"

namespace Games {

// Asks whether to stop or to keep playing. If `collectsStars` is true, the child stops by collecting their stars.
void ShowStopPopup(ChoiceModal& modal, const std::string& title, const std::string& message, bool collectsStars,
                   Callback<> stop, Callback<> keepPlaying);

}  // namespace Games
