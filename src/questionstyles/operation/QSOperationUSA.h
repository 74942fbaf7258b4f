// A written calculation as it's taught in the United States, on a grid. The child fills in every place of the answer,
// including the decimal point. For carried digits, they can add "regroup rows" at the top. The answer is marked as a
// whole.
#pragma once

#include "questionstyles/operation/QSOperation.h"

class QSOperationUSA : public QSOperation {
 public:
  Ref<CompositeButton> regroupButton;  // lit while keys write small digits
  Ref<Image> regroupInactiveOverlay;
  Ref<SceneObject> addButton, grid;
  std::vector<Ref<SceneObject>> delRows;  // bins that delete rows; the first is for the row nearest to the calculation
  Tile regroupTemplate;

  void AddRowPressed();
  void RemoveRowPressed(int rowIndex);
  void DoneButtonPressed() override;
  void ResetScreen() override;
  void StrikethroughPressed() override;
  void SuperscriptPressed() override;
  // Writes a number in its shortest form, so that equal numbers have equal texts: " 010,050" becomes "10.05".
  static std::string ProcessTrailingZeros(const std::string& text);

  FIELDS(regroupButton, regroupInactiveOverlay, addButton, grid, delRows, regroupTemplate)
  ACTIONS(AddRowPressed, RemoveRowPressed)

 protected:
  void RefreshEquation(bool showRemainder) override;
  void AddColumnSumRows() override;
  void AddLongMultiplicationRows() override;
  void AddDivisionStep(int step) override;
  void PopulateText(SceneObject& row, const std::string& text) override;
  void PopulateWorkingAnswer(SceneObject& row, const std::string& text) override;
  void PopulateAnswer(SceneObject& row, const std::string& text) override;
  void QuestionCellPressed(const Tile& cell) override;
  void WorkingCellPressed(const Tile& cell) override;
  void SetScript(ScriptType type) override;
  void UpdateToolbarForRemainder() override;
  bool IsResetEnabled() const override { return QSOperation::IsResetEnabled() || !regroupRows.empty(); }
  Color EmptyCellTextColour() const override { return BrandColor::Purple; }

 private:
  static constexpr int maxRegroupRows = 3;
  std::vector<Ref<SceneObject>> regroupRows;  // in the order in which they were added
  std::vector<Tile> questionBlanks;           // cells for notes next to the question's numbers

  void AddOperandRows();
  Tile AddBlank(SceneObject& row, int column);
  void PositionGrid();
  void RefreshInputs();
  void ClearNotesOnMistake();
};
