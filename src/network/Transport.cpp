#include <algorithm>
#include <array>

#include "core/BuildSettings.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"

// --- The log

// Members with credentials, personal data or text written by a user. RedactPrivateValues replaces them with "***".
static constexpr std::array<std::string_view, 22> privateMembers = {
    "api_token",
    "parent_api_token",
    "login_token",
    "password",
    "parent_password",
    "pin",
    "first_name",
    "last_name",
    "parent_first_name",
    "parent_last_name",
    "name",
    "email",
    "parent_email",
    "username",
    "date_of_birth",
    "current_state",
    "json",
    "message",
    "message_body",
    "screenshot",
    "school_name",
    "class_name",
};

static Json RedactPrivateValues(const Json& json) {
  if (json.IsList()) {
    Json list = Json::List();
    for (const Json& item : json.Items()) list.Add(RedactPrivateValues(item));
    return list;
  }
  if (!json.IsObject()) return json;

  Json object = Json::Object();
  for (const auto& [name, value] : json.Members()) {
    const bool isPrivate = std::ranges::count(privateMembers, name) > 0 && !value.IsNull();
    object.Set(name, isPrivate ? Json("***") : RedactPrivateValues(value));
  }
  return object;
}

static void LogRequest(const std::string& address, const std::string& body) {
  if (!BuildSettings::Instance->logNetworkCalls) return;
  Log::Info("Url: {}", address);
  Log::Info("Request Body: {}", RedactPrivateValues(Json::Parse(body)).Write());
}

static void LogResponse(const std::string& url, const std::string& text) {
  if (BuildSettings::Instance->logNetworkCalls) Log::Info("Request Response for {}: {}", url, text);
}

static void LogRedactedResponse(const std::string& url, const Json& answer) {
  if (!BuildSettings::Instance->logNetworkCalls) return;
  Json redacted = RedactPrivateValues(answer);
  if (answer.Has("message")) redacted.Set("message", answer["message"]);  // written by the backend, not by a user
  LogResponse(url, redacted.Write());
}

// --- Sending

static WebRequest MakeRequest(const std::string& address, const std::string& body, bool graphQL) {
  WebFields headers;
  if (graphQL) headers.emplace_back("Authorization", "Bearer " + UserManager::student.value().api_token);
  headers.emplace_back("Content-Type", "application/json");
  headers.emplace_back("Accept", "application/json");

  WebRequest request = WebRequest::PostJson(address, body, headers);
  request.connectLimit = NetworkManager::callTimeout;
  request.stallLimit = NetworkManager::callTimeout;
  request.timeLimit = 4 * NetworkManager::callTimeout;
  return request;
}

// The response if the client has been destroyed in the meantime.
static const NetworkManager::Response cancelled{true, "Async function cancelled"};

// After a valid reply, marks the app as online. A reply that isn't an object is only logged here, because the code that
// decodes it will report the error.
static void MarkOnlineAfterReply(NetworkManager& client, const std::string& url, const std::string& text) {
  try {
    Json answer = Json::Parse(text);
    if (!answer.IsObject()) throw JsonError("it is not an object");
    client.internetIsAvailable = true;
    client.HideOfflineFlag();
    LogRedactedResponse(url, answer);
  } catch (const JsonError& error) {
    if (BuildSettings::Instance->logNetworkCalls) Log::Error("The answer to {} can't be read: {}", url, error.what());
  }
}

// Returns true if the backend hasn't handled the request, so that it can be sent again later. It may be busy or being
// updated, or the network redirects us to its login page. With 401, the token has expired, and the child's next sign-in
// brings a new one.
static bool IsRetryableStatus(int status) {
  constexpr int unauthorized = 401, tooManyRequests = 429, networkLoginRequired = 511;
  const bool isRedirect = status / 100 == 3;
  const bool isServerUnavailable = status >= 502 && status <= 504;
  return isRedirect || isServerUnavailable || status == unauthorized || status == tooManyRequests ||
         status == networkLoginRequired;
}

// Returns true for requests that always test the connection again if the app seems to be offline. Users who are told
// "You are offline" while signing in, or entering a class code or PIN, may turn on the network and try again straight
// away.
static bool ForcesConnectionCheck(const std::string& url) {
  const BuildSettings& settings = *BuildSettings::Instance;
  return url == settings.authenticateParent || url == settings.authenticateStudent || url == settings.checkUsername ||
         url == settings.getDetailsFromClassCode || url == settings.unlockByPin;
}

static Task<NetworkManager::Response> SendToBackend(Ref<NetworkManager> client, std::string url, std::string body,
                                                    bool graphQL) {
  if (!client->internetIsAvailable) co_await client->CheckInternetConnection(ForcesConnectionCheck(url));
  if (!client) co_return cancelled;
  if (BuildSettings::Instance->forceOfflineWorking) client->internetIsAvailable = false;
  if (!client->internetIsAvailable) {
    co_return NetworkManager::Response{
        .error = true, .data = "Internet was not reachable in any form.", .wasAnswered = false};
  }

  const std::string address = graphQL ? url : BuildSettings::Instance->baseUrl + url;
  LogRequest(address, body);
  const WebReply reply = co_await Web::Send(MakeRequest(address, body, graphQL));
  if (!client) co_return cancelled;
  if (reply.Succeeded()) {
    MarkOnlineAfterReply(*client, url, reply.body);
    co_return NetworkManager::Response{.error = false, .data = reply.body};
  }

  co_await client->CheckInternetConnection(/*forceCheck=*/true);
  if (!client) co_return cancelled;
  LogResponse(url, reply.error);
  const bool wasAnswered = reply.status != 0 && !IsRetryableStatus(reply.status);
  co_return NetworkManager::Response{.error = true, .data = reply.error, .wasAnswered = wasAnswered};
}

Task<NetworkManager::Response> NetworkManager::PerformNetworkRequest(std::string url, std::string requestJson,
                                                                     bool graphQL) {
  return SendToBackend(this, std::move(url), std::move(requestJson), graphQL);
}

Task<NetworkManager::Response> NetworkManager::PerformGraphQLRequest(std::string query, Json variables) {
  const Json request = Json::Object({{"query", query}, {"variables", variables}});
  return PerformNetworkRequest(BuildSettings::Instance->graphQLUrl, request.WriteIndented(), /*graphQL=*/true);
}
