// Turns the numbers into rows of cells. Rows are aligned to the right.
#include <algorithm>
#include <cctype>

#include "engine/ui/Layout.h"
#include "questionstyles/operation/QSOperation.h"

namespace operation {

static std::string Blanks(ptrdiff_t count) { return std::string(std::max<ptrdiff_t>(count, 0), ' '); }

static std::string PrintedSymbol(char character) {
  if (character == ' ') return "";
  if (character == 'x') return "×";
  if (character == '-') return "−";
  return std::string(1, character);
}

static Ref<SceneObject> CopyInto(const SceneObject& original, SceneObject& parent) {
  Ref<SceneObject> copy = Duplicate(original, &parent);
  copy->SetScale(1);
  return copy;
}

}  // namespace operation

// --- The four kinds of calculation

void QSOperation::PopulateEquation() {
  if (isDivision) return AddDivisionRows();

  numColumns = int(std::max(qOperand1.size(), qOperand2.size()));
  for (const std::string& number : answers) numColumns = std::max(numColumns, int(number.size()));
  const bool isLongMultiplication = qOperator == "x" && answers.size() > 1;
  if (isLongMultiplication) AddLongMultiplicationRows();
  else AddColumnSumRows();
}

// Adds the row with the second number, and the sign at its left end.
SceneObject& QSOperation::AddSecondNumberRow() {
  const std::string blanks = operation::Blanks(numColumns - std::ssize(qOperand2) - 1);
  SceneObject& row = AddRow();
  PopulateText(row, qOperator + blanks + qOperand2);
  return row;
}

void QSOperation::AddColumnSumRows() {
  PopulateText(AddRow(), qOperand1);
  SceneObject& secondNumber = AddSecondNumberRow();
  PopulateLine(WidthOf(secondNumber));
  PopulateAnswer(AddRow(), answers.front());
}

void QSOperation::AddLongMultiplicationRows() {
  PopulateText(AddRow(), PadRow(qOperand1));
  SceneObject& secondNumber = AddSecondNumberRow();
  PopulateLine(WidthOf(secondNumber));

  const size_t partialProducts = answers.size() - 1;
  for (size_t i = 0; i < partialProducts; ++i) {
    const bool isLast = i + 1 == partialProducts;
    const std::string sign = isLast ? "+" : " ";
    PopulateWorkingAnswer(AddRow(), sign + PadRow(answers[i]));
  }
  PopulateLine(WidthOf(secondNumber));
  PopulateAnswer(AddRow(), " " + answers.back());
}

// `answers` begins with the quotient, which is shown at the top. After it come the numbers of the working rows, the
// last of which is the remainder. A short division has no working rows, and only has a remainder if there is one.
// The selection only gets to the quotient after the working rows.
void QSOperation::AddDivisionRows() {
  const bool isLong = answers.size() > 2;
  const std::string& quotient = answers.front();
  numColumns = int(std::max({qOperand1.size(), quotient.size(), answers.back().size()}));

  SceneObject& quotientRow = AddRow();
  if (!isLong) PopulateAnswer(quotientRow, PadRow(quotient));
  // "3/" is shown as a 3 and a vertical line.
  SceneObject& dividendRow = AddRow();
  PopulateText(dividendRow, qOperand2 + "/");
  PopulateText(dividendRow, PadRow(qOperand1));
  if (isLong) {
    for (int step = 1; step < int(answers.size()); ++step) AddDivisionStep(step);
    PopulateAnswer(quotientRow, PadRow(quotient));
  }

  const Ref<SceneObject> lineBelowQuotient = PopulateLine(WidthOf(quotientRow) + cellGap);
  lineBelowQuotient->SetSiblingIndex(quotientRow.SiblingIndex() + 1);
}

// Odd steps are numbers to subtract, which have a line below their digits. The step after each of them is the
// difference, which begins one column further to the right.
void QSOperation::AddDivisionStep(int step) {
  const std::string& number = answers[step];
  const int columnsBefore = step / 2;
  const std::string blanksBefore = operation::Blanks(columnsBefore);
  const std::string blanksAfter = operation::Blanks(numColumns - std::ssize(number) - columnsBefore);
  PopulateWorkingAnswer(AddRow(), blanksBefore + number + blanksAfter);

  const bool isSubtracted = step % 2 == 1;
  if (!isSubtracted) return;
  const float lineWidth = EstimateRowWidth(int(number.size()));
  const float widthAfter = EstimateRowWidth(int(blanksAfter.size())) + cellGap;
  PopulateLine(lineWidth, widthAfter);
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
  const Ref<SceneObject> line = operation::CopyInto(*lineTemplate, *equation);
  const Ref<SceneObject> drawing = line->Find("Drawing");
  drawing->SetWidth(width);
  drawing->SetAnchoredPosition({-width / 2 - rightOffset, -1});
  return line;
}

void QSOperation::PopulateText(SceneObject& row, const std::string& text) {
  int column = 0;
  for (char character : text) {
    if (IsSeparator(character)) {
      AddSeparator(row, character);
      continue;
    }
    AddPrintedCell(row, column, character);
    ++column;
  }
  ++totalRows;
}

void QSOperation::PopulateWorkingAnswer(SceneObject& row, const std::string& text) {
  PopulateDigits(row, text, [&](int column, char) { return AddWorkingCell(row, column); });
}

void QSOperation::PopulateAnswer(SceneObject& row, const std::string& text) {
  PopulateDigits(row, text, [&](int column, char digit) { return AddAnswerCell(row, column, digit); });
}

// Adds a cell for each digit, and prints everything else.
void QSOperation::PopulateDigits(SceneObject& row, const std::string& text,
                                 const std::function<Tile(int column, char digit)>& addCell) {
  std::vector<Tile> cells;
  int column = 0;
  for (char character : text) {
    if (IsSeparator(character)) {
      AddSeparator(row, character);
      continue;
    }
    if (std::isdigit(character)) cells.push_back(addCell(column, character));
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

void QSOperation::AddSeparator(SceneObject& row, char character) {
  const bool isDecimalPoint = character == '.';
  operation::CopyInto(isDecimalPoint ? *decimalTemplate : *vLineTemplate, row);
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

QSOperation::Tile QSOperation::AddQuestionCell(const Tile& original, SceneObject& row, int column) {
  const Tile cell = AddCell(original, row, column);
  cell->index = firstQuestionCell - int(textInputs.size());
  cell->object->Get<Button>()->onClick.Add(this, [this, cell] { QuestionCellPressed(cell); });
  textInputs.push_back(cell);
  return cell;
}

void QSOperation::AddPrintedCell(SceneObject& row, int column, char character) {
  const Tile cell = AddQuestionCell(textTemplate, row, column);
  cell->Script->SetText(operation::PrintedSymbol(character));
  cell->scriptAllowed = character == ' ';
}

QSOperation::Tile QSOperation::AddWorkingCell(SceneObject& row, int column) {
  const Tile cell = AddCell(workingAnswerTemplate, row, column);
  cell->isWorkingCell = true;
  cell->object->Get<Button>()->onClick.Add(this, [this, cell] { WorkingCellPressed(cell); });
  return cell;
}

QSOperation::Tile QSOperation::AddAnswerCell(SceneObject& row, int column, char character) {
  const Tile cell = AddCell(answerTemplate, row, column);
  cell->expected = std::string(1, character);
  cell->SetEnabled(false);  // strokes that start here are handwriting, and mustn't be drawn on the sheet
  cell->object->Get<Button>()->onClick.Add(this, [this, cell] { SelectAnswerTile(cell->index); });
  ListenToHandwriting(cell);
  answerInputs.push_back(cell);
  return cell;
}
