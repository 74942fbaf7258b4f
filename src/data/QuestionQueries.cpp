#include <algorithm>
#include <limits>

#include "core/Util.h"
#include "data/Attempt.h"
#include "data/QuestionDAO.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/culture/Culture.h"

std::string Question::StyleCode() const { return Util::StyleCodeOf(question_type); }

// Lists are passed to queries as a single JSON string.

Task<int32_t> QuestionDAO::GetQuestionsCount() {
  co_return Attempt("GetQuestionsCount", 0,
                    [&] { return Open(database).QueryFirst<int32_t>("SELECT COUNT(*) FROM Question").value(); });
}

Task<std::vector<Question>> QuestionDAO::GetAllQuestions() {
  co_return Attempt("GetAllQuestions", std::vector<Question>(),
                    [&] { return Open(database).Rows<Question>("ORDER BY rowid"); });
}

Task<std::optional<Question>> QuestionDAO::GetQuestionFromId(int64_t questionId) {
  co_return Attempt("GetQuestionFromId", std::optional<Question>(),
                    [&] { return Open(database).Find<Question>(questionId); });
}

Task<std::vector<Question>> QuestionDAO::GetQuestionsFromIds(std::vector<int64_t> questionIds) {
  if (questionIds.empty()) co_return {};
  co_return Attempt("GetQuestionsFromIds", std::vector<Question>(), [&] {
    return Open(database).Rows<Question>("WHERE id IN (SELECT value FROM json_each(?)) ORDER BY rowid",
                                         ToJson(questionIds).Write());
  });
}

Task<std::optional<Question>> QuestionDAO::GetRecentlyUpdatedQuestion() {
  co_return Attempt("GetRecentlyUpdatedQuestion", std::optional<Question>(),
                    [&] { return Open(database).FirstRow<Question>("ORDER BY updated_at DESC, rowid DESC"); });
}

Task<std::optional<Question>> QuestionDAO::GetQuestionFromConceptIdAndQuestionNumber(int32_t conceptId,
                                                                                     int32_t questionNumber,
                                                                                     int32_t countryId) {
  co_return Attempt("GetQuestionFromConceptIdAndQuestionNumber", std::optional<Question>(), [&] {
    std::optional<Question> question;
    for (int32_t country : CountryIdsToQuery(countryId)) {
      question = Open(database).QueryFirst<Question>(
          "SELECT q.* FROM ConceptToCountry AS ct JOIN Question AS q ON q.concept_id = ct.concept_id "
          "WHERE q.concept_id = ? AND ct.country_id = ? AND q.question_number = ?",
          conceptId, country, questionNumber);
      if (question) break;
    }
    return question;
  });
}

Task<std::vector<Question>> QuestionDAO::GetQuestionsFromConceptIdAndQuestionNumberPairs(
    std::vector<std::pair<int32_t, int32_t>> conceptIdQuestionNumberPairs, int32_t countryId) {
  if (conceptIdQuestionNumberPairs.empty()) co_return {};
  Json conceptIds = Json::List();
  Json pairs = Json::List();  // such as "1001.7"
  for (auto [conceptId, questionNumber] : conceptIdQuestionNumberPairs) {
    conceptIds.Add(conceptId);
    pairs.Add(std::to_string(conceptId) + "." + std::to_string(questionNumber));
  }
  co_return Attempt("GetQuestionsFromConceptIdAndQuestionNumberPairs", std::vector<Question>(), [&] {
    std::vector<Question> questions;
    for (int32_t country : CountryIdsToQuery(countryId)) {
      // The first condition saves reading all the questions of other concepts, because the pairs have no index.
      questions = Open(database).Query<Question>(
          "SELECT q.* FROM ConceptToCountry AS ct JOIN Question AS q ON q.concept_id = ct.concept_id "
          "WHERE ct.concept_id IN (SELECT value FROM json_each(?)) AND ct.country_id = ? "
          "AND q.concept_id || '.' || q.question_number IN (SELECT value FROM json_each(?)) ORDER BY q.rowid",
          conceptIds.Write(), country, pairs.Write());
      if (!questions.empty()) break;  // even if some of the questions only exist in the default country
    }
    return questions;
  });
}

Task<std::vector<std::string>> QuestionDAO::GetAllQuestionTypes() {
  co_return Attempt("GetAllQuestionTypes", std::vector<std::string>(), [&] {
    auto types = Open(database).Query<std::string>("SELECT DISTINCT question_type FROM Question");
    std::ranges::sort(types, [](auto& a, auto& b) { return Culture::Invariant().Compare(a, b) < 0; });
    return types;
  });
}

Task<std::vector<Question>> QuestionDAO::GetQuestionsFromQuestionType(std::string questionType, int32_t) {
  co_return Attempt("GetQuestionsFromQuestionType", std::vector<Question>(), [&] {
    return Open(database).Rows<Question>("WHERE question_type = ? ORDER BY rowid LIMIT 15", questionType);
  });
}

Task<std::vector<Question>> QuestionDAO::GetQuestionsFromConceptId(int32_t conceptId, int32_t startingNumber,
                                                                   int32_t numOfQuestions) {
  const bool wantsAll = numOfQuestions == -1;
  const int64_t endNumber = wantsAll ? std::numeric_limits<int64_t>::max() : int64_t{startingNumber} + numOfQuestions;
  co_return Attempt("GetQuestionsFromConceptId", std::vector<Question>(), [&] {
    return Open(database).Rows<Question>(
        "WHERE concept_id = ? AND question_number >= ? AND question_number < ? ORDER BY question_number", conceptId,
        startingNumber, endNumber);
  });
}

Task<int32_t> QuestionDAO::GetMaximumQuestionNumberFromConceptId(int32_t conceptId) {
  co_return Attempt("GetMaximumQuestionNumberFromConceptId", 0, [&] {
    return Open(database)
        .QueryFirst<int32_t>("SELECT MAX(question_number) FROM Question WHERE concept_id = ?", conceptId)
        .value_or(0);
  });
}

Task<std::map<int32_t, int32_t>> QuestionDAO::GetMaximumQuestionNumbersFromConceptIds(std::vector<int32_t> conceptIds) {
  if (conceptIds.empty()) co_return {};
  co_return Attempt("GetMaximumQuestionNumbersFromConceptIds", std::map<int32_t, int32_t>(), [&] {
    const auto lastQuestions = Open(database).Query<Question>(
        "SELECT concept_id, MAX(question_number) AS question_number FROM Question "
        "WHERE concept_id IN (SELECT value FROM json_each(?)) GROUP BY concept_id",
        ToJson(conceptIds).Write());
    std::map<int32_t, int32_t> numbers;
    for (const Question& last : lastQuestions) numbers[last.concept_id] = last.question_number;
    return numbers;
  });
}
