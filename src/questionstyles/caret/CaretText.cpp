#include "questionstyles/caret/CaretText.h"

#include <algorithm>

#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"

COMPONENT(CaretText)

void CaretText::Start() {
  Tweens::FadeTo(*cursor, minBlinkOpacity, 1).Loop(-1, /*pingPong=*/true);
  SetCaretIndex(caretIndex);
}

void CaretText::SetText(const std::string& text, int newCaretIndex) {
  Label()->SetText(text);
  SetCaretIndex(newCaretIndex);
  onEdit.Call();
}

void CaretText::SetCaretIndex(int index) {
  constexpr float heightInEms = 1.15f;
  caretIndex = std::clamp(index, 0, Chars::Length(GetText()));
  const TextLayout& layout = Label()->Layout();
  const Caret caret = layout.CaretAt(caretIndex);
  cursor->object->SetHeight(heightInEms * layout.Size());
  cursor->object->SetLocalPosition({caret.x, (caret.bottom + caret.top) / 2});
}

void CaretText::OnPointerDown(const PointerEvent& event) {
  const Vec2 finger = object->CanvasToLocal(event.position);
  SetCaretIndex(Label()->Layout().NearestCaretIndex(finger));
}

void CaretText::Insert(const std::string& letter) {
  SetText(Chars::Insert(GetText(), caretIndex, letter), caretIndex + Chars::Length(letter));
}

void CaretText::Delete() {
  if (caretIndex > 0) SetText(Chars::Remove(GetText(), caretIndex - 1, 1), caretIndex - 1);
}

void CaretText::ConnectKeyboard(Keyboard& keyboard) {
  keyboard.target = Label();
  keyboard.letterOverride = {this, [this](const std::string& letter) { Insert(letter); }};
  keyboard.backspaceOverride = {this, [this] { Delete(); }};
  keyboard.arrowKeyCallback = {this, [this](int direction) { SetCaretIndex(caretIndex + direction); }};
}

void CaretText::Finish() { cursor->object->SetActive(false); }
