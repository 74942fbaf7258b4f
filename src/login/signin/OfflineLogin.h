// The dialog for signing in offline. Tells the child when they last did any work on this device.
#pragma once

#include "data/records/Student.h"
#include "ui/dialogs/ChoiceModal.h"

// Lets the child continue offline, unless this device has none of their work or can't read their username. The offer
// expires after a minute.
void ConfirmOfflineLogin(ChoiceModal& modal, const Student& student, Callback<> proceed);

// Adds the class ID from the child's document. Online, the backend sends it.
Student WithStoredClassId(Student student);
