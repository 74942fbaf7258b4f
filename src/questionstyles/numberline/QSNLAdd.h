// A number line with blanks. The child types the missing numbers on a keypad that pops up next to each blank.
//
// Question fields: `a` has the missing numbers, "3,7". If `b` is 10, the line is 0–10, otherwise 0–20.
#pragma once

#include "questionstyles/numberline/NumberLineStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/keys/KeypressDelay.h"
#include "ui/keys/Keypad.h"

class QSNLAdd : public NumberLineStyle {
 public:
  Ref<Button> background;
  Ref<Keypad> popup;
  Ref<SceneObject> arrows;  // of the keypad, one at each corner
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void Update() override;
  Ref<Button> SelectedInput() const { return selectedInput; }

  FIELDS(background, popup, arrows, answerBox)

 private:
  Ref<Button> selectedInput;
  std::vector<Ref<Button>> inputAreas;  // the blanks; each button is disabled once its number is right
  KeypressDelay keypressDelay;

  void TurnIntoBlank(const Ref<Button>& label);
  void TurnIntoPlainText(Button& label, const Color& textColour);
  void Select(const Ref<Button>& blank);
  void OpenKeypadNextTo(const SceneObject& blank);
  void ShowArrow(bool isOnRight, bool isAtBottom);
  void TypeKey(const std::string& key);
  void DeleteLastDigit();
  void Confirm();
  void ClosePopup() { popup->object->SetActive(false); }
  void SubmitIfAllCorrect();
  static bool ShowsCorrectNumber(const SceneObject& label);
};
