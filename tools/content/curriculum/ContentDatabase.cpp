#include "ContentDatabase.h"

#include <fmt/format.h>

#include <map>

#include "engine/storage/Files.h"
#include "engine/storage/Rows.h"

namespace {

// The first country is the default one; the others follow by code. Their ids are stored on children's devices.
const char* const countryNames[][2] = {{"eng", "England"},
                                       {"aus", "Australia"},
                                       {"br", "Brazil"},
                                       {"can", "Canada"},
                                       {"chn", "China"},
                                       {"col", "Colombia"},
                                       {"dom", "DominicanRepublic"},
                                       {"esp", "Spain"},
                                       {"eur", "Europe"},
                                       {"leb", "Lebanon"},
                                       {"ni", "NorthernIreland"},
                                       {"nig", "Nigeria"},
                                       {"nz", "NewZealand"},
                                       {"oth", "Other"},
                                       {"prt", "Portugal"},
                                       {"roi", "Ireland"},
                                       {"saf", "SouthAfrica"},
                                       {"sco", "Scotland"},
                                       {"sng", "Singapore"},
                                       {"usa", "USA"},
                                       {"wal", "Wales"}};

int32_t CountryId(const std::string& code) {
  for (size_t i = 0; i < std::size(countryNames); ++i) {
    if (code == countryNames[i][0]) return static_cast<int32_t>(i + 1);
  }
  throw std::runtime_error("there is no country \"" + code + "\"");
}

void AddQuestions(const CurriculumConcept& learned, ContentRows& rows) {
  int32_t number = 0;
  for (const CurriculumQuestion& question : learned.questions) {
    ++number;
    rows.questions.push_back({.id = learned.id * int64_t{1000} + number,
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

void AddCode(const CurriculumConcept& learned, const std::string& code, ContentRows& rows) {
  rows.codes.push_back({.id = learned.id, .code = code, .title = learned.topic});
  rows.codeConcepts.push_back({.id = learned.id, .are_id = learned.id, .concept_id = learned.id});
  rows.codeCountries.push_back({.id = learned.id, .are_id = learned.id, .country_id = 1});
}

// "Y3.14" is the 14th concept of year 3. They are counted by id, so that one that comes between two others later leaves
// their codes alone.
std::map<int, std::string> CodesOf(const std::vector<CurriculumConcept>& concepts) {
  std::map<int, int> years, counts;
  for (const CurriculumConcept& learned : concepts)
    if (!learned.topic.empty()) years[learned.id] = SchoolYear(learned);
  std::map<int, std::string> codes;
  for (auto [id, year] : years) codes[id] = fmt::format("{}.{}", year ? fmt::format("Y{}", year) : "R", ++counts[year]);
  return codes;
}

}  // namespace

int SchoolYear(const CurriculumConcept& learned) { return std::stoi(learned.age) - 4; }

std::string ContentDatabaseName(CurriculumProduct product) {
  const char* const names[] = {"", "Maths", "English", "Tables", "Spell"};
  return fmt::format("questions{}.db", names[static_cast<int>(product)]);
}

// A later time would hide updates from the app.
static void SetUpdateTime(auto& rows) {
  for (auto& row : rows) row.updated_at = "2025-11-20 10:00:00";
}

ContentRows MakeContentRows(const std::vector<CurriculumConcept>& concepts) {
  ContentRows rows;
  for (auto& [code, name] : countryNames) {
    rows.countries.push_back({.id = CountryId(code), .country_code = code, .country = name});
  }
  std::map<int, std::string> codes = CodesOf(concepts);
  for (const CurriculumConcept& learned : concepts) {
    rows.concepts.push_back(
        {.id = learned.id,
         .concept_number = learned.id % (learned.id < 1000 ? 100 : 1000),  // 407 is the 7 times table
         .kelvra_age = Decimal::Parse(learned.age),
         .title = learned.title,
         .type_id = 1,
         .description = learned.about});
    for (const std::string& country : learned.countries) {
      rows.conceptCountries.push_back({.country_id = CountryId(country), .concept_id = learned.id});
    }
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
  std::filesystem::path beside = file.string() + ".new";
  if (auto deleted = Files::Delete(beside); !deleted) throw std::runtime_error(deleted.error());
  {
    Database database(beside);
    Transaction transaction(database);
    database.CreateTable<Question>();
    database.CreateTable<Concept>();
    database.CreateTable<ConceptToCountry>();
    database.CreateTable<Country>();
    database.CreateTable<AddedExtra>();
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
  if (auto moved = Files::Move(beside, file); !moved) throw std::runtime_error(moved.error());
}
