// The NAME of ./test --FOLDER NAME, for a program whose tests look at it themselves.
#pragma once

#include <string>

namespace Release {

inline std::string chosenName;
inline bool testsTakeTheName = false;  // else it chooses among the tests

}  // namespace Release
