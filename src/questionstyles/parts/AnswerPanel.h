// Up to four answer buttons next to other content, mostly for the second part of a question.
//
//   <use template="questionstyles/AnswerPanel" name="mcOptions" anchor="bottom"/>
//   mcOptions->Fill(question.c, {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});
//
// The panel is a grid, so you can change its shape with `cell`, `gap` and `columns`. Its children are the buttons, each
// with a coloured "Border" and a white "Cover" that holds the text, fraction or picture.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/values/Color.h"
#include "ui/Callback.h"

class AnswerPanel : public Component {
 public:
  // Call this once. The first answer is the right one, but the buttons are in random order. Ignores blank answers and
  // any after the fourth, and throws if none are left. Wrong answers shake, except in the placement test.
  void Fill(const std::string& field, Callback<bool> onAnswer);  // "3|2|4|6"
  void Fill(std::vector<std::string> answers, Callback<bool> onAnswer);

  const std::string& Chosen() const { return chosen; }           // the answer that was tapped last
  Ref<SceneObject> FindButton(const std::string& answer) const;  // null if no button shows it

  void SetBorderColor(const Color& color);  // for all buttons; call it after Fill

 private:
  std::vector<std::string> shown;  // in the order of the buttons
  std::string chosen;

  void ShowMistake();
};
