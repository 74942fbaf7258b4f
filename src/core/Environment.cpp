#include <algorithm>
#include <array>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/scenes/Platform.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"

namespace Util {

static constexpr std::array<const char*, 5> productWords = {"", "Maths", "English", "Tables", "Spell"};  // by ID

std::string GetProduct() { return productWords.at(BuildSettings::Instance->productId); }

std::string GetProductNameFromID(int productID, Constants::Region region) {
  if (productID == thisProduct) productID = BuildSettings::Instance->productId;
  if (productID == Constants::MATHS && region == Constants::Region::US) return Constants::kelvraMathsUSAProductName;
  return Constants::productStrings.at(productID);
}

int GetProductIdFromName(std::string productName) {
  auto inLowerCase = [](const std::string& text) { return Culture::Invariant().Lower(text); };
  const std::string word = inLowerCase(Chars::ReplaceAll(productName, "Kelvra", ""));  // an empty one has the ID 0
  const auto found = std::ranges::find(productWords, word, inLowerCase);
  return found == productWords.end() ? -1 : int(found - productWords.begin());
}

std::string GetCurrentAppVersion() { return GetAppVersionFromProductID(BuildSettings::Instance->productId); }

std::string GetAppVersionFromProductID(int productID) {
  switch (productID) {
    case Constants::MATHS: return BuildSettings::Instance->appVersionMaths;
    case Constants::ENGLISH: return BuildSettings::Instance->appVersionEnglish;
    case Constants::TABLES: return BuildSettings::Instance->appVersionTables;
    case Constants::SPELL: return BuildSettings::Instance->appVersionSpell;
    default: return "1.0.0";
  }
}

using DeviceKind = ::Platform::Kind;

static bool IsAppleDevice() {
  const ::Platform::Device& device = ::Platform::ThisDevice();
  return device.kind == DeviceKind::Ios || device.model.contains("iPad");
}
static bool IsAndroidDevice() { return !IsAppleDevice() && ::Platform::ThisDevice().kind == DeviceKind::Android; }

static bool IsBrowser() { return ::Platform::ThisDevice().kind == DeviceKind::Browser; }

Platform ActivePlatform() {
  if (IsBrowser()) return Platform::WEBGL;
  return IsAppleDevice() ? Platform::IOS : Platform::ANDROID;
}

std::string GetPlatformName() {
  if (IsBrowser()) return "WebGL";
  if (IsAppleDevice()) return "iOS";
  if (!IsAndroidDevice()) return "Unknown";
  switch (BuildSettings::Instance->androidBuildTarget) {
    case BuildSettings::AndroidBuildTarget::GooglePlay: return "Google";
    case BuildSettings::AndroidBuildTarget::Amazon: return "Amazon";
    case BuildSettings::AndroidBuildTarget::LearnPad: return "LearnPad";
  }
  return "Android";
}

std::string GetPlatformFamily() {
  if (IsAppleDevice()) return "apple";
  if (IsAndroidDevice()) return "android";
  return IsBrowser() ? "webgl" : "unknown";
}

std::string GetTargetAppStore() {
  if (IsAppleDevice()) return "apple";
  if (!IsAndroidDevice()) return "none";
  switch (BuildSettings::Instance->androidBuildTarget) {
    case BuildSettings::AndroidBuildTarget::GooglePlay: return "google";
    case BuildSettings::AndroidBuildTarget::Amazon: return "amazon";
    default: return "none";
  }
}

void PromptUserForAppStoreReview() {
  // Does nothing on a desktop, because only phones have an app store that can ask for a review.
  if (GetTargetAppStore() == "google") Log::Warning("This build has no in-app review");
}

void SetProductionUrls(std::string region) {
  const bool isInUS = Culture::Invariant().Lower(region) == "us";
  BuildSettings::Instance->UseBackend(isInUS ? Constants::usProduction() : Constants::production());
}

std::string FormatSSOProvider(std::string provider) {
  static const std::map<std::string, std::string> names = {
      {"apple", "Apple"}, {"google", "Google"}, {"velmix", "Velmix Education"}};
  auto found = names.find(Culture::Invariant().Lower(provider));
  return found == names.end() ? "" : found->second;
}

// Allows web pages, the app store and our other products. A link to another product has its bundle ID as the scheme.
static bool IsAllowedUrl(const std::string& url) {
  const std::string scheme = Culture::Invariant().Lower(url.substr(0, url.find("://")));
  const bool hasScheme = scheme.size() != url.size();
  if (!hasScheme) return false;
  if (scheme == "https" || scheme == "http" || scheme == "market") return true;
  return std::ranges::any_of(Constants::bundleIds, [&](const auto& entry) { return entry.second == scheme; });
}

bool OpenURL(const std::string& url, bool /*openInNewTab*/) {
  if (!IsAllowedUrl(url)) {
    Log::Warning("An address was not opened, because links of its kind are not allowed");
    return false;
  }
  const bool isOpen = ::Platform::OpenUrl(url);
  if (!isOpen) Log::Warning("No program could open an address");
  return isOpen;
}

}  // namespace Util
