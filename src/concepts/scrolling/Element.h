// Whatever stands in a frame of a scrolling lesson: a text, a picture, a box to fill, a model to work on.
//
// A kind gets its whole record, then its size and place through the setters below, and works the rest out in
// SetUpProperties. It marks itself in Grade, and tells the page: Page().MarkCorrect(*this). The page then switches it
// off. Whoever would ignore a drag must not take it, or the page cannot be scrolled there.
#pragma once

#include "concepts/scrolling/ConceptConstants.h"
#include "concepts/scrolling/ConceptData.h"
#include "engine/input/Pointer.h"

class Frame;
class TBButton;

struct HintStep {
  std::string kind;  // "text" or "image"
  std::string content, speech;
};

class Element : public Component, public HandlesPointerDown {
 public:
  static constexpr float minDimension = 10;

  CDElement record;
  bool hasBeenAnsweredIncorrectly = false, hintUsed = false, markedCorrect = false, markedIncorrect = false;
  bool markedForUpdate = false;  // for the kind's next Update

  // For the page: puts it into the frame, and sets it up.
  void Load(const CDElement& from, Frame& frame);

  // --- What a kind overrides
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
  virtual bool IsTask() const;  // it earns a star that its section waits for
  virtual void ApplyGlossaryTerms() {}
  // While it has the focus: a value button of the toolbox was tapped, begins to be dragged (false refuses that), or
  // its item was let go.
  virtual void ValueTapped(TBButton& button) {}
  virtual bool ValueLifted(TBButton& button) { return true; }
  virtual void ValueDropped(TBButton& button, const PointerEvent& event) {}

  void Update() override { markedForUpdate = false; }
  void OnDestroy() override;
  void OnPointerDown(const PointerEvent& event) override;

  // --- Size and place. Y grows downwards, and the rotation is clockwise. The setters keep it inside its frame.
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

  // --- Where it stands
  ScrollingConceptManager& Page() const;
  Ref<Frame> Parent() const;
  void SetParent(Frame& frame);
  bool IsInJoiningFrame() const;
  bool IsInSortingFrame() const;
  bool IsInSortingAnswerFrame() const;
  bool IsInTableCell() const;
  bool IsInTableCellUserSelect() const;
  bool UsesToolbox() const;  // by its type, and not inside a table

  std::string Symbol() const { return ConceptConstants::acceptedSymbols.Contains(record.symbol) ? record.symbol : ""; }
  std::vector<HintStep> Hint() const;  // empty unless AllowHint
  bool HasHint() const { return !Hint().empty(); }

 private:
  Ref<Frame> parent;

  void Resize(Vec2 size);
};
