// The kinds of exercise, and the properties of each.
//
//   if (SceneParameters::exercise == ExerciseNames::learn || SceneParameters::exercise.IsAssignment()) …
//
// In code, you can also write just the name of a kind, such as "learn"; a misspelt one doesn't compile. For strings
// from elsewhere, use ExerciseKind::Called.
#pragma once

#include <string>
#include <string_view>

struct ExerciseInfo {
  std::string_view name;      // as used in layouts, documents and messages
  int id;                     // in work records and uploads; -1 if it's never recorded
  std::string_view category;  // the daily totals that it counts towards; may be empty
  bool isTest = false;
  bool isCustom = false;  // written by an adult, such as a word list
};

inline constexpr ExerciseInfo exerciseTable[] = {
    {"", -1, ""},  // no exercise
    {"historical", 0, ""},
    {"xADay", 1, "XADay"},
    {"newThisWeek", 2, "NTW"},
    {"addedExtra", 3, "AddedExtras"},
    {"lessonIndex", 4, "LessonIndex"},
    {"revise", 5, "Revise"},
    {"words", 6, "Words"},
    {"trickyQuestions", 7, "TrickyQuestions"},
    {"customAddedExtra", 8, "AddedExtras", false, true},
    {"learn", 9, "Learn"},
    {"challenge", 10, "Challenge"},
    {"addedExtraTest", 11, "AddedExtras", true},
    {"customAddedExtraTest", 12, "AddedExtras", true, true},
    {"wordsTest", 13, "Words", true},
    {"powerUp", 14, "PowerUp"},
    {"assessment", 15, "Assessment"},
    {"sampleQuestions", 16, "SampleQuestions"},
    {"addedExtraQuestionOnly", 17, "AddedExtras"},
    {"questionTester", -1, ""},
    {"addAnExtra", -1, ""},  // not an exercise, but the button for adding an assignment
};

class ExerciseKind {
 public:
  constexpr ExerciseKind() = default;  // no exercise
  consteval ExerciseKind(const char* name) : row(FindRow(name)) {
    if (row == 0 && *name != '\0') throw "There is no such kind of exercise.";
  }
  // Returns "no exercise" if there's no kind of this name.
  static constexpr ExerciseKind Called(std::string_view name) { return ExerciseKind(FindRow(name)); }
  static ExerciseKind WithId(int id);

  constexpr explicit operator bool() const { return row != 0; }
  friend constexpr auto operator<=>(ExerciseKind, ExerciseKind) = default;

  std::string Name() const { return std::string(Info().name); }
  std::string Category() const { return std::string(Info().category); }
  int Id() const { return Info().id < 0 ? 0 : Info().id; }

  bool IsAssignment() const { return Info().category == "AddedExtras"; }
  bool IsWords() const { return Info().category == "Words"; }
  bool IsTest() const { return Info().isTest; }
  bool IsCustom() const { return Info().isCustom; }
  // Returns the test that ends this exercise, or the exercise itself if there's no test.
  ExerciseKind Test() const;

 private:
  constexpr explicit ExerciseKind(size_t row) : row(row) {}
  static constexpr size_t FindRow(std::string_view name) {
    for (size_t i = 0; i < std::size(exerciseTable); ++i) {
      if (exerciseTable[i].name == name) return i;
    }
    return 0;
  }
  constexpr const ExerciseInfo& Info() const { return exerciseTable[row]; }

  size_t row = 0;
};

void ParseFieldValue(std::string_view text, ExerciseKind& value);  // in layouts: exercise="xADay"
