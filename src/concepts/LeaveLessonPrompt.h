// The dialog shown when a child wants to leave a lesson in which they have earned stars.
#pragma once

#include "ui/dialogs/GenericPopup.h"

GenericPopup::Content LeaveLessonPrompt(const Callback<>& onLeave, const Callback<>& onStay = {});
