// Reads and writes the content database: questions, concepts, countries, curriculum codes and assignments.
//
//   auto questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(7, 1, 15);
//
// A countryId of -1 means the country of the signed-in child. Lookups that find nothing there try country 1. Errors are
// logged, and return nullopt, 0 or an empty list.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/Constants.h"
#include "data/records/AddedExtra.h"
#include "data/records/Concept.h"
#include "data/records/Country.h"
#include "data/records/Question.h"
#include "engine/audio/Clip.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/objects/Component.h"
#include "engine/storage/Rows.h"
#include "engine/tasks/Task.h"

struct KelvraAgeRange {
  Decimal min, max;
  RECORD(min, max)
};

class QuestionDAO : public Component {
 public:
  static Ref<QuestionDAO> Instance;
  // The app sets this, because the child's live document is in a higher-level folder, which we can't include here.
  static inline std::function<std::optional<std::string>()> countryCodeOfUser = [] { return std::nullopt; };
  std::shared_ptr<Database> database;  // set by DatabaseManager once it is open

  void Awake() override;

  // --- Questions (QuestionQueries.cpp)
  Task<int32_t> GetQuestionsCount();
  Task<std::vector<Question>> GetAllQuestions();
  Task<std::optional<Question>> GetQuestionFromId(int64_t questionId);
  Task<std::vector<Question>> GetQuestionsFromIds(std::vector<int64_t> questionIds);  // in the database's order
  Task<std::optional<Question>> GetRecentlyUpdatedQuestion();
  Task<std::optional<Question>> GetQuestionFromConceptIdAndQuestionNumber(int32_t conceptId, int32_t questionNumber,
                                                                          int32_t countryId = -1);
  Task<std::vector<Question>> GetQuestionsFromConceptIdAndQuestionNumberPairs(
      std::vector<std::pair<int32_t, int32_t>> conceptIdQuestionNumberPairs, int32_t countryId = -1);
  Task<std::vector<std::string>> GetAllQuestionTypes();
  // Returns the first 15 questions of this type, whatever the country.
  Task<std::vector<Question>> GetQuestionsFromQuestionType(std::string questionType, int32_t countryId = -1);
  // Returns the questions in the order of their numbers. If `numOfQuestions` is -1, returns all from `startingNumber`
  // on.
  Task<std::vector<Question>> GetQuestionsFromConceptId(int32_t conceptId, int32_t startingNumber = 1,
                                                        int32_t numOfQuestions = -1);
  Task<int32_t> GetMaximumQuestionNumberFromConceptId(int32_t conceptId);
  Task<std::map<int32_t, int32_t>> GetMaximumQuestionNumbersFromConceptIds(std::vector<int32_t> conceptIds);

  // --- Countries (QuestionDAO.cpp). Unknown countries return 1 or "eng".
  Task<int32_t> GetCountryIdFromCountryCode(std::string countryCode);
  Task<std::string> GetCountryCodeFromCountryId(std::optional<int32_t> countryId);
  Task<int32_t> GetCachedCountryId();  // the signed-in child's
  static std::string GetFilteredCountryCode(const std::string& userCountryCode);
  void ClearCache();  // call this at sign-out, and if the curriculum may have changed

  // --- Concepts (ConceptQueries.cpp)
  Task<int32_t> GetConceptCount();
  Task<std::vector<Concept>> GetAllConceptData(int32_t countryId = -1);
  // Only fills in IDs, ages and the given columns. If there are few concepts, adds some from country 1.
  Task<std::vector<Concept>> GetAllConceptIdsAndKelvraAgesWithColumns(std::vector<std::string> columns = {},
                                                                      int32_t countryId = -1,
                                                                      bool shouldReattempt = true,
                                                                      bool includeAssignmentOnly = false);
  // Also fills in the first curriculum code of each concept, and leaves out concepts without a code.
  Task<std::vector<Concept>> GetConceptsWithARECodes(std::vector<std::string> columns = {}, int32_t countryId = -1);
  Task<std::optional<Concept>> GetConceptFromId(int32_t conceptId);
  Task<std::optional<std::vector<Concept>>> GetConceptsFromIds(std::vector<int32_t> conceptIds);  // nullopt on errors
  Task<int32_t> GetConceptNumberFromConceptId(int32_t conceptId);
  // Returns the lowest and highest age of the standard concepts. Waits until the database is open. The first result is
  // cached until ClearCache is called, and is then also returned for other countries.
  Task<std::optional<KelvraAgeRange>> GetMaximumAndMinimumKelvraAges(int32_t countryId = -1);
  Task<int32_t> GetNearestConceptIdFromKelvraAge(Decimal kelvraAge, int32_t countryId = -1);
  Task<std::optional<Concept>> GetRecentlyUpdatedConcept();
  Task<std::optional<ARE>> GetRecentlyUpdatedARE();

  // --- Assignments (Assignments.cpp)
  bool InsertAssignments(const std::vector<AddedExtra>& assignments);
  bool DeleteAssignment(int32_t assignmentId);
  // Returns the child's assignments in the order of their dates. Sets `concept_` only for custom concepts, with their
  // questions 1 to 15.
  Task<std::vector<AddedExtra>> GetAssignments(int32_t userId, std::optional<Constants::ConceptTypeId> typeId = {});
  std::vector<AddedExtra> GetAssignmentsFromIds(const std::vector<int32_t>& assignmentIds);
  void ClearAssignmentData();

  // --- Content from the backend (ContentUpdates.cpp). Each call either stores everything, or stores nothing and
  // returns false. In the InsertOrUpdate functions, the new links replace all existing links of the same concepts or
  // codes.
  bool InsertOrUpdateQuestionsAndConcepts(const std::vector<Question>& questions, const std::vector<Concept>& concepts,
                                          std::vector<ConceptToCountry> conceptToCountries = {});
  bool InsertOrUpdateAREs(const std::vector<ARE>& ares, const std::vector<AREToConcept>& areToConcepts,
                          const std::vector<AREToCountry>& areToCountries);
  bool InsertQuestionsAndConcepts(const std::vector<Question>& questions, const std::vector<Concept>& concepts,
                                  std::vector<ConceptToCountry> conceptToCountries);
  bool InsertAREs(const std::vector<ARE>& ares, const std::vector<AREToConcept>& areToConcepts,
                  const std::vector<AREToCountry>& areToCountries);
  bool InsertCountries(const std::vector<Country>& countries);
  bool TruncateQuestionsAndConcepts();

  // --- Pictures and clips that are cached until the app exits. If a name is set twice, the first value stays.
  Picture GetSessionTexture(const std::string& name) const;
  void SetSessionTexture(const std::string& name, Picture texture);
  Clip GetSessionAudio(const std::string& name) const;
  void SetSessionAudio(const std::string& name, Clip audio);

 private:
  // Returns the country, followed by the default one in case lookups find nothing.
  std::vector<int32_t> CountryIdsToQuery(int32_t countryId);
  int32_t StudentsCountryId();
  int32_t CountryIdOf(const std::string& countryCode);

  static constexpr int32_t defaultCountryId = 1;
  int32_t cachedCountryId = defaultCountryId;
  std::string cachedCountryCode;
  std::optional<KelvraAgeRange> cachedMinAndMaxKelvraAges;
  std::map<std::string, Picture> sessionTextures;
  std::map<std::string, Clip> sessionAudio;
};
