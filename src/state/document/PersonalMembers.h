// The members of the child's document that identify the child. When you add one, add it in EncryptionManager.cpp, too.
#pragma once

#include <array>

namespace PersonalMembers {

inline constexpr std::array universal = {"name", "lastName", "user", "dateOfBirth", "parentUserIds", "school"};
inline constexpr std::array ofProduct = {"className", "teachers"};  // in the section of each product

}  // namespace PersonalMembers
