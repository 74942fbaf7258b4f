#include <algorithm>

#include "data/Attempt.h"
#include "data/DatabaseManager.h"
#include "engine/tasks/Waits.h"
#include "engine/values/JsonRecords.h"

namespace {

// A country with fewer concepts than this gets more from country 1.
constexpr size_t minConcepts = 12;

// Which types of concept a query returns, in SQL. Type 1 is Constants::Standard, and type 4 is AssignmentOnly.
constexpr const char* anyType = "";
constexpr const char* standardType = "AND c.type_id = 1";
constexpr const char* standardOrAssignmentOnlyType = "AND c.type_id IN (1, 4)";

// Returns the concepts in the order in which they were stored. A concept that is linked to the country twice also
// appears twice.
std::vector<Concept> ConceptsOfCountry(Database& database, int32_t country, const std::string& columns,
                                       const std::string& typeCondition) {
  return database.Query<Concept>("SELECT " + columns +
                                     " FROM Concept AS c JOIN ConceptToCountry AS ct ON ct.concept_id = c.id "
                                     "WHERE ct.country_id = ? " +
                                     typeCondition + " ORDER BY c.rowid, ct.rowid",
                                 country);
}

// Adds concepts for ages that are still missing. Compares ages instead of IDs, because a country's own concepts have
// different IDs.
void AddConceptsOfMissingAges(std::vector<Concept>& concepts, const std::vector<Concept>& candidates) {
  for (const Concept& candidate : candidates) {
    const bool hasAge = std::ranges::count(concepts, candidate.kelvra_age, &Concept::kelvra_age) > 0;
    if (!hasAge) concepts.push_back(candidate);
  }
}

// Returns the concepts of the first country. If there are only a few, fills in missing ages from the default country,
// which is the last one.
std::vector<Concept> ConceptsWithFallback(Database& database, const std::vector<int32_t>& countries,
                                          const std::string& columns, const std::string& typeCondition) {
  auto concepts = ConceptsOfCountry(database, countries.front(), columns, typeCondition);
  const bool needsMore = concepts.size() < minConcepts && countries.size() > 1;
  if (needsMore) {
    AddConceptsOfMissingAges(concepts, ConceptsOfCountry(database, countries.back(), columns, typeCondition));
  }
  return concepts;
}

// Returns nullopt if one of the names isn't a column.
std::optional<std::string> SelectedColumns(const std::vector<std::string>& columns) {
  std::string selected = "c.id, c.kelvra_age";
  for (const std::string& column : columns) {
    bool isKnown = false;
    VisitColumns<Concept>([&](const char* name, auto) { isKnown |= column == name; });
    if (!isKnown) {
      Log::Info("Invalid column supplied to GetAllConceptsWithColumns");
      return std::nullopt;
    }
    selected += ", c." + column;
  }
  return selected;
}

struct ConceptCodeRow {
  int32_t concept_id = 0, id = 0;
  std::string code;
  RECORD(concept_id, id, code)
};

// Returns, for each concept, its first code that is valid in the country.
std::map<int32_t, ARE> CodesOfCountry(Database& database, int32_t country) {
  const auto rows = database.Query<ConceptCodeRow>(
      "SELECT link.concept_id, a.id, a.code FROM AREToConcept AS link JOIN ARE AS a ON a.id = link.are_id "
      "WHERE a.id IN (SELECT are_id FROM AREToCountry WHERE country_id = ?) ORDER BY link.rowid",
      country);
  std::map<int32_t, ARE> codes;
  for (const ConceptCodeRow& row : rows) codes.emplace(row.concept_id, ARE{.id = row.id, .code = row.code});
  return codes;
}

}  // namespace

Task<int32_t> QuestionDAO::GetConceptCount() {
  co_return Attempt("GetConceptCount", 0,
                    [&] { return Open(database).QueryFirst<int32_t>("SELECT COUNT(*) FROM Concept").value(); });
}

Task<std::vector<Concept>> QuestionDAO::GetAllConceptData(int32_t countryId) {
  co_return Attempt("GetAllConceptData", std::vector<Concept>(), [&] {
    Database& content = Open(database);
    return ConceptsWithFallback(content, CountryIdsToQuery(countryId), "c.*", anyType);
  });
}

Task<std::vector<Concept>> QuestionDAO::GetAllConceptIdsAndKelvraAgesWithColumns(std::vector<std::string> columns,
                                                                                 int32_t countryId,
                                                                                 bool shouldReattempt,
                                                                                 bool includeAssignmentOnly) {
  const auto selected = SelectedColumns(columns);
  if (!selected) co_return {};
  const char* typeCondition = includeAssignmentOnly ? standardOrAssignmentOnlyType : standardType;
  co_return Attempt("GetAllConceptIdsAndKelvraAgesWithColumns", std::vector<Concept>(), [&] {
    Database& content = Open(database);
    std::vector<int32_t> countries = CountryIdsToQuery(countryId);
    if (!shouldReattempt) countries.resize(1);  // leaves out the default country
    return ConceptsWithFallback(content, countries, *selected, typeCondition);
  });
}

Task<std::vector<Concept>> QuestionDAO::GetConceptsWithARECodes(std::vector<std::string> columns, int32_t countryId) {
  const auto selected = SelectedColumns(columns);
  if (!selected) co_return {};
  co_return Attempt("GetConceptsWithARECodes", std::vector<Concept>(), [&] {
    std::vector<Concept> concepts;
    for (int32_t country : CountryIdsToQuery(countryId)) {
      const auto codes = CodesOfCountry(Open(database), country);
      for (Concept& candidate : ConceptsOfCountry(*database, country, *selected, anyType)) {
        const auto code = codes.find(candidate.id);
        if (code == codes.end()) continue;
        const bool isInList = std::ranges::count(concepts, candidate.id, &Concept::id) > 0;
        if (isInList) continue;
        candidate.ares = {code->second};
        concepts.push_back(std::move(candidate));
      }
      if (concepts.size() >= minConcepts) break;
    }
    return concepts;
  });
}

Task<std::optional<Concept>> QuestionDAO::GetConceptFromId(int32_t conceptId) {
  co_return Attempt("GetConceptFromId", std::optional<Concept>(),
                    [&] { return Open(database).Find<Concept>(conceptId); });
}

Task<std::optional<std::vector<Concept>>> QuestionDAO::GetConceptsFromIds(std::vector<int32_t> conceptIds) {
  if (conceptIds.empty()) co_return std::vector<Concept>();
  co_return Attempt("GetConceptsFromIds", std::optional<std::vector<Concept>>(), [&] {
    return std::optional(Open(database).Rows<Concept>("WHERE id IN (SELECT value FROM json_each(?)) ORDER BY rowid",
                                                      ToJson(conceptIds).Write()));
  });
}

Task<int32_t> QuestionDAO::GetConceptNumberFromConceptId(int32_t conceptId) {
  auto found = co_await GetConceptFromId(conceptId);
  co_return found ? found->concept_number.value_or(0) : 0;
}

Task<std::optional<KelvraAgeRange>> QuestionDAO::GetMaximumAndMinimumKelvraAges(int32_t countryId) {
  if (cachedMinAndMaxKelvraAges) co_return cachedMinAndMaxKelvraAges;
  auto isOpenOrHasFailed = [this] {
    const Ref<DatabaseManager>& manager = DatabaseManager::Instance;
    const bool hasFailed = manager && manager->startupProblem == DatabaseManager::StartupProblem::CannotStore;
    return database || hasFailed;
  };
  co_await Until(isOpenOrHasFailed);

  const auto range = Attempt("GetMaximumAndMinimumKelvraAges", std::optional<KelvraAgeRange>(), [&] {
    std::optional<KelvraAgeRange> ages;
    for (int32_t country : CountryIdsToQuery(countryId)) {
      ages = Open(database).QueryFirst<KelvraAgeRange>(
          "SELECT MIN(c.kelvra_age) AS min, MAX(c.kelvra_age) AS max "
          "FROM Concept AS c JOIN ConceptToCountry AS ct ON ct.concept_id = c.id "
          "WHERE ct.country_id = ? " +
              std::string(standardType) + " HAVING COUNT(c.kelvra_age) > 0",
          country);
      if (ages) break;
    }
    return ages;
  });
  if (range) cachedMinAndMaxKelvraAges = range;
  co_return range;
}

Task<int32_t> QuestionDAO::GetNearestConceptIdFromKelvraAge(Decimal kelvraAge, int32_t countryId) {
  co_return Attempt("GetNearestConceptIdFromKelvraAge", 0, [&] {
    for (int32_t country : CountryIdsToQuery(countryId)) {
      auto nearest = Open(database).QueryFirst<int32_t>(
          "SELECT c.id FROM Concept AS c JOIN ConceptToCountry AS ct ON ct.concept_id = c.id "
          "WHERE ct.country_id = ? " +
              std::string(standardType) +
              " AND c.kelvra_age IS NOT NULL ORDER BY abs(c.kelvra_age - ?), c.rowid LIMIT 1",
          country, kelvraAge);
      if (nearest) return *nearest;
    }
    return 0;
  });
}

// Ignores custom concepts. They arrive with assignments, so their dates don't say how new the other content is.
Task<std::optional<Concept>> QuestionDAO::GetRecentlyUpdatedConcept() {
  co_return Attempt("GetRecentlyUpdatedConcept", std::optional<Concept>(), [&] {
    return Open(database).FirstRow<Concept>("WHERE type_id <> ? ORDER BY updated_at DESC, rowid DESC",
                                            Constants::Custom);
  });
}

Task<std::optional<ARE>> QuestionDAO::GetRecentlyUpdatedARE() {
  co_return Attempt("GetRecentlyUpdatedARE", std::optional<ARE>(),
                    [&] { return Open(database).FirstRow<ARE>("ORDER BY updated_at DESC, rowid DESC"); });
}
