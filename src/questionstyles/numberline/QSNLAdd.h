// A number line with blanks. The child types their numbers on a keypad that pops up beside each.
//
// Texts: `a` the blanked numbers, "3,7"; `b` 10 for the line 0–10, anything else for 0–20.
#pragma once

#include "questionstyles/numberline/NumberLineStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/keys/Keypad.h"

class QSNLAdd : public NumberLineStyle {
 public:
  Ref<Button> background;
  Ref<Keypad> popup;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void Update() override;
  Ref<Button> SelectedInput() const { return selectedInput; }

  FIELDS(background, popup, answerBox)

 private:
  Ref<Button> selectedInput;
  std::vector<Ref<Button>> inputAreas;  // the blanks; a locked one is switched off
  bool keypressDelay = false;           // Tab has just been taken

  void MakeBlank(const Ref<Button>& label);
  void MakePlain(Button& label, const Color& textColour);
  void Select(const Ref<Button>& blank);
  void TypeKey(const std::string& key);
  void DeleteLast();
  void Confirm();
  void ClosePopup();
  void SubmitIfComplete();
  static bool ReadsItsNumber(const SceneObject& label);
};
