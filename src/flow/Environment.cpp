#include "flow/Environment.h"

#include <openssl/rand.h>

#include <map>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/scenes/Platform.h"
#include "engine/storage/Settings.h"
#include "engine/values/Culture.h"
#include "flow/AppDelegate.h"
#include "flow/OfflineFlag.h"
#include "state/CurrentStateManager.h"

// --- The backend's environments

using EnvironmentAddresses = Constants::Addresses (*)();
static const std::map<std::string, EnvironmentAddresses> testEnvironments = {
    {"UK-DEV", Constants::dev},      {"UK-QA", Constants::qa},     {"UK-STAGING", Constants::staging},
    {"US-DEV", Constants::usDev},    {"US-QA", Constants::usQa},   {"US-STAGING", Constants::usStaging},
    {"LOCAL", Constants::local}};

static Constants::Addresses AddressesOfServer(const std::string& server) {
  auto found = testEnvironments.find(server);
  if (found != testEnvironments.end()) return found->second();
  return server == "US-LIVE" ? Constants::usProduction() : Constants::production();
}

void Util::SetUrlsForActiveServer() {
  if (Settings::GetText("server").empty()) Settings::SetText("server", "LIVE");
  const std::string server = Settings::GetText("server");
  SetUrls(AddressesOfServer(server));
  if (BuildSettings::Instance->isDevelopmentEnabled && OfflineFlag::Instance) OfflineFlag::Instance->SetFlagText(server);
}

// --- Signing on through web pages

// Nobody may guess it: whoever knows it can answer in the school's place.
static std::string NewSignOnState() {
  unsigned char bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("no secure random numbers");
  std::string state;
  for (unsigned char byte : bytes) state += fmt::format("{:02X}", byte);
  return state;
}

void Util::ContinueWithSsoPressed(const std::string& givenProvider, bool confirmUser) {
  Settings::SetText("lastSSOProvider", FormatSSOProvider(givenProvider));
  const std::string provider = Culture::Neutral().Lower(givenProvider), product = Culture::Neutral().Lower(GetProduct());
  if (provider != "velmix" && provider != "apple" && provider != "google") return;

  AppDelegate& app = *AppDelegate::Instance;
  app.ssoRequestType = "login";
  if (provider != "velmix") {
    return AndroidCustomTabs::LaunchUrl(BuildSettings::Instance->studentSsoUrl + provider + "/" + product);
  }
  app.ssoAuthState = NewSignOnState();
  AndroidCustomTabs::LaunchUrl(BuildSettings::Instance->authSsoUrl + "vx/" + product + "/" + GetPlatformFamily() +
                               "?state=" + app.ssoAuthState + "&confirm_user=" + (confirmUser ? "True" : "False"));
}

void AndroidCustomTabs::LaunchUrl(const std::string& url) {
  if (!Platform::OpenAddress(url)) throw std::runtime_error("Nothing here opens this address");
}
