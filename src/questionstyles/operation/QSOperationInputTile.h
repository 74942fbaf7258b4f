// One cell of a written calculation: a digit, small digits above and below it, and a line that strikes it through.
// Unless this component is disabled, a stroke that starts on the cell is drawn on the sheet behind.
#pragma once

#include <string>

#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "ui/shapes/DrawingSheet.h"

using QSOperationCanvas = DrawingSheet;

// The digits that keys write: the main one of a cell, or the small ones above or below it.
enum class ScriptType { Script, Superscript, Subscript };

class QSOperationInputTile : public Component,
                             public StartsDragsEarly,
                             public HandlesBeginDrag,
                             public HandlesDrag,
                             public HandlesEndDrag {
 public:
  OptionalRef<Text> Script, Superscript, Subscript;
  OptionalRef<Graphic> Strikethrough;
  bool autoNavigable = false;  // can be selected automatically
  bool incorrect = false;
  bool isUnrecognised = false;  // the last drawing here couldn't be read; Done points this out once
  bool scriptAllowed = false;   // in question and working cells: nothing is printed, so a main digit may be written
  int charLimit = 1;
  std::string expected;        // the right digit or decimal point, in answer cells
  bool isWorkingCell = false;  // in a working row, so its digit isn't marked
  int index = -1;              // see QSOperation::selectedIndex
  int rowIndex = -1, columnIndex = -1;

  Ref<Image> Fill() const { return object->Get<Image>(); }
  Ref<::Outline> Outline() const { return object->Get<::Outline>(); }
  Ref<QSOperationCanvas> Canvas() const { return object->GetInParents<QSOperationCanvas>(); }
  Ref<Text> Part(ScriptType type) const;  // null if the cell doesn't have this part

  std::string MainText() const { return Script ? Script->GetText() : ""; }
  bool TakesMainDigit() const { return index >= 0 || scriptAllowed; }  // false for printed digits and regroup cells
  bool IsStruckThrough() const { return Strikethrough && Strikethrough->object->ActiveSelf(); }
  void SetStruckThrough(bool struck);
  bool HasNotes() const;  // returns true if there are small digits, or if the cell is struck through
  void ClearNotes();
  void SetScriptColor(const Color& colour);  // colours the main digit and the strike-through
  void SetTextColor(const Color& colour);    // colours the small digits, too

  void OnBeginDrag(const PointerEvent& event) override { slide.clear(); }
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(Script, Superscript, Subscript, Strikethrough, autoNavigable, scriptAllowed, charLimit)

 private:
  std::vector<Vec2> slide;  // the finger's path, until it's clear whether this is a tap or a stroke
};
