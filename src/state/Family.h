// Stores families on this device.
#pragma once

#include <optional>
#include <vector>

#include "data/records/Parent.h"
#include "data/records/Student.h"

namespace Family {

// Stores the family from a parent's sign-in reply, but signs nobody in. Deletes children who are no longer in the list,
// unless there's no list, or an entry has no ID. Returns the saved children, including their work on this device.
std::vector<Student> Store(const Parent& parent, std::optional<std::vector<Student>> listInReply);
// Stores a child and their parent. Leaves siblings unchanged.
void StoreChild(const std::optional<Parent>& parent, Student& child);
// Returns the parent who is signed in on this device, or null if there's only a pupil, or nobody. When the app starts,
// it offers this parent's children to choose from.
std::optional<Parent> ParentOfDevice();

}  // namespace Family
