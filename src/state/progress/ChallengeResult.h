// Reads the result of a 60-second challenge from the lists with which every exercise is recorded.
#pragma once

#include <algorithm>
#include <vector>

#include "data/records/Question.h"
#include "data/records/QuestionResponse.h"

// A challenge doesn't pass on its single questions. Instead, both lists have an entry for each of the twelve times
// tables, whose question number is the number of answers.
struct ChallengeResult {
  static constexpr int seconds = 60;
  static constexpr int answersPerStar = 5;  // right ones
  struct Answers {
    int answered = 0, correct = 0;
  };
  std::vector<Answers> tables;    // from 1 to 12
  int answered = 0, correct = 0;  // questions in the whole challenge

  ChallengeResult(const std::vector<QuestionResponse>& responses, const std::vector<Question>& correctAnswers) {
    for (size_t i = 0; i < std::min(responses.size(), correctAnswers.size()); ++i) {
      const int answeredInTable = responses[i].question ? responses[i].question->question_number : 0;
      const int correctInTable = correctAnswers[i].question_number;
      tables.push_back({answeredInTable, correctInTable});
      answered += answeredInTable;
      correct += correctInTable;
    }
    // Each question counts for two tables, such as 3 x 4 for the tables of 3 and 4.
    answered /= 2;
    correct /= 2;
  }
};
