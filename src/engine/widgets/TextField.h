// A text field. The text comes from the keyboard, or from on-screen keys that call Type and Backspace.
//
//   <field name="username" size="600 112" limit="15" submit="LogIn">
//     <text name="label" stretch="32 32 0 0" font="body 48"/>
//     <text name="placeholder" stretch="32 32 0 0" font="body 48" text="User name"/>
//   </field>
//
// kind="WholeNumber" accepts digits and a leading minus; kind="Password" shows dots. If the text is too long for its
// label, it scrolls with the caret.
#pragma once

#include <functional>

#include "engine/input/Keys.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/widgets/Pressable.h"

enum class FieldKind { Standard, WholeNumber, Password };

class TextFieldCaret;

class TextField : public Pressable, public HandlesPointerClick, public HandlesTyping {
 public:
  Event<std::string> onChange, onSubmit;  // Return or keypad Enter submits
  Event<std::string> onEnd;               // called when editing ends, for whatever reason
  Event<> onSelect, onDeselect;

  const std::string& GetText() const { return text; }
  void SetText(const std::string& value);  // doesn't call onChange
  // These act as if the child had pressed the keys.
  void Type(const std::string& characters);  // replaces the selection
  void Backspace() { Erase(-1); }
  void Submit();

  bool IsEditing() const;
  void BeginEditing();
  void EndEditing();

  // Positions start at 0, before the first character. The selection extends from its start to the caret.
  int Caret() const { return caret; }
  void SetCaret(int index) { Select(index, index); }
  void Select(int from, int to);
  std::string SelectedText() const;

  FieldKind Kind() const { return kind; }
  void SetKind(FieldKind value);
  void SetShowsPassword(bool shows);                         // also makes it a password field
  void SetEditingColor(std::optional<Color> color);          // the face's colour while editing
  void SetMaxLength(int characters) { limit = characters; }  // 0 for no limit
  // Called before each character is inserted. Returns the character to insert instead, or 0 to reject it.
  using Check = std::function<char32_t(const std::string& text, int position, char32_t typed)>;
  void SetCharacterFilter(EngineObject* owner, Check filter);

  const Ref<Text>& Label() const { return label; }
  const OptionalRef<Text>& Placeholder() const { return placeholder; }

  void Awake() override;
  void OnDisable() override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnTyped(const std::string& characters) override;
  void OnKeyPressed(Key key) override;
  void OnFocusLost() override;

  FIELDS(text, limit, kind, label, placeholder, selectionColor, editingColor, onChange, onSubmit, onEnd, onSelect,
         onDeselect)
  ACTIONS(BeginEditing, EndEditing, Type, Backspace, Submit)

 protected:
  std::optional<Color> StateColor() const override;

 private:
  bool showsPassword = false;
  friend class TextFieldCaret;
  std::string text;
  int limit = 0;
  FieldKind kind = FieldKind::Standard;
  Ref<Text> label;
  OptionalRef<Text> placeholder;
  Color selectionColor = Color::Hex(0x0072E4, 0.3f);
  std::optional<Color> editingColor;

  struct OwnedCheck {
    Ref<EngineObject> owner;
    Check function;
  };
  ResetOnCopy<OwnedCheck> check;

  int caret = 0, selectionStart = 0;
  Ref<TextFieldCaret> caretGraphic;  // draws the caret and the selection
  bool caretIsOn = false;
  float labelOffset = 0;   // of a text that is too long for the label
  Routine editingRoutine;  // runs while the field has the focus

  void WrapLabelInMask();
  void MakeCaret();
  char32_t Accept(char32_t typed) const;
  bool EraseSelection();      // returns false if nothing was selected
  void Erase(int direction);  // the selection, or else the character before (-1) or after (1) the caret
  void MoveCaret(int index);  // with Shift, extends the selection
  void HandleShortcut(Key key);
  int AdjacentCaretIndex(int index, int direction) const;
  void OnEdited(const std::string& textBefore);
  void UpdateLabel();
  void UpdateCaret();
  float OffsetThatShowsCaret() const;
  void SetLabelOffset(float offset);
  Routine BlinkAndReportPosition();
};

// Draws the caret and the selection over the label.
class TextFieldCaret : public Graphic {
 public:
  TextFieldCaret() { catchesTouches = false; }
  Ref<TextField> field;
  void PopulateMesh(Mesh& mesh) override;
};
