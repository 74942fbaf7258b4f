// The link with which the app was opened, taken apart. It waits here until the screen that it leads to has read it:
//
//   if (ProcessDeepLinkManager::route == Constants::deepLinkClassCode) …
//   auto token = ProcessDeepLinkManager::GetParameter("api_token");
//   ProcessDeepLinkManager::Reset();
#pragma once

#include <map>
#include <optional>
#include <string>

namespace ProcessDeepLinkManager {

// None: no link waits.
inline std::optional<std::string> route;  // without scheme, query and fragment: "classcode"
inline std::optional<std::string> host, path;
inline std::map<std::string, std::string> parameters;

inline bool IsPending() { return route.has_value(); }
void ProcessLink(const std::string& url);  // takes the place of one that waits
void Reset();
void UpdateRegion(const std::string& region);  // "us", all else is "uk"
std::optional<std::string> GetParameter(const std::string& key);
inline const std::map<std::string, std::string>& GetParameters() { return parameters; }

// Links of school portals open the student login, which signs on at once.
bool IsSchoolSignOn();
bool IsTestSchoolSignOn();  // of a test environment
bool IsFromUS();

}  // namespace ProcessDeepLinkManager
