#include "login/ConnectLogin.h"

#include "login/RegistrationManager.h"
#include "login/signup/SignUpManager.h"

void ConnectLogin() {
  HigherServices::SignUpViewIsRequired = SignUpManager::ViewIsRequired;
  HigherServices::ShowNextSignUpViewIfRequired = [] {
    if (SignUpManager::Instance) SignUpManager::Instance->ShowNextViewIfRequired();
  };
  HigherServices::RegisterHomeStudent = [](Parent parent, std::string childFirstName,
                                           std::optional<std::string> childDateOfBirth) {
    return RegistrationManager::RegisterHomeStudent(parent, childFirstName, childDateOfBirth);
  };
}
