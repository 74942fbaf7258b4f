// Lets parents sign in or sign up with an Apple or Google account on a web page. The reply comes back as a link.
#pragma once

#include <optional>
#include <string>

namespace ParentSignOn {

// Returns the address of the page for "apple" or "google" (in any case), or nullopt for other providers. Also remembers
// `requestType`, "login" or "signup", until the reply arrives.
std::optional<std::string> Begin(const std::string& requestType, const std::string& provider);

}  // namespace ParentSignOn
