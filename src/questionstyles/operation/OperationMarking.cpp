// Colours the cells, updates the Done and Reset buttons, and marks the answer.
#include <algorithm>

#include "core/colours/Palette.h"
#include "core/helpers/StringExtensions.h"
#include "engine/input/IgnoredInput.h"
#include "questionstyles/operation/QSOperation.h"
#include "questionstyles/parts/AnswerBox.h"

// --- Colours

void QSOperation::ResetDrawArea(const Tile& cell) {
  HideMistake(cell);
  cell->incorrect = false;
}

// Doesn't change `incorrect`, because the cell turns red again if the touch was a palm and not the pencil.
void QSOperation::HideMistake(const Tile& cell) {
  if (cell->incorrect) {
    cell->Fill()->SetColor(Palette::surface);
    cell->Outline()->SetColor(BrandColor::Purple);
  }
  cell->SetTextColor(BrandColor::Purple);
}

void QSOperation::Recolour() {
  ColorDrawInputAreas();
  ColorTextInputAreas();
}

void QSOperation::ColorDrawInputAreas() {
  for (const Tile& cell : inputTiles) {
    const bool isSelected = cell->index == selectedIndex;
    if (!cell->isWorkingCell) ColourAnswerCell(*cell);
    else cell->Outline()->SetColor(isSelected ? BrandColor::Purple : unselectedWorkingAnswerBorderColour);
  }
}

static void PaintCell(QSOperationInputTile& cell, const Color& outline, const Color& fill, const Color& text) {
  cell.Outline()->SetColor(outline);
  cell.Fill()->SetColor(fill);
  cell.SetTextColor(text);
}

void QSOperation::ColourAnswerCell(QSOperationInputTile& cell) {
  using BrandColor::ErrorRed, BrandColor::Purple;
  const bool isSelected = cell.index == selectedIndex;
  const bool isFull = std::ssize(cell.MainText()) >= cell.charLimit;
  const bool showsMistake = cell.incorrect && !InAssessment();

  if (showsMistake) PaintCell(cell, ErrorRed, BrandColor::SetSaturation(ErrorRed, 0.1f), ErrorRed);
  else if (isSelected) PaintCell(cell, Purple, Palette::surface, Purple);
  else if (isFull) PaintCell(cell, Purple, Purple, Palette::surface);
  else PaintCell(cell, unselectedAnswerBorderColour, Palette::surface, Purple);
}

void QSOperation::ColorTextInputAreas() {
  for (const Tile& cell : textInputs) {
    const bool isSelected = cell->index == selectedIndex;
    cell->Outline()->SetColor(isSelected ? BrandColor::Purple : unselectedTextBorderColour);
  }
}

// --- Buttons

bool QSOperation::IsDoneEnabled() const {
  auto holdsDigit = [](const Tile& cell) { return cell->expected != "." && !cell->MainText().empty(); };
  return std::ranges::any_of(answerInputs, holdsDigit);
}

bool QSOperation::IsResetEnabled() const {
  auto isUsed = [](const Tile& cell) {
    const bool holdsDigit = cell->TakesMainDigit() && !cell->MainText().empty();  // Reset doesn't clear printed digits
    return holdsDigit || cell->HasNotes();
  };
  return !canvas->lines.empty() || std::ranges::any_of(inputTiles, isUsed) || std::ranges::any_of(textInputs, isUsed);
}

void QSOperation::UpdateButtons() {
  doneButton->SetEnabled(IsDoneEnabled());
  resetButton->SetEnabled(IsResetEnabled());
}

// --- Marking

// An empty remainder counts as 0, because the child needn't show its cell if nothing is left over.
bool QSOperation::IsRemainderCorrect() const { return ParseInt(remainder->MainText()) == remainderValue; }

// An empty cell counts as 0, so the child may leave out any zero.
static bool HoldsExpectedDigit(const QSOperationInputTile& cell) {
  return ParseInt(cell.MainText()) == ParseInt(cell.expected);
}

void QSOperation::DoneButtonPressed() {
  if (!RecogniseHandwriting()) return;
  for (const Tile& cell : answerInputs) cell->incorrect = !HoldsExpectedDigit(*cell);
  const bool isAnswerCorrect = std::ranges::none_of(answerInputs, [](const Tile& cell) { return cell->incorrect; });
  Submit(isAnswerCorrect && IsRemainderCorrect());
}

void QSOperation::Submit(bool isCorrect) {
  MarkAnswer(isCorrect);
  // A wrong answer stays in its cells, so a double tap on Done would count it twice.
  if (!isCorrect) Input::IgnoreSecondTapOn(doneButton->object);
  MarkRemainder();
  ColorDrawInputAreas();
  const bool showsMistake = !isCorrect && !InAssessment();
  if (showsMistake && selectedIndex == noCell) SetNextTile();  // selects an empty cell or a wrong digit
}

// Without this, the child would look for the mistake in the other digits. If the remainder's cell is hidden, shakes the
// button that shows it.
void QSOperation::MarkRemainder() {
  remainder->incorrect = !IsRemainderCorrect();
  const bool isRemainderHidden = !remainderRow->ActiveSelf();
  if (remainder->incorrect && isRemainderHidden && !InAssessment()) ShakeIfStill(*remainderButton->object);
}

void QSOperation::ResetScreen() {
  for (const Tile& cell : inputTiles) {
    if (const auto recogniser = cell->object->Get<GestureRecogniser>()) recogniser->Reset();
    cell->incorrect = false;
    cell->isUnrecognised = false;
    cell->ClearNotes();
    cell->Script->SetText("");
  }
  for (const Tile& cell : textInputs) {
    cell->ClearNotes();
    if (cell->scriptAllowed) cell->Script->SetText("");  // printed digits stay
  }

  canvas->Reset();
  selectedIndex = noCell;
  RefreshEquation(/*showRemainder=*/false);
}
