#include "login/signin/ParentSignOn.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"

std::optional<std::string> ParentSignOn::Begin(const std::string& requestType, const std::string& provider) {
  const std::string key = Culture::Invariant().Lower(provider);
  if (key != "apple" && key != "google") return {};
  if (AppDelegate::Instance) AppDelegate::Instance->ssoRequestType = requestType;
  return BuildSettings::Instance->ssoUrl + key + "/" + Culture::Invariant().Lower(Util::GetProduct());
}
