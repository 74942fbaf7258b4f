// Ten or twenty cells with counters. The child adds counters, or if the answer is less than the number of counters
// already there, crosses some of them out.
#pragma once

#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/ui/Groups.h"

class TenFrameCell : public Component {
 public:
  enum class Holds { Nothing, Starting, Surplus, CrossedOut };

  Ref<Graphic> face;
  Ref<Image> startingCounter, surplusCounter;
  Ref<SceneObject> strikeThrough;
  Holds holds = Holds::Nothing;

  FIELDS(face, startingCounter, surplusCounter, strikeThrough)
};

class CETenFrame : public Element {
 public:
  static constexpr float selectionWidthTen = 350, selectionWidthTwenty = 725;

  Ref<SceneObject> twentyFrame;
  std::vector<Ref<TenFrameCell>> cells;
  std::vector<Ref<Grid>> grids;
  std::vector<Ref<SceneObject>> backgrounds;

  std::string Type() const override { return ConceptConstants::elementTenFrame; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  bool Ungraded() const override { return record.ungraded || IsStatic(); }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  // These keep the element inside its frame at its scaled size. Element's own versions ignore the scale.
  void SetX(float x) override;
  void SetY(float y) override;

  int MaxValue() const { return record.twentyFrame ? 20 : 10; }
  int FinalValue() const { return std::clamp(record.finalValue, 0, MaxValue()); }
  int StartingCounterQuantity() const { return std::clamp(record.startingCounterQuantityTenFrame, 0, MaxValue()); }
  int SurplusCounterQuantity() const;
  int CurrentValue() const;
  void ShowOrHideStrikeThroughTenFrame(int cell);

  FIELDS(twentyFrame, cells, grids, backgrounds)
  ACTIONS(ShowOrHideStrikeThroughTenFrame)

 private:
  bool IsAdditionTask() const { return FinalValue() >= StartingCounterQuantity() + SurplusCounterQuantity(); }
  void SetPictures();
  void ShowAnswer();
  void Put(int cell, TenFrameCell::Holds what);
  Vec2 MaxOffsetFromCentre() const;
  void DisableInput();
};
