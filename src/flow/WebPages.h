// Web pages that the app opens, and signing on through them.
#pragma once

#include <string>

namespace Util {

// provider: "apple", "google" or "velmix", the schools' one. The answer comes as a link.
void ContinueWithSsoPressed(const std::string& provider, bool confirmUser);

}  // namespace Util

namespace AndroidCustomTabs {
// Opens a page in the system's browser. Throws when nothing there opens it.
void LaunchUrl(const std::string& url);
}  // namespace AndroidCustomTabs
