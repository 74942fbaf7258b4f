#include "login/signup/SignUpManager.h"

#include "core/Deployment.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(SignUpManager)

Ref<SignUpManager> SignUpManager::Instance;

void SignUpManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;

  const std::vector<Ref<SignUpView>> views = {createChildView,         createParentOptionsView, createParentView,
                                              curriculumSelectionView, questionLevelView,       regionSelectionView};
  AllViews.clear();
  for (const Ref<SignUpView>& view : views) {
    if (view) AllViews.push_back(view);
  }
}

// --- Pages

void SignUpManager::Show(const Ref<SignUpView>& viewToShow, Callback<> onNext) {
  onNextButtonClicked = onNext;
  HideSignUpViews();
  baseView->Show();
  backgroundView->Show();
  viewToShow->Show();
}

void SignUpManager::HideSignUpViews() {
  for (const Ref<SignUpView>& view : AllViews) {
    if (!view->IsHidden()) view->Hide();
  }
}

void SignUpManager::HideAllViews() {
  HideSignUpViews();
  baseView->Hide();
  backgroundView->Hide();
}

void SignUpManager::AskForRegion(Callback<> onChosen) {
  auto close = [this, onChosen] {
    onNextButtonClicked = {};
    HideAllViews();
    onChosen.Call();
  };
  Show(regionSelectionView, {this, close});
}

void SignUpManager::ShowNextViewIfRequired() {
  const Requirements requirements = SignUpRequirements();
  if (!requirements.hasCurriculum) return Show(curriculumSelectionView);
  if (!requirements.hasChildName) return Show(createChildView);
  if (!requirements.hasParentName) return Show(createParentView);
  if (!requirements.hasParentAccount) return Show(createParentOptionsView);
  HideAllViews();
}

// --- Missing steps

static bool IsFilled(const std::string& text) { return !Chars::IsBlank(text); }

SignUpManager::Requirements SignUpManager::SignUpRequirements() {
  const bool hasCurriculum = IsFilled(CurrentStateManager::GetJsonProperty(StateKeys::countryCode));
  const bool needsAccount = Deployment::Get().hasAccounts;
  if (!needsAccount) {
    return {.hasCurriculum = hasCurriculum, .hasChildName = true, .hasParentName = true, .hasParentAccount = true};
  }

  const bool hasChildName = UserManager::student && IsFilled(UserManager::student->first_name.value_or(""));
  // Pupils have their own account, so they don't need a parent, even if they're between two classes or aren't in a
  // class for this subject.
  const bool hasParentAccount = UserManager::parent || UserManager::HasAccount();
  const bool hasParentName = hasParentAccount || IsFilled(StoredSettings::GetText("ParentFirstName"));
  return {.hasCurriculum = hasCurriculum,
          .hasChildName = hasChildName,
          .hasParentName = hasParentName,
          .hasParentAccount = hasParentAccount};
}

bool SignUpManager::ViewIsRequired() { return !SignUpRequirements().AreMet(); }

// --- The shared buttons

void SignUpManager::LoadMainMenuIfRequired(bool required) {
  if (!required || Scenes::Active() == "MainMenu") return;
  SceneParameters::LoadScene("MainMenu", {.viewToShow = SceneParameters::viewToShow});
}

static void ReplaceAction(const Ref<CTAButton>& button, Callback<> action, const Ref<SignUpManager>& owner) {
  button->button->onClick.RemoveAllListeners();
  button->button->onClick.Add(owner.Get(), [action] { action.Call(); });
}

void SignUpManager::SetUpNextButton(Callback<> action, bool interactable, const std::string& buttonText) {
  ReplaceAction(nextButton, action, this);
  nextButton->Initialise(buttonText, CTAButton::ButtonIcon::None, CTAButton::ButtonIcon::ArrowRight,
                         CTAButton::ColourTheme::Blue, interactable);
}

void SignUpManager::SetUpBackButton(Callback<> action, const std::string& buttonText) {
  ReplaceAction(backButton, action, this);
  const bool closesSignUp = buttonText == Terms::labelClose();
  const CTAButton::ButtonIcon icon = closesSignUp ? CTAButton::ButtonIcon::Close : CTAButton::ButtonIcon::ArrowLeft;
  backButton->Initialise(buttonText, icon, CTAButton::ButtonIcon::None, CTAButton::ColourTheme::White);
}
