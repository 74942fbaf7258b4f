// Base of the styles that ask for numbers on the line 0–10 or 0–20.
#pragma once

#include <set>

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"

class NumberLineStyle : public QuestionStyle {
 public:
  Ref<SceneObject> layout10, layout20, labels10, labels20;

  FIELDS(layout10, layout20, labels10, labels20)

 protected:
  Ref<SceneObject> labels;  // of the line that is shown: a button for each number, from 0

  // Shows the short line if it is wanted and holds all of `a`, else the long one. Gives the numbers that `a` names,
  // and throws when none of them is on the line.
  std::set<int> ShowLine(const Question& question, bool wantsShortLine);
  static Ref<Text> TextOf(const SceneObject& label) { return label.GetBelow<Text>(); }
};
