// The written sum as it is taught in the United States: it stands on a grid, every place of the answer is free, the
// point too, and carried digits go into rows that the child adds above the sum. The answer is marked as one number.
#pragma once

#include "questionstyles/operation/QSOperation.h"

class QSOperationUSA : public QSOperation {
 public:
  Ref<CompositeButton> regroupButton;  // lit while keys write small digits
  Ref<Image> regroupInactiveOverlay;
  Ref<SceneObject> addButton, grid;
  std::vector<Ref<SceneObject>> delRows;  // the first stands beside the row nearest to the sum
  Tile regroupTemplate;

  void AddRowPressed();
  void RemoveRowPressed(int rowIndex);
  void DoneButtonPressed() override;
  void ResetScreen() override;
  void StrikethroughPressed() override;
  void SuperscriptPressed() override;
  // Without what does not change its value: " 010,050" gives "10.05".
  static std::string ProcessTrailingZeros(const std::string& text);

  FIELDS(regroupButton, regroupInactiveOverlay, addButton, grid, delRows, regroupTemplate)
  ACTIONS(AddRowPressed, RemoveRowPressed)

 protected:
  void RefreshEquation(bool showRemainder) override;
  void PopulateColumnSum() override;
  void PopulateLongMultiplication() override;
  void PopulateDivisionStep(int step) override;
  void PopulateText(SceneObject& row, const std::string& text) override;
  void PopulateWorkingAnswer(SceneObject& row, const std::string& text) override;
  void PopulateAnswer(SceneObject& row, const std::string& text) override;
  void QuestionCellPressed(const Tile& cell) override;
  void WorkingCellPressed(const Tile& cell) override;
  void SetScript(int index) override;
  void UpdateToolbarForRemainder(bool remainderSelected) override;
  bool IsResetEnabled() const override { return QSOperation::IsResetEnabled() || !regroupRows.empty(); }
  Color EmptyCellTextColour() const override { return BrandColor::Purple; }

 private:
  static constexpr int maxRegroupRows = 3;
  std::vector<Ref<SceneObject>> regroupRows;  // as they were added

  void PopulateOperands();
  void RefreshInputs();
};
