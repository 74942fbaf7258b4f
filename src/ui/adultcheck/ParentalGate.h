// The adult check that needs no account. It shows a few numbers as words, which have to be typed as digits. This keeps
// out children who can't read them.
//
//   parentalGate->ShowWithAction({this, [this] { OpenReport(); }});
//   parentalGate->ShowWithLink(Util::GetParentDashboardUrl() + "/login");
//
// `onHide` runs whenever the gate closes. After the right answer, it runs before `onSuccess`.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/adultcheck/DigitBoxes.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/fields/CustomTextInputField.h"

class ParentalGate : public ChoiceModal {
 public:
  Ref<ChoiceModal> choiceModal;         // asks for confirmation before quitting
  OptionalRef<SceneObject> quitButton;  // only shown while there is something to quit
  Color selectedBoxColour, unselectedBoxColour;
  Ref<CustomTextInputField> customInput;  // invisible, receives the digits
  Ref<Text> codeToEnterDisplay;
  std::vector<Ref<UIRoundedRect>> inputBoxes;  // one for each digit, with a label in it
  std::vector<Ref<Text>> textBoxes;            // the labels in inputBoxes
  bool promptToCreateParentAccountOnQuit = true;
  Callback<> onHide, onSuccess;
  Ref<DigitBoxes> boxes;
  int codeLength = 0;
  std::string correctCode;
  std::optional<std::string> externalLink, promptHeader, promptText;
  CTAButton::ButtonIcon buttonIconRight = CTAButton::ButtonIcon::Unlock;

  // All text has a default. If a function has no parameter for a setting, the setting keeps its value from the previous
  // call.
  void ShowWithAction(Callback<> onSuccess, std::optional<std::string> promptText = {},
                      bool promptCreateParentAccountOnQuit = false, Callback<> onHide = {},
                      std::optional<std::string> promptHeader = {});
  // Opens the link in the browser after the right answer. `requiredForWebGL` has no effect.
  void ShowWithLink(std::string externalLink, std::optional<std::string> promptText = {},
                    bool promptCreateParentAccountOnQuit = false, Callback<> onHide = {},
                    CTAButton::ButtonIcon buttonIconRight = CTAButton::ButtonIcon::Unlock,
                    bool requiredForWebGL = false);
  void Show(bool promptCreateParentAccountOnQuit);
  void Hide();

  // The layout file calls these.
  void ValidatePin();
  void ShowQuitPopup();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  bool IsValidated() const;
  static std::vector<std::string> NumbersAsWords();  // "zero" to "nine"
  // True if a developer has turned off both adult checks. This never happens in a released app.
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
  void ShowResult(bool isCorrect);
  void AcceptCorrectAnswer();
  void RunHideAction();
  bool CanQuit() const;
  void Quit(bool staysInScene);
};
