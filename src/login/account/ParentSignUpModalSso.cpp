#include "login/account/ParentSignUpModalSso.h"

#include "core/helpers/StringExtensions.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "login/signin/ParentSignOn.h"

COMPONENT(ParentSignUpModalSso)

void ParentSignUpModalSso::SignUpWithSsoPressed(const std::string& provider) {
  const std::optional<std::string> address = ParentSignOn::Begin("signup", provider);
  if (!address) return;
  parentalGate->ShowWithLink(*address + "/signup", Format(Terms::messageContinueToSSO(), FirstToUpper(provider)));
}
