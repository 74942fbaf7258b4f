// Turns the numbers into rows of cells. Rows are aligned to the right.
#include <algorithm>
#include <cctype>

#include "engine/ui/Layout.h"
#include "questionstyles/operation/QSOperation.h"

namespace operation {

static std::string Blanks(ptrdiff_t count) { return std::string(std::max<ptrdiff_t>(count, 0), ' '); }

static std::string PrintedSymbol(char character) {
  if (character == ' ') return "";
  return character == 'x' ? "×" : character == '-' ? "−" : std::string(1, character);
}

static Ref<SceneObject> CopyInto(const SceneObject& original, SceneObject& parent) {
  Ref<SceneObject> copy = Duplicate(original, &parent);
  copy->SetScale(1);
  return copy;
}

}  // namespace operation

// --- The four kinds of calculation

void QSOperation::PopulateEquation() {
  if (isDivision || (answers.size() > 1 && qOperator != "x")) return AddDivisionRows();
  numColumns = int(std::max(qOperand1.size(), qOperand2.size()));
  for (const std::string& part : answers) numColumns = std::max(numColumns, int(part.size()));
  if (answers.size() == 1) AddColumnSumRows();
  else AddLongMultiplicationRows();
}

void QSOperation::AddColumnSumRows() {
  PopulateText(AddRow(), qOperand1);
  SceneObject& second = AddRow();
  PopulateText(second, qOperator + operation::Blanks(numColumns - std::ssize(qOperand2) - 1) + qOperand2);
  PopulateLine(WidthOf(second));
  PopulateAnswer(AddRow(), answers.front());
}

void QSOperation::AddLongMultiplicationRows() {
  PopulateText(AddRow(), PadRow(qOperand1));
  SceneObject& second = AddRow();
  PopulateText(second, qOperator + operation::Blanks(numColumns - std::ssize(qOperand2) - 1) + qOperand2);
  PopulateLine(WidthOf(second));
  for (size_t i = 0; i + 1 < answers.size(); ++i)
    PopulateWorkingAnswer(AddRow(), (i + 2 == answers.size() ? "+" : " ") + PadRow(answers[i]));
  PopulateLine(WidthOf(second));
  PopulateAnswer(AddRow(), " " + answers.back());
}

// The quotient is at the top. In a long division, the selection only gets there after the working rows.
void QSOperation::AddDivisionRows() {
  const bool isShort = isDivision && answers.size() <= 2;
  numColumns = int(std::max(qOperand1.size(), (isShort ? answers.front() : answers.back()).size()));
  SceneObject& answerRow = AddRow();
  if (isShort) PopulateAnswer(answerRow, PadRow(answers.front()));
  SceneObject& dividend = AddRow();
  PopulateText(dividend, qOperand2 + "/");
  PopulateText(dividend, PadRow(qOperand1));
  if (!isShort) {
    for (int step = 1; step < int(answers.size()); ++step) AddDivisionStep(step);
    PopulateAnswer(answerRow, PadRow(answers.front()));
  }
  PopulateLine(WidthOf(answerRow) + cellGap)->SetSiblingIndex(answerRow.SiblingIndex() + 1);
}

// A number that is subtracted has a line below its digits.
void QSOperation::AddDivisionStep(int step) {
  const std::string& number = answers[step];
  const std::string behind = operation::Blanks(numColumns - std::ssize(number) - step / 2);
  PopulateWorkingAnswer(AddRow(), operation::Blanks(step / 2) + number + behind);
  if (step % 2 == 1) PopulateLine(EstimateRowWidth(int(number.size())), EstimateRowWidth(int(behind.size())) + cellGap);
}

// --- Rows

std::string QSOperation::PadRow(const std::string& text) const {
  return operation::Blanks(numColumns - std::ssize(text)) + text;
}

float QSOperation::EstimateRowWidth(int cells) const { return rowTemplate->Height() * cells + (cells - 1) * cellGap; }

float QSOperation::WidthOf(SceneObject& row) const {
  LayoutNow(row);
  return row.Width();
}

SceneObject& QSOperation::AddRow() { return *operation::CopyInto(*rowTemplate, *equation); }

Ref<SceneObject> QSOperation::PopulateLine(float width, float rightOffset) {
  const Ref<SceneObject> rule = operation::CopyInto(*lineTemplate, *equation), bar = rule->Find("Drawing");
  bar->SetWidth(width);
  bar->SetAnchoredPosition({-width / 2 - rightOffset, -1});
  return rule;
}

void QSOperation::PopulateText(SceneObject& row, const std::string& text) {
  int column = 0;
  for (char character : text)
    if (!AddSeparator(row, character)) AddQuestionCell(textTemplate, row, column++, character);
  RegisterRowInputs({});
}

void QSOperation::PopulateWorkingAnswer(SceneObject& row, const std::string& text) {
  std::vector<Tile> cells;
  int column = 0;
  for (char character : text) {
    if (AddSeparator(row, character)) continue;
    if (std::isdigit(character)) cells.push_back(AddWorkingCell(row, column, character));
    else AddLabel(row, character, BrandColor::EmergencyBlack);
    ++column;
  }
  RegisterRowInputs(cells);
}

void QSOperation::PopulateAnswer(SceneObject& row, const std::string& text) {
  std::vector<Tile> cells;
  int column = 0;
  for (char character : text) {
    if (AddSeparator(row, character)) continue;
    if (std::isdigit(character)) cells.push_back(AddAnswerCell(row, column, character));
    else AddLabel(row, character, BrandColor::EmergencyBlack);
    ++column;
  }
  RegisterRowInputs(cells);
}

// Divisions are worked from the left, everything else from the right.
void QSOperation::RegisterRowInputs(std::vector<Tile> newInputs) {
  if (!isDivision) std::ranges::reverse(newInputs);
  for (const Tile& cell : newInputs) {
    cell->index = int(inputTiles.size());
    inputTiles.push_back(cell);
  }
  ++totalRows;
}

// --- Cells

bool QSOperation::AddSeparator(SceneObject& row, char character) {
  if (character != '.' && character != '/') return false;
  operation::CopyInto(character == '.' ? *decimalTemplate : *vLineTemplate, row);
  return true;
}

QSOperation::Tile QSOperation::AddCell(const Tile& original, SceneObject& row, int column) {
  const Tile cell = operation::CopyInto(*original->object, row)->Get<QSOperationInputTile>();
  cell->rowIndex = totalRows;
  cell->columnIndex = column;
  return cell;
}

QSOperation::Tile QSOperation::AddLabel(SceneObject& row, char character, const Color& colour) {
  const Tile cell = AddCell(textTemplate, row, -1);
  cell->Outline()->SetEnabled(false);
  cell->Fill()->SetEnabled(false);
  cell->Script->SetText(operation::PrintedSymbol(character));
  cell->Script->SetColor(colour);
  return cell;
}

QSOperation::Tile QSOperation::AddQuestionCell(const Tile& original, SceneObject& row, int column, char character) {
  const Tile cell = AddCell(original, row, column);
  if (cell->Script) cell->Script->SetText(operation::PrintedSymbol(character));
  cell->scriptAllowed = character == ' ';
  cell->index = -2 - int(textInputs.size());
  cell->object->Get<Button>()->onClick.Add(this, [this, cell] { QuestionCellPressed(cell); });
  textInputs.push_back(cell);
  return cell;
}

QSOperation::Tile QSOperation::AddWorkingCell(SceneObject& row, int column, char character) {
  const Tile cell = AddCell(workingAnswerTemplate, row, column);
  cell->object->name = std::string("workingAreaTile") + character;
  cell->object->Get<Button>()->onClick.Add(this, [this, cell] { WorkingCellPressed(cell); });
  return cell;
}

QSOperation::Tile QSOperation::AddAnswerCell(SceneObject& row, int column, char character) {
  const Tile cell = AddCell(answerTemplate, row, column);
  cell->object->name = std::string(1, character);
  cell->SetEnabled(false);  // strokes that start here are handwriting, and mustn't be drawn on the sheet
  cell->object->Get<Button>()->onClick.Add(this, [this, cell] { SelectAnswerTile(cell->index); });
  ListenToHandwriting(cell);
  answerInputs.push_back(cell);
  return cell;
}
