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
  route.reset();
  host.reset();
  path.reset();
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

// Reads "name=value". Without "=", the value is empty. Anything after a second "=" is dropped, because it can't be part
// of the value, in which "=" is escaped.
static void StoreLinkParameter(const std::string& nameAndValue) {
  if (nameAndValue.empty()) return;
  const std::vector<std::string> pieces = Chars::Split(nameAndValue, "=");
  const std::string name = Web::Unescape(pieces[0]);
  const std::string value = pieces.size() > 1 ? Web::Unescape(pieces[1]) : "";
  ProcessDeepLinkManager::parameters[name] = value;
}

// Stores the parts of an address. In "kelvra://classcode/join", the route is "classcode/join", the host is "classcode",
// and the path is "join".
static void StoreAddress(std::string address) {
  using namespace ProcessDeepLinkManager;
  const size_t schemeEnd = address.rfind("://");
  if (schemeEnd != std::string::npos) address.erase(0, schemeEnd + 3);
  route = address;

  const size_t slash = address.find('/');
  host = address.substr(0, slash);
  const bool hasPath = slash != std::string::npos && slash + 1 < address.size();
  if (hasPath) path = address.substr(slash + 1);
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

// Reads a link such as "scheme://host/path?name=value#fragment". Most of its parts are optional.
void ProcessDeepLinkManager::ProcessLink(const std::string& url) {
  Reset();
  const std::string withoutFragment = url.substr(0, url.find('#'));
  const size_t questionMark = withoutFragment.find('?');
  const std::string address = withoutFragment.substr(0, questionMark);
  if (BuildSettings::Instance->logNetworkCalls) Log::Info("DeepLink URL: {}", address);
  StoreAddress(address);

  if (questionMark != std::string::npos) {
    const std::string query = withoutFragment.substr(questionMark + 1);
    for (const std::string& parameter : Chars::Split(query, "&")) StoreLinkParameter(parameter);
  }
  if (const std::optional<std::string> region = GetParameter("region")) UpdateRegion(*region);
  LogLink();
}

// --- School portals

// Returns true for a school portal's link, such as "spell.kelvra-uk.example/ZIVe". `environmentPattern` is a pattern
// for the part between "spell" and "kelvra-uk", which is a dot or, for a test environment, something like ".qa.".
static bool IsSchoolLink(const std::string& link, const std::string& environmentPattern) {
  constexpr char page[] = "/ZIVe";  // the web page to which school portals link
  const std::string subject = Culture::Invariant().Lower(Util::GetProduct());
  const std::string name =
      Culture::Invariant().Lower(Util::GetProductNameFromID(Util::thisProduct, Constants::Region::UK));
  const std::string domain = environmentPattern + Pattern::Escape(Deployment::Get().ukDomain);
  std::vector<std::string> addresses = {
      subject + domain + page,               // "maths.kelvra-uk.example/ZIVe"
      name + domain + "/" + subject + page,  // "kelvramaths.kelvra-uk.example/maths/ZIVe"
  };

  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) {
    const std::string usName = Culture::Invariant().Lower(Constants::kelvraMathsUSAProductName);
    const std::string usDomain = environmentPattern + Pattern::Escape(Constants::usBaseUrl());
    addresses.push_back("math" + usDomain + page);            // "math.kelvra-us.example/ZIVe"
    addresses.push_back(usName + usDomain + "/math" + page);  // "kelvramath.kelvra-us.example/math/ZIVe"
  }
  return Pattern(Chars::Join(addresses, "|")).IsFoundIn(link);
}

bool ProcessDeepLinkManager::IsSchoolSignOn() { return IsSchoolLink(route.value_or(""), "\\."); }
bool ProcessDeepLinkManager::IsTestSchoolSignOn() { return IsSchoolLink(route.value_or(""), "\\.(dev|qa|stage)\\."); }
bool ProcessDeepLinkManager::IsLinkFromUS() { return host.value_or("").contains(Constants::usBaseUrl()); }
