#include "core/Util.h"
#include "data/QuestionDAO.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "engine/web/WebRequest.h"
#include "network/operations/BackendCall.h"

using BackendCall::Ask;

// --- This build

static void LogForcedUpdate(std::string_view what, std::string_view value) {
  if (BuildSettings::Instance->logNetworkCalls) Log::Info("Forced Update {}: {}", what, value);
}

Task<CheckForForcedUpdateResponse> NetworkManager::CheckForForcedUpdate() {
  const std::string address = Deployment::Address(Deployment::Get().appVersionService, "/api/forced_update") +
                              "?app_version=" + Util::GetCurrentAppVersion() +
                              "&product_id=" + std::to_string(BuildSettings::Instance->productId) +
                              "&platform=" + Util::GetPlatformName();
  co_await CheckInternetConnection(/*forceCheck=*/false);
  if (!internetIsAvailable) co_return {};

  LogForcedUpdate("Url", address);
  WebReply answer = co_await Web::Get(address);
  if (!answer.Succeeded()) co_return {};
  auto update = FromJson<CheckForForcedUpdateResponse>(Json::Parse(answer.body));
  LogForcedUpdate("Status", std::to_string(update.status));
  LogForcedUpdate("Message", update.message.value_or(""));
  LogForcedUpdate("Upgrade URL", update.upgradeURL);
  co_return update;
}

static std::string ParseCountry(const std::string& answer) {
  if (Chars::IsBlank(answer)) return "Unknown";
  try {
    Json location = Json::Parse(answer);
    if (!location.IsObject()) throw JsonError("it is not an object");
    return location.Get("country", "Unknown");
  } catch (const JsonError& error) {
    Log::Error("JSON parsing error: {}", error.what());
    return "Unknown";
  }
}

Task<std::string> NetworkManager::GetUserCountry() {
  const bool isDevelopment = BuildSettings::Instance->isDevelopmentEnabled;
  const Deployment& deployment = Deployment::Get();
  const std::string& parents = isDevelopment ? deployment.stagingParentsPortal : deployment.parentsPortal;
  const std::string service =
      isDevelopment ? Constants::userLocationCloudFrontPreprod() : Constants::userLocationCloudFront();
  WebReply answer = co_await Web::Get(service, {{"origin", Deployment::Address(parents, "")}});
  co_return answer.Succeeded() ? ParseCountry(answer.body) : "Unknown";
}

// --- Content

static DateTime ParseContentDate(const std::string& updatedAt) {
  return ParseDateTime(updatedAt).value_or(earliestDateTime);
}

static Task<DateTime> DateOfNewestContent() {
  DateTime newest = ParseContentDate(Constants::questionDatabaseUpdateTime);
  if (!QuestionDAO::Instance) co_return newest;
  const auto newestConcept = co_await QuestionDAO::Instance->GetRecentlyUpdatedConcept();
  if (newestConcept) newest = std::max(newest, ParseContentDate(newestConcept->updated_at));
  const auto newestCode = co_await QuestionDAO::Instance->GetRecentlyUpdatedARE();
  if (newestCode) newest = std::max(newest, ParseContentDate(newestCode->updated_at));
  co_return newest;
}

Task<CheckDatabaseResponse> NetworkManager::CheckDatabase(int userId, std::string apiToken, int productId) {
  const DateTime newest = co_await DateOfNewestContent();
  constexpr int defaultCountryId = 1;
  int countryId = defaultCountryId;
  if (QuestionDAO::Instance) countryId = co_await QuestionDAO::Instance->GetCachedCountryId();
  co_return co_await Ask<CheckDatabaseResponse>(*this, BuildSettings::Instance->checkDatabase,
                                                {{"user_id", userId},
                                                 {"api_token", apiToken},
                                                 {"product_id", productId},
                                                 {"date_from", Culture::Invariant().FormatDate(newest)},
                                                 {"country_id", countryId}});
}

Task<GetQuestionsResponse> NetworkManager::GetQuestions(int userId, std::string apiToken, int productId) {
  return Ask<GetQuestionsResponse>(*this, BuildSettings::Instance->getQuestions,
                                   {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}});
}

Task<GetConceptsResponse> NetworkManager::GetConcepts(int userId, std::string apiToken, int productId) {
  return Ask<GetConceptsResponse>(*this, BuildSettings::Instance->getConcepts,
                                  {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}});
}

Task<GetCountriesResponse> NetworkManager::GetCountries(int userId, std::string apiToken) {
  return Ask<GetCountriesResponse>(*this, BuildSettings::Instance->getCountries,
                                   {{"user_id", userId}, {"api_token", apiToken}});
}

Task<GetAREsResponse> NetworkManager::GetAREs(int userId, std::string apiToken) {
  return Ask<GetAREsResponse>(
      *this, BuildSettings::Instance->getAREs,
      {{"user_id", userId}, {"api_token", apiToken}, {"product_id", BuildSettings::Instance->productId}});
}
