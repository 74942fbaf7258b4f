// Handles the selection, and what keys, tools and handwriting do to the cells.
#include "core/colours/Palette.h"
#include "engine/input/IgnoredInput.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"
#include "questionstyles/operation/QSOperation.h"
#include "ui/keys/InputUtil.h"

// --- The selection

QSOperation::Tile QSOperation::Selected() const {
  for (const Tile& cell : IsQuestionCellSelected() ? textInputs : inputTiles) {
    if (cell->index == selectedIndex) return cell;
  }
  return {};
}

// Returns the first empty cell after the selected one. If no cell is free, returns the first wrong digit, so that the
// child can type over it.
int QSOperation::NextCellToFill() const {
  const int count = int(inputTiles.size());
  for (int step = 1; step <= count; ++step) {
    const Tile& cell = inputTiles[(selectedIndex + step) % count];  // noCell is -1, so the search then begins at cell 0
    const bool isFree = cell->autoNavigable && cell->MainText().empty();
    if (isFree) return cell->index;
  }
  for (const Tile& cell : inputTiles) {
    const bool isFull = std::ssize(cell->MainText()) == cell->charLimit;
    if (cell->incorrect && isFull) return cell->index;
  }
  return noCell;
}

// Selects the next cell to fill. A question cell stays selected, because it isn't one of the cells that are filled in
// order.
void QSOperation::SetNextTile() {
  if (!IsQuestionCellSelected()) selectedIndex = NextCellToFill();
  Recolour();
  UpdateToolbarForRemainder();
}

void QSOperation::SelectAnswerTile(int index) {
  selectedIndex = index;
  hasLeftWrittenCell = true;
  if (const Tile cell = Selected()) ResetDrawArea(cell);  // the child is correcting it, so it's no longer red
  Recolour();
  SetScript(ScriptType::Script);
  UpdateToolbarForRemainder();
}

void QSOperation::WorkingCellPressed(const Tile& cell) {
  selectedIndex = cell->index;
  hasLeftWrittenCell = true;
  Recolour();
  UpdateToolbarForRemainder();
}

// The child can only add small digits to a printed digit, and can't write on a sign at all.
void QSOperation::QuestionCellPressed(const Tile& cell) {
  const bool isSign = cell->MainText().find_first_not_of("0123456789") != std::string::npos;
  if (isSign) return;

  selectedIndex = cell->index;
  Recolour();
  UpdateToolbarForRemainder();
  if (!cell->TakesMainDigit() && IsWritingMainDigits()) SuperscriptPressed();
}

// --- Keys

void QSOperation::NumberpadButtonPressed(const std::string& key) {
  const Tile cell = Selected();
  if (!cell) return;
  const bool isMainDigit = IsWritingMainDigits();
  const Ref<Text> label = cell->Part(scriptType);
  if (!label || (isMainDigit && !cell->TakesMainDigit())) return;
  const std::string text = TextAfterKey(*cell, key);

  // Forget any handwriting in this cell that hasn't been read yet, or it would replace the typed digit.
  const Ref<GestureRecogniser> recogniser = cell->object->Get<GestureRecogniser>();
  if (isMainDigit && recogniser) recogniser->Reset();
  label->SetText(text);
  hasLeftWrittenCell = true;
  if (isMainDigit) cell->isUnrecognised = false;
  if (cell->incorrect) ResetDrawArea(cell);
  UpdateButtons();

  const bool isComplete = std::ssize(text) == cell->charLimit;
  if (isMainDigit && isComplete) SetNextTile();
}

// Returns the new text of the part that keys write into. In a full cell, a main digit replaces the old one.
std::string QSOperation::TextAfterKey(const QSOperationInputTile& cell, const std::string& key) const {
  std::string text = cell.Part(scriptType)->GetText();
  if (key == "del") {
    if (!text.empty()) text.pop_back();
    return text;
  }

  const bool isMainDigit = IsWritingMainDigits();
  const int maxLength = isMainDigit ? cell.charLimit : cell.charLimit + 1;  // two small digits fit above a digit
  const bool isFull = std::ssize(text) >= maxLength;
  if (!isFull) return text + key;
  return isMainDigit ? key : text;
}

void QSOperation::Update() {
  if (keypressDelay.IsOn() || inputTiles.empty()) return;
  const int newIndex = IndexSelectedByKeys();
  if (newIndex == noCell || !IsKeyboardInteractionEnabled()) return;

  selectedIndex = newIndex;
  hasLeftWrittenCell = true;
  ResetDrawArea(Selected());
  Recolour();
  UpdateToolbarForRemainder();
  keypressDelay.Begin();
}

// Returns the input cell that Tab or an arrow key selects, or noCell if the selection doesn't change.
int QSOperation::IndexSelectedByKeys() const {
  auto isHeld = [](Key key) { return InputUtil::GetKey(key) || InputUtil::GetKeyDown(key); };
  if (isHeld(Key::Tab)) return IndexSelectedByTab(isHeld(Key::LeftShift) || isHeld(Key::RightShift));

  int index = selectedIndex;
  if (isHeld(Key::Right)) index = GetIndexForSelectionOffset(1, 0);
  else if (isHeld(Key::Left)) index = GetIndexForSelectionOffset(-1, 0);
  else if (isHeld(Key::Up)) index = GetIndexForSelectionOffset(0, -1);
  else if (isHeld(Key::Down)) index = GetIndexForSelectionOffset(0, 1);
  return index == selectedIndex ? noCell : index;
}

// Tab goes back by one, because the cells of a sum are numbered from right to left. A question cell is treated as if it
// were the input cell after the one with its number, so Tab goes from question cell 0 to input cell 0.
int QSOperation::IndexSelectedByTab(bool isShiftHeld) const {
  int start = selectedIndex;
  if (IsQuestionCellSelected()) {
    const int questionCell = firstQuestionCell - selectedIndex;
    start = questionCell + 1;
  }
  const int target = isShiftHeld ? start + 1 : start - 1;
  const int count = int(inputTiles.size());
  return (target % count + count) % count;  // wraps around at both ends
}

// Returns the cell that is this many columns to the right and rows down, or the selected cell if there's none.
int QSOperation::GetIndexForSelectionOffset(int columns, int rows) const {
  if (selectedIndex < 0) return selectedIndex;
  const Tile selected = Selected();
  const int column = selected->columnIndex + columns;
  const int row = selected->rowIndex + rows;
  for (const Tile& cell : inputTiles) {
    if (cell->rowIndex == row && cell->columnIndex == column) return cell->index;
  }
  return selectedIndex;
}

// --- Small digits and the strike-through

static void ShowSmallDigitTool(const Button& tool, bool isOn) {
  tool.object->Find("face")->Get<Graphic>()->SetColor(isOn ? BrandColor::Purple : Palette::surface);
  tool.object->Find("face/label")->Get<Graphic>()->SetColor(isOn ? Palette::surface : BrandColor::EmergencyBlack);
}

// Returns the name of the keypad's layout.
static const char* LayoutFor(ScriptType type) {
  if (type == ScriptType::Superscript) return "Superscript";
  if (type == ScriptType::Subscript) return "Subscript";
  return "Script";
}

void QSOperation::SetScript(ScriptType type) {
  scriptType = type;
  if (selectedIndex == noCell) SetNextTile();  // so that the next key has a cell to write into
  ShowSmallDigitTool(*superscriptButton, scriptType == ScriptType::Superscript);
  ShowSmallDigitTool(*subscriptButton, scriptType == ScriptType::Subscript);
  numberPad->ShowLayout(LayoutFor(scriptType));
}

// A second press switches small digits off, if the selected cell takes a main digit.
void QSOperation::SmallDigitsPressed(ScriptType type) {
  if (!AreToolsAvailable()) return;
  const bool isOn = scriptType == type;
  const bool takesMainDigit = Selected() && Selected()->TakesMainDigit();
  SetScript(isOn && takesMainDigit ? ScriptType::Script : type);
  UpdateToolbarForRemainder();
}

void QSOperation::UpdateToolbarForRemainder() {
  const bool available = AreToolsAvailable();
  for (const Ref<Image>& cover : {subscriptInactiveOverlay, superscriptInactiveOverlay, strikethroughInactiveOverlay})
    cover->object->SetActive(!available);
  for (const Ref<Button>& tool : {subscriptButton, superscriptButton, strikethroughButton})
    tool->SetPressable(available);
  // Otherwise, no tool could switch small digits off.
  if (!available && !IsWritingMainDigits()) SetScript(ScriptType::Script);
}

void QSOperation::StrikethroughPressed() {
  if (!IsQuestionCellSelected()) return;
  Selected()->SetStruckThrough(!Selected()->IsStruckThrough());
  UpdateButtons();
}

// --- Pen, eraser and handwriting

static void ShowDrawingTool(CompositeButton& tool, bool isInUse) {
  tool.object->Find("face/IconActive")->SetActive(isInUse);
  tool.object->Find("face/IconInactive")->SetActive(!isInUse);
  tool.SetEnabled(isInUse);
}

void QSOperation::SetThickness(int index) {
  const bool isEraser = index == eraserThickness;
  canvas->erasing = isEraser;
  ShowDrawingTool(*handwritingButton, index == penThickness);
  ShowDrawingTool(*eraserButton, isEraser);
  for (const Ref<GestureRecogniser>& pad : GestureRecognisers()) pad->SetEnabled(!isEraser);
}

// Rotates the cell, because its row's layout would undo a sideways shake.
void QSOperation::Wiggle(SceneObject& cell) {
  if (Tweens::IsTweening(cell)) return;
  constexpr float degrees = 12, seconds = 0.1f;
  Tweens::RotateTo(cell, degrees, seconds).Loop(4, /*pingPong=*/true);
}

// Reads all handwriting straight away, because the child has tapped Done. If a digit couldn't be read, selects and
// shakes its cell and returns false, but only once: after that, the child may leave the cell empty.
bool QSOperation::RecogniseHandwriting() {
  for (const Ref<GestureRecogniser>& pad : GestureRecognisers()) pad->RecogniseNow();
  const auto isUnread = [](const Tile& cell) { return cell->isUnrecognised && cell->MainText().empty(); };
  const auto found = std::ranges::find_if(inputTiles, isUnread);
  if (found == inputTiles.end()) return true;

  const Tile unreadCell = *found;
  unreadCell->isUnrecognised = false;
  SelectAnswerTile(unreadCell->index);
  Wiggle(*unreadCell->object);
  Input::IgnoreSecondTapOn(doneButton->object);
  return false;
}

void QSOperation::ListenToHandwriting(const Tile& cell) {
  const Ref<GestureRecogniser> recogniser = cell->object->Get<GestureRecogniser>();
  recogniser->OnInteractionStart.Add(this, [this, cell](const PointerEvent&) { HideMistake(cell); });
  recogniser->OnInteractionEnd.Add(this, [this, cell](const PointerEvent& event) { OnStrokeEnded(cell, event); });
  recogniser->OnMatchedGesture.Add(this, [this, cell](const std::string&, float) { OnDigitRead(cell); });
  recogniser->OnUnmatchedGesture.Add(this, [this, cell] { OnDigitNotRead(cell); });
}

void QSOperation::OnStrokeEnded(const Tile& cell, const PointerEvent& event) {
  if (event.isCancelled) return Recolour();  // the touch was a palm, not the pencil, so the old digit stays
  cell->incorrect = false;
  hasLeftWrittenCell = false;
}

// Goes on to the next cell, unless the child has already selected another one.
void QSOperation::OnDigitRead(const Tile& cell) {
  const Tile selected = Selected();
  const bool isInOtherCell = hasLeftWrittenCell && selected && selected != cell;
  if (isInOtherCell) Recolour();
  else SetNextTile();
  UpdateButtons();
}

void QSOperation::OnDigitNotRead(const Tile& cell) {
  const bool isSelected = cell->index == selectedIndex;
  cell->Fill()->SetColor(Palette::surface);
  cell->Outline()->SetColor(isSelected ? BrandColor::Purple : unselectedAnswerBorderColour);
  cell->SetScriptColor(EmptyCellTextColour());
  cell->object->Get<GestureRecogniser>()->Reset();
  Wiggle(*cell->object);
  cell->isUnrecognised = true;
  UpdateButtons();
}
