// Opens web pages, and signs users in through them.
#pragma once

#include <string>

namespace Util {

// Opens the sign-in page of `provider`: "apple", "google" or, for schools, "velmix". The result comes back to the app
// as a deep link.
void ContinueWithSsoPressed(const std::string& provider, bool confirmUser);

}  // namespace Util

namespace AndroidCustomTabs {
// Opens a page in the system's browser. Throws if that fails straight away, but a missing browser usually goes
// unnoticed.
void LaunchUrl(const std::string& url);
}  // namespace AndroidCustomTabs
