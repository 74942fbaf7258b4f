#include "questionstyles/instruments/QSScalesItem.h"

#include "engine/values/Random.h"
#include "questionstyles/instruments/QSScales.h"

COMPONENT(ScalesPan)
COMPONENT(QSScalesItem)

static void FadeWeightPicture(Image& picture, float opacity) {
  Tweens::StopTweensOf(picture);
  Tweens::FadeTo(picture, opacity, 0.5f);
}

// --- The pan

Decimal ScalesPan::Total() const {
  Decimal total;
  for (const Ref<QSScalesItem>& item : items) total += item->weight;
  return total;
}

Vec2 ScalesPan::StackPosition(const QSScalesItem& item) const {
  float height = 0;
  for (const Ref<QSScalesItem>& lowerItem : items) {
    if (lowerItem.Get() == &item) break;
    height += lowerItem->object->Height();
  }
  return {item.shift, height};
}

void ScalesPan::Remove(const QSScalesItem& item) {
  std::erase_if(items, [&](const Ref<QSScalesItem>& candidate) { return candidate.Get() == &item; });
  for (const Ref<QSScalesItem>& other : items) other->piece->FlyTo(StackPosition(*other));
}

void ScalesPan::UpdateScalesAlpha() {
  if (bowl) bowl->SetOpacity(items.empty() ? 1 : QSScalesItem::minAlpha);
}

// --- The weight

void QSScalesItem::SetUp(QSScalesTemplate& style, const Ref<Image>& slot, ScalesPan& side, Decimal value) {
  qs = &style;
  twin = slot;
  pan = &side;
  weight = value;
  image->SetPicture(slot->GetPicture());
  object->SetSize(slot->object->Size());

  piece->onBeginDrag = {this, [this] { PickUp(); }};
  piece->onDrag = {this, [this] { FadeScalesAlpha(); }};
  piece->onDrop = {this, [this] { Drop(); }};
  piece->onLanded = {this, [this] { qs->CheckScalesBalanced(); }};
  SetSlotInUse(true);
}

void QSScalesItem::SetSlotInUse(bool inUse) {
  twin->object->Parent()->Get<PointerEvents>()->SetEnabled(!inUse);
  FadeWeightPicture(*twin, inUse ? inactiveAlpha : 1);
}

// Changes the weight's parent, so that it doesn't swing with the beam while it's being dragged.
void QSScalesItem::PickUp() {
  object->SetParent(qs->looseItems.Get());
  object->SetRotation(0);
  FadeWeightPicture(*image, inactiveAlpha);
}

// Puts the weight on the pan if it's dropped near the pan, or near the top of its stack, which can be tall. Over the
// menu, the weight goes back to its slot, even if the pan is near.
void QSScalesItem::Drop() {
  constexpr float reachOfPan = 300, reachOfStack = 120;
  const SceneObject& slot = *twin->object->Parent();
  const bool isOverMenu = std::abs(object->ConvertPointTo(slot, {}).x) < slot.Width() / 2;
  const Vec2 positionOnPan = object->ConvertPointTo(*pan->object, {});
  const bool isNearPan = positionOnPan.Length() < reachOfPan;
  const bool isNearStack = Distance(positionOnPan, pan->StackPosition(*this)) < reachOfStack;

  const bool goesOnPan = (isNearPan || isNearStack) && !isOverMenu;
  if (goesOnPan) MoveItemToScales(/*naturalMove=*/true);
  else MoveItemToMenu();
  pan->UpdateScalesAlpha();
}

void QSScalesItem::MoveItemToScales(bool naturalMove) {
  const Ref<QSScalesItem> self = this;
  const bool isAlreadyOnPan = std::ranges::count(pan->items, self) > 0;
  if (!isAlreadyOnPan) pan->items.push_back(self);
  object->SetParent(pan->object.Get());
  object->SetRotation(0);
  FadeWeightPicture(*image, 1);

  shift = 2.f * float(Random::Whole(-10, 10));  // makes the stack look less tidy
  if (naturalMove) piece->FlyTo(pan->StackPosition(*this));
  else object->SetLocalPosition(pan->StackPosition(*this));
}

void QSScalesItem::MoveItemToMenu() {
  pan->Remove(*this);
  SetSlotInUse(false);
  FadeWeightPicture(*image, 1);
  piece->draggableInFlight = false;
  piece->onLanded = {this, [this] { Destroy(*object); }};
  piece->FlyTo(*twin->object);
  qs->CheckScalesBalanced();
}

// The bowl turns translucent as its first weight comes near, and opaque again as its last one leaves.
void QSScalesItem::FadeScalesAlpha() {
  if (!pan->bowl) return;
  const bool isOnlyWeight = pan->items.size() == 1 && pan->items.front().Get() == this;
  if (pan->items.empty() || isOnlyWeight) pan->bowl->SetOpacity(BowlOpacity());
}

// The opacity depends on how far the weight has come on its way between the menu and the bowl.
float QSScalesItem::BowlOpacity() const {
  const Vec2 position = object->Position();
  const Vec2 bowlPosition = pan->bowl->object->Position();
  const Vec2 menuPosition = twin->object->Position();
  const float wholeDistance = Distance(menuPosition, bowlPosition);

  const bool isComing = pan->items.empty();
  if (isComing) {
    const float fractionFromBowl = std::min(Distance(position, bowlPosition) / wholeDistance, 1.f);
    return std::max(fractionFromBowl, minAlpha);
  }

  const bool isAboveMenu = position.y > menuPosition.y;
  if (!isAboveMenu) return 1;
  const float fractionFromMenu = std::min(Distance(position, menuPosition) / wholeDistance, 1.f);
  return std::max(1 - fractionFromMenu, minAlpha);
}
