// What this device knows of the pupil who has signed in last: the next start goes by it.
#pragma once

#include "data/records/Student.h"

namespace RememberedPupil {

// Each way in which a pupil signs in ends here. Other accounts keep no name: their pupils don't type one.
void Store(const Student& pupil, bool usedOtherAccount = false);

// Another child signs in. Its birth date and its parent's name are others than those that were typed here.
void ForgetAnswers();

}  // namespace RememberedPupil
