// A frame of 5, 10, 20 or 50 beads in rows of ten. Only the beads on the left count.
#pragma once

#include "concepts/elements/BuiltInElementLayout.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/tweens/Tween.h"

// The beads handle drags, not the frame, so that the child can still scroll the page by dragging between them.
class RekenrekBead : public Component,
                     public HandlesPointerClick,
                     public HandlesBeginDrag,
                     public HandlesDrag,
                     public HandlesEndDrag {
 public:
  Ref<Image> picture;
  bool partOfValue = false;  // it's on the left, or sliding there

  int RowIndex() const { return object->SiblingIndex(); }  // its index in the row, from the left
  float X() const { return object->LocalPosition().x; }
  float GetMinX() const;
  float GetMaxX() const;
  bool IsOnLeft() const { return X() - GetMinX() < GetMaxX() - X(); }
  void PutAt(float x);
  void SlideToSide(bool counted);

  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(picture)

 private:
  float offset = 0;
  Tween slide;

  SceneObject& Row() const { return *object->Parent(); }
};

class CERekenrek : public Element {
 public:
  static constexpr float animationTime = 0.5f;

  Ref<SceneObject> rows;
  Template rowTemplate, beadTemplate;
  Picture firstFivePicture, secondFivePicture;
  std::vector<Ref<RekenrekBead>> beads;

  std::string Type() const override { return ConceptConstants::elementRekenrek; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override { SetRekenrekValue(record.startingValue); }

  int MaxValue() const;
  int FinalValue() const { return std::clamp(record.finalValue, 0, MaxValue()); }
  int CurrentValue() const;
  void SetRekenrekValue(int value);

  FIELDS(rows, rowTemplate, beadTemplate, firstFivePicture, secondFivePicture)

 private:
  void SetInputEnabled(bool on);
  Task<void> EnableWithDelay();
};

// The layout for the frame with 50 beads.
class CLRekenrek : public BuiltInElementLayout {
 public:
  Ref<CERekenrek> rekenrek;

  // A solved task counts as ungraded, so that the toolbox can serve the next one in view.
  bool Ungraded() const override { return rekenrek->markedCorrect || rekenrek->IsStatic(); }

  FIELDS(rekenrek)

 protected:
  Element& Own() const override { return *rekenrek; }
};
