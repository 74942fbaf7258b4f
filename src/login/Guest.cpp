#include "login/Guest.h"

#include "engine/storage/StoredSettings.h"
#include "flow/AppDelegate.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

// Guests have no API token, but a child can't be stored without one. A blank token counts as having no account.
static constexpr char blankToken[] = " ";

void Guest::Create(const std::string& countryCode, std::optional<int> familyId) {
  Json document = CurrentStateManager::GenerateNewCurrentState();
  CurrentStateManager::SetJsonProperty(StateKeys::countryCode, countryCode, document);
  CurrentStateManager::currentState = document;
  UserManager::student = Student{.username = "Guest",
                                 .api_token = blankToken,
                                 .family_id = familyId,
                                 .json = document.Write(),
                                 .country_code = countryCode};

  // If a signed-in family is only adding a child, the family stays signed in.
  if (!familyId) StoredSettings::SetText("loginState", "signup");
  StoredSettings::SetText("ChildFirstName", "Guest");
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
}
