// Holds the parts of the link that opened the app, until the screen that handles the link has read them:
//
//   if (ProcessDeepLinkManager::route == Constants::deepLinkClassCode) …
//   auto token = ProcessDeepLinkManager::GetParameter("api_token");
//   ProcessDeepLinkManager::Reset();
#pragma once

#include <map>
#include <optional>
#include <string>

namespace ProcessDeepLinkManager {

// Null if there's no link to follow.
inline std::optional<std::string> route;  // without scheme, query and fragment: "classcode"
inline std::optional<std::string> host, path;
inline std::map<std::string, std::string> parameters;

inline bool IsLinkPending() { return route.has_value(); }
void ProcessLink(const std::string& url);  // replaces the previous link, and switches to the new link's region
void Reset();
void UpdateRegion(const std::string& region);  // "us"; anything else counts as "uk"
std::optional<std::string> GetParameter(const std::string& key);
inline const std::map<std::string, std::string>& GetParameters() { return parameters; }

// School portals' links open the student login and start the sign-on straight away.
bool IsSchoolSignOn();
bool IsTestSchoolSignOn();  // the same for a test environment
bool IsLinkFromUS();

}  // namespace ProcessDeepLinkManager
