#include "engine/widgets/TextField.h"

#include "engine/drawing/graphics/Group.h"
#include "engine/input/DeviceKeyboard.h"
#include "engine/objects/Guard.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"

COMPONENT(TextField)
COMPONENT(TextFieldCaret)
ELEMENT(field, "TextField", "UIRoundedRect")

static constexpr double blinkSeconds = 0.5;
static constexpr float caretWidth = 4;

void TextField::Awake() {
  Pressable::Awake();
  caretIsOn = false;
  label->SetMarksEnabled(false);  // a child may type <b>, which must stay as it is

  const bool isCopy = bool(caretGraphic);  // then it already has its mask and caret
  if (!isCopy) {
    WrapLabelInMask();
    MakeCaret();
  }
  SetText(text);  // shows the text from the layout file, with the caret at its end
}

void TextField::MakeCaret() {
  const auto caretObject = SceneObject::Create("Caret", label->object.Get());
  caretObject->SetPivot(label->object->Pivot());  // because the caret is drawn in the label's coordinates
  caretObject->SetAnchors({0, 0}, {1, 1});
  caretObject->SetSizeDelta({});
  caretGraphic = caretObject->Add<TextFieldCaret>();
  caretGraphic->field = this;
}

// Puts the label into a mask of its own size, so that it can scroll.
void TextField::WrapLabelInMask() {
  SceneObject& labelObject = *label->object;
  const int siblingIndex = labelObject.SiblingIndex();
  const auto window = SceneObject::Create("Window", labelObject.Parent());
  window->SetSiblingIndex(siblingIndex);
  window->SetAnchors(labelObject.AnchorMin(), labelObject.AnchorMax());
  window->SetPivot(labelObject.Pivot());
  window->SetSizeDelta(labelObject.SizeDelta());
  window->SetAnchoredPosition(labelObject.AnchoredPosition());
  window->Add<Mask>();

  labelObject.SetParent(window.Get(), SceneObject::Keep::LocalTransform);
  labelObject.SetAnchors({0, 0}, {1, 1});
  labelObject.SetSizeDelta({});
  labelObject.SetAnchoredPosition({});
}

void TextField::OnDisable() {
  EndEditing();
  Pressable::OnDisable();
}

// --- Text

void TextField::SetText(const std::string& value) {
  text = value;
  const int length = Chars::Length(text);
  caret = IsEditing() ? std::min(caret, length) : length;
  selectionStart = caret;
  UpdateLabel();
}

void TextField::SetKind(FieldKind value) {
  kind = value;
  UpdateLabel();
}

void TextField::SetCharacterFilter(EngineObject* owner, Check filter) { check = OwnedCheck{owner, std::move(filter)}; }

void TextField::Type(const std::string& characters) {
  const std::string textBefore = text;
  EraseSelection();
  for (char32_t typed : Chars::ToCodePoints(characters)) {
    const bool isFull = limit > 0 && Chars::Length(text) >= limit;
    if (isFull) break;
    const char32_t accepted = Accept(typed);
    if (!accepted) continue;
    text = Chars::Insert(text, caret, Chars::FromCodePoint(accepted));
    ++caret;
    selectionStart = caret;
  }
  OnEdited(textBefore);
}

// Returns the character to insert, or 0 to reject it.
char32_t TextField::Accept(char32_t typed) const {
  const bool isControlCharacter = typed < 32 || typed == 127;
  if (isControlCharacter) return 0;

  if (kind == FieldKind::WholeNumber) {
    const bool isDigit = typed >= '0' && typed <= '9';
    const bool isSign = typed == '-' && caret == 0;
    const bool isBeforeSign = caret == 0 && text.starts_with('-');
    if (isBeforeSign || (!isDigit && !isSign)) return 0;
  }

  if (!check->owner) return typed;
  char32_t accepted = 0;
  CallAndLogErrors(*check->owner, [&] { accepted = check->function(text, caret, typed); });
  return accepted;
}

void TextField::Erase(int direction) {
  const std::string textBefore = text;
  const bool hadSelection = EraseSelection();
  if (!hadSelection) {  // erase the character next to the caret
    Select(AdjacentCaretIndex(caret, direction), caret);
    EraseSelection();
  }
  OnEdited(textBefore);
}

bool TextField::EraseSelection() {
  if (caret == selectionStart) return false;
  const int from = std::min(caret, selectionStart);
  text = Chars::Remove(text, from, std::abs(caret - selectionStart));
  caret = selectionStart = from;
  return true;
}

void TextField::OnEdited(const std::string& textBefore) {
  UpdateLabel();
  if (text != textBefore) onChange.Call(text);
}

void TextField::Submit() {
  onSubmit.Call(text);
  EndEditing();
}

// --- Editing

bool TextField::IsEditing() const { return Input::Focus().Get() == static_cast<const HandlesTyping*>(this); }

void TextField::BeginEditing() {
  if (IsEditing() || !IsInteractable() || !IsActiveAndEnabled()) return;
  Input::SetFocus(Ref<HandlesTyping>(this));
  UpdateAppearance();
  UpdateCaret();
  onSelect.Call();
}

void TextField::EndEditing() {
  if (IsEditing()) Input::ClearFocus();
}

void TextField::OnFocusLost() {
  selectionStart = caret;
  UpdateAppearance();
  UpdateCaret();
  onEnd.Call(text);
  onDeselect.Call();
}

void TextField::OnPointerClick(const PointerEvent& event) {
  if (!IsInteractable()) return;
  BeginEditing();
  const Vec2 positionInLabel = label->object->CanvasToLocal(event.position);
  SetCaret(label->Layout().NearestCaretIndex(positionInLabel));
}

void TextField::OnTyped(const std::string& characters) { Type(characters); }

void TextField::OnKeyPressed(Key key) {
  switch (key) {
    case Key::Return:
    case Key::KeypadEnter:
      // Ignore repeats, so that a held key doesn't submit the next field, too.
      if (Input::WasKeyPressed(key)) Submit();
      return;
    case Key::Backspace: return Erase(-1);
    case Key::Delete: return Erase(1);
    case Key::Left: return MoveCaret(AdjacentCaretIndex(caret, -1));
    case Key::Right: return MoveCaret(AdjacentCaretIndex(caret, 1));
    case Key::Home: return MoveCaret(0);
    case Key::End: return MoveCaret(Chars::Length(text));
    default: break;
  }
  const bool isControlHeld = Input::IsKeyHeld(Key::LeftControl) || Input::IsKeyHeld(Key::RightControl);
  if (isControlHeld) HandleShortcut(key);
}

void TextField::HandleShortcut(Key key) {
  const bool canCopy = kind != FieldKind::Password && caret != selectionStart;
  if (key == Key::A) Select(0, Chars::Length(text));
  if (key == Key::V) Type(Input::Clipboard());
  if (key == Key::C && canCopy) Input::SetClipboard(SelectedText());
  if (key == Key::X && canCopy) {
    Input::SetClipboard(SelectedText());
    Erase(-1);
  }
}

// --- Caret and selection

void TextField::Select(int from, int to) {
  const int length = Chars::Length(text);
  selectionStart = std::clamp(from, 0, length);
  caret = std::clamp(to, 0, length);
  UpdateCaret();
}

std::string TextField::SelectedText() const {
  return Chars::Part(text, std::min(caret, selectionStart), std::abs(caret - selectionStart));
}

void TextField::MoveCaret(int index) {
  const bool extendsSelection = Input::IsShiftHeld();
  Select(extendsSelection ? selectionStart : index, index);
}

// Skips positions within a character, such as between a letter and its accent.
int TextField::AdjacentCaretIndex(int index, int direction) const {
  const int length = Chars::Length(text);
  index += direction;
  while (index > 0 && index < length && !label->Layout().CanPlaceCaret(index)) index += direction;
  return std::clamp(index, 0, length);
}

// --- Appearance

std::optional<Color> TextField::StateColor() const {
  const bool usesEditingColor = editingColor && IsEditing() && IsInteractable();
  return usesEditingColor ? editingColor : Pressable::StateColor();
}

void TextField::SetEditingColor(std::optional<Color> color) {
  editingColor = color;
  UpdateAppearance(/*immediately=*/true);
}

void TextField::SetShowsPassword(bool shows) {
  showsPassword = shows;
  SetKind(FieldKind::Password);
}

void TextField::UpdateLabel() {
  if (!label) return;
  std::string shownText = text;
  const bool showsDots = kind == FieldKind::Password && !showsPassword;
  if (showsDots) {
    const int length = Chars::Length(text);
    shownText.clear();
    for (int i = 0; i < length; ++i) shownText += "•";
  }
  label->SetText(shownText);
  if (placeholder) placeholder->object->SetActive(text.empty());
  UpdateCaret();
}

// Returns how far the label has to be shifted. Scrolls only as far as needed to show the caret.
float TextField::OffsetThatShowsCaret() const {
  const Rect window = label->object->LocalRect();
  const bool isTextTooLong = label->PreferredSize().x > window.width;
  if (!isTextTooLong) return 0;
  const float caretX = label->Layout().CaretAt(caret).x;
  return std::clamp(labelOffset, window.Left() - caretX, window.Right() - caretX - caretWidth);
}

// Shows the caret and the selection at their current positions, scrolls the label to the caret, and starts the blinking
// again.
void TextField::UpdateCaret() {
  editingRoutine.Stop();
  caretIsOn = false;
  if (!caretGraphic) return;
  caretGraphic->MarkDirty();
  if (!IsEditing()) return SetLabelOffset(0);

  SetLabelOffset(OffsetThatShowsCaret());
  editingRoutine = BlinkAndReportPosition();
}

void TextField::SetLabelOffset(float offset) {
  label->object->SetAnchoredPosition(label->object->AnchoredPosition() + Vec2(offset - labelOffset, 0));
  labelOffset = offset;
}

// Lets the caret blink, and tells the device's keyboard where the field is, because the field may have moved up to make
// room for the keyboard.
Routine TextField::BlinkAndReportPosition() {
  while (true) {
    caretIsOn = !caretIsOn;
    caretGraphic->MarkDirty();
    DeviceKeyboard::SetTextInputRect(object->CanvasBounds());
    co_await Seconds(blinkSeconds);
  }
}

void TextFieldCaret::PopulateMesh(Mesh& mesh) {
  if (!field || !field->IsEditing()) return;

  const TextLayout& layout = field->label->Layout();
  const int selectionBegin = std::min(field->caret, field->selectionStart);
  const int selectionEnd = std::max(field->caret, field->selectionStart);
  const int drawnEnd = std::min(selectionEnd, int(layout.Characters().size()));
  for (int i = selectionBegin; i < drawnEnd; ++i) AddRect(mesh, layout.Characters()[i].box, field->selectionColor);

  if (!field->caretIsOn) return;
  const Caret caret = layout.CaretAt(field->caret);
  AddRect(mesh, {caret.x - 1, caret.bottom, caretWidth, caret.top - caret.bottom}, field->label->GetColor());
}
