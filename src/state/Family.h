// Families on this device.
#pragma once

#include <optional>
#include <vector>

#include "data/records/Parent.h"
#include "data/records/Student.h"

namespace Family {

// As a parent's sign-in brings it: children who are no longer in the family go, but only when a list came and each
// entry has an id. Nobody is signed in by it. Gives the children as they are saved, with the work of this device.
std::vector<Student> Store(const Parent& parent, std::optional<std::vector<Student>> listed);
// A child with its parent. Brothers and sisters stay.
void StoreChild(const std::optional<Parent>& parent, Student& child);
// The parent whose tiles the next start shows on this device. None while a pupil or nobody is signed in here.
std::optional<Parent> ParentOfDevice();

}  // namespace Family
