// Base of the styles that ask for numbers on a number line from 0 to 10 or 20.
#pragma once

#include <set>

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"

class NumberLineStyle : public QuestionStyle {
 public:
  Ref<SceneObject> layout10, layout20, labels10, labels20;

  FIELDS(layout10, layout20, labels10, labels20)

 protected:
  Ref<SceneObject> labels;  // the visible line's labels: one button for each number, starting at 0

  // Shows the short line if `wantsShortLine` is true and all numbers in `a` are on it, otherwise the long one. Returns
  // the numbers in `a` that are on the line, and throws if there are none.
  std::set<int> ShowNumberLine(const Question& question, bool wantsShortLine);
  static Ref<Text> TextOf(const SceneObject& label) { return label.GetInSubtree<Text>(); }

 private:
  std::set<int> NumbersOnLine(const std::vector<std::string>& entries, int64_t questionId) const;
};
