// A written calculation in columns, as on paper. The child writes or types each digit of the answer into its cell. They
// can also use working rows, note carried digits, strike digits through and draw.
//
// Question fields: `b`, `c` and `d` are the first number, the sign (+ - x * /) and the second number. `a` is the
// answer. In a long multiplication, the partial products come before it; in a division, the working rows and the
// remainder follow it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/colours/BrandColor.h"
#include "engine/ui/Groups.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/operation/QSOperationInputTile.h"
#include "questionstyles/parts/keys/KeypressDelay.h"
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
  virtual void SuperscriptPressed() { SmallDigitsPressed(ScriptType::Superscript); }
  void SubscriptPressed() { SmallDigitsPressed(ScriptType::Subscript); }
  void SetThickness(int index);  // chooses the pen or the eraser: penThickness or eraserThickness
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
  static constexpr int penThickness = 2, eraserThickness = 3;  // the layout file also uses these numbers

  // --- The question (QSOperation.cpp)
  std::string qOperand1, qOperator, qOperand2;
  std::vector<std::string> answers;
  bool isDivision = false;
  int remainderValue = 0;

  // In a long multiplication, the partial products come before the answer.
  const std::string& Answer() const { return qOperator == "x" ? answers.back() : answers.front(); }
  // Shows or hides the remainder, which is always the last input cell, selects a cell, and fits the calculation to the
  // screen. Call this after adding or deleting rows, too.
  virtual void RefreshEquation(bool showRemainder);

  // --- Its rows (OperationRows.cpp)
  std::vector<Tile> inputTiles;    // cells that the child writes into, in the order in which they're selected
  std::vector<Tile> answerInputs;  // the cells that are marked when the child taps Done
  std::vector<Tile> textInputs;    // cells of the question's numbers
  int numColumns = 0;
  int totalRows = 0;  // the row with the dividend counts as two, because it's filled twice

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
  static bool IsSeparator(char character) { return character == '.' || character == '/'; }
  void AddSeparator(SceneObject& row, char character);
  Tile AddCell(const Tile& original, SceneObject& row, int column);
  Tile AddLabel(SceneObject& row, char character, const Color& colour);
  Tile AddQuestionCell(const Tile& original, SceneObject& row, int column);
  void AddPrintedCell(SceneObject& row, int column, char character);
  Tile AddWorkingCell(SceneObject& row, int column);
  Tile AddAnswerCell(SceneObject& row, int column, char character);
  void RegisterRowInputs(std::vector<Tile> newInputs);

  // --- Selecting and writing (OperationInput.cpp)
  // Cells in `inputTiles` are numbered 0, 1, 2 and so on, and cells in `textInputs` -2, -3, -4 and so on.
  static constexpr int noCell = -1, firstQuestionCell = -2;
  int selectedIndex = noCell;
  ScriptType scriptType = ScriptType::Script;  // the part of a cell that keys write into

  Tile Selected() const;
  bool IsQuestionCellSelected() const { return selectedIndex <= firstQuestionCell; }
  bool IsWritingMainDigits() const { return scriptType == ScriptType::Script; }
  void SelectAnswerTile(int index);  // noCell selects the next cell to fill
  void SetNextTile();
  virtual void QuestionCellPressed(const Tile& cell);
  virtual void WorkingCellPressed(const Tile& cell);
  virtual void SetScript(ScriptType type);
  // In a division, only the question's digits can have small digits or be struck through.
  bool AreToolsAvailable() const { return !isDivision || IsQuestionCellSelected(); }
  // Enables the tools for small digits and striking through if the selected cell can have them. Call this after every
  // change of the selection, not only for the remainder.
  virtual void UpdateToolbarForRemainder();

  // --- Colours, buttons, marking (OperationMarking.cpp)
  void Recolour();
  void UpdateButtons();
  virtual bool IsResetEnabled() const;
  bool IsRemainderCorrect() const;
  bool RecogniseHandwriting();  // call this before marking; returns false if a drawing can't be read
  void Submit(bool isCorrect);
  virtual Color EmptyCellTextColour() const { return BrandColor::EmergencyBlack; }

 private:
  KeypressDelay keypressDelay;
  // True if the child has selected a cell or pressed a key since they last wrote by hand.
  bool hasLeftWrittenCell = false;

  void ReadFields(const Question& question);
  void CheckFields(const std::string& answerField) const;
  void AlignDecimalPoints();
  void SetUpToolbar();
  void SetRemainderButtonPressed(bool isPressed);
  void AddOrRemoveRemainder(bool isShown);
  void FitCalculation();
  void KeepDrawingsAt(const SceneObject& digit, const Transform& sheetToDigit);
  SceneObject& AddSecondNumberRow();
  void AddDivisionRows();
  void PopulateDigits(SceneObject& row, const std::string& text,
                      const std::function<Tile(int column, char digit)>& addCell);

  int NextCellToFill() const;
  void NumberpadButtonPressed(const std::string& key);
  std::string TextAfterKey(const QSOperationInputTile& cell, const std::string& key) const;
  void SmallDigitsPressed(ScriptType type);
  int IndexSelectedByKeys() const;
  int IndexSelectedByTab(bool isShiftHeld) const;
  int GetIndexForSelectionOffset(int columns, int rows) const;
  std::vector<Ref<GestureRecogniser>> GestureRecognisers() const {
    return fullEquation->GetAllInSubtree<GestureRecogniser>(true);
  }
  void ListenToHandwriting(const Tile& cell);
  void OnStrokeEnded(const Tile& cell, const PointerEvent& event);
  void OnDigitRead(const Tile& cell);
  void OnDigitNotRead(const Tile& cell);
  static void Wiggle(SceneObject& cell);

  void MarkRemainder();
  bool IsDoneEnabled() const;
  void ResetDrawArea(const Tile& cell);  // hides and forgets that the cell is wrong
  void HideMistake(const Tile& cell);
  void ColorDrawInputAreas();
  void ColourAnswerCell(QSOperationInputTile& cell);
  void ColorTextInputAreas();
};
