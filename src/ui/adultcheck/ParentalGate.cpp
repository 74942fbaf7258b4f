#include "ui/adultcheck/ParentalGate.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/scenes/Scenes.h"
#include "engine/values/Random.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

COMPONENT(ParentalGate)

void ParentalGate::Awake() {
  codeLength = int(inputBoxes.size());
  boxes->LimitToDigits(codeLength);
  customInput->inputField->onChange.Add(this, [this](const std::string&) { RefreshBoxes(); });
  ClearBoxes();
  GenerateCode();
}

bool ParentalGate::IsBypassed() {
  return BuildSettings::Instance->enableParentalGateBypass && BuildSettings::Instance->isDevelopmentEnabled;
}

// --- Requests

void ParentalGate::ShowWithAction(Callback<> newOnSuccess, std::optional<std::string> newPromptText,
                                  bool promptCreateParentAccountOnQuit, Callback<> newOnHide,
                                  std::optional<std::string> newPromptHeader) {
  onSuccess = newOnSuccess;
  onHide = newOnHide;
  promptText = newPromptText;
  promptHeader = newPromptHeader;
  externalLink.reset();
  Show(promptCreateParentAccountOnQuit);
}

void ParentalGate::ShowWithLink(std::string newExternalLink, std::optional<std::string> newPromptText,
                                bool promptCreateParentAccountOnQuit, Callback<> newOnHide,
                                CTAButton::ButtonIcon newButtonIconRight, bool) {
  onSuccess = {};
  onHide = newOnHide;
  promptText = newPromptText;
  externalLink = newExternalLink;
  buttonIconRight = newButtonIconRight;
  Show(promptCreateParentAccountOnQuit);
  AnalyticsManager::LogEvent("external_link", "url", newExternalLink);
}

void ParentalGate::Show(bool promptCreateParentAccountOnQuit) {
  promptToCreateParentAccountOnQuit = promptCreateParentAccountOnQuit;
  Input::ClearFocus();
  if (IsBypassed()) return AcceptCorrectAnswer();
  SetUpPopup();
  boxes->BeginTyping();
}

void ParentalGate::SetUpPopup() {
  ClearBoxes();
  GenerateCode();
  ShowPopup({.title = promptHeader.value_or(Terms::titleConfirmThatYoureAnAdult()),
             .message = promptText.value_or(Terms::messageEnterNumbersToConfirmAdult()),
             .primaryLabel = Terms::labelConfirm(),
             .titleIcon = TitleIcon::Warning,
             .primaryRightIcon = buttonIconRight});
  titleIcon->object->SetActive(false);
  if (quitButton) quitButton->SetActive(CanQuit());
  customInput->inputField->SetText("");
  RefreshBoxes();
}

void ParentalGate::Hide() {
  object->SetActive(false);
  RunHideAction();
}

void ParentalGate::RunHideAction() { std::exchange(onHide, {}).Call(); }

void ParentalGate::CloseButtonPressed() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Parental Gate - Close");
  ChoiceModal::CloseButtonPressed();
  RunHideAction();
}

void ParentalGate::BackgroundPressed() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Parental Gate - Background");
  ChoiceModal::BackgroundPressed();
  RunHideAction();
}

// --- The code

std::vector<std::string> ParentalGate::NumbersAsWords() {
  return {Terms::zero(), Terms::one(), Terms::two(),   Terms::three(), Terms::four(),
          Terms::five(), Terms::six(), Terms::seven(), Terms::eight(), Terms::nine()};
}

void ParentalGate::GenerateCode() {
  std::string digits = "0123456789";
  Random::Shuffle(digits);
  correctCode = digits.substr(0, codeLength);
  const std::string comma = ILocalizationManager::CurrentLanguage().starts_with("zh") ? "、" : ", ";
  std::string shown;
  for (char digit : correctCode) shown += (shown.empty() ? "" : comma) + NumbersAsWords()[digit - '0'];
  codeToEnterDisplay->SetText(shown);
}

void ParentalGate::ClearBoxes() {
  textBoxes.clear();
  for (const Ref<UIRoundedRect>& box : inputBoxes) {
    box->SetColor(unselectedBoxColour);
    textBoxes.push_back(box->object->GetInSubtree<Text>(true));
    textBoxes.back()->SetText("");
  }
}

void ParentalGate::RefreshBoxes() {
  const std::string& typed = customInput->inputField->GetText();
  for (size_t i = 0; i < textBoxes.size(); ++i) {
    textBoxes[i]->SetText(i < typed.size() ? typed.substr(i, 1) : "");
    inputBoxes[i]->SetColor(i == typed.size() ? selectedBoxColour : unselectedBoxColour);
  }
  primaryButton->SetInteractable(int(typed.size()) == codeLength);
}

// --- The answer

bool ParentalGate::IsValidated() const {
  std::string typed;
  for (const Ref<Text>& box : textBoxes) typed += box->GetText();
  return typed == correctCode;
}

void ParentalGate::ValidatePin() {
  bool isCorrect = IsValidated();
  AnalyticsManager::LogEvent("attempt_pin", "parent_gate", isCorrect ? "Correct" : "Incorrect");
  ShowResult(isCorrect);
  if (isCorrect) AcceptCorrectAnswer();
  else boxes->BeginReplacingWrongCode();
}

void ParentalGate::ShowResult(bool isCorrect) {
  titleIcon->object->SetActive(!isCorrect);
  title->SetText(isCorrect ? Terms::labelConfirmAdult() : Terms::labelParentalGateErrorTitle());
  messageText->SetText(isCorrect ? Terms::labelEnterNumbersBelowToGetStarted()
                                 : Terms::labelParentalGateErrorMessage());
  primaryButton->SetInteractable(!isCorrect);
}

void ParentalGate::AcceptCorrectAnswer() {
  // Copy the action and the link, because the hide action may show the gate again, which would replace them.
  Callback<> success = onSuccess;
  std::optional<std::string> link = externalLink;
  Hide();
  if (NetworkManager::Instance) NetworkManager::Instance->verifiedBy = "parent";
  if (link) Util::OpenURL(*link);
  else success.Call();
}

// --- Quitting

bool ParentalGate::CanQuit() const {
  return promptToCreateParentAccountOnQuit && UserManager::Instance && UserManager::student;
}

static void GoToLearningZone() { SceneParameters::LoadScene("MainMenu"); }

void ParentalGate::ShowQuitPopup() {
  if (!CanQuit()) return;
  const std::string& scene = Scenes::Active();
  if (UserManager::student->family_id) {
    bool canStay = scene == "MainMenu" || scene == "ScrollingConceptExplanation" || scene == "Questions";
    return canStay ? Hide() : GoToLearningZone();
  }
  choiceModal->ShowPopup({.title = Terms::labelQuitCreatingParentAccount(),
                          .message = Terms::messageQuitCreatingParentAccount(),
                          .primaryLabel = Terms::buttonYesGoToLearningZone(),
                          .secondaryLabel = Terms::buttonBack(),
                          .primaryButtonOnClick = {this, [this, scene] {
                                                     if (scene == "MainMenu") Hide();
                                                     else GoToLearningZone();
                                                   }}});
}
