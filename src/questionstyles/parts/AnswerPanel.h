// Up to four answer buttons beside something else, mostly for the second part of a question.
//
//   <use template="questionstyles/AnswerPanel" name="mcOptions" anchor="bottom"/>
//   mcOptions->Fill(question.c, {this, [this](bool isRight) { submitStatus = isRight ? 1 : -1; }});
//
// It is a grid: `cell`, `gap` and `columns` give it another shape. Its children are the buttons, each with a coloured
// "Border" and a white "Cover", on which the text, fraction or picture stands.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/values/Color.h"
#include "ui/Callback.h"

class AnswerPanel : public Component {
 public:
  // Once. The first answer is the right one; they are shown in changing order. Blank ones and those beyond the fourth
  // are left out, and it throws when none is left. A wrong one shakes, except in the placement.
  void Fill(const std::string& field, Callback<bool> onAnswer);  // "3|2|4|6"
  void Fill(std::vector<std::string> answers, Callback<bool> onAnswer);

  const std::string& Chosen() const { return chosen; }         // the answer that was tapped last
  Ref<SceneObject> ButtonOf(const std::string& answer) const;  // empty when none shows it

  void SetBorderColor(const Color& color);  // one for all, after Fill

 private:
  std::vector<std::string> shown;  // beside the children
  std::string chosen;

  void ShowMistake();
};
