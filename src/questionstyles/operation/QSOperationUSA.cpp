#include "questionstyles/operation/QSOperationUSA.h"

#include <algorithm>
#include <cctype>

#include "core/Util.h"
#include "core/helpers/StringExtensions.h"

QUESTION_STYLE(QSOperationUSA, {"operationusa"})

// --- The kinds of calculation

void QSOperationUSA::AddOperandRows() {
  PopulateText(AddRow(), PadRow(qOperand1));
  PopulateText(AddRow(), qOperator + PadRow(qOperand2));
  PopulateLine(EstimateRowWidth(numColumns));
}

void QSOperationUSA::AddColumnSumRows() {
  AddOperandRows();
  PopulateAnswer(AddRow(), PadRow(Answer()));
}

void QSOperationUSA::AddLongMultiplicationRows() {
  AddOperandRows();
  const size_t partialProducts = answers.size() - 1;
  for (size_t i = 0; i < partialProducts; ++i) {
    const bool isLast = i + 1 == partialProducts;
    const std::string sign = isLast ? "+" : "";
    PopulateWorkingAnswer(AddRow(), sign + PadRow(""));
  }
  PopulateLine(EstimateRowWidth(numColumns));
  PopulateAnswer(AddRow(), PadRow(Answer()));
}

// Odd steps are numbers to subtract, with a minus sign and a line below.
void QSOperationUSA::AddDivisionStep(int step) {
  const bool isSubtracted = step % 2 == 1;
  const std::string sign = isSubtracted ? "-" : "";
  PopulateWorkingAnswer(AddRow(), sign + PadRow(""));
  if (isSubtracted) PopulateLine(EstimateRowWidth(numColumns) + cellGap);
}

// --- Rows

// Adds a cell next to a number. The child may write a digit into it, but it's never selected automatically.
QSOperationUSA::Tile QSOperationUSA::AddBlank(SceneObject& row, int column) {
  const Tile blank = AddWorkingCell(row, column);
  blank->autoNavigable = false;
  questionBlanks.push_back(blank);
  return blank;
}

void QSOperationUSA::PopulateText(SceneObject& row, const std::string& text) {
  const bool isDivisor = text.contains('/');
  std::vector<Tile> blanks;
  int column = 0;
  for (char character : text) {
    const bool takesSmallDigits = std::isdigit(character) && !isDivisor;
    if (IsSeparator(character)) {
      AddSeparator(row, character);
    } else if (character == ' ') {
      blanks.push_back(AddBlank(row, column));
      ++column;
    } else if (takesSmallDigits) {
      AddPrintedCell(row, column, character);
      ++column;
    } else {
      AddLabel(row, character, operatorColour);
    }
  }
  RegisterRowInputs(blanks);
}

// Adds an empty cell for each space, and prints the sign.
void QSOperationUSA::PopulateWorkingAnswer(SceneObject& row, const std::string& text) {
  std::vector<Tile> cells;
  int column = 0;
  for (char character : text) {
    if (character == ' ') {
      cells.push_back(AddWorkingCell(row, column));
      ++column;
    } else {
      AddLabel(row, character, operatorColour);
    }
  }
  RegisterRowInputs(cells);
}

void QSOperationUSA::PopulateAnswer(SceneObject& row, const std::string& text) {
  static const Pattern number(R"(^ *[0-9]*\.?[0-9]+ *$)");
  if (!number.IsFoundIn(text)) throw std::runtime_error("the answer is not a number");

  std::vector<Tile> cells;
  for (char character : text) {
    const int column = int(cells.size());
    cells.push_back(AddAnswerCell(row, column, character));
  }
  RegisterRowInputs(cells);
}

// --- Regroup rows

void QSOperationUSA::AddRowPressed() {
  if (std::ssize(regroupRows) >= maxRegroupRows) return;
  Input::IgnoreSecondTap();  // a double tap would add two rows
  SceneObject& row = AddRow();
  row.SetAsFirstSibling();
  regroupRows.push_back(&row);
  for (int column = 0; column < numColumns; ++column) AddQuestionCell(regroupTemplate, row, column);
  RefreshEquation(remainderRow->ActiveSelf());
}

void QSOperationUSA::RemoveRowPressed(int rowIndex) {
  if (rowIndex < 0 || rowIndex >= std::ssize(regroupRows)) return;
  Input::IgnoreSecondTap();  // the next row's bin may now be under the finger
  Destroy(regroupRows[rowIndex]);
  selectedIndex = noCell;
  RefreshEquation(remainderRow->ActiveSelf());
}

// Forgets the cells of deleted rows, and numbers the remaining ones again.
void QSOperationUSA::RefreshInputs() {
  std::erase_if(regroupRows, [](const Ref<SceneObject>& row) { return !row; });
  std::erase_if(textInputs, [](const Tile& cell) { return !cell; });
  for (int i = 0; i < std::ssize(textInputs); ++i) textInputs[i]->index = firstQuestionCell - i;
}

void QSOperationUSA::RefreshEquation(bool showRemainder) {
  RefreshInputs();
  const bool canAddRow = !isDivision && std::ssize(regroupRows) < maxRegroupRows;
  addButton->SetActive(canAddRow);
  for (size_t i = 0; i < delRows.size(); ++i) delRows[i]->SetActive(i < regroupRows.size());
  QSOperation::RefreshEquation(showRemainder);
  PositionGrid();
}

// The grid is behind the digits, but not behind the signs to their left.
void QSOperationUSA::PositionGrid() {
  grid->SetAsFirstSibling();
  Edges offsets = grid->OffsetsFromAnchors();
  offsets.left = equation->Width() - EstimateRowWidth(numColumns) - cellGap;
  grid->SetOffsetsFromAnchors(offsets);
}

void QSOperationUSA::ResetScreen() {
  for (const Ref<SceneObject>& row : regroupRows) Destroy(row);
  RefreshInputs();
  QSOperation::ResetScreen();
}

// --- Taps and tools

void QSOperationUSA::QuestionCellPressed(const Tile& cell) {
  const bool isRegroupCell = !cell->Script;  // it only has a subscript
  selectedIndex = cell->index;
  SetScript(isRegroupCell ? ScriptType::Subscript : ScriptType::Superscript);
  Recolour();
  UpdateToolbarForRemainder();
}

// A working cell takes no small digits below the main ones.
void QSOperationUSA::WorkingCellPressed(const Tile& cell) {
  QSOperation::WorkingCellPressed(cell);
  const bool isWritingBelow = scriptType == ScriptType::Subscript;
  if (isWritingBelow) SetScript(ScriptType::Script);
}

void QSOperationUSA::SetScript(ScriptType type) {
  QSOperation::SetScript(type);
  regroupButton->SetEnabled(!IsWritingMainDigits());
}

// Switches between main digits and small ones. A printed digit only takes small ones: first those above it, and after
// another press, those below it.
void QSOperationUSA::SuperscriptPressed() {
  Input::IgnoreSecondTap();  // a double tap would switch small digits off again
  const bool takesOnlySmallDigits = Selected() && !Selected()->TakesMainDigit();
  if (IsWritingMainDigits()) SetScript(ScriptType::Superscript);
  else if (takesOnlySmallDigits) SetScript(ScriptType::Subscript);
  else SetScript(ScriptType::Script);
  UpdateToolbarForRemainder();
}

void QSOperationUSA::UpdateToolbarForRemainder() {
  QSOperation::UpdateToolbarForRemainder();
  const bool available = AreToolsAvailable();
  regroupInactiveOverlay->object->SetActive(!available);
  regroupButton->object->Get<Button>()->SetPressable(available);

  const Ref<Graphic> strikethroughLabel = strikethroughButton->object->Find("face/label")->Get<Graphic>();
  strikethroughLabel->SetColor(Util::ColorFromHexValue(available ? "323232" : "878787"));
}

// Only strikes through cells with a digit in them.
void QSOperationUSA::StrikethroughPressed() {
  const Tile cell = Selected();
  if (!cell) return;
  const bool hasMainDigit = !cell->MainText().empty();
  const bool hasSubscript = cell->Subscript && !cell->Subscript->GetText().empty();
  const bool isWritten = hasMainDigit || hasSubscript;
  cell->SetStruckThrough(isWritten && !cell->IsStruckThrough());
  UpdateButtons();
}

// --- Marking

std::string QSOperationUSA::ProcessTrailingZeros(const std::string& text) {
  const std::string withoutSpaces = Chars::ReplaceAll(text, " ", "");
  std::string number = Chars::ReplaceAll(withoutSpaces, ",", ".");
  number.erase(0, number.find_first_not_of('0'));
  if (number.contains('.')) number.erase(number.find_last_not_of('0') + 1);
  if (number.ends_with('.')) number.pop_back();
  return number;
}

// Returns true if the number stays the same without this character, as 2.50 does without its last one. The child may
// then leave its cell empty.
static bool MayBeLeftOut(const std::string& number, int index) {
  std::string shorterNumber = number;
  shorterNumber.erase(index, 1);
  return QSOperationUSA::ProcessTrailingZeros(shorterNumber) == QSOperationUSA::ProcessTrailingZeros(number);
}

static bool HoldsExpectedCharacter(const QSOperationInputTile& cell) {
  const std::string text = cell.MainText();
  const bool isPoint = text == "." || text == ",";
  const bool isPointExpected = cell.expected == ".";
  return ParseInt(text) == ParseInt(cell.expected) && isPoint == isPointExpected;
}

void QSOperationUSA::DoneButtonPressed() {
  if (!RecogniseHandwriting()) return;
  std::string written, expected;
  for (const Tile& cell : answerInputs) {
    written += cell->MainText();
    expected += cell->expected;
  }
  const bool isAnswerCorrect = ProcessTrailingZeros(written) == ProcessTrailingZeros(expected);
  const bool isCorrect = isAnswerCorrect && IsRemainderCorrect();

  for (int i = 0; i < std::ssize(answerInputs); ++i) {
    QSOperationInputTile& cell = *answerInputs[i];
    const bool isEmpty = cell.MainText().empty();
    const bool isCellCorrect = isEmpty ? MayBeLeftOut(expected, i) : HoldsExpectedCharacter(cell);
    cell.incorrect = !isCorrect && !isCellCorrect;
  }
  if (!isCorrect) ClearNotesOnMistake();
  Submit(isCorrect);
}

// The digits of the answer and the working stay, so that the child only has to correct the wrong ones.
void QSOperationUSA::ClearNotesOnMistake() {
  for (const Tile& cell : answerInputs) cell->SetStruckThrough(false);
  for (const Tile& blank : questionBlanks) blank->Script->SetText("");
}
