// The child drags or taps words into the gaps of a paragraph.
//
// Texts: `a` is the paragraph, "We {were} late."; `b` holds words that fit nowhere, with bars between them.
#pragma once

#include "questionstyles/gaps/TileRack.h"

class QSInsert : public TileRack {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  std::vector<std::string> answers;
  std::string placeholder;  // the room for the widest word: the width of a gap gives nothing away

  std::string Filling(int) const override { return placeholder; }
  bool IsRight() const override { return AreIn(answers); }
};
