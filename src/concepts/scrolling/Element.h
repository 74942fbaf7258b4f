// Anything in a frame of a scrolling lesson: text, a picture, a box to fill in, a model to work with.
//
// Each kind gets its whole record, then its size and position through the setters below, and does the rest in
// SetUpProperties. In Grade, it checks the answer and tells the page: Page().MarkCorrect(*this). The page then disables
// it. Kinds that don't use drags mustn't handle them, or the child can't scroll the page there.
#pragma once

#include "concepts/scrolling/ConceptConstants.h"
#include "concepts/scrolling/HintSteps.h"
#include "engine/input/Pointer.h"

class Frame;
class TBButton;

class Element : public Component, public HandlesPointerDown {
 public:
  static constexpr float minDimension = 10;

  CDElement record;
  bool hasBeenAnsweredIncorrectly = false, hintUsed = false, markedCorrect = false, markedIncorrect = false;
  bool markedForUpdate = false;  // cleared by the next Update

  // Called by the page, to put the element into a frame and set it up.
  void Load(const CDElement& from, Frame& frame);

  // --- Overridden by each kind
  virtual std::string Type() const = 0;
  virtual void SetUpProperties() {}
  virtual void Grade() {}
  virtual void Reset() {}
  virtual void RefreshDisplay() {}
  virtual void SelectInput() {}
  virtual bool AllowReset() const { return false; }
  virtual bool AllowHint() const { return false; }
  virtual bool IsStatic() const { return record.isStatic; }
  virtual bool Ungraded() const { return record.ungraded; }
  virtual bool IsTask() const;  // true if its section waits for a star from this element
  virtual void ApplyGlossaryTerms() {}
  // Called while the element has the focus, when the child taps a value button in the toolbox, starts dragging it
  // (return false to prevent that) or drops its item.
  virtual void OnValueTapped(TBButton& button) {}
  virtual bool TryBeginValueDrag(TBButton& button) { return true; }
  virtual void OnValueDropped(TBButton& button, const PointerEvent& event) {}

  void Update() override { markedForUpdate = false; }
  void OnDestroy() override;
  void OnPointerDown(const PointerEvent& event) override;

  // --- Size and position. Y points down, and rotation is clockwise. The setters keep the element inside its frame, but
  // SetX only does so once the page has been built.
  float Width() const { return object->SizeDelta().x; }
  float Height() const { return object->SizeDelta().y; }
  float X() const { return object->LocalPosition().x; }
  float Y() const { return -object->LocalPosition().y; }
  float Rotation() const;
  virtual void SetWidth(float width);
  virtual void SetHeight(float height);
  virtual void SetX(float x);
  virtual void SetY(float y);
  void SetRotation(float degrees);

  // --- Page and frame
  ScrollingConceptManager& Page() const;
  Ref<Frame> Parent() const;
  void SetParent(Frame& frame);
  bool IsInJoiningFrame() const;
  bool IsInSortingFrame() const;
  bool IsInSortingAnswerFrame() const;
  bool IsInTableCell() const;
  bool IsInTableCellUserSelect() const;
  bool UsesToolbox() const;  // depends on the type; always false inside a table

  std::string Symbol() const { return ConceptConstants::acceptedSymbols.Contains(record.symbol) ? record.symbol : ""; }
  std::vector<HintStep> Hint() const;  // empty unless AllowHint
  bool HasHint() const { return !Hint().empty(); }

 private:
  Ref<Frame> parent;

  void Resize(Vec2 size);
};
