// Colours the cells, updates the Done and Reset buttons, and marks the answer.
#include <algorithm>

#include "core/colours/Palette.h"
#include "core/helpers/StringExtensions.h"
#include "engine/input/SecondTap.h"
#include "questionstyles/operation/QSOperation.h"
#include "questionstyles/parts/AnswerBox.h"

// --- Colours

void QSOperation::ResetDrawArea(const Tile& cell) {
  ResetWritingColour(cell);
  cell->incorrect = false;
}

void QSOperation::ResetWritingColour(const Tile& cell) {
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
  using BrandColor::ErrorRed, BrandColor::Purple;
  for (const Tile& cell : inputTiles) {
    auto paint = [&](const Color& outline, const Color& fill, const Color& text) {
      cell->Outline()->SetColor(outline);
      cell->Fill()->SetColor(fill);
      cell->SetTextColor(text);
    };
    const bool isSelected = cell->index == selectedIndex, isFull = std::ssize(cell->MainText()) >= cell->charLimit;
    if (cell->object->name.starts_with("working"))
      cell->Outline()->SetColor(isSelected ? Purple : unselectedWorkingAnswerBorderColour);
    else if (cell->incorrect && !InAssessment()) paint(ErrorRed, BrandColor::SetSaturation(ErrorRed, 0.1f), ErrorRed);
    else if (isSelected) paint(Purple, Palette::surface, Purple);
    else if (isFull) paint(Purple, Purple, Palette::surface);
    else paint(unselectedAnswerBorderColour, Palette::surface, Purple);
  }
}

void QSOperation::ColorTextInputAreas() {
  for (const Tile& cell : textInputs)
    cell->Outline()->SetColor(cell->index == selectedIndex ? BrandColor::Purple : unselectedTextBorderColour);
}

// --- Buttons

bool QSOperation::IsDoneEnabled() const {
  auto holdsDigit = [](const Tile& cell) { return cell->object->name != "." && !cell->MainText().empty(); };
  return std::ranges::any_of(answerInputs, holdsDigit);
}

bool QSOperation::IsResetEnabled() const {
  auto isUsed = [](const Tile& cell) {
    const bool isChilds = cell->index >= 0 || cell->scriptAllowed;
    return cell->HasNotes() || (isChilds && !cell->MainText().empty());
  };
  return !canvas->lines.empty() || std::ranges::any_of(inputTiles, isUsed) || std::ranges::any_of(textInputs, isUsed);
}

void QSOperation::UpdateButtons() {
  doneButton->SetEnabled(IsDoneEnabled());
  resetButton->SetEnabled(IsResetEnabled());
}

// --- Marking. An empty cell counts as 0.

bool QSOperation::IsRemainderCorrect() const { return ParseInt(remainder->MainText()) == remainderValue; }

void QSOperation::DoneButtonPressed() {
  if (!RecogniseHandwriting()) return;
  for (const Tile& cell : answerInputs) cell->incorrect = ParseInt(cell->MainText()) != ParseInt(cell->object->name);
  Submit(IsRemainderCorrect() && std::ranges::none_of(answerInputs, [](const Tile& cell) { return cell->incorrect; }));
}

// A wrong answer stays in its cells, so ignore a double tap on Done, which would count it twice.
void QSOperation::Submit(bool isCorrect) {
  submitStatus = isCorrect ? 1 : -1;
  if (!isCorrect) Input::IgnoreSecondTapOn(doneButton->object);
  // Mark the remainder, too; otherwise, the child would look for the mistake in the other digits. If its cell is
  // hidden, shake the button that shows it.
  remainder->incorrect = !IsRemainderCorrect();
  if (remainder->incorrect && !remainderRow->ActiveSelf())
    SubmitAndShakeIfWrong(*this, false, *remainderButton->object);
  ColorDrawInputAreas();
  if (!isCorrect && !InAssessment() && selectedIndex == -1) SetNextTile();
}

void QSOperation::ResetScreen() {
  for (const Tile& cell : inputTiles) {
    if (const auto recogniser = cell->object->Get<GestureRecogniser>()) recogniser->Reset();
    cell->incorrect = cell->isUnrecognised = false;
    cell->ClearNotes();
    cell->Script->SetText("");
  }
  for (const Tile& cell : textInputs) {
    cell->ClearNotes();
    if (cell->scriptAllowed) cell->Script->SetText("");
  }
  canvas->Reset();
  selectedIndex = -1;
  RefreshEquation(false);
}
