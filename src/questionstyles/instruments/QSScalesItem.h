// One weight of the scales. It comes out of a slot of the menu, which rests while the weight is away, and is dropped on
// the pan of its side. Dropped anywhere else it flies back and is gone.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/values/Decimal.h"
#include "ui/DraggedPiece.h"

class QSScalesItem;
class QSScalesTemplate;

// One side of one pair of scales. Weights that lie on it are its children, and the lowest one lies at its middle.
class ScalesPan : public Component {
 public:
  Optional<Image> bowl;  // one that hides the weights, and turns clear for them
  std::vector<Ref<QSScalesItem>> items;

  Decimal Total() const;
  Vec2 PlaceOf(const QSScalesItem& item) const;  // on top of those before it
  void Remove(const QSScalesItem& item);         // those above it come down
  void UpdateScalesAlpha();

  FIELDS(bowl)
};

class QSScalesItem : public Component {
 public:
  static constexpr float minAlpha = 0.6f, inactiveAlpha = 0.5f;

  Ref<Image> image;
  Ref<DraggedPiece> piece;
  Decimal weight;
  float shift = 0;  // from the middle of the stack

  void SetUp(QSScalesTemplate& style, const Ref<Image>& slot, ScalesPan& side, Decimal value);
  void MoveItemToScales(bool naturalMove);
  void MoveItemToMenu();

  FIELDS(image, piece)

 private:
  Ref<QSScalesTemplate> qs;
  Ref<Image> twin;  // the slot
  Ref<ScalesPan> pan;

  void PickUp();
  void Drop();
  void FadeScalesAlpha();
  void SetTwinInUse(bool inUse);
};
