// The kinds of exercise that code refers to by name. ExerciseKinds.h lists all kinds and their properties.
#pragma once

#include "state/progress/ExerciseKinds.h"

namespace ExerciseNames {

inline constexpr ExerciseKind xADay = "xADay";
inline constexpr ExerciseKind newThisWeek = "newThisWeek";
inline constexpr ExerciseKind powerUp = "powerUp";
inline constexpr ExerciseKind trickyQuestions = "trickyQuestions";
inline constexpr ExerciseKind learn = "learn";
inline constexpr ExerciseKind challenge = "challenge";
inline constexpr ExerciseKind revise = "revise";
inline constexpr ExerciseKind words = "words";
inline constexpr ExerciseKind wordsTest = "wordsTest";
inline constexpr ExerciseKind assessment = "assessment";
inline constexpr ExerciseKind addedExtra = "addedExtra";
inline constexpr ExerciseKind addedExtraTest = "addedExtraTest";
inline constexpr ExerciseKind addedExtraQuestionOnly = "addedExtraQuestionOnly";
inline constexpr ExerciseKind customAddedExtra = "customAddedExtra";
inline constexpr ExerciseKind customAddedExtraTest = "customAddedExtraTest";
inline constexpr ExerciseKind sampleQuestions = "sampleQuestions";
inline constexpr ExerciseKind questionTester = "questionTester";
inline constexpr ExerciseKind addAnExtra = "addAnExtra";

}  // namespace ExerciseNames
