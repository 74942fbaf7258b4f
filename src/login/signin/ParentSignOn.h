// Parents sign in and sign up with the account of somebody else on a web page. The answer comes back as a link.
#pragma once

#include <optional>
#include <string>

namespace ParentSignOn {

// The page of "apple" or "google", in any letter case; none for another provider. The app then expects an answer of
// this type, "login" or "signup".
std::optional<std::string> Begin(const std::string& requestType, const std::string& provider);

}  // namespace ParentSignOn
