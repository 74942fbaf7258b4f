#include "ui/forms/FormValidation.h"

#include "core/Constants.h"
#include "core/helpers/StringExtensions.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"

COMPONENT(FormValidation)

using FormValidationResponse = FormValidation::FormValidationResponse;
using Refusal = FormValidation::Refusal;

static FormValidationResponse Refused(std::string message, Refusal refusal = Refusal::Invalid) {
  return {false, std::move(message), refusal};
}

FormValidationResponse FormValidation::NameValidation(const Ref<RichTextField>& field,
                                                      const Ref<Dictionaries>& dictionaries) const {
  const std::string& name = field->GetText();
  if (ContainsBadWord(name, dictionaries)) return Refused(Terms::errorLabelCantUseName());
  if (name.empty()) return Refused(Terms::errorLabelEmptyName());
  return {true};
}

// --- Checks that need the backend

// Accepts a name in quotes, or a name made of letters, digits, single dots and some symbols. It must be followed by a
// domain, or by an IPv4 address in brackets.
static std::string EmailAddressExpression() {
  const std::string quotedName = R"re((".+?(?<!\\)"@))re";
  const std::string plainName = R"re((([0-9a-z]((\.(?!\.))|[-!#\$%&'\*\+/=\?\^`\{\}\|~\w])*)(?<=[0-9a-z])@))re";
  const std::string ipAddress = R"re((\[(\d{1,3}\.){3}\d{1,3}\]))re";
  const std::string domain = R"re((([0-9a-z][-0-9a-z]*[0-9a-z]*\.)+[a-z0-9][\-a-z0-9]{0,22}[a-z0-9]))re";
  const std::string name = R"re((?(?="))re" + quotedName + "|" + plainName + ")";  // quoted if it begins with a quote
  const std::string place = R"re((?(?=\[))re" + ipAddress + "|" + domain + ")";    // an address if it begins with "["
  return "^" + name + place + "$";
}

static bool IsEmailAddress(const std::string& text) {
  static const Pattern address(EmailAddressExpression(), Pattern::IgnoreCase | Pattern::DollarAtEndOnly);
  return address.IsFoundIn(text);
}

Task<FormValidationResponse> FormValidation::EmailValidation(Ref<RichTextField> field, int type) {
  std::string address = field->GetText();
  if (!IsEmailAddress(address)) co_return Refused(Terms::errorLabelInvalidEmail());
  co_return co_await CheckAvailability(address, type, Terms::errorLabelEmailInUse());
}

Task<FormValidationResponse> FormValidation::UsernameValidation(Ref<TextField> field, Ref<Dictionaries> dictionaries) {
  const std::string name = field->GetText();
  if (name.empty()) co_return Refused(Terms::errorLabelEmptyName());
  if (ContainsBadWord(name, dictionaries)) co_return Refused(Terms::errorLabelCantUseName());
  const bool hasForbiddenCharacter = name.find_first_of(forbiddenUsernameCharacters) != name.npos;
  if (hasForbiddenCharacter) co_return Refused(Terms::messageUsernameContainsInvalidCharacters());
  co_return co_await CheckAvailability(name, Constants::Student, Terms::errorLabelUsernameInUse());
}

Task<FormValidationResponse> FormValidation::CheckAvailability(std::string name, int type, std::string takenMessage) {
  const auto reply = co_await NetworkManager::Instance->CheckUsername(name, type);
  if (reply.error) {
    const bool isOffline = !NetworkManager::Instance->internetIsAvailable;
    if (isOffline) co_return Refused(Terms::messageNotConnectedToInternet(), Refusal::NotChecked);
    const bool isForUser = reply.hasBackendMessage && !reply.message.empty();
    const std::string message = isForUser ? reply.message : Terms::messageSomethingWentWrongPleaseTryAgain();
    co_return Refused(message, Refusal::NotChecked);
  }

  const bool isTaken = reply.data && !reply.data->available;
  if (isTaken) co_return Refused(takenMessage, Refusal::Taken);
  co_return FormValidationResponse{true};
}

// --- Passwords

static bool HasDigit(const std::string& password) {
  static const Pattern digit("\\p{Nd}");
  return digit.IsFoundIn(password);
}

static FormValidationResponse CheckAdultPassword(const std::string& password) {
  constexpr int minLength = 8;
  static const Pattern capital("\\p{Lu}");
  const bool isGood = Chars::Length(password) >= minLength && HasDigit(password) && capital.IsFoundIn(password);
  return isGood ? FormValidationResponse{true} : Refused(Terms::errorLabelInvalidPassword());
}

FormValidationResponse FormValidation::PasswordValidation(const Ref<RichTextField>& field) const {
  return CheckAdultPassword(field->GetText());
}

FormValidationResponse FormValidation::PasswordValidation(const Ref<TextField>& field) const {
  const bool keepsOldPassword = field->GetText().empty();
  return keepsOldPassword ? FormValidationResponse{true} : CheckAdultPassword(field->GetText());
}

// Children may have no password at all.
FormValidationResponse FormValidation::StudentPasswordValidation(const Ref<RichTextField>& field) const {
  constexpr int minLength = 3;
  const std::string& password = field->GetText();
  const bool isGood = password.empty() || (Chars::Length(password) >= minLength && HasDigit(password));
  return isGood ? FormValidationResponse{true} : Refused(Terms::errorLabelInvalidStudentPassword());
}
