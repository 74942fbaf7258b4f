// What a child is told who signs in without the internet: the day on which this device last saw work.
#pragma once

#include "data/records/Student.h"
#include "ui/dialogs/ChoiceModal.h"

// Offers to go on, for a minute, unless this device has no work of the child at all.
void ShowOfflineLogin(ChoiceModal& modal, const Student& student, Callback<> proceed);

// Otherwise the backend tells it: on the device, only the child's document knows its class.
Student WithStoredClass(Student student);
