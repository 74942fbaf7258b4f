#include "login/school/SchoolForm.h"

#include "core/BuildSettings.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Numbers.h"
#include "localisation/Terms.h"
#include "login/parts/AvatarMessageManager.h"
#include "network/NetworkManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(SchoolForm)

void SchoolForm::SetUpButtons(std::function<void()> nextAction, std::function<void()> backAction,
                              bool nextButtonInteractable, bool showNextButton, bool showBackButton) {
  nextButton->object->SetActive(showNextButton);
  goPlate->SetActive(showNextButton);
  backButton->object->SetActive(showBackButton);
  nextButton->SetInteractable(nextButtonInteractable);

  nextButton->button->onClick.RemoveAllListeners();
  backButton->button->onClick.RemoveAllListeners();
  if (nextAction) nextButton->button->onClick.Add(this, std::move(nextAction));
  backButton->button->onClick.Add(this, std::move(backAction));
}

void SchoolForm::SetUpPages(std::initializer_list<Ref<View>> allPages) {
  pages = allPages;
  for (const Ref<View>& page : pages)
    page->onVisibility.Add(this, [page](float visibility) { ToggleAvatarMessage(*page, visibility); });
}

// Hides the old page without fading. Both pages are on the same card, so they would show through each other.
void SchoolForm::ShowPage(const Ref<View>& page) {
  for (const Ref<View>& other : pages)
    if (other != page) other->Hide(/*animated=*/false);
  page->Show();
}

void SchoolForm::ToggleAvatarMessage(const View& view, float visibility) {
  AvatarMessageManager::UpdateForView(view, visibility, AvatarMessageManager::Type::GrownUps);
}

std::vector<Color> SchoolForm::ClassCodeBackgroundColors(float saturation) {
  std::vector<Color> colours;
  for (const char* hue : {"blue-", "purple-", "green-", "orange-"})
    colours.push_back(BrandColor::explanationColors.at(hue + ToShortestString(saturation)));
  return colours;
}

void SchoolForm::ApplyProductColours(Graphic& background, Shadow& shadow) {
  const size_t productIndex = size_t(BuildSettings::Instance->productId - 1);
  background.SetColor(ClassCodeBackgroundColors(0.1f).at(productIndex));
  shadow.SetColor(ClassCodeBackgroundColors(0.6f).at(productIndex));
}

void SchoolForm::ShowError(const std::string& message, Callback<> onClosed) {
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  choiceModal->ShowPopup({.title = Terms::labelError(),
                          .message = isOnline ? message : Terms::messageNotConnectedToInternet(),
                          .titleIcon = ChoiceModal::TitleIcon::Warning,
                          .primaryButtonOnClick = onClosed});
}

void SchoolForm::StoreClass(const Json& school, const std::string& className, int classId) {
  using State = CurrentStateManager;
  State::SetJsonProperty(StateKeys::school, school);
  State::SetJsonProperty(StateKeys::schoolId, school.Get("ID", 0));
  State::SetJsonProperty(StateKeys::schoolName, school.Get("NAME", ""));
  State::SetJsonProperty(StateKeys::className, className);
  State::SetJsonProperty(StateKeys::classId, classId);
}
