// The child drags or taps words into the gaps of a paragraph.
//
// Question fields: `a` is the paragraph, "We {were} late."; `b` has words that don't fit any gap, separated by bars.
#pragma once

#include "questionstyles/gaps/TileRack.h"

class QSInsert : public TileRack {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  std::vector<std::string> answers;
  std::string placeholder;  // as wide as the widest word, so that the width of a gap doesn't give away the answer

  std::string Filling(int) const override { return placeholder; }
  bool IsCorrect() const override { return AreAnswersPlaced(answers); }
};
