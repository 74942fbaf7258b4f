// A written calculation in columns, as on paper. The child writes or types each digit of the answer into its cell. They
// can also use working rows, note carried digits, strike digits through and draw.
//
// Question fields: `b`, `c` and `d` are the first number, the sign (+ - x * /) and the second number. `a` is the
// answer. In a long multiplication, the partial products come before it; in a division, the working rows and the
// remainder follow it.
#pragma once

#include <string>
#include <vector>

#include "core/colours/BrandColor.h"
#include "engine/ui/Groups.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/operation/QSOperationInputTile.h"
#include "ui/buttons/CompositeButton.h"
#include "ui/keys/GestureRecogniser.h"
#include "ui/keys/Keypad.h"

class QSOperation : public QuestionStyle {
 public:
  using Tile = Ref<QSOperationInputTile>;

  Ref<CompositeButton> eraserButton, handwritingButton, doneButton, remainderButton, resetButton;
  Ref<Button> strikethroughButton, subscriptButton, superscriptButton;
  Ref<Image> subscriptInactiveOverlay, superscriptInactiveOverlay, strikethroughInactiveOverlay;
  Ref<SceneObject> decimalTemplate, vLineTemplate, lineTemplate, rowTemplate;
  Tile answerTemplate, textTemplate, workingAnswerTemplate, remainder;
  float cellGap = 0;  // between the cells of a row
  Ref<SceneObject> equationBounds, fullEquation, equation, remainderRow, toolbar;
  Ref<Keypad> numberPad;
  Ref<QSOperationCanvas> canvas;
  Color remainderDownColour, remainderUpColour;

  void LoadQuestion(const Question& questionData) override;

  // --- Called from the layout file
  virtual void DoneButtonPressed();
  virtual void ResetScreen();
  virtual void StrikethroughPressed();
  virtual void SuperscriptPressed() { SmallDigitsPressed(1, superscriptInactiveOverlay); }
  void SubscriptPressed() { SmallDigitsPressed(2, subscriptInactiveOverlay); }
  void SetThickness(int index);  // 2: the pen, 3: the eraser
  void RemainderPressed() { RefreshEquation(!remainderRow->ActiveSelf()); }

  void Update() override;  // handles Tab and the arrow keys

  FIELDS(eraserButton, handwritingButton, doneButton, remainderButton, resetButton, strikethroughButton,
         subscriptButton, superscriptButton, subscriptInactiveOverlay, superscriptInactiveOverlay,
         strikethroughInactiveOverlay, decimalTemplate, vLineTemplate, lineTemplate, rowTemplate, answerTemplate,
         textTemplate, workingAnswerTemplate, remainder, cellGap, equationBounds, fullEquation, equation, remainderRow,
         toolbar, numberPad, canvas, remainderDownColour, remainderUpColour)
  ACTIONS(DoneButtonPressed, ResetScreen, StrikethroughPressed, SuperscriptPressed, SubscriptPressed, SetThickness,
          RemainderPressed)

 protected:
  static constexpr Color operatorColour = BrandColor::SetShade(BrandColor::Purple, 0.4f);
  static constexpr Color unselectedAnswerBorderColour = BrandColor::SetSaturation(BrandColor::Purple, 0.2f);
  static constexpr Color unselectedTextBorderColour = BrandColor::SetSaturation(BrandColor::Purple, 0.05f);
  static constexpr Color unselectedWorkingAnswerBorderColour = BrandColor::SetSaturation(BrandColor::Purple, 0.1f);

  // --- The question (QSOperation.cpp)
  std::string qOperand1, qOperator, qOperand2;
  std::vector<std::string> answers;
  bool isDivision = false;
  int remainderValue = 0;

  const std::string& Answer() const { return qOperator == "x" ? answers.back() : answers.front(); }
  virtual void RefreshEquation(bool showRemainder);

  // --- Its rows (OperationRows.cpp)
  std::vector<Tile> inputTiles;    // cells that the child writes into, in the order in which they're selected
  std::vector<Tile> answerInputs;  // the cells that are marked when the child taps Done
  std::vector<Tile> textInputs;    // cells of the question's numbers
  int numColumns = 0, totalRows = 0;

  void PopulateEquation();
  virtual void AddColumnSumRows();
  virtual void AddLongMultiplicationRows();
  virtual void AddDivisionStep(int step);
  virtual void PopulateText(SceneObject& row, const std::string& text);
  virtual void PopulateWorkingAnswer(SceneObject& row, const std::string& text);
  virtual void PopulateAnswer(SceneObject& row, const std::string& text);
  Ref<SceneObject> PopulateLine(float width, float rightOffset = 0);
  std::string PadRow(const std::string& text) const;
  float EstimateRowWidth(int cells) const;
  float WidthOf(SceneObject& row) const;
  SceneObject& AddRow();
  bool AddSeparator(SceneObject& row, char character);  // returns false unless it's a decimal point or a slash
  Tile AddCell(const Tile& original, SceneObject& row, int column);
  Tile AddLabel(SceneObject& row, char character, const Color& colour);
  Tile AddQuestionCell(const Tile& original, SceneObject& row, int column, char character);
  Tile AddWorkingCell(SceneObject& row, int column, char character);
  Tile AddAnswerCell(SceneObject& row, int column, char character);
  void RegisterRowInputs(std::vector<Tile> newInputs);

  // --- Selecting and writing (OperationInput.cpp)
  // 0 or more: an index in `inputTiles`. -2 or less: a cell in `textInputs`. -1: no cell is selected.
  int selectedIndex = -1;
  std::string scriptType = "Script";  // the part that keys write into: "Script", "Superscript" or "Subscript"

  Tile Selected() const;
  bool IsQuestionCellSelected() const { return selectedIndex <= -2; }
  void SelectAnswerTile(int index);
  void SetNextTile();
  virtual void QuestionCellPressed(const Tile& cell);
  virtual void WorkingCellPressed(const Tile& cell);
  virtual void SetScript(int index);  // 0: the main digit, 1: above it, 2: below it
  virtual void UpdateToolbarForRemainder(bool remainderSelected);
  bool AreToolsAvailable(bool remainderSelected) const;
  void UpdateTools() { UpdateToolbarForRemainder(selectedIndex == remainder->index); }

  // --- Colours, buttons, marking (OperationMarking.cpp)
  void Recolour();
  void UpdateButtons();
  virtual bool IsResetEnabled() const;
  bool IsRemainderCorrect() const;
  bool RecogniseHandwriting();  // call this before marking; returns false if a drawing can't be read
  void Submit(bool isCorrect);
  virtual Color EmptyCellTextColour() const { return BrandColor::EmergencyBlack; }

 private:
  Routine keypressDelay;
  bool hasLeftWrittenCell =
      false;  // true if the child has selected a cell or pressed a key since they last wrote by hand

  void ReadFields(const Question& question);
  void AlignDecimalPoints(const std::string& answer);
  void AddDivisionRows();

  void NumberpadButtonPressed(const std::string& number);
  void SmallDigitsPressed(int mode, const Ref<Image>& cover);
  int SelectionStepFromKeys() const;
  int GetIndexForSelectionOffset(int x, int y) const;
  Routine WaitBetweenKeys();
  std::vector<Ref<GestureRecogniser>> GestureRecognisers() const {
    return fullEquation->GetAllInSubtree<GestureRecogniser>(true);
  }
  void ListenToHandwriting(const Tile& cell);
  static void Wiggle(SceneObject& cell);

  bool IsDoneEnabled() const;
  void ResetDrawArea(const Tile& cell);
  void ResetWritingColour(const Tile& cell);
  void ColorDrawInputAreas();
  void ColorTextInputAreas();
};
