// Opens web pages, and signs users in through them.
#pragma once

#include <string>

namespace Util {

// `provider` is "apple", "google" or "velmix", which is for schools. The reply comes back as a link.
void ContinueWithSsoPressed(const std::string& provider, bool confirmUser);

}  // namespace Util

namespace AndroidCustomTabs {
// Opens a page in the system's browser. Throws if nothing on this device can open it.
void LaunchUrl(const std::string& url);
}  // namespace AndroidCustomTabs
