// Asks for confirmation before a child leaves a lesson, because they lose any stars from it.
#pragma once

#include "ui/dialogs/GenericPopup.h"

GenericPopup::Content LeaveLessonPrompt(const Callback<>& onLeave, const Callback<>& onStay = {});
