// The child replaces the red words of a paragraph by dragging other words onto them.
//
// Question fields: `a` is the paragraph, "She {goed|went} home."
#pragma once

#include "questionstyles/gaps/TileRack.h"

class QSInsertReplace : public TileRack {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  std::vector<std::string> initialValues, spaceValues;

  Rows ArrangeInRows(const std::vector<Ref<DragTile>>& shuffled) const override;
  std::string Filling(int gap) const override;
  std::string EmptyGapWord(int gap) const override { return initialValues[gap]; }
  bool IsCorrect() const override { return AreAnswersPlaced(spaceValues); }
};
