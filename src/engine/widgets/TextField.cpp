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
  if (!marks) {                   // a copied field already has its caret
    WrapLabelInMask();
    auto over = SceneObject::Create("Caret", label->object.Get());
    over->SetAnchors({0, 0}, {1, 1});
    over->SetSizeDelta({});
    marks = over->Add<TextFieldCaret>();
    marks->field = this;
  }
  SetText(text);
}

// Puts the label into a mask of its own size, so that it can scroll.
void TextField::WrapLabelInMask() {
  SceneObject& inner = *label->object;
  int place = inner.SiblingIndex();
  auto window = SceneObject::Create("Window", inner.Parent());
  window->SetSiblingIndex(place);
  window->SetAnchors(inner.AnchorMin(), inner.AnchorMax());
  window->SetPivot(inner.Pivot());
  window->SetSizeDelta(inner.SizeDelta());
  window->SetAnchoredPosition(inner.AnchoredPosition());
  window->Add<Mask>();
  inner.SetParent(window.Get(), SceneObject::Keep::LocalTransform);
  inner.SetAnchors({0, 0}, {1, 1});
  inner.SetSizeDelta({});
  inner.SetAnchoredPosition({});
}

void TextField::OnDisable() {
  EndEditing();
  Pressable::OnDisable();
}

// --- Text

void TextField::SetText(const std::string& value) {
  text = value;
  int length = Chars::Length(text);
  caret = selectionStart = std::min(caret, length);
  if (!IsEditing()) caret = selectionStart = length;
  UpdateLabel();
}

void TextField::SetKind(FieldKind value) {
  kind = value;
  UpdateLabel();
}

void TextField::SetCharacterFilter(EngineObject* owner, Check filter) { check = OwnedCheck{owner, std::move(filter)}; }

void TextField::Type(const std::string& characters) {
  std::string before = text;
  EraseSelection();
  for (char32_t typed : Chars::ToCodePoints(characters)) {
    if (limit > 0 && Chars::Length(text) >= limit) break;
    char32_t accepted = Accept(typed);
    if (!accepted) continue;
    text = Chars::Insert(text, caret, Chars::FromCodePoint(accepted));
    selectionStart = ++caret;
  }
  OnEdited(before);
}

char32_t TextField::Accept(char32_t typed) const {
  if (typed < 32 || typed == 127) return 0;
  bool isDigit = typed >= '0' && typed <= '9';
  bool isSign = typed == '-' && caret == 0 && !text.starts_with('-');
  if (kind == FieldKind::WholeNumber && !isDigit && !isSign) return 0;
  if (!check->owner) return typed;
  char32_t accepted = 0;
  CallAndLogErrors(*check->owner, [&] { accepted = check->function(text, caret, typed); });
  return accepted;
}

void TextField::Erase(int direction) {
  std::string before = text;
  if (!EraseSelection()) {
    Select(AdjacentCaretIndex(caret, direction), caret);
    EraseSelection();
  }
  OnEdited(before);
}

bool TextField::EraseSelection() {
  if (caret == selectionStart) return false;
  int from = std::min(caret, selectionStart);
  text = Chars::Remove(text, from, std::abs(caret - selectionStart));
  caret = selectionStart = from;
  return true;
}

void TextField::OnEdited(const std::string& textBefore) {
  UpdateLabel();
  if (text != textBefore) onChange.Call(text);
}

void TextField::Submit() {
  Ref<TextField> self(this);
  onSubmit.Call(text);
  if (self) EndEditing();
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
  SetCaret(label->Layout().NearestCaretIndex(label->object->CanvasToLocal(event.position)));
}

void TextField::OnTyped(const std::string& characters) { Type(characters); }

void TextField::OnKeyPressed(Key key) {
  bool isCommand = Input::IsKeyHeld(Key::LeftControl) || Input::IsKeyHeld(Key::RightControl);
  bool isSecret = kind == FieldKind::Password;
  switch (key) {
    case Key::Return:
    case Key::KeypadEnter:
      if (Input::WasKeyPressed(key))
        Submit();  // ignores repeats, so that a held key doesn't submit the next field, too
      return;
    case Key::Backspace: return Erase(-1);
    case Key::Delete: return Erase(1);
    case Key::Left: return MoveCaret(AdjacentCaretIndex(caret, -1));
    case Key::Right: return MoveCaret(AdjacentCaretIndex(caret, 1));
    case Key::Home: return MoveCaret(0);
    case Key::End: return MoveCaret(Chars::Length(text));
    default: break;
  }
  if (!isCommand) return;
  if (key == Key::A) Select(0, Chars::Length(text));
  if (key == Key::V) Type(Input::Clipboard());
  if ((key == Key::C || key == Key::X) && !isSecret && caret != selectionStart) {
    Input::SetClipboard(SelectedText());
    if (key == Key::X) Erase(-1);
  }
}

// --- Caret and selection

void TextField::Select(int from, int to) {
  int length = Chars::Length(text);
  selectionStart = std::clamp(from, 0, length);
  caret = std::clamp(to, 0, length);
  UpdateCaret();
}

std::string TextField::SelectedText() const {
  return Chars::Part(text, std::min(caret, selectionStart), std::abs(caret - selectionStart));
}

void TextField::MoveCaret(int index) {
  bool grows = Input::IsShiftHeld();
  Select(grows ? selectionStart : index, index);
}

// Skips positions within a character, such as between a letter and its accent.
int TextField::AdjacentCaretIndex(int index, int direction) const {
  int length = Chars::Length(text);
  do index += direction;
  while (index > 0 && index < length && !label->Layout().CanPlaceCaret(index));
  return std::clamp(index, 0, length);
}

// --- Appearance

std::optional<Color> TextField::StateColor() const {
  return editingColor && IsEditing() && IsInteractable() ? editingColor : Pressable::StateColor();
}

void TextField::SetEditingColor(std::optional<Color> color) {
  editingColor = color;
  UpdateAppearance(true);
}

void TextField::SetShowsPassword(bool shows) {
  showsPassword = shows;
  SetKind(FieldKind::Password);
  UpdateLabel();
}

void TextField::UpdateLabel() {
  if (!label) return;
  std::string shown = text;
  if (kind == FieldKind::Password && !showsPassword) {
    shown.clear();
    for (int i = Chars::Length(text); i > 0; --i) shown += "•";
  }
  label->SetText(shown);
  if (placeholder) placeholder->object->SetActive(text.empty());
  UpdateCaret();
}

void TextField::UpdateCaret() {
  blinking.Stop();
  caretIsOn = false;
  if (!marks) return;
  marks->MarkDirty();
  if (!IsEditing()) return SetLabelOffset(0);
  Rect window = label->object->LocalRect();
  float x = label->Layout().CaretAt(caret).x;
  bool isTooLong = label->PreferredSize().x > window.width;
  SetLabelOffset(isTooLong ? std::clamp(slid, window.Left() - x, window.Right() - x - caretWidth) : 0);
  blinking = Blink();
}

void TextField::SetLabelOffset(float offset) {
  label->object->SetAnchoredPosition(label->object->AnchoredPosition() + Vec2(offset - slid, 0));
  slid = offset;
}

Routine TextField::Blink() {
  while (true) {
    caretIsOn = !caretIsOn;
    marks->MarkDirty();
    // The field may have moved up to make room for the keyboard.
    DeviceKeyboard::SetTextInputRect(object->CanvasBounds());
    co_await Seconds(blinkSeconds);
  }
}

void TextFieldCaret::PopulateMesh(Mesh& mesh) {
  if (!field || !field->IsEditing()) return;
  const TextLayout& layout = field->label->Layout();
  int from = std::min(field->caret, field->selectionStart), to = std::max(field->caret, field->selectionStart);
  for (int i = from; i < to && i < int(layout.Characters().size()); ++i)
    AddRect(mesh, layout.Characters()[i].box, field->selectionColor);
  if (!field->caretIsOn) return;
  Caret caret = layout.CaretAt(field->caret);
  AddRect(mesh, {caret.x - 1, caret.bottom, caretWidth, caret.top - caret.bottom}, field->label->GetColor());
}
