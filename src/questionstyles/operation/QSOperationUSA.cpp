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
  for (size_t i = 0; i + 1 < answers.size(); ++i)
    PopulateWorkingAnswer(AddRow(), (i + 2 == answers.size() ? "+" : "") + PadRow(""));
  PopulateLine(EstimateRowWidth(numColumns));
  PopulateAnswer(AddRow(), PadRow(Answer()));
}

void QSOperationUSA::AddDivisionStep(int step) {
  const bool isTakenAway = step % 2 == 1;
  PopulateWorkingAnswer(AddRow(), (isTakenAway ? "-" : "") + PadRow(""));
  if (isTakenAway) PopulateLine(EstimateRowWidth(numColumns) + cellGap);
}

// --- Rows

void QSOperationUSA::PopulateText(SceneObject& row, const std::string& text) {
  const bool isDivisor = text.contains('/');
  std::vector<Tile> blanks;
  int column = 0;
  for (char character : text) {
    if (AddSeparator(row, character)) continue;
    if (character == ' ') blanks.emplace_back(AddWorkingCell(row, column++, character))->autoNavigable = false;
    else if (std::isdigit(character) && !isDivisor) AddQuestionCell(textTemplate, row, column++, character);
    else AddLabel(row, character, operatorColour);
  }
  RegisterRowInputs(blanks);
}

// In `text`, "_" stands for the cell of a regroup row, and a space for a cell that takes a main digit.
void QSOperationUSA::PopulateWorkingAnswer(SceneObject& row, const std::string& text) {
  std::vector<Tile> cells;
  int column = 0;
  for (char character : text) {
    if (character == ' ') cells.push_back(AddWorkingCell(row, column++, character));
    else if (character == '_') AddQuestionCell(regroupTemplate, row, column++, character)->object->name = "regroupTile";
    else AddLabel(row, character, operatorColour);
  }
  RegisterRowInputs(cells);
}

void QSOperationUSA::PopulateAnswer(SceneObject& row, const std::string& text) {
  static const Pattern number(R"(^ *[0-9]*\.?[0-9]+ *$)");
  if (!number.IsFoundIn(text)) throw std::runtime_error("the answer is not a number");
  std::vector<Tile> cells;
  for (char character : text) cells.push_back(AddAnswerCell(row, int(cells.size()), character));
  RegisterRowInputs(cells);
}

// --- Regroup rows

void QSOperationUSA::AddRowPressed() {
  if (std::ssize(regroupRows) >= maxRegroupRows) return;
  SceneObject& row = AddRow();
  row.SetAsFirstSibling();
  regroupRows.push_back(&row);
  PopulateWorkingAnswer(row, std::string(numColumns, '_'));
  RefreshEquation(remainderRow->ActiveSelf());
}

void QSOperationUSA::RemoveRowPressed(int rowIndex) {
  if (rowIndex < 0 || rowIndex >= std::ssize(regroupRows)) return;
  Destroy(regroupRows[rowIndex]);
  selectedIndex = -1;
  RefreshEquation(remainderRow->ActiveSelf());
}

void QSOperationUSA::RefreshInputs() {
  std::erase_if(regroupRows, [](const Ref<SceneObject>& row) { return !row; });
  std::erase_if(textInputs, [](const Tile& cell) { return !cell; });
  for (int i = 0; i < std::ssize(textInputs); ++i) textInputs[i]->index = -2 - i;
}

void QSOperationUSA::RefreshEquation(bool showRemainder) {
  RefreshInputs();
  addButton->SetActive(!isDivision && std::ssize(regroupRows) < maxRegroupRows);
  for (size_t i = 0; i < delRows.size(); ++i) delRows[i]->SetActive(i < regroupRows.size());
  QSOperation::RefreshEquation(showRemainder);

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
  selectedIndex = cell->index;
  SetScript(cell->Script ? 1 : 2);  // a regroup cell only has a subscript
  SetNextTile();
}

void QSOperationUSA::WorkingCellPressed(const Tile& cell) {
  QSOperation::WorkingCellPressed(cell);
  if (scriptType == "Subscript") SetScript(cell->scriptAllowed ? 0 : 1);
}

void QSOperationUSA::SetScript(int index) {
  QSOperation::SetScript(index);
  regroupButton->SetEnabled(scriptType != "Script");
}

void QSOperationUSA::SuperscriptPressed() {
  Input::IgnoreSecondTap();  // a double tap would switch small digits off again
  if (scriptType == "Script") SetScript(1);
  else SetScript(IsQuestionCellSelected() && !Selected()->scriptAllowed ? 2 : 0);
  UpdateTools();
}

void QSOperationUSA::UpdateToolbarForRemainder(bool remainderSelected) {
  QSOperation::UpdateToolbarForRemainder(remainderSelected);
  const bool available = AreToolsAvailable(remainderSelected);
  regroupInactiveOverlay->object->SetActive(!available);
  regroupButton->object->Get<Button>()->SetPressable(available);
  const Ref<Graphic> label = strikethroughButton->object->Find("face/label")->Get<Graphic>();
  label->SetColor(Util::ColorFromHexValue(available ? "323232" : "878787"));
}

void QSOperationUSA::StrikethroughPressed() {
  const Tile cell = Selected();
  if (!cell) return;
  const bool isWritten = !cell->MainText().empty() || (cell->Subscript && !cell->Subscript->GetText().empty());
  cell->SetStruckThrough(!cell->IsStruckThrough() && isWritten);
}

// --- Marking

std::string QSOperationUSA::ProcessTrailingZeros(const std::string& text) {
  std::string number = Chars::ReplaceAll(Chars::ReplaceAll(text, " ", ""), ",", ".");
  number.erase(0, number.find_first_not_of('0'));
  if (number.contains('.')) number.erase(number.find_last_not_of('0') + 1);
  if (number.ends_with('.')) number.pop_back();
  return number;
}

void QSOperationUSA::DoneButtonPressed() {
  if (!RecogniseHandwriting()) return;
  std::string written;
  for (const Tile& cell : answerInputs) written += cell->MainText();
  const bool isCorrect = ProcessTrailingZeros(written) == ProcessTrailingZeros(Answer()) && IsRemainderCorrect();

  for (const Tile& cell : answerInputs) {
    const std::string text = cell->MainText(), &expected = cell->object->name;
    const bool isPoint = text == "." || text == ",";
    cell->incorrect = !isCorrect && (ParseInt(text) != ParseInt(expected) || isPoint != (expected == "."));
    if (!isCorrect) cell->SetStruckThrough(false);
  }
  for (const Tile& cell : inputTiles)
    if (!isCorrect && !cell->autoNavigable) cell->Script->SetText("");
  Submit(isCorrect);
}
