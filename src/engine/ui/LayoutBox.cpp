#include "engine/ui/LayoutBox.h"

#include <algorithm>

#include "engine/ui/Groups.h"

LayoutBox::LayoutBox(SceneObject& object, const LayoutGroup* parentGroup) : object(&object) {
  for (Component* component : object.Components()) {
    if (!component->IsEnabled()) continue;
    if (auto* measurable = dynamic_cast<HasPreferredSize*>(component)) content.push_back(measurable);
    if (!dynamic_cast<LayoutPart*>(component)) continue;  // saves most components the four casts below
    if (auto* found = dynamic_cast<LayoutGroup*>(component)) group = found;
    else if (auto* found = dynamic_cast<Fitter*>(component)) fitter = found;
    else if (auto* found = dynamic_cast<LayoutEntry*>(component)) entry = found;
    else if (auto* found = dynamic_cast<AspectFitter*>(component)) aspect = found;
  }
  const bool isIgnored = entry && entry->IgnoresLayout();
  isArrangedByGroup = parentGroup && !isIgnored;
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
  const bool isGroupWithoutSize = group && !HasExplicitSize(axis) && !IsStretched(axis);
  return isGroupWithoutSize || FitForAxis(axis) != Fit::None;
}

static SizeRequest FixedSizeRequest(float size) {
  return {.minimum = size, .preferred = size, .flexible = 0, .fixed = true};
}

// Replaces the values that the entry sets. If the minimum and the preferred size contradict each other, the one that
// the entry sets wins, or the minimum if it sets both.
static SizeRequest Overridden(SizeRequest request, const LayoutEntry& entry, Axis axis) {
  const float minimum = On(entry.Minimum(), axis);
  const float preferred = On(entry.Preferred(), axis);
  const float flexible = On(entry.Flexible(), axis);
  const bool asksForAnything = minimum >= 0 || preferred >= 0 || flexible >= 0;  // negative values aren't set
  if (asksForAnything) request.fixed = false;  // the entry overrides the object's own size

  if (preferred >= 0) request.preferred = preferred;
  if (minimum >= 0) request.minimum = minimum;
  else request.minimum = std::min(request.minimum, request.preferred);
  if (flexible >= 0) request.flexible = flexible;
  request.preferred = std::max(request.preferred, request.minimum);
  return request;
}

const SizeRequest& LayoutBox::GetSizeRequest(Axis axis) {
  std::optional<SizeRequest>& request = sizeRequests[size_t(axis)];
  if (!request) request = CalculateSizeRequest(axis);
  return *request;
}

SizeRequest LayoutBox::CalculateSizeRequest(Axis axis) {
  if (const std::optional<float> size = SizeByAspect(axis)) return FixedSizeRequest(*size);
  const SizeRequest ownRequest = SizeRequestWithoutEntry(axis);
  const bool usesEntry = entry && !keepSize;
  return usesEntry ? Overridden(ownRequest, *entry, axis) : ownRequest;
}

// The rules in Layout.h say which size has priority.
SizeRequest LayoutBox::SizeRequestWithoutEntry(Axis axis) {
  if (TakesSizeOfContent(axis)) return ContentSizeRequest(axis);
  if (IsStretched(axis)) {
    SizeRequest request = ContentSizeRequest(axis);
    request.flexible = std::max(request.flexible, 1.f);
    return request;
  }
  if (keepSize) return FixedSizeRequest(Size(axis));
  if (HasExplicitSize(axis)) return FixedSizeRequest(On(object->explicitSize, axis));
  const bool canMeasure = entry || !content.empty();
  return canMeasure ? ContentSizeRequest(axis) : FixedSizeRequest(Size(axis));
}

static float LargestPreferredSize(const std::vector<HasPreferredSize*>& content, Axis axis) {
  float largest = 0;
  for (HasPreferredSize* measurable : content) largest = std::max(largest, On(measurable->PreferredSize(), axis));
  return largest;
}

SizeRequest LayoutBox::ContentSizeRequest(Axis axis) {
  SizeRequest request;
  if (group) request = group->Measure(*this, axis);
  else request.preferred = LargestPreferredSize(content, axis);  // texts and pictures have no minimum size

  const bool isMinimumWanted = FitForAxis(axis) == Fit::Minimum;
  if (isMinimumWanted) request.preferred = request.minimum;
  return request;
}

// Returns the largest size inside the parent, or the smallest one around it.
static Vec2 SizeInsideOrAround(Vec2 parentSize, float ratio, AspectFit fit) {
  const bool isParentNarrower = parentSize.x < parentSize.y * ratio;
  const bool isAsWideAsParent = fit == AspectFit::Inside ? isParentNarrower : !isParentNarrower;
  const float width = isAsWideAsParent ? parentSize.x : parentSize.y * ratio;
  return {width, width / ratio};
}

std::optional<float> LayoutBox::SizeByAspect(Axis axis) const {
  if (!aspect || aspect->Aspect() <= 0) return {};
  const float ratio = aspect->Aspect();
  const AspectFit fit = aspect->GetFit();
  const Vec2 size = object->Size();
  if (fit == AspectFit::HeightFollows) return axis == Axis::Y ? std::optional(size.x / ratio) : std::nullopt;
  if (fit == AspectFit::WidthFollows) return axis == Axis::X ? std::optional(size.y * ratio) : std::nullopt;

  if (isArrangedByGroup || !object->Parent()) return {};
  return On(SizeInsideOrAround(object->Parent()->Size(), ratio, fit), axis);
}

// --- Setting the size and position

void LayoutBox::Resize(Axis axis, float size) {
  const float growth = size - Size(axis);
  Vec2 sizeDelta = object->SizeDelta();
  SetOn(sizeDelta, axis, On(sizeDelta, axis) + growth);
  object->SetSizeDeltaImplicitly(sizeDelta);
}

void LayoutBox::Place(Axis axis, float start, float size) {
  Resize(axis, size);
  const float parentSize = On(object->Parent()->Size(), axis);
  const float pivot = On(object->Pivot(), axis);
  const float lowerEdge = axis == Axis::X ? start : parentSize - start - size;  // y points up, but layouts go down
  const float anchor = Lerp(On(object->AnchorMin(), axis), On(object->AnchorMax(), axis), pivot) * parentSize;
  const float pivotPosition = lowerEdge + pivot * size;
  Vec2 position = object->AnchoredPosition();  // of the pivot, relative to the anchor
  SetOn(position, axis, pivotPosition - anchor);
  object->SetAnchoredPosition(position);
}

void LayoutBox::FitItself(Axis axis) {
  if (const std::optional<float> size = SizeByAspect(axis)) {
    const bool isCentred = aspect->GetFit() == AspectFit::Inside || aspect->GetFit() == AspectFit::Around;
    if (isCentred) Place(axis, (On(object->Parent()->Size(), axis) - *size) / 2, *size);
    else Resize(axis, *size);
  } else if (TakesSizeOfContent(axis)) {
    Resize(axis, ContentSizeRequest(axis).preferred);
  }
}
