#include "questionstyles/caret/CaretText.h"

#include <algorithm>

#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"

COMPONENT(CaretText)

void CaretText::Start() {
  Tweens::FadeTo(*cursor, minBlinkOpacity, 1).Loop(-1, /*pingPong=*/true);
  SetCursorIndex(cursorIndex);
}

void CaretText::SetText(const std::string& text, int newCursorIndex) {
  Label()->SetText(text);
  SetCursorIndex(newCursorIndex);
  onEdit.Call();
}

void CaretText::SetCursorIndex(int index) {
  constexpr float heightInEms = 1.15f;
  cursorIndex = std::clamp(index, -1, Chars::Length(GetText()) - 1);
  const int charactersBeforeCaret = cursorIndex + 1;
  const TextLayout& layout = Label()->Layout();
  const Caret caret = layout.CaretAt(charactersBeforeCaret);
  cursor->object->SetHeight(heightInEms * layout.Size());
  cursor->object->SetLocalPosition({caret.x, (caret.bottom + caret.top) / 2});
}

void CaretText::OnPointerDown(const PointerEvent& event) {
  const Vec2 finger = object->CanvasToLocal(event.position);
  const int caretIndex = Label()->Layout().NearestCaretIndex(finger);
  SetCursorIndex(caretIndex - 1);
}

void CaretText::Insert(const std::string& letter) {
  SetText(Chars::Insert(GetText(), cursorIndex + 1, letter), cursorIndex + Chars::Length(letter));
}

void CaretText::Delete() {
  if (cursorIndex >= 0) SetText(Chars::Remove(GetText(), cursorIndex, 1), cursorIndex - 1);
}

void CaretText::ConnectKeyboard(Keyboard& keyboard) {
  keyboard.target = Label();
  keyboard.letterOverride = {this, [this](const std::string& letter) { Insert(letter); }};
  keyboard.backspaceOverride = {this, [this] { Delete(); }};
  keyboard.arrowKeyCallback = {this, [this](int direction) { SetCursorIndex(cursorIndex + direction); }};
}

void CaretText::Finish() { cursor->object->SetActive(false); }
