#include "concepts/LessonList.h"

#include "engine/assets/Catalogue.h"
#include "engine/values/JsonRecords.h"

std::vector<ListedLesson> ReadLessonList() {
  return FromJson<std::vector<ListedLesson>>(Json::Parse(Assets::LoadText(ListedLesson::listKey).text));
}
