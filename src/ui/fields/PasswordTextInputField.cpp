#include "ui/fields/PasswordTextInputField.h"

#include "engine/objects/Stage.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "state/document/DayAndSeason.h"
#include "ui/adultcheck/ParentalGate.h"

COMPONENT(PasswordTextInputField)

void PasswordTextInputField::Start() {
  CustomTextInputField::Start();
  ShowPassword(showByDefault);
  visibilityButton->onClick.Add(this, [this] { ShowPassword(!isShowing, /*selectField=*/true); });
  inputField->onChange.Add(this, [this](const std::string&) { isRefused = false; });
  // Wait until the tap has been handled, because it also moves the caret.
  inputField->onSelect.Add(this, [this] { After(0, this, [this] { SelectAllIfRefused(); }); });

  if (!forgotPassword) return;
  forgotPassword->object->SetActive(showForgotPassword);
  forgotPassword->onClick.Add(this, [this] { ForgotPasswordPressed(); });
}

void PasswordTextInputField::NormalState(bool resetField, std::optional<std::string> newMessage) {
  CustomTextInputField::NormalState(resetField, std::move(newMessage));
  ShowPassword(resetField ? showByDefault : isShowing);
}

void PasswordTextInputField::ShowPassword(bool show, bool selectField) {
  isShowing = show;
  inputField->SetShowsPassword(show);
  visiblityImage->SetPicture(show ? showSprite : hideSprite);
  if (selectField) inputField->BeginEditing();
}

void PasswordTextInputField::SelectAllIfRefused() {
  if (isRefused && !isShowing) inputField->Select(0, Chars::Length(inputField->GetText()));
}

bool PasswordTextInputField::ClearIfAbandoned(bool isAwaitingReply) {
  const int length = Chars::Length(inputField->GetText());
  const bool isAbandoned = idleTimer.HasExpired(length > 0 && !isAwaitingReply);
  if (!isAbandoned) return false;
  inputField->Select(0, length);
  inputField->Backspace();  // unlike SetText, this notifies the form

  // A refused sign-in marks both the name and the password, so reset both fields. The name's text stays.
  NormalState(/*resetField=*/true);
  if (formFirstField) formFirstField->object->GetInParents<CustomTextInputField>()->NormalState();
  return true;
}

// Returns null on screens without a parental gate.
static Ref<ParentalGate> FindUsableParentalGate() {
  for (const Ref<ParentalGate>& gate : Stage::Scene().GetAllInSubtree<ParentalGate>(true)) {
    const bool canBeShown = gate->object->Parent()->IsActive();
    if (canBeShown) return gate;
  }
  return {};
}

void PasswordTextInputField::ForgotPasswordPressed() {
  const Ref<ParentalGate> gate = FindUsableParentalGate();
  if (!gate) return;  // only adults who pass the gate may open the dashboard
  const std::string page = Util::GetParentDashboardUrl() + "/password/reset";
  gate->ShowWithLink(page, {}, /*promptCreateParentAccountOnQuit=*/true);
}
