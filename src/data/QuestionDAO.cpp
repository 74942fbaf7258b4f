// The component itself, countries and caches.
#include "data/QuestionDAO.h"

#include "data/Attempt.h"
#include "engine/values/culture/Culture.h"

COMPONENT(QuestionDAO)

Ref<QuestionDAO> QuestionDAO::Instance;

void QuestionDAO::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
}

// --- Countries

int32_t QuestionDAO::CountryIdOf(const std::string& countryCode) {
  if (countryCode.empty()) return defaultCountryId;
  return Attempt("GetCountryIdFromCountryCode", defaultCountryId, [&] {
    const auto country = Open(database).FirstRow<Country>("WHERE country_code = ? ORDER BY rowid", countryCode);
    if (!country) throw DatabaseError("no country has this code");
    return country->id;
  });
}

Task<int32_t> QuestionDAO::GetCountryIdFromCountryCode(std::string countryCode) { co_return CountryIdOf(countryCode); }

Task<std::string> QuestionDAO::GetCountryCodeFromCountryId(std::optional<int32_t> countryId) {
  if (countryId.value_or(0) <= 0) co_return "eng";
  co_return Attempt("GetCountryCodeFromCountryId", std::string("eng"), [&] {
    auto country = Open(database).Find<Country>(*countryId);
    if (!country || country->country_code.empty()) throw DatabaseError("no country has this id");
    return Culture::Invariant().Lower(country->country_code);
  });
}

// Portugal uses Brazil's curriculum, and New Zealand that of Australia.
std::string QuestionDAO::GetFilteredCountryCode(const std::string& userCountryCode) {
  if (userCountryCode == "prt") return "br";
  if (userCountryCode == "nz") return "aus";
  return userCountryCode;
}

// Also caches the default country for an unknown code. The database is open before any child signs in, so looking the
// code up again wouldn't help.
int32_t QuestionDAO::StudentsCountryId() {
  std::string code = countryCodeOfUser().value_or("");
  if (code != cachedCountryCode) {
    cachedCountryId = CountryIdOf(GetFilteredCountryCode(code));
    cachedCountryCode = code;
  }
  return cachedCountryId;
}

Task<int32_t> QuestionDAO::GetCachedCountryId() { co_return StudentsCountryId(); }

std::vector<int32_t> QuestionDAO::CountryIdsToQuery(int32_t countryId) {
  const bool isForStudent = countryId == -1;
  if (isForStudent) countryId = StudentsCountryId();
  if (countryId == defaultCountryId) return {defaultCountryId};
  return {countryId, defaultCountryId};
}

// --- Caches

void QuestionDAO::ClearCache() {
  cachedCountryCode.clear();
  cachedCountryId = defaultCountryId;
  cachedMinAndMaxKelvraAges.reset();
}

Picture QuestionDAO::GetSessionTexture(const std::string& name) const {
  auto found = sessionTextures.find(name);
  return found == sessionTextures.end() ? Picture() : found->second;
}
void QuestionDAO::SetSessionTexture(const std::string& name, Picture texture) {
  sessionTextures.emplace(name, texture);
}

Clip QuestionDAO::GetSessionAudio(const std::string& name) const {
  auto found = sessionAudio.find(name);
  return found == sessionAudio.end() ? Clip() : found->second;
}
void QuestionDAO::SetSessionAudio(const std::string& name, Clip audio) { sessionAudio.emplace(name, audio); }
