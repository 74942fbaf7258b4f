// Decides whether a name, an email address, a username or a password may be used.
//
//   auto response = formValidation->NameValidation(firstName->inputField, dictionaries);
//   firstName->UpdateField(response.validated, response.message);
//
// Email addresses and usernames are also looked up on the backend. The word lists must have been loaded.
#pragma once

#include <optional>
#include <string>

#include "core/content/Dictionaries.h"
#include "engine/tasks/Task.h"
#include "ui/forms/RichTextField.h"

class FormValidation : public Component {
 public:
  static constexpr std::string_view forbiddenUsernameCharacters = " @\\'\"&";

  enum class Refusal { None, Invalid, Taken, NotChecked };  // NotChecked if the backend couldn't say whether it's taken
  struct FormValidationResponse {
    bool validated = false;
    std::optional<std::string> message = {};  // tells the user why it was refused
    Refusal refusal = Refusal::None;
  };

  FormValidationResponse NameValidation(const Ref<RichTextField>& field, const Ref<Dictionaries>& dictionaries) const;
  Task<FormValidationResponse> EmailValidation(Ref<RichTextField> field, int type);  // Constants::UserTypes
  Task<FormValidationResponse> UsernameValidation(Ref<TextField> field, Ref<Dictionaries> dictionaries);
  // In sign-up forms (RichTextField), an empty password is refused. In the settings (TextField), it means that the old
  // password stays.
  FormValidationResponse PasswordValidation(const Ref<RichTextField>& field) const;
  FormValidationResponse PasswordValidation(const Ref<TextField>& field) const;
  FormValidationResponse StudentPasswordValidation(const Ref<RichTextField>& field) const;

 private:
  Task<FormValidationResponse> CheckAvailability(std::string name, int type, std::string takenMessage);
};
