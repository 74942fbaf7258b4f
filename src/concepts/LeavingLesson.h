// What a child is asked who leaves a lesson in which it has earned stars.
#pragma once

#include "ui/dialogs/GenericPopup.h"

GenericPopup::Content LeavingLesson(const Callback<>& leave, const Callback<>& stay = {});
