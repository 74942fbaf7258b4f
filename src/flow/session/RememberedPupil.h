// Remembers which pupil signed in last on this device, for the next launch.
#pragma once

#include "data/records/Student.h"

namespace RememberedPupil {

// Call this after a pupil has signed in, unless they used an access code, or their family is signed in on this device.
// Set `loggedInWithSso` if they signed in with an account of another provider, such as their school's. Then no username
// is stored, because they don't type one.
void Store(const Student& pupil, bool loggedInWithSso = false);

// Call this when another child signs in. Clears the date of birth and the parent's name that somebody else has typed
// here.
void ClearSignUpAnswers();

}  // namespace RememberedPupil
