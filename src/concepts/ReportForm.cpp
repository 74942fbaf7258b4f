#include "concepts/ReportForm.h"

#include "core/Util.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Screenshot.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(ReportForm)

void ReportForm::ShowForm(Subject newSubject) {
  subject = std::move(newSubject);
  onEditCallback = {this, [this] { DefaultButtonValidation(); }};
  modal->GetOrAdd<Group>()->SetOpacity(1);  // ShowOutcome hides the form
  ShowPopup({.title = subject.title,
             .message = Terms::messageTellUsAboutWhatsWrong(),
             .primaryLabel = Terms::buttonSubmitReport(),
             .secondaryMessage = Terms::messageYouCantUseThatWord(),
             .primaryRightIcon = CTAButton::ButtonIcon::Submit,
             .primaryButtonOnClick = {this, [this] { ReportPressed(); }},
             // People tap outside the form to close the tablet's keyboard. That mustn't discard what they have typed.
             .ignoreBackgroundOnClick = true,
             .keepOpenOnPress = true});
}

// Returns the server's number for the type of user.
int ReportForm::GetGrownupType() {
  constexpr int teacher = 3, parent = 5, unknown = -1;
  const std::string& verifiedBy = NetworkManager::Instance->verifiedBy;
  if (verifiedBy == "teacher") return teacher;
  if (verifiedBy == "parent") return parent;
  return unknown;
}

Task<void> ReportForm::ReportPressed() {
  constexpr int maxMessageLength = 1023;
  if (isSending) co_return;
  ScopedFlag busy(this, isSending);
  const std::string message = Util::ParseUTF8(Chars::Part(Input()->GetText(), 0, maxMessageLength));
  Input()->EndEditing();

  const std::string screenshot = co_await TakeScreenshotWithoutForm();
  const bool wasAccepted = co_await Send(message, screenshot);
  if (wasAccepted) Remember();
  ShowOutcome(wasAccepted);
}

// Hides the form for one frame, so that it isn't in the screenshot.
Task<std::string> ReportForm::TakeScreenshotWithoutForm() {
  const Ref<Group> card = modal->GetOrAdd<Group>();
  const float cardOpacity = card->Opacity();
  const float backgroundOpacity = background->Opacity();
  card->SetOpacity(0);
  background->SetOpacity(0);

  co_await EndOfFrame();
  std::string screenshot = ScreenshotAsJpeg(/*quality=*/50);
  card->SetOpacity(cardOpacity);
  background->SetOpacity(backgroundOpacity);
  co_return screenshot;
}

Task<bool> ReportForm::Send(std::string message, std::string screenshot) {
  ScopedLoadingOverlay cover(/*style=*/{}, /*isModal=*/true, {Terms::loadingSendingYourMessage()});
  const Student sender = UserManager::HasAccount() ? *UserManager::student : Student{.id = -1};  // guests have no ID
  const Platform::Device& device = Platform::ThisDevice();
  const auto reply = co_await std::invoke(subject.send, *NetworkManager::Instance, sender.id, sender.api_token,
                                          subject.id, message, Util::GetCurrentAppVersion(), device.model,
                                          Util::GetPlatformName(), device.system, screenshot, GetGrownupType());
  co_return !reply.error;
}

Json ReportForm::IdsReportedToday(const std::string& stateProperty, const std::string& idsName) {
  const Json reported = CurrentStateManager::GetJsonProperty<Json>(stateProperty, productSection, Json::Object());
  const bool isFromToday = reported.Get("currentDay", int64_t(0)) >= Days::Today();
  const Json ids = reported[idsName];
  return isFromToday && ids.IsList() ? ids : Json::List();
}

// Adds the report to today's list. A question on it can't be reported again until tomorrow.
void ReportForm::Remember() const {
  Json ids = IdsReportedToday(subject.stateProperty, subject.idsName);
  ids.Add(subject.id);
  const Json reported = Json::Object({{subject.idsName, ids}, {"currentDay", Days::Today()}});
  CurrentStateManager::SetJsonProperty(subject.stateProperty, reported, productSection);
}

// Moves the child on in either case, even if sending the report has failed.
void ReportForm::ShowOutcome(bool wasAccepted) {
  const Callback<> moveOn(this, [this] { ConfirmationPressed(); });
  Content outcome = {.title = subject.thanksTitle,
                     .message = Terms::messageReportSentToCurriculumTeamForInvestigation(),
                     .primaryLabel = Terms::buttonContinue(),
                     .secondaryMessage = subject.remainsMessage,
                     .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                     .primaryButtonOnClick = moveOn,
                     .closeButtonOnClick = moveOn,
                     .ignoreBackgroundOnClick = true};
  if (!wasAccepted) {
    outcome.title = Terms::labelError();
    outcome.message = NetworkManager::Instance->internetIsAvailable ? subject.errorMessage : subject.offlineMessage;
    outcome.secondaryMessage.reset();
    outcome.titleIcon = TitleIcon::Warning;
  }

  modal->GetOrAdd<Group>()->SetOpacity(0);  // the form is larger than the outcome, and would be visible behind it
  choiceModal->ShowPopup(outcome);
}
