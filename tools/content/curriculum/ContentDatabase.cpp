#include "ContentDatabase.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "core/Constants.h"
#include "engine/storage/Files.h"
#include "engine/storage/Rows.h"
#include "tools/content/questions/ProductNames.h"

namespace {

// A country's ID is its position in this list, starting at 1 with the default country. Children's devices store the
// IDs, so add new countries at the end.
constexpr const char* countryCodes[] = {"eng", "aus", "br",  "can", "chn", "col", "dom", "esp", "eur", "leb", "ni",
                                        "nig", "nz",  "oth", "prt", "roi", "saf", "sco", "sng", "usa", "wal"};

int32_t CountryId(const std::string& code) {
  const auto found = std::ranges::find(countryCodes, code);
  if (found == std::end(countryCodes)) throw std::runtime_error("there is no country \"" + code + "\"");
  return int32_t(found - countryCodes) + 1;
}

std::vector<Country> Countries() {
  std::vector<Country> countries;
  for (const auto& [code, name] : Constants::countryCodeAndName)
    countries.push_back({.id = CountryId(code), .country_code = code, .country = name});
  std::ranges::sort(countries, {}, &Country::id);
  return countries;
}

void AddQuestions(const CurriculumConcept& learned, ContentRows& rows) {
  int32_t number = 0;
  for (const CurriculumQuestion& question : learned.questions) {
    ++number;
    rows.questions.push_back({.id = QuestionId(learned.id, number),
                              .concept_id = learned.id,
                              .question_number = number,
                              .question = question.question,
                              .question_type = question.type,
                              .a = question.a,
                              .b = question.b,
                              .c = question.c,
                              .d = question.d,
                              .show_hide = question.showsStory,
                              .hint = question.hint});
  }
}

// Adds the concept's code in England's curriculum. No other concept has this code, so it can have the concept's ID.
void AddCode(const CurriculumConcept& learned, const std::string& code, ContentRows& rows) {
  const int32_t codeId = learned.id;
  rows.codes.push_back({.id = codeId, .code = code, .title = learned.topic});
  rows.codeConcepts.push_back({.id = codeId, .are_id = codeId, .concept_id = learned.id});
  rows.codeCountries.push_back({.id = codeId, .are_id = codeId, .country_id = CountryId("eng")});
}

// Returns codes by concept ID. "Y3.14" is the 14th concept of year 3. Counts in the order of the IDs, not of the ages,
// so that a concept added between two others doesn't change their codes.
std::map<int, std::string> CodesOf(const std::vector<CurriculumConcept>& concepts) {
  std::map<int, int> years, counts;
  for (const CurriculumConcept& learned : concepts)
    if (!learned.topic.empty()) years[learned.id] = SchoolYear(learned);
  std::map<int, std::string> codes;
  for (auto [id, year] : years) {
    const std::string yearCode = year == 0 ? "R" : fmt::format("Y{}", year);
    const int number = ++counts[year];
    codes[id] = fmt::format("{}.{}", yearCode, number);
  }
  return codes;
}

// The 7 times table is concept 7, and its Brazilian version is 407, so both have the number 7. All other concepts have
// four digits: 1067 is number 67.
int32_t ConceptNumber(int conceptId) { return conceptId % (conceptId < 1000 ? 100 : 1000); }

void AddConcept(const CurriculumConcept& learned, ContentRows& rows) {
  rows.concepts.push_back({.id = learned.id,
                           .concept_number = ConceptNumber(learned.id),
                           .kelvra_age = Decimal::Parse(learned.age),
                           .title = learned.title,
                           .type_id = Constants::Standard,
                           .description = learned.about});
  for (const std::string& country : learned.countries) {
    rows.conceptCountries.push_back({.country_id = CountryId(country), .concept_id = learned.id});
  }
}

}  // namespace

int SchoolYear(const CurriculumConcept& learned) { return std::stoi(learned.age) - 4; }

int64_t QuestionId(int conceptId, int number) { return conceptId * int64_t{1000} + number; }

std::string ContentDatabaseName(CurriculumProduct product) { return "questions" + DocumentSuffix(product) + ".db"; }

// The app asks the backend for everything that has changed after the newest of these times. With a later time, it could
// miss updates.
static void SetUpdateTime(auto& rows) {
  for (auto& row : rows) row.updated_at = "2025-11-20 10:00:00";
}

ContentRows MakeContentRows(const std::vector<CurriculumConcept>& concepts) {
  ContentRows rows;
  rows.countries = Countries();
  std::map<int, std::string> codes = CodesOf(concepts);
  for (const CurriculumConcept& learned : concepts) {
    AddConcept(learned, rows);
    if (codes.contains(learned.id)) AddCode(learned, codes[learned.id], rows);
    AddQuestions(learned, rows);
  }
  SetUpdateTime(rows.questions);
  SetUpdateTime(rows.concepts);
  SetUpdateTime(rows.conceptCountries);
  SetUpdateTime(rows.countries);
  SetUpdateTime(rows.codes);
  SetUpdateTime(rows.codeConcepts);
  SetUpdateTime(rows.codeCountries);
  return rows;
}

void WriteContentDatabase(const std::filesystem::path& file, const ContentRows& rows) {
  const std::filesystem::path newFile = file.string() + ".new";
  const auto deleted = Files::Delete(newFile);  // it may be left from an interrupted run
  if (!deleted) throw std::runtime_error(deleted.error());
  {
    Database database(newFile);
    Transaction transaction(database);
    database.CreateTable<Question>();
    database.CreateTable<Concept>();
    database.CreateTable<ConceptToCountry>();
    database.CreateTable<Country>();
    database.CreateTable<AddedExtra>();  // stays empty here: the app adds the child's assignments
    database.CreateTable<ARE>();
    database.CreateTable<AREToConcept>();
    database.CreateTable<AREToCountry>();
    database.InsertAll(rows.questions);
    database.InsertAll(rows.concepts);
    database.InsertAll(rows.conceptCountries);
    database.InsertAll(rows.countries);
    database.InsertAll(rows.codes);
    database.InsertAll(rows.codeConcepts);
    database.InsertAll(rows.codeCountries);
    transaction.Commit();
  }
  const auto moved = Files::Move(newFile, file);
  if (!moved) throw std::runtime_error(moved.error());
}
