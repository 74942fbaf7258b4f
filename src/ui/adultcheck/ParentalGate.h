// The check that needs no account: a few numbers in words, to be typed as digits. A child who can't read them stays
// outside.
//
//   parentalGate->ShowWithAction({this, [this] { OpenReport(); }});
//   parentalGate->ShowWithLink(Util::GetParentDashboardUrl() + "/login");
//
// The hide action runs whenever the gate goes: after the right answer before the success action, and alone when the
// gate was closed.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/adultcheck/DigitBoxes.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/fields/CustomTextInputField.h"

class ParentalGate : public ChoiceModal {
 public:
  Ref<ChoiceModal> choiceModal;      // asks whether to stop here
  Optional<SceneObject> quitButton;  // only while there is something to quit
  Color selectedBoxColour, unselectedBoxColour;
  Ref<CustomTextInputField> customInput;  // unseen, gets the digits
  Ref<Text> codeToEnterDisplay;
  std::vector<Ref<UIRoundedRect>> inputBoxes;  // one for each digit, with a text in it
  std::vector<Ref<Text>> textBoxes;            // these texts
  bool promptToCreateParentAccountOnQuit = true;
  Callback<> onHide, onSuccess;
  Ref<DigitBoxes> boxes;
  int codeLength = 0;
  std::string correctCode;
  std::optional<std::string> externalLink, promptHeader, promptText;
  CTAButton::ButtonIcon buttonIconRight = CTAButton::ButtonIcon::Unlock;

  // Every text has a default. What a request doesn't name stays as the last one left it.
  void ShowWithAction(Callback<> onSuccess, std::optional<std::string> promptText = {},
                      bool promptCreateParentAccountOnQuit = false, Callback<> onHide = {},
                      std::optional<std::string> promptHeader = {});
  // In the browser.
  void ShowWithLink(std::string externalLink, std::optional<std::string> promptText = {},
                    bool promptCreateParentAccountOnQuit = false, Callback<> onHide = {},
                    CTAButton::ButtonIcon buttonIconRight = CTAButton::ButtonIcon::Unlock,
                    bool requiredForWebGL = false);
  void Show(bool promptCreateParentAccountOnQuit);
  void Hide();

  // Bound in the layout file.
  void ValidatePin();
  void ShowQuitPopup();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  bool IsValidated() const;
  static std::vector<std::string> NumbersAsWords();  // "zero" to "nine"
  // Developers may switch both adult checks off. A released app never does.
  static bool IsBypassed();

  void Awake() override;

  FIELDS(choiceModal, quitButton, selectedBoxColour, unselectedBoxColour, customInput, boxes, codeToEnterDisplay,
         inputBoxes)
  ACTIONS(ValidatePin, ShowQuitPopup)

 private:
  void SetUpPopup();
  void ClearBoxes();
  void GenerateCode();
  void RefreshBoxes();
  void ShowResult(bool right);
  void AcceptCorrectAnswer();
  void RunHideAction();
  bool CanQuit() const;
};
