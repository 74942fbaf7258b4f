// Which backend the app talks to, and signing on through web pages.
#pragma once

#include <optional>
#include <string>

namespace Util {

// Of the environment that is stored as "server": "UK-QA", "US-LIVE" … UK production when it is none.
void SetUrlsForActiveServer();
// provider: "apple", "google" or "velmix", the schools' one. The answer comes as a link.
void ContinueWithSsoPressed(const std::string& provider, bool confirmUser);

}  // namespace Util

namespace AndroidCustomTabs {
// Opens a page in the system's browser. Throws when nothing there opens it.
void LaunchUrl(const std::string& url);
}  // namespace AndroidCustomTabs
