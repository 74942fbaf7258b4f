// The kinds of exercise, as SceneParameters::exercise, the work records and the nodes of the path name them.
#pragma once

namespace ExerciseNames {

inline constexpr char xADay[] = "xADay";
inline constexpr char newThisWeek[] = "newThisWeek";
inline constexpr char powerUp[] = "powerUp";
inline constexpr char trickyQuestions[] = "trickyQuestions";
inline constexpr char learn[] = "learn";
inline constexpr char challenge[] = "challenge";
inline constexpr char revise[] = "revise";
inline constexpr char words[] = "words";
inline constexpr char wordsTest[] = "wordsTest";
inline constexpr char assessment[] = "assessment";
inline constexpr char addedExtra[] = "addedExtra";
inline constexpr char addedExtraTest[] = "addedExtraTest";
inline constexpr char addedExtraQuestionOnly[] = "addedExtraQuestionOnly";
inline constexpr char customAddedExtra[] = "customAddedExtra";
inline constexpr char customAddedExtraTest[] = "customAddedExtraTest";
inline constexpr char sampleQuestions[] = "sampleQuestions";
inline constexpr char questionTester[] = "questionTester";
inline constexpr char addAnExtra[] = "addAnExtra";

}  // namespace ExerciseNames
