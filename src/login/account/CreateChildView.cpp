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
  firstNameInput->inputField->onChange.Add(this, [this](const std::string&) { NameChanged(); });
  dictionaries->LoadBadWords(true);
}

void CreateChildView::Show() {
  SignUpView::Show();
  firstNameInput->NormalState();
}

void CreateChildView::NameChanged() {
  UpdateNextButton();
  if (ContainsBadWord(firstNameInput->inputField->GetText(), dictionaries)) {
    firstNameInput->ErrorState(Terms::errorLabelCantUseName());
  } else {
    firstNameInput->NormalState();
  }
  TrackInteraction();
}

void CreateChildView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();
  const std::string text = Chars::Trim(firstNameInput->inputField->GetText());
  if (ContainsBadWord(text, dictionaries)) return firstNameInput->ErrorState(Terms::errorLabelCantUseName());
  if (!UserManager::student) return;  // signed out meanwhile

  UserManager::student->first_name = FirstToUpper(text);
  if (auto menu = Stage::Scene().GetBelow<MainMenuNavigation>(true)) menu->UpdateStudentNameUI();
  if (UserManager::ChildAndParent()) {
    StoredSettings::Delete("ChildDateOfBirth");  // of another child
    LinkChildAndParent();
  } else {
    SaveStudentDetails();
    ShowNextViewIfRequired();
  }
}

// A child whom its parent has not added after all must not go on as if it were signed in: nobody would save its work.
void CreateChildView::BackButtonOnClick() {
  SignUpView::BackButtonOnClick();
  if (Scenes::Active() == "Login") AppDelegate::Instance->NullCurrentUser(false);
}

// A parent who is signed in adds a child.
Task<void> CreateChildView::LinkChildAndParent() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Sign up - Let's Go");
  if (!UserManager::parent || !UserManager::student) co_return;
  const Student child = *UserManager::student;
  RegistrationResponse reply;
  {
    LoadingCover cover;
    reply = co_await RegistrationManager::RegisterHomeStudent(*UserManager::parent, child.first_name.value_or(""),
                                                              child.date_of_birth);
  }
  if (reply.error) {
    UpdateNextButton();
    choiceModal->ShowPopup({.title = Terms::labelError(),
                            .message = RegistrationManager::MessageOf(reply.errorType),
                            .titleIcon = ChoiceModal::TitleIcon::Warning});
  } else if (auto tiles = Stage::Scene().GetBelow<StudentTiles>(true)) {
    // The child has its tile from now on. When its sign-in fails, this form would make its twin.
    const Parent parent = *UserManager::parent;
    tiles->PopulateStudentTiles(parent, StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id));
    SignUpManager::Instance->HideAllViews();
    tiles->StudentTileOnClick(parent, *UserManager::student);
  }
}

void CreateChildView::SaveStudentDetails() {
  Student& student = *UserManager::student;
  StoredSettings::SetText("ChildFirstName", student.first_name.value_or(""));
  UserManager::SaveStudentOnDevice();
}
