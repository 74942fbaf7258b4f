// One cell of a written sum: a digit, small ones above and below it, and a mark that strikes it through. A stroke that
// begins on it is drawn on the sheet behind.
#pragma once

#include <string>

#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "ui/shapes/DrawingSheet.h"

using QSOperationCanvas = DrawingSheet;

class QSOperationInputTile : public Component,
                             public IsWrittenOn,
                             public HandlesBeginDrag,
                             public HandlesDrag,
                             public HandlesEndDrag {
 public:
  Optional<Text> Script, Superscript, Subscript;
  Optional<Graphic> Strikethrough;
  bool autoNavigable = false;  // the selection comes here by itself
  bool incorrect = false;
  bool isUnread = false;       // what was drawn here last was no digit, and the child does not know yet
  bool scriptAllowed = false;  // nothing is printed here: the child may write the main digit
  int charLimit = 1;
  int index = -1;  // see QSOperation::selectedIndex
  int rowIndex = -1, columnIndex = -1;

  Ref<Image> Fill() const { return object->Get<Image>(); }
  Ref<::Outline> Outline() const { return object->Get<::Outline>(); }
  Ref<QSOperationCanvas> Canvas() const { return object->GetAbove<QSOperationCanvas>(); }
  Ref<Text> Part(const std::string& scriptType) const;  // none where it has no such part

  std::string MainText() const { return Script ? Script->GetText() : ""; }
  bool IsStruck() const { return Strikethrough && Strikethrough->object->ActiveSelf(); }
  void SetStruck(bool struck);
  bool HasNotes() const;  // small digits or the mark
  void ClearNotes();
  void SetScriptColor(const Color& colour);  // the main digit and the mark
  void SetTextColor(const Color& colour);    // and the small digits

  void OnBeginDrag(const PointerEvent& event) override { slide.clear(); }
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(Script, Superscript, Subscript, Strikethrough, autoNavigable, scriptAllowed, charLimit)

 private:
  std::vector<Vec2> slide;  // of a finger that may only have tapped
};
