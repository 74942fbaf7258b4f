// Added to a text element. Lets the child edit the text at a blinking caret, which they move by tapping or dragging.
//
//   <text name="sentence" component="CaretText" marks="no" catchesTouches="yes"><shape name="cursor" …/></text>
//   sentence->ConnectKeyboard(*keyboard);
#pragma once

#include <string>

#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"
#include "engine/text/Text.h"
#include "ui/Callback.h"
#include "ui/keys/Keyboard.h"

class CaretText : public Component, public HandlesPointerDown, public HandlesDrag {
 public:
  Ref<Group> cursor;
  float minBlinkOpacity = 0;  // opacity of the blinking caret at its faintest
  Callback<> onEdit;

  const std::string& GetText() const { return Label()->GetText(); }
  void SetText(const std::string& text, int newCaretIndex);
  int CaretIndex() const { return caretIndex; }  // the number of characters before the caret
  void SetCaretIndex(int index);
  Ref<Text> Label() const { return object->Get<Text>(); }

  void Insert(const std::string& letter);
  void Delete();  // deletes the character before the caret
  void ConnectKeyboard(Keyboard& keyboard);
  void Finish();  // hides the caret

  void Start() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override { OnPointerDown(event); }

  FIELDS(cursor, minBlinkOpacity)

 private:
  int caretIndex = 0;
};
