#include "flow/ProcessDeepLinkManager.h"

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "engine/web/WebRequest.h"

void ProcessDeepLinkManager::Reset() {
  route = host = path = {};
  parameters.clear();
}

void ProcessDeepLinkManager::UpdateRegion(const std::string& region) {
  const std::string known = region == "us" ? "us" : "uk";
  StoredSettings::SetText("region", known);
  Util::SetProductionUrls(known);
}

std::optional<std::string> ProcessDeepLinkManager::GetParameter(const std::string& key) {
  auto found = parameters.find(key);
  return found == parameters.end() ? std::nullopt : std::optional(found->second);
}

// --- Parsing a link

// Reads "name=value". Without "=", the value is empty. Anything after a second "=" is dropped.
static void StoreLinkParameter(const std::string& nameAndValue) {
  if (nameAndValue.empty()) return;
  const std::vector<std::string> pieces = Chars::Split(nameAndValue, "=");
  const std::string name = Web::Unescape(pieces[0]);
  const std::string value = pieces.size() > 1 ? Web::Unescape(pieces[1]) : "";
  ProcessDeepLinkManager::parameters[name] = value;
  if (name == "region") ProcessDeepLinkManager::UpdateRegion(value);
}

// Logs the parameters' names but not their values, which may be usernames and tokens.
static void LogLink() {
  using namespace ProcessDeepLinkManager;
  if (!BuildSettings::Instance->logNetworkCalls) return;
  Log::Info("DeepLink route: {}", *route);
  Log::Info("DeepLink host: {}", *host);
  Log::Info("DeepLink path: {}", path.value_or(""));
  for (const auto& [name, value] : parameters) Log::Info("DeepLink Parameter \"{}\"", name);
}

void ProcessDeepLinkManager::ProcessLink(const std::string& url) {
  Reset();
  const std::string withoutFragment = url.substr(0, url.find('#'));
  const size_t question = withoutFragment.find('?');
  std::string address = withoutFragment.substr(0, question);
  if (BuildSettings::Instance->logNetworkCalls) Log::Info("DeepLink URL: {}", address);

  if (size_t scheme = address.rfind("://"); scheme != std::string::npos) address.erase(0, scheme + 3);
  route = address;
  const size_t slash = address.find('/');
  host = address.substr(0, slash);
  if (slash != std::string::npos && slash + 1 < address.size()) path = address.substr(slash + 1);

  if (question != std::string::npos)
    for (const std::string& item : Chars::Split(withoutFragment.substr(question + 1), "&")) StoreLinkParameter(item);
  LogLink();
}

// --- School portals

// Returns true for a school portal's link, such as "spell.kelvra-uk.example/ZIVe". `environmentPattern` is a pattern
// for the part between "spell" and "kelvra-uk", which is a dot or, for a test environment, something like ".qa.".
static bool IsSchoolLink(const std::string& environmentPattern) {
  const std::string uk = Pattern::Escape(Deployment::Get().ukDomain), us = Pattern::Escape(Constants::usBaseUrl());
  const std::string product = Culture::Invariant().Lower(Util::GetProduct());
  const std::string name = Culture::Invariant().Lower(Util::GetProductNameFromID(0, Constants::Region::UK));
  std::string forms =
      product + environmentPattern + uk + "/ZIVe|" + name + environmentPattern + uk + "/" + product + "/ZIVe";
  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) {
    const std::string usName = Culture::Invariant().Lower(Constants::kelvraMathsUSAProductName);
    forms += "|math" + environmentPattern + us + "/ZIVe|" + usName + environmentPattern + us + "/math/ZIVe";
  }
  return Pattern(forms).IsFoundIn(ProcessDeepLinkManager::route.value_or(""));
}

bool ProcessDeepLinkManager::IsSchoolSignOn() { return IsSchoolLink("\\."); }
bool ProcessDeepLinkManager::IsTestSchoolSignOn() { return IsSchoolLink("\\.(dev|qa|stage)\\."); }
bool ProcessDeepLinkManager::IsLinkFromUS() { return host.value_or("").contains(Constants::usBaseUrl()); }
