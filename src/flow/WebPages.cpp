#include "flow/WebPages.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/scenes/Platform.h"
#include "engine/storage/Encryption.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"

// Returns a random value, which the school's reply has to repeat. Anyone who could guess it could fake the reply.
static std::string RandomSignOnState() {
  return Culture::Invariant().Upper(Encryption::Hex(Encryption::RandomBytes(16)));
}

static std::string SchoolSignOnUrl(const std::string& product, const std::string& state, bool confirmUser) {
  return BuildSettings::Instance->authSsoUrl + "vx/" + product + "/" + Util::GetPlatformFamily() + "?state=" + state +
         "&confirm_user=" + (confirmUser ? "True" : "False");
}

void Util::ContinueWithSsoPressed(const std::string& givenProvider, bool confirmUser) {
  StoredSettings::SetText("lastSSOProvider", FormatSSOProvider(givenProvider));
  const std::string provider = Culture::Invariant().Lower(givenProvider);
  const std::string product = Culture::Invariant().Lower(GetProduct());
  const bool isForSchools = provider == "velmix";
  const bool isKnown = isForSchools || provider == "apple" || provider == "google";
  if (!isKnown) return;

  AppDelegate& app = *AppDelegate::Instance;
  app.ssoRequestType = "login";
  if (!isForSchools) {
    return AndroidCustomTabs::LaunchUrl(BuildSettings::Instance->studentSsoUrl + provider + "/" + product);
  }
  app.ssoAuthState = RandomSignOnState();
  AndroidCustomTabs::LaunchUrl(SchoolSignOnUrl(product, app.ssoAuthState, confirmUser));
}

void AndroidCustomTabs::LaunchUrl(const std::string& url) {
  if (!Platform::OpenUrl(url)) throw std::runtime_error("No program can open this address");
}
