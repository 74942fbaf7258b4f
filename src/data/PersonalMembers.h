// The members of the child's document that identify the child. On this device, they are stored encrypted.
#pragma once

#include <array>

namespace PersonalMembers {

enum class Kind { Text, Number, Object, List };

struct Member {
  const char* name;
  Kind kind;
};

inline constexpr std::array universal = {Member{"name", Kind::Text},          Member{"lastName", Kind::Text},
                                         Member{"user", Kind::Text},          Member{"dateOfBirth", Kind::Number},
                                         Member{"parentUserIds", Kind::List}, Member{"school", Kind::Object}};
// In the section of each product.
inline constexpr std::array ofProduct = {Member{"className", Kind::Text}, Member{"teachers", Kind::List}};

}  // namespace PersonalMembers
