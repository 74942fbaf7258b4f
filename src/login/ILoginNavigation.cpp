#include "login/ILoginNavigation.h"

#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
#include "flow/overlays/LoadingIndicator.h"
#include "login/signin/LoginParent.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "ui/ColouredOverlay.h"

COMPONENT(ILoginNavigation)

void ILoginNavigation::Awake() {
  if (ColouredOverlay::Instance) ColouredOverlay::Instance->ResetColor();
}

void ILoginNavigation::Start() {
  backButton->SetActive(BuildSettings::Instance->enableAccessCodes);
  Open();
}

Task<void> ILoginNavigation::Open() {
  const bool fromLink = SceneParameters::navigatingFrom == "DeepLink";
  co_await DetermineFirstViewToShow();
  if (!fromLink) co_await CheckForForcedUpdate();
}

void ILoginNavigation::HideAllViews() {
  for (const Ref<View>& view : {loginView, parentLoginView, studentLoginView, studentTilesView}) view->Hide();
}

void ILoginNavigation::BackButtonPressed() { SceneParameters::LoadScene("AccessCodeLogin"); }

// Recognises a parent offline, by the API token stored on this device. Children may switch here from another app that
// hasn't noticed yet that it's offline, and they don't know the parent's password.
static std::optional<Parent> AuthenticateParentOffline(const std::string& userId, const std::string& apiToken) {
  if (NetworkManager::Instance->internetIsAvailable || Chars::IsBlank(apiToken)) return std::nullopt;
  const std::optional<Parent> parent = StudentDAO::Instance->GetParentFromId(int32_t(ParseLong(userId)));
  const bool isProven = parent && parent->api_token == apiToken;
  return isProven ? parent : std::nullopt;
}

struct SignedInFamily {
  Parent parent;
  std::vector<Student> children;
};

// Stores and returns the family from the backend's reply. Offline, looks for the family on this device instead. Returns
// null if the parent isn't recognised.
static std::optional<SignedInFamily> StoreOrFindFamily(const AuthenticateParentResponse& reply,
                                                       const std::string& userId, const std::string& apiToken) {
  const bool isAccepted = !reply.error && reply.data && reply.data->authenticated && reply.data->parent;
  if (isAccepted) {
    const Parent& parent = *reply.data->parent;
    return SignedInFamily{parent, Family::Store(parent, reply.data->students)};
  }
  const bool isRefused = !reply.error;
  if (isRefused) return std::nullopt;

  const std::optional<Parent> parent = AuthenticateParentOffline(userId, apiToken);
  if (!parent) return std::nullopt;
  return SignedInFamily{*parent, StudentDAO::Instance->GetAllStudentsInFamily(parent->family_id)};
}

Task<bool> ILoginNavigation::AuthenticateAndLogInParent(std::string userId, std::string apiToken) {
  ScopedLoadingOverlay cover;
  ScopedLoadingHold hold;  // if a link has just opened this scene, keeps its loading overlay up
  const auto reply = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(
      userId, apiToken, BuildSettings::Instance->productId);
  const std::optional<SignedInFamily> family = StoreOrFindFamily(reply, userId, apiToken);
  if (!family) {
    LoginParent::ShowConnectionError(*choiceModal);
    parentLoginView->Show(/*animated=*/false);
    co_return false;
  }

  UserManager::parent = family->parent;
  studentTiles->PopulateStudentTiles(family->parent, family->children);
  HideParentSignUpMethodView();
  parentLoginView->Hide(/*animated=*/false);
  studentTilesView->Show(/*animated=*/false);

  StoredSettings::SetText("loginState", "parent");
  StoredSettings::SetText("lastLoginType", "parent");
  // Delete the previous parent's ID. Otherwise, the next launch would show their children.
  StoredSettings::Delete("lastLoggedInUserID");
  co_return true;
}
