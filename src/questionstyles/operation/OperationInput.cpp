// Handles the selection, and what keys, tools and handwriting do to the cells.
#include "core/colours/Palette.h"
#include "engine/input/CancelledTouches.h"
#include "engine/input/SecondTap.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"
#include "questionstyles/operation/QSOperation.h"
#include "ui/keys/InputUtil.h"

// --- The selection

QSOperation::Tile QSOperation::Selected() const {
  if (selectedIndex == -1) return {};
  return selectedIndex >= 0 ? inputTiles.at(selectedIndex) : textInputs.at(-2 - selectedIndex);
}

void QSOperation::SetNextTile() {
  if (!IsQuestionCellSelected()) {
    const int count = int(inputTiles.size()), start = std::exchange(selectedIndex, -1) + 1;
    for (int i = 0; i < count && selectedIndex == -1; ++i) {
      const Tile& cell = inputTiles[(start + i) % count];
      if (cell->autoNavigable && cell->MainText().empty()) selectedIndex = cell->index;
    }
    // If no cell is free, select the first wrong digit, so that the child can type over it.
    for (const Tile& cell : inputTiles)
      if (selectedIndex == -1 && cell->incorrect && std::ssize(cell->MainText()) == cell->charLimit)
        selectedIndex = cell->index;
  }
  Recolour();
  UpdateTools();
}

void QSOperation::SelectAnswerTile(int index) {
  selectedIndex = index;
  hasLeftWrittenCell = true;
  if (const Tile cell = Selected()) ResetDrawArea(cell);
  Recolour();
  SetScript(0);
  UpdateTools();
}

void QSOperation::WorkingCellPressed(const Tile& cell) {
  selectedIndex = cell->index;
  hasLeftWrittenCell = true;
  Recolour();
  UpdateToolbarForRemainder(false);
}

// The child can only add small digits to a printed digit.
void QSOperation::QuestionCellPressed(const Tile& cell) {
  if (cell->MainText().find_first_not_of("0123456789") != std::string::npos) return;
  selectedIndex = cell->index;
  SetNextTile();
  if (scriptType == "Script" && !cell->scriptAllowed) SuperscriptPressed();
}

// --- Keys

void QSOperation::NumberpadButtonPressed(const std::string& number) {
  const Tile cell = Selected();
  const bool isMain = scriptType == "Script";
  if (!cell || (isMain && IsQuestionCellSelected() && !cell->scriptAllowed)) return;
  const Ref<Text> part = cell->Part(scriptType);
  if (!part) return;

  std::string text = part->GetText();
  const int room = cell->charLimit + (isMain ? 0 : 1);  // two small digits, such as 12, fit above a digit
  if (number == "del") text = text.substr(0, text.size() - 1);
  else if (std::ssize(text) < room) text += number;
  else if (isMain) text = number;
  // Forget any handwriting in this cell that hasn't been read yet, or it would replace the typed digit.
  if (const auto recogniser = cell->object->Get<GestureRecogniser>(); isMain && recogniser) recogniser->Reset();
  part->SetText(text);
  hasLeftWrittenCell = true;
  if (isMain) cell->isUnrecognised = false;
  if (cell->incorrect) ResetDrawArea(cell);
  UpdateButtons();
  if (isMain && std::ssize(text) == cell->charLimit) SetNextTile();
}

void QSOperation::Update() {
  if (keypressDelay.IsRunning() || inputTiles.empty()) return;
  const int step = SelectionStepFromKeys(), count = int(inputTiles.size());
  if (step == 0 || !IsKeyboardInteractionEnabled()) return;
  const int from = IsQuestionCellSelected() ? ~selectedIndex : selectedIndex;
  selectedIndex = ((from + step) % count + count) % count;
  hasLeftWrittenCell = true;
  ResetDrawArea(Selected());
  Recolour();
  UpdateTools();
  keypressDelay = WaitBetweenKeys();
}

Routine QSOperation::WaitBetweenKeys() { co_await Seconds(15 / 60.0); }

int QSOperation::SelectionStepFromKeys() const {
  auto isHeld = [](Key key) { return InputUtil::GetKey(key) || InputUtil::GetKeyDown(key); };
  if (isHeld(Key::Tab)) return isHeld(Key::LeftShift) || isHeld(Key::RightShift) ? 1 : -1;
  const std::tuple<Key, int, int> arrows[] = {
      {Key::Right, 1, 0}, {Key::Left, -1, 0}, {Key::Up, 0, -1}, {Key::Down, 0, 1}};
  for (const auto& [key, x, y] : arrows)
    if (isHeld(key)) return GetIndexForSelectionOffset(x, y) - selectedIndex;
  return 0;
}

int QSOperation::GetIndexForSelectionOffset(int x, int y) const {
  if (selectedIndex < 0) return selectedIndex;
  const Tile from = Selected();
  for (const Tile& cell : inputTiles)
    if (cell->rowIndex == from->rowIndex + y && cell->columnIndex == from->columnIndex + x) return cell->index;
  return selectedIndex;
}

// --- Small digits and the strike-through

void QSOperation::SetScript(int index) {
  scriptType = index == 0 ? "Script" : index == 1 ? "Superscript" : "Subscript";
  if (selectedIndex == -1) SetNextTile();
  for (const auto& [tool, mode] : {std::pair(superscriptButton, "Superscript"), {subscriptButton, "Subscript"}}) {
    const bool isOn = scriptType == mode;
    tool->object->Find("face")->Get<Graphic>()->SetColor(isOn ? BrandColor::Purple : Palette::surface);
    tool->object->Find("face/label")->Get<Graphic>()->SetColor(isOn ? Palette::surface : BrandColor::EmergencyBlack);
  }
  numberPad->ShowLayout(scriptType);
}

// A second press switches small digits off, if the selected cell takes a main digit.
void QSOperation::SmallDigitsPressed(int mode, const Ref<Image>& cover) {
  if (cover->object->ActiveSelf()) return;
  const bool isOn = scriptType == (mode == 1 ? "Superscript" : "Subscript");
  const bool takesMainDigit = selectedIndex >= 0 || (Selected() && Selected()->scriptAllowed);
  SetScript(isOn && takesMainDigit ? 0 : mode);
  UpdateTools();
}

bool QSOperation::AreToolsAvailable(bool remainderSelected) const {
  return !isDivision || (!remainderSelected && IsQuestionCellSelected());
}

void QSOperation::UpdateToolbarForRemainder(bool remainderSelected) {
  const bool available = AreToolsAvailable(remainderSelected);
  for (const Ref<Image>& cover : {subscriptInactiveOverlay, superscriptInactiveOverlay, strikethroughInactiveOverlay})
    cover->object->SetActive(!available);
  for (const Ref<Button>& tool : {subscriptButton, superscriptButton, strikethroughButton})
    tool->SetPressable(available);
  if (!available && scriptType != "Script") SetScript(0);  // otherwise, no tool could switch small digits off
}

void QSOperation::StrikethroughPressed() {
  if (!IsQuestionCellSelected()) return;
  Selected()->SetStruckThrough(!Selected()->IsStruckThrough());
  UpdateButtons();
}

// --- Pen, eraser and handwriting

void QSOperation::SetThickness(int index) {
  canvas->erasing = index == 3;
  for (const auto& [tool, isOn] : {std::pair(handwritingButton, index == 2), {eraserButton, index == 3}}) {
    tool->object->Find("face/IconActive")->SetActive(isOn);
    tool->object->Find("face/IconInactive")->SetActive(!isOn);
    tool->SetEnabled(isOn);
  }
  for (const Ref<GestureRecogniser>& pad : GestureRecognisers()) pad->SetEnabled(!canvas->erasing);
}

// Rotates the cell, because its row's layout would undo a sideways shake.
void QSOperation::Wiggle(SceneObject& cell) {
  if (!Tweens::IsTweening(cell)) Tweens::RotateTo(cell, 12, 0.1f).Loop(4, true);
}

// Reads all handwriting straight away, because the child has tapped Done. If a digit couldn't be read, selects and
// shakes its cell and returns false, but only once: after that, the child may leave the cell empty.
bool QSOperation::RecogniseHandwriting() {
  for (const Ref<GestureRecogniser>& pad : GestureRecognisers()) pad->RecogniseNow();
  const auto isAskedFor = [](const Tile& cell) { return cell->isUnrecognised && cell->MainText().empty(); };
  const auto found = std::ranges::find_if(inputTiles, isAskedFor);
  if (found == inputTiles.end()) return true;
  const Tile unread = *found;
  unread->isUnrecognised = false;
  SelectAnswerTile(unread->index);
  Wiggle(*unread->object);
  Input::IgnoreSecondTapOn(doneButton->object);
  return false;
}

void QSOperation::ListenToHandwriting(const Tile& cell) {
  const Ref<GestureRecogniser> recogniser = cell->object->Get<GestureRecogniser>();
  recogniser->OnInteractionStart.Add(this, [this, cell](const PointerEvent&) { ResetWritingColour(cell); });
  recogniser->OnInteractionEnd.Add(this, [this, cell](const PointerEvent& event) {
    if (Input::IsCancelled(event)) return Recolour();  // the touch was a palm, not the pencil, so the old digit stays
    cell->incorrect = false;
    hasLeftWrittenCell = false;
  });
  recogniser->OnMatchedGesture.Add(this, [this, cell](const std::string&, float) {
    const Tile selected = Selected();
    if (hasLeftWrittenCell && selected && selected != cell)
      Recolour();  // the child has already gone on to another cell
    else SetNextTile();
    UpdateButtons();
  });
  recogniser->OnUnmatchedGesture.Add(this, [this, cell, recogniser] {
    cell->Fill()->SetColor(Palette::surface);
    cell->Outline()->SetColor(cell->index == selectedIndex ? BrandColor::Purple : unselectedAnswerBorderColour);
    cell->SetScriptColor(EmptyCellTextColour());
    recogniser->Reset();
    Wiggle(*cell->object);
    cell->isUnrecognised = true;
    UpdateButtons();
  });
}
