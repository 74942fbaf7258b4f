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
  AllViews.clear();
  for (Ref<SignUpView> view :
       std::initializer_list<Ref<SignUpView>>{createChildView, createParentOptionsView, createParentView,
                                              curriculumSelectionView, questionLevelView, regionSelectionView}) {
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

void SignUpManager::ShowNextViewIfRequired() {
  const std::array<Ref<SignUpView>, 4> pages = {curriculumSelectionView, createChildView, createParentView,
                                                createParentOptionsView};
  const auto met = SignUpRequirements();
  for (size_t i = 0; i < pages.size(); ++i) {
    if (!met[i]) return Show(pages[i]);
  }
  HideAllViews();
}

// --- Missing steps

static bool IsFilled(const std::string& text) { return !Chars::IsBlank(text); }

std::array<bool, 4> SignUpManager::SignUpRequirements() {
  const bool knowsCurriculum = IsFilled(CurrentStateManager::GetJsonProperty(StateKeys::countryCode));
  if (!Deployment::Get().hasAccounts) return {knowsCurriculum, true, true, true};
  // Pupils have their own account, so they don't need a parent, even if they're between two classes or aren't in a
  // class for this subject.
  const bool hasParent = UserManager::parent || UserManager::HasAccount();
  return {knowsCurriculum, UserManager::student && IsFilled(UserManager::student->first_name.value_or("")),
          hasParent || IsFilled(StoredSettings::GetText("ParentFirstName")), hasParent};
}

bool SignUpManager::ViewIsRequired() { return !std::ranges::all_of(SignUpRequirements(), std::identity()); }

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
  const bool closes = buttonText == Terms::labelClose();
  backButton->Initialise(buttonText, closes ? CTAButton::ButtonIcon::Close : CTAButton::ButtonIcon::ArrowLeft,
                         CTAButton::ButtonIcon::None, CTAButton::ColourTheme::White);
}
