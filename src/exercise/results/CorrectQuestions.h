// The results screens record which questions the child has answered correctly.
#pragma once

#include <vector>

#include "data/records/QuestionResponse.h"

inline std::vector<Question> QuestionsCorrectAtFirst(const std::vector<QuestionResponse>& responses) {
  std::vector<Question> questions;
  for (const QuestionResponse& response : responses) {
    if (response.IsCorrectOnFirstAttempt() && response.question) questions.push_back(*response.question);
  }
  return questions;
}
