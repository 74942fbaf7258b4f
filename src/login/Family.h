// Families on this device.
#pragma once

#include <optional>
#include <vector>

#include "data/records/Parent.h"
#include "data/records/Student.h"

namespace Family {

// As a parent's sign-in brings it: children who are no longer in the family go. Nobody is signed in by it.
void Store(const std::optional<Parent>& parent, std::vector<Student> students);
// A child with its parent. Brothers and sisters stay.
void StoreChild(const std::optional<Parent>& parent, Student& child);

}  // namespace Family
