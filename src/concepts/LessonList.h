// The content builder lists every lesson that it has made, for those who play one by its name.
#pragma once

#include <string>

#include "engine/values/Members.h"

struct ListedLesson {
  std::string name;  // of a sample; else the id
  int id = 0;
  int product = 0;
  std::string form;  // "scrolling" or "paged"
  RECORD(name, id, product, form)

  bool IsSample() const { return name != std::to_string(id); }

  // The text that holds all of them, as a JSON list.
  static constexpr const char* listKey = "LessonList";
};
