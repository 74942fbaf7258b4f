#include "data/Attempt.h"
#include "data/QuestionDAO.h"
#include "engine/values/JsonRecords.h"

bool QuestionDAO::InsertAssignments(const std::vector<AddedExtra>& assignments) {
  return Attempt("InsertAssignments", false, [&] {
    Transaction transaction(Open(database));
    for (const AddedExtra& assignment : assignments) database->InsertOrReplace(assignment);
    transaction.Commit();
    return true;
  });
}

bool QuestionDAO::DeleteAssignment(int32_t assignmentId) {
  return Attempt("DeleteAssignment", false, [&] {
    Open(database).Delete<AddedExtra>(assignmentId);
    return true;
  });
}

Task<std::vector<AddedExtra>> QuestionDAO::GetAssignments(int32_t userId,
                                                          std::optional<Constants::ConceptTypeId> typeId) {
  auto assignments = Attempt("GetAssignments", std::vector<AddedExtra>(), [&] {
    auto rows = Open(database).Rows<AddedExtra>("WHERE user_id = ? ORDER BY date_to_show, rowid", userId);
    for (AddedExtra& row : rows) row.concept_ = database->Find<Concept>(row.concept_id);
    if (typeId) {
      std::erase_if(rows, [&](const AddedExtra& row) { return !row.concept_ || row.concept_->type_id != *typeId; });
    }
    return rows;
  });

  // Only custom concepts stay in the assignment, along with their first questions.
  constexpr int maxQuestions = 15;
  for (AddedExtra& assignment : assignments) {
    const bool isCustom = assignment.concept_ && assignment.concept_->type_id == Constants::Custom;
    if (isCustom) {
      assignment.concept_->questions =
          co_await GetQuestionsFromConceptId(assignment.concept_id, /*startingNumber=*/1, maxQuestions);
    } else {
      assignment.concept_.reset();
    }
  }
  co_return assignments;
}

std::vector<AddedExtra> QuestionDAO::GetAssignmentsFromIds(const std::vector<int32_t>& assignmentIds) {
  if (assignmentIds.empty()) return {};
  return Attempt("GetAssignmentsFromIds", std::vector<AddedExtra>(), [&] {
    return Open(database).Rows<AddedExtra>("WHERE id IN (SELECT value FROM json_each(?)) ORDER BY rowid",
                                           ToJson(assignmentIds).Write());
  });
}

void QuestionDAO::ClearAssignmentData() { Open(database).DeleteAll<AddedExtra>(); }
