#include "engine/ui/LayoutBox.h"

#include <algorithm>

#include "engine/ui/Groups.h"

LayoutBox::LayoutBox(SceneObject& object, const LayoutGroup* within) : object(&object) {
  for (Component* component : object.Components()) {
    if (!component->IsEnabled()) continue;
    if (auto* natural = dynamic_cast<HasPreferredSize*>(component)) content.push_back(natural);
    if (!dynamic_cast<LayoutPart*>(component)) continue;
    if (auto* found = dynamic_cast<LayoutGroup*>(component)) group = found;
    else if (auto* found = dynamic_cast<Fitter*>(component)) fitter = found;
    else if (auto* found = dynamic_cast<LayoutEntry*>(component)) entry = found;
    else if (auto* found = dynamic_cast<AspectFitter*>(component)) aspect = found;
  }
  inGroup = within && !(entry && entry->IgnoresLayout());
  keepSize = inGroup && within->KeepsSizes();
}

std::vector<LayoutBox>& LayoutBox::Children() {
  if (children) return *children;
  children.emplace();
  children->reserve(object->ChildCount());
  for (const Ref<SceneObject>& child : object->Children())
    if (child->ActiveSelf()) children->emplace_back(*child, group);
  return *children;
}

// --- Preferred size

Fit LayoutBox::FitOn(Axis axis) const {
  if (!fitter) return Fit::None;
  return axis == Axis::X ? fitter->Width() : fitter->Height();
}

bool LayoutBox::TakesSizeOfContent(Axis axis) const {
  return FitOn(axis) != Fit::None || (group && !HasOwnSize(axis) && !IsStretched(axis));
}

const LayoutWish& LayoutBox::Wish(Axis axis) {
  std::optional<LayoutWish>& wish = wishes[size_t(axis)];
  if (!wish) wish = FindWish(axis);
  return *wish;
}

LayoutWish LayoutBox::FindWish(Axis axis) {
  if (std::optional<float> size = SizeByAspect(axis)) return {*size, *size, 0, true};
  LayoutWish wish = WishWithoutEntry(axis);
  if (!entry || keepSize) return wish;
  float minimum = On(entry->Minimum(), axis), preferred = On(entry->Preferred(), axis);
  float flexible = On(entry->Flexible(), axis);
  if (minimum >= 0 || preferred >= 0 || flexible >= 0) wish.fixed = false;
  if (preferred >= 0) wish.preferred = preferred;
  if (minimum >= 0) wish.minimum = minimum;
  else wish.minimum = std::min(wish.minimum, wish.preferred);
  if (flexible >= 0) wish.flexible = flexible;
  wish.preferred = std::max(wish.preferred, wish.minimum);
  return wish;
}

LayoutWish LayoutBox::WishWithoutEntry(Axis axis) {
  if (TakesSizeOfContent(axis)) return WishOfContent(axis);
  if (IsStretched(axis)) {
    LayoutWish wish = WishOfContent(axis);
    wish.flexible = std::max(wish.flexible, 1.f);
    return wish;
  }
  if (!HasOwnSize(axis) && !keepSize && (entry || !content.empty())) return WishOfContent(axis);
  float size = HasOwnSize(axis) && !keepSize ? On(object->ownSize, axis) : Size(axis);
  return {size, size, 0, true};
}

LayoutWish LayoutBox::WishOfContent(Axis axis) {
  LayoutWish wish;
  if (group) {
    wish = group->Measure(*this, axis);
  } else {
    for (HasPreferredSize* part : content) wish.preferred = std::max(wish.preferred, On(part->PreferredSize(), axis));
  }
  if (FitOn(axis) == Fit::Minimum) wish.preferred = wish.minimum;
  return wish;
}

std::optional<float> LayoutBox::SizeByAspect(Axis axis) const {
  if (!aspect || aspect->Aspect() <= 0) return {};
  Vec2 size = object->Size();
  float ratio = aspect->Aspect();
  switch (aspect->GetFit()) {
    case AspectFit::HeightFollows: return axis == Axis::Y ? std::optional(size.x / ratio) : std::nullopt;
    case AspectFit::WidthFollows: return axis == Axis::X ? std::optional(size.y * ratio) : std::nullopt;
    default: break;
  }
  if (inGroup || !object->Parent()) return {};
  Vec2 room = object->Parent()->Size();
  bool asWideAsParent = (room.x < room.y * ratio) == (aspect->GetFit() == AspectFit::Inside);
  float width = asWideAsParent ? room.x : room.y * ratio;
  return axis == Axis::X ? width : width / ratio;
}

// --- Setting the size and position

void LayoutBox::Resize(Axis axis, float size) {
  Vec2 delta = object->SizeDelta();
  (axis == Axis::X ? delta.x : delta.y) += size - Size(axis);
  Vec2 ownSize = object->ownSize;
  object->SetSizeDelta(delta);
  object->ownSize = ownSize;
}

void LayoutBox::Place(Axis axis, float start, float size) {
  Resize(axis, size);
  float room = On(object->Parent()->Size(), axis), pivot = On(object->Pivot(), axis);
  float low = axis == Axis::X ? start : room - start - size;
  float anchor = Lerp(On(object->AnchorMin(), axis), On(object->AnchorMax(), axis), pivot) * room;
  Vec2 position = object->AnchoredPosition();
  (axis == Axis::X ? position.x : position.y) = low + pivot * size - anchor;
  object->SetAnchoredPosition(position);
}

void LayoutBox::FitItself(Axis axis) {
  if (std::optional<float> size = SizeByAspect(axis)) {
    bool centred = aspect->GetFit() == AspectFit::Inside || aspect->GetFit() == AspectFit::Around;
    if (centred) Place(axis, (On(object->Parent()->Size(), axis) - *size) / 2, *size);
    else Resize(axis, *size);
  } else if (TakesSizeOfContent(axis)) {
    Resize(axis, WishOfContent(axis).preferred);
  }
}
