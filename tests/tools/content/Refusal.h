#pragma once

#include <functional>
#include <string>

#include "tools/content/LineReader.h"

// Returns the content builder's error message for this work, or "accepted".
inline std::string RefusalOf(const std::function<void()>& work) {
  try {
    work();
  } catch (const ContentError& problem) {
    return problem.what();
  }
  return "accepted";
}
