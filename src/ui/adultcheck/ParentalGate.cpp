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
  textBoxes.clear();  // a copied gate already has its labels in the list
  for (const Ref<UIRoundedRect>& box : inputBoxes) textBoxes.push_back(box->object->GetInSubtree<Text>(true));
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
                                CTAButton::ButtonIcon newButtonIconRight, bool /*requiredForWebGL*/) {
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
  titleIcon->object->SetActive(false);  // the warning only appears after a wrong answer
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

  const bool isChinese = ILocalizationManager::CurrentLanguage().starts_with("zh");
  const std::string comma = isChinese ? "、" : ", ";
  const std::vector<std::string> words = NumbersAsWords();
  std::string codeInWords;
  for (char digit : correctCode) {
    if (!codeInWords.empty()) codeInWords += comma;
    codeInWords += words[digit - '0'];
  }
  codeToEnterDisplay->SetText(codeInWords);
}

void ParentalGate::ClearBoxes() {
  for (const Ref<UIRoundedRect>& box : inputBoxes) box->SetColor(unselectedBoxColour);
  for (const Ref<Text>& label : textBoxes) label->SetText("");
}

void ParentalGate::RefreshBoxes() {
  const std::string& typed = customInput->inputField->GetText();
  for (size_t i = 0; i < textBoxes.size(); ++i) {
    const bool isFilled = i < typed.size();
    const bool isNext = i == typed.size();
    textBoxes[i]->SetText(isFilled ? typed.substr(i, 1) : "");
    inputBoxes[i]->SetColor(isNext ? selectedBoxColour : unselectedBoxColour);
  }
  const bool isComplete = int(typed.size()) == codeLength;
  primaryButton->SetInteractable(isComplete);
}

// --- The answer

bool ParentalGate::IsValidated() const { return customInput->inputField->GetText() == correctCode; }

void ParentalGate::ValidatePin() {
  const bool isCorrect = IsValidated();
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

void ParentalGate::Quit(bool staysInScene) {
  if (staysInScene) Hide();
  else SceneParameters::LoadScene("MainMenu");  // the learning zone
}

void ParentalGate::ShowQuitPopup() {
  if (!CanQuit()) return;
  const std::string& scene = Scenes::Active();
  const bool isInLearningZone = scene == "MainMenu";
  const bool hasParentAccount = UserManager::student->family_id.has_value();
  if (hasParentAccount) {  // nothing is lost by quitting, so don't ask
    const bool isInLesson = scene == "ScrollingConceptExplanation" || scene == "Questions";
    return Quit(/*staysInScene=*/isInLearningZone || isInLesson);
  }

  auto quit = [this, isInLearningZone] { Quit(/*staysInScene=*/isInLearningZone); };
  choiceModal->ShowPopup({.title = Terms::labelQuitCreatingParentAccount(),
                          .message = Terms::messageQuitCreatingParentAccount(),
                          .primaryLabel = Terms::buttonYesGoToLearningZone(),
                          .secondaryLabel = Terms::buttonBack(),
                          .primaryButtonOnClick = {this, quit}});
}
