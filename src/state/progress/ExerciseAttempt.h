// A finished exercise, as reported to the backend. Members are named as in the messages and the backlog file.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/values/Members.h"

struct ExerciseAttempt {
  struct QuestionAttempt {
    struct Attempt {
      int32_t time_taken = 0;  // seconds
      bool correct = false;
      std::optional<std::string> incorrect_info;
      RECORD(time_taken, correct, incorrect_info)
    };
    std::vector<Attempt> attempts;
    std::vector<int32_t> manipulatives;   // tools: 1 drawing pad, 2 multiplication square
    std::optional<float> question_score;  // in the placement only
    int64_t question_id = 0;
    bool skipped = false;
    RECORD(attempts, manipulatives, question_score, question_id, skipped)
  };

  std::vector<QuestionAttempt> question_attempts;
  std::optional<std::string> assessment_uuid;
  std::optional<int32_t> iteration;
  int32_t exercise_attempt = 0;  // 1 for the first run
  int32_t exercise_type_id = 0;
  std::optional<int32_t> added_extra_id;
  std::string attempt_date;  // "yyyy-MM-dd HH:mm:ss", local
  std::optional<std::string> previous_attempt_date;
  int32_t concept_time_taken = 0;
  std::optional<int32_t> concept_stars, concept_total_interactions, concept_correct_first_attempts;
  std::optional<std::string> concept_type;  // "Paged" or "Scrolling"
  std::optional<int32_t> user_id;
  RECORD(question_attempts, assessment_uuid, iteration, exercise_attempt, exercise_type_id, added_extra_id,
         attempt_date, previous_attempt_date, concept_time_taken, concept_stars, concept_total_interactions,
         concept_correct_first_attempts, concept_type, user_id)
};

// The backlog file.
struct ExerciseAttemptList {
  std::vector<ExerciseAttempt> data;
  RECORD(data)
};
