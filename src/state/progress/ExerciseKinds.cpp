#include "state/progress/WorkRecordManager.h"

namespace WorkRecordManager {

const std::vector<ExerciseKind> exerciseKinds = {
    {"historical", 0, ""},
    {"xADay", 1, "XADay"},
    {"newThisWeek", 2, "NTW"},
    {"addedExtra", 3, "AddedExtras"},
    {"lessonIndex", 4, "LessonIndex"},
    {"revise", 5, "Revise"},
    {"words", 6, "Words"},
    {"trickyQuestions", 7, "TrickyQuestions"},
    {"customAddedExtra", 8, "AddedExtras"},
    {"learn", 9, "Learn"},
    {"challenge", 10, "Challenge"},
    {"addedExtraTest", 11, "AddedExtras"},
    {"customAddedExtraTest", 12, "AddedExtras"},
    {"wordsTest", 13, "Words"},
    {"powerUp", 14, "PowerUp"},
    {"assessment", 15, "Assessment"},
    {"sampleQuestions", 16, "SampleQuestions"},
    {"addedExtraQuestionOnly", 17, "AddedExtras"},
};

const std::map<std::string, int> exerciseIds = [] {
  std::map<std::string, int> ids;
  for (auto& kind : exerciseKinds) ids[kind.key] = kind.id;
  return ids;
}();

const std::map<std::string, std::string> exerciseToWorkRecordMap = [] {
  std::map<std::string, std::string> categories;
  for (auto& kind : exerciseKinds) {
    if (!kind.category.empty()) categories[kind.key] = kind.category;
  }
  return categories;
}();

int GetExerciseId(const std::string& exerciseKey) {
  auto found = exerciseIds.find(exerciseKey);
  return found == exerciseIds.end() ? 0 : found->second;
}

}  // namespace WorkRecordManager
