// The content builder writes a list of all the lessons it has made, so that they can be opened by name.
#pragma once

#include <string>
#include <vector>

#include "engine/values/Members.h"

struct ListedLesson {
  std::string name;  // a sample's name; for all other lessons, the ID
  int id = 0;
  int product = 0;
  std::string form;  // "scrolling" or "paged"
  RECORD(name, id, product, form)

  bool IsSample() const { return name != std::to_string(id); }

  // The key of the text asset that contains the whole list as JSON.
  static constexpr const char* listKey = "LessonList";
};

std::vector<ListedLesson> ReadLessonList();
