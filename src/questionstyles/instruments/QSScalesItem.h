// One weight of the scales. The child drags it from a menu slot, which is disabled in the meantime, to the pan on the
// same side. If it's dropped anywhere else, it flies back to its slot and disappears.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/values/Decimal.h"
#include "ui/DraggablePiece.h"

class QSScalesItem;
class QSScalesTemplate;

// One pan of a pair of scales. Weights on the pan are its children, and the lowest one is at its middle.
class ScalesPan : public Component {
 public:
  OptionalRef<Image> bowl;  // turns translucent, so that the child can see the weights in it
  std::vector<Ref<QSScalesItem>> items;

  Decimal Total() const;
  Vec2 StackPosition(const QSScalesItem& item) const;  // returns the place on top of the weights below it
  void Remove(const QSScalesItem& item);               // also lowers the weights above it
  void UpdateScalesAlpha();

  FIELDS(bowl)
};

class QSScalesItem : public Component {
 public:
  static constexpr float minAlpha = 0.6f, inactiveAlpha = 0.5f;

  Ref<Image> image;
  Ref<DraggablePiece> piece;
  Decimal weight;
  float shift = 0;  // sideways offset from the middle of the stack

  void SetUp(QSScalesTemplate& style, const Ref<Image>& slot, ScalesPan& side, Decimal value);
  void MoveItemToScales(bool naturalMove);
  void MoveItemToMenu();

  FIELDS(image, piece)

 private:
  Ref<QSScalesTemplate> qs;
  Ref<Image> twin;  // the picture in the menu slot
  Ref<ScalesPan> pan;

  void PickUp();
  void Drop();
  void FadeScalesAlpha();
  float BowlOpacity() const;
  void SetSlotInUse(bool inUse);
};
