#include "data/Attempt.h"
#include "data/QuestionDAO.h"

namespace {

// Runs `work` in one transaction. If it fails, nothing changes, and the reason is logged.
bool RunInTransaction(const char* operation, const std::shared_ptr<Database>& database, auto work) {
  return Attempt(operation, false, [&] {
    Transaction transaction(Open(database));
    work(*database);
    transaction.Commit();
    return true;
  });
}

template <class Row>
void InsertOrReplaceAll(Database& database, const std::vector<Row>& rows) {
  for (const Row& row : rows) database.InsertOrReplace(row);
}

// Replaces all existing links of the curriculum codes in `links`. If a new link has the same ID as another code's link,
// it replaces that one, too.
template <class Link>
void ReplaceCodeLinks(Database& database, const std::vector<Link>& links) {
  const std::string table = Link::tableName;
  for (const Link& link : links) database.Execute("DELETE FROM " + table + " WHERE are_id = ?", link.are_id);
  for (Link link : links) {
    const bool cameWithoutId = link.id == 0;
    if (cameWithoutId) link.id = *database.QueryFirst<int32_t>("SELECT COALESCE(MAX(id), 0) + 1 FROM " + table);
    database.InsertOrReplace(link);
  }
}

}  // namespace

bool QuestionDAO::InsertOrUpdateQuestionsAndConcepts(const std::vector<Question>& questions,
                                                     const std::vector<Concept>& concepts,
                                                     std::vector<ConceptToCountry> conceptToCountries) {
  return RunInTransaction("InsertOrUpdateQuestionsAndConcepts", database, [&](Database& content) {
    for (const Concept& updated : concepts) {
      // A custom word list arrives complete, so delete its old words first.
      const bool isWordList = updated.type_id == Constants::Custom && !updated.questions.empty();
      if (isWordList) content.Execute("DELETE FROM Question WHERE concept_id = ?", updated.id);
    }
    InsertOrReplaceAll(content, questions);
    InsertOrReplaceAll(content, concepts);

    for (const ConceptToCountry& link : conceptToCountries) {
      content.Execute("DELETE FROM ConceptToCountry WHERE concept_id = ?", link.concept_id);
    }
    content.InsertAll(conceptToCountries);
  });
}

bool QuestionDAO::InsertOrUpdateAREs(const std::vector<ARE>& ares, const std::vector<AREToConcept>& areToConcepts,
                                     const std::vector<AREToCountry>& areToCountries) {
  return RunInTransaction("InsertOrUpdateAREs", database, [&](Database& content) {
    InsertOrReplaceAll(content, ares);
    ReplaceCodeLinks(content, areToConcepts);
    ReplaceCodeLinks(content, areToCountries);
  });
}

bool QuestionDAO::InsertQuestionsAndConcepts(const std::vector<Question>& questions,
                                             const std::vector<Concept>& concepts,
                                             std::vector<ConceptToCountry> conceptToCountries) {
  return RunInTransaction("InsertQuestionsAndConcepts", database, [&](Database& content) {
    content.InsertAll(concepts);
    content.InsertAll(conceptToCountries);
    content.InsertAll(questions);
  });
}

bool QuestionDAO::InsertAREs(const std::vector<ARE>& ares, const std::vector<AREToConcept>& areToConcepts,
                             const std::vector<AREToCountry>& areToCountries) {
  return RunInTransaction("InsertAREs", database, [&](Database& content) {
    content.InsertAll(ares);
    content.InsertAll(areToConcepts);
    content.InsertAll(areToCountries);
  });
}

bool QuestionDAO::InsertCountries(const std::vector<Country>& countries) {
  return RunInTransaction("InsertCountries", database,
                          [&](Database& content) { InsertOrReplaceAll(content, countries); });
}

// Only keeps the curriculum codes. Assignments and countries go, too.
bool QuestionDAO::TruncateQuestionsAndConcepts() {
  return RunInTransaction("TruncateQuestionsAndConcepts", database, [](Database& content) {
    content.DeleteAll<Question>();
    content.DeleteAll<Concept>();
    content.DeleteAll<ConceptToCountry>();
    content.DeleteAll<AddedExtra>();
    content.DeleteAll<Country>();
  });
}
