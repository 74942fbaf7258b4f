#include "login/account/CreateChildView.h"

#include "core/helpers/StringExtensions.h"
#include "data/StudentDAO.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
#include "flow/AppDelegate.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "login/RegistrationManager.h"
#include "login/signin/StudentTiles.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(CreateChildView)

bool CreateChildView::LoadMainMenuOnClose() const { return Scenes::Active() != "Login"; }

bool CreateChildView::NextButtonEnabled() const {
  return !Chars::IsBlank(firstNameInput->inputField->GetText()) &&
         formValidation->NameValidation(firstNameInput->inputField, dictionaries).validated;
}

void CreateChildView::Initialise() {
  SignUpView::Initialise();
  firstNameInput->inputField->onChange.Add(this, [this](const std::string&) { OnNameChanged(); });
  dictionaries->LoadBadWords(/*loadForbiddenWords=*/true);
}

void CreateChildView::Show() {
  SignUpView::Show();
  firstNameInput->NormalState();
}

void CreateChildView::OnNameChanged() {
  UpdateNextButton();
  if (ContainsBadWord(firstNameInput->inputField->GetText(), dictionaries)) {
    firstNameInput->ErrorState(Terms::errorLabelCantUseName());
  } else {
    firstNameInput->NormalState();
  }
  LogFirstInteraction();
}

static void SetFirstName(const std::string& name) {
  UserManager::student->first_name = name;
  if (auto menu = Stage::Scene().GetInSubtree<MainMenuNavigation>(true)) menu->UpdateStudentNameUI();
}

void CreateChildView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();  // also disables the button, until the name changes
  const std::string name = Chars::Trim(firstNameInput->inputField->GetText());
  if (ContainsBadWord(name, dictionaries)) return firstNameInput->ErrorState(Terms::errorLabelCantUseName());
  if (!UserManager::student) return;  // signed out in the meantime

  const bool isNamelessProfile = UserManager::HasAccount();  // a child who is being added has no account yet
  if (isNamelessProfile) {
    NameProfile(FirstToUpper(name));
    return;
  }

  SetFirstName(FirstToUpper(name));
  const bool isParentSignedIn = UserManager::ChildAndParent();
  if (isParentSignedIn) {
    // The date belongs to an earlier child, because this one hasn't been asked yet. The placement would use it.
    StoredSettings::Delete("ChildDateOfBirth");
    LinkChildAndParent();
  } else {
    SaveStudentDetails();
    ShowNextViewIfRequired();
  }
}

// If the parent decides not to add the child after all, signs the new child out. If they stayed signed in, they could
// use the app, but their work wouldn't be saved.
void CreateChildView::BackButtonOnClick() {
  SignUpView::BackButtonOnClick();
  if (Scenes::Active() == "Login") AppDelegate::Instance->NullCurrentUser(/*nullParent=*/false);
}

// Signs in the current child, who has just been added to the family, by pressing their new tile. Closes this form
// first. If it stayed open and the sign-in failed, pressing Next would create the child again.
static void SignInThroughNewTile() {
  const Ref<StudentTiles> tiles = Stage::Scene().GetInSubtree<StudentTiles>(true);
  if (!tiles) return;
  const Parent parent = *UserManager::parent;
  tiles->PopulateStudentTiles(parent, StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id));
  SignUpManager::Instance->HideAllViews();
  tiles->StudentTileOnClick(parent, *UserManager::student);
}

// Adds the child to the family of the signed-in parent.
Task<void> CreateChildView::LinkChildAndParent() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Sign up - Let's Go");
  if (!UserManager::parent || !UserManager::student) co_return;

  const Student child = *UserManager::student;
  RegistrationResponse reply;
  {
    ScopedLoadingOverlay cover;  // only during the request, as a dialog may follow
    reply = co_await RegistrationManager::RegisterHomeStudent(*UserManager::parent, child.first_name.value_or(""),
                                                              child.date_of_birth);
  }
  if (reply.error) co_return LetParentTryAgain(RegistrationManager::MessageOf(reply.errorType));
  SignInThroughNewTile();
}

// Adds the name to the account of the signed-in child.
Task<void> CreateChildView::NameProfile(std::string name) {
  const Student child = *UserManager::student;
  UpdateMySettingsResponse reply;
  {
    ScopedLoadingOverlay cover;  // only during the request, as a dialog may follow
    reply = co_await NetworkManager::Instance->UpdateMySettings(child.id, child.api_token, {.first_name = name});
  }
  if (reply.error) {
    const auto cause = RegistrationManager::ClassifyError();
    co_return LetParentTryAgain(RegistrationManager::MessageOf(cause));
  }
  const bool isStillSignedIn = UserManager::student && UserManager::student->id == child.id;
  if (!isStillSignedIn) co_return;

  SetFirstName(name);
  CurrentStateManager::SetJsonProperty(StateKeys::firstName, name);
  UserManager::SaveStudentOnDevice();
  ShowNextViewIfRequired();
}

void CreateChildView::LetParentTryAgain(const std::string& message) {
  UpdateNextButton();
  choiceModal->ShowPopup(
      {.title = Terms::labelError(), .message = message, .titleIcon = ChoiceModal::TitleIcon::Warning});
}

void CreateChildView::SaveStudentDetails() {
  Student& student = *UserManager::student;
  StoredSettings::SetText("ChildFirstName", student.first_name.value_or(""));
  UserManager::SaveStudentOnDevice();
}
