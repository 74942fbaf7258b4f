#include "engine/ui/LayoutBox.h"

#include <algorithm>

#include "engine/ui/Groups.h"

LayoutBox::LayoutBox(SceneObject& object, const LayoutGroup* parentGroup) : object(&object) {
  for (Component* component : object.Components()) {
    if (!component->IsEnabled()) continue;
    if (auto* natural = dynamic_cast<HasPreferredSize*>(component)) content.push_back(natural);
    if (!dynamic_cast<LayoutPart*>(component)) continue;
    if (auto* found = dynamic_cast<LayoutGroup*>(component)) group = found;
    else if (auto* found = dynamic_cast<Fitter*>(component)) fitter = found;
    else if (auto* found = dynamic_cast<LayoutEntry*>(component)) entry = found;
    else if (auto* found = dynamic_cast<AspectFitter*>(component)) aspect = found;
  }
  isArrangedByGroup = parentGroup && !(entry && entry->IgnoresLayout());
  keepSize = isArrangedByGroup && parentGroup->KeepsChildSizes();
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

Fit LayoutBox::FitForAxis(Axis axis) const {
  if (!fitter) return Fit::None;
  return axis == Axis::X ? fitter->Width() : fitter->Height();
}

bool LayoutBox::TakesSizeOfContent(Axis axis) const {
  return FitForAxis(axis) != Fit::None || (group && !HasExplicitSize(axis) && !IsStretched(axis));
}

const SizeRequest& LayoutBox::GetSizeRequest(Axis axis) {
  std::optional<SizeRequest>& request = sizeRequests[size_t(axis)];
  if (!request) request = CalculateSizeRequest(axis);
  return *request;
}

SizeRequest LayoutBox::CalculateSizeRequest(Axis axis) {
  if (std::optional<float> size = SizeByAspect(axis)) return {*size, *size, 0, true};
  SizeRequest request = SizeRequestWithoutEntry(axis);
  if (!entry || keepSize) return request;
  float minimum = On(entry->Minimum(), axis), preferred = On(entry->Preferred(), axis);
  float flexible = On(entry->Flexible(), axis);
  if (minimum >= 0 || preferred >= 0 || flexible >= 0) request.fixed = false;
  if (preferred >= 0) request.preferred = preferred;
  if (minimum >= 0) request.minimum = minimum;
  else request.minimum = std::min(request.minimum, request.preferred);
  if (flexible >= 0) request.flexible = flexible;
  request.preferred = std::max(request.preferred, request.minimum);
  return request;
}

SizeRequest LayoutBox::SizeRequestWithoutEntry(Axis axis) {
  if (TakesSizeOfContent(axis)) return ContentSizeRequest(axis);
  if (IsStretched(axis)) {
    SizeRequest request = ContentSizeRequest(axis);
    request.flexible = std::max(request.flexible, 1.f);
    return request;
  }
  if (!HasExplicitSize(axis) && !keepSize && (entry || !content.empty())) return ContentSizeRequest(axis);
  float size = HasExplicitSize(axis) && !keepSize ? On(object->explicitSize, axis) : Size(axis);
  return {size, size, 0, true};
}

SizeRequest LayoutBox::ContentSizeRequest(Axis axis) {
  SizeRequest request;
  if (group) {
    request = group->Measure(*this, axis);
  } else {
    for (HasPreferredSize* part : content)
      request.preferred = std::max(request.preferred, On(part->PreferredSize(), axis));
  }
  if (FitForAxis(axis) == Fit::Minimum) request.preferred = request.minimum;
  return request;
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
  if (isArrangedByGroup || !object->Parent()) return {};
  Vec2 room = object->Parent()->Size();
  bool asWideAsParent = (room.x < room.y * ratio) == (aspect->GetFit() == AspectFit::Inside);
  float width = asWideAsParent ? room.x : room.y * ratio;
  return axis == Axis::X ? width : width / ratio;
}

// --- Setting the size and position

void LayoutBox::Resize(Axis axis, float size) {
  Vec2 delta = object->SizeDelta();
  (axis == Axis::X ? delta.x : delta.y) += size - Size(axis);
  Vec2 explicitSize = object->explicitSize;
  object->SetSizeDelta(delta);
  object->explicitSize = explicitSize;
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

void LayoutBox::FitToContent(Axis axis) {
  if (std::optional<float> size = SizeByAspect(axis)) {
    bool centred = aspect->GetFit() == AspectFit::Inside || aspect->GetFit() == AspectFit::Around;
    if (centred) Place(axis, (On(object->Parent()->Size(), axis) - *size) / 2, *size);
    else Resize(axis, *size);
  } else if (TakesSizeOfContent(axis)) {
    Resize(axis, ContentSizeRequest(axis).preferred);
  }
}
