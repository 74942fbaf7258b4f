#include "learningzone/placement/CalibrationExplanation.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/helpers/StringExtensions.h"
#include "learningzone/placement/BaselineIntroductionPopup.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(CalibrationExplanation)

void CalibrationExplanation::ShowPopup(Callback<> onClick) {
  object->SetActive(true);
  unixTimeStampOnOpen = Days::Now();
  AnalyticsManager::LogEvent("baseline_explanation_seen");

  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  const std::string product = FirstToUpper(CurrentStateManager::GetProduct());
  okPopup->ShowPopup({.title = isTables ? Terms::titleTimesTablesSelfAssessment() : Terms::titleAssessment(),
                      .message = ILocalizationManager::GetTranslation("labelAssessmentExplanation" + product),
                      .okButtonText = Terms::labelLetsGo(),
                      .okButtonOnClick = {this, [=, this] { CloseAndContinue(onClick); }},
                      .showCloseButton = true});
  SetButtonColor(BrandColor::ErrorRed);
  readAloudButton->SetActive(ILocalizationManager::HasVoice());
  readAloudButton->SetAsLastSibling();
}

void CalibrationExplanation::SetButtonColor(const Color& color) {
  okPopup->okButtonBorder->SetColor(color);
  okPopup->buttonText->SetColor(color);
}

void CalibrationExplanation::CloseAndContinue(const Callback<>& onContinue) {
  RecordTimeToReadPopup("ok");
  object->SetActive(false);
  if (MustSignUpBeforePlacement()) SignUpManager::Instance->ShowNextViewIfRequired();
  else onContinue.Call();
}

void CalibrationExplanation::PlayAssessmentAudio() { ExplainPlacementAloud(*audioSource); }

void CalibrationExplanation::ShowAlertModal(const std::string& message, const std::string& title,
                                            const std::string& yesButtonText, Callback<> yesButtonOnClick) {
  yesOrNoPopup->ShowPopup({.message = message,
                           .title = title,
                           .position = object->PositionInWorldUnits(),
                           .yesButtonText = yesButtonText,
                           .noButtonText = Terms::buttonBack(),
                           .yesButtonOnClick = {yesButtonOnClick},
                           .error = true});
}

void CalibrationExplanation::ClosePopup() {
  RecordTimeToReadPopup("close");
  object->SetActive(false);
}

void CalibrationExplanation::RecordTimeToReadPopup(const std::string& buttonPressed) {
  LogReadingTime(buttonPressed, unixTimeStampOnOpen);
}
