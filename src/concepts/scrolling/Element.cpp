#include "concepts/scrolling/Element.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "concepts/scrolling/Frame.h"
#include "concepts/scrolling/ScrollingConceptManager.h"

COMPONENT(Element)

// Moves `position` so that the element is between `low` and `high`, and rounds it to a whole number. The element may be
// rotated, so `widthFraction` says how much of its width counts on this axis. Its height counts for the rest.
static float ClampInside(float position, float low, float high, const Rect& bounds, float widthFraction) {
  const float heightFraction = 1 - widthFraction;
  const float lowerEdge = widthFraction * bounds.Left() + heightFraction * bounds.Bottom();  // relative to `position`
  const float upperEdge = widthFraction * bounds.Right() + heightFraction * bounds.Top();
  const float minPosition = low - lowerEdge;
  const float maxPosition = high - upperEdge;
  // If the element is too large for its frame, the minimum is above the maximum, which std::clamp doesn't allow.
  return std::nearbyint(std::min(maxPosition, std::max(minPosition, position)));
}

static float ToRadiansModulo180(float degrees) { return std::fmod(degrees, 180.f) * std::numbers::pi_v<float> / 180; }

void Element::Load(const CDElement& from, Frame& frame) {
  record = from;
  SetParent(frame);
  SetRotation(record.rotation);
  object->SetScale({record.scaleX, record.scaleY});
  SetHeight(record.height);
  SetWidth(record.width);
  SetX(record.x);
  SetY(record.y);
  markedForUpdate = true;
  SetUpProperties();
}

bool Element::IsTask() const {
  using namespace ConceptConstants;
  const std::string type = Type();
  if (type == elementDropdown || type == elementTextInput) return true;
  if (type == elementTextInputInline) return false;  // a sentence with a box in it; only the box counts

  const bool canBeSolved = toolboxElements.Contains(type) && !Ungraded() && !IsStatic();
  if (!canBeSolved) return false;
  const bool onlyHoldsTasks = type == elementTable && !record.userCanSelectCells;
  if (!onlyHoldsTasks) return true;
  auto isTaskInside = [this](const Ref<Element>& inner) { return inner != this && inner->IsTask(); };
  return std::ranges::any_of(object->GetAllInSubtree<Element>(), isTaskInside);
}

void Element::OnDestroy() {
  if (parent) std::erase_if(parent->content, [&](const Ref<Element>& other) { return !other || other == this; });
}

void Element::OnPointerDown(const PointerEvent& event) {
  if (IsInTableCell()) Parent()->OnElementPressed(event);
  if (UsesToolbox() && !IsStatic()) Page().PrioritiseElement(*this);
}

// --- Size and position

float Element::Rotation() const { return std::fmod(360 - object->Rotation(), 360.f); }
void Element::SetRotation(float degrees) { object->SetRotation(360 - std::nearbyint(degrees)); }

void Element::SetWidth(float width) { Resize({std::ceil(width + 1), Height()}); }
void Element::SetHeight(float height) { Resize({Width(), std::ceil(height + 1)}); }

void Element::Resize(Vec2 size) {
  object->SetSizeDelta(size);
  // With its new size, it may stick out of its frame.
  SetX(X());
  SetY(Y());
}

void Element::SetX(float x) {
  const Ref<Frame> frame = Parent();
  if (!frame) return;

  const Ref<ScrollingConceptManager> page = ConceptConstants::ConceptManager();
  const bool isPageBuilt = page && page->ConceptLoaded;
  if (isPageBuilt) {  // until then, frames may not have their final width
    const Rect area = frame->object->LocalRect();
    // From 90° to 180°, this is negative, so a wide element can still stick out of its frame.
    const float widthFraction = std::cos(ToRadiansModulo180(Rotation()));
    x = ClampInside(x, area.Left(), area.Right(), object->LocalRect(), widthFraction);
  }
  object->SetLocalPosition({x, -Y()});
}

void Element::SetY(float y) {
  const Ref<Frame> frame = Parent();
  if (!frame) return;

  const Rect area = frame->object->LocalRect();
  const float widthFraction = std::sin(ToRadiansModulo180(Rotation()));
  object->SetLocalPosition({X(), ClampInside(-y, area.Bottom(), area.Top(), object->LocalRect(), widthFraction)});
}

// --- Page and frame

ScrollingConceptManager& Element::Page() const { return *ConceptConstants::ConceptManager(); }

Ref<Frame> Element::Parent() const { return parent ? parent : object->GetInParents<Frame>(); }

void Element::SetParent(Frame& frame) {
  const bool isInFrame = std::ranges::count(frame.content, Ref<Element>(this)) > 0;
  if (isInFrame) return;
  // If the element is part of its layout's template, it keeps its place in the hierarchy.
  if (!object->IsInSubtreeOf(*frame.object)) object->SetParent(frame.object.Get(), SceneObject::Keep::LocalTransform);
  object->SetLocalPosition({});
  parent = &frame;
  frame.AddElement(*this);
}

static bool IsInFrameWithRole(const Element& element, Frame::Role role) {
  return element.Parent() && element.Parent()->role == role;
}

bool Element::IsInJoiningFrame() const { return IsInFrameWithRole(*this, Frame::Role::JoiningTile); }
bool Element::IsInSortingFrame() const { return IsInFrameWithRole(*this, Frame::Role::SortingTile); }
bool Element::IsInSortingAnswerFrame() const { return IsInFrameWithRole(*this, Frame::Role::SortingTitle); }
bool Element::IsInTableCell() const { return IsInFrameWithRole(*this, Frame::Role::TableCell); }
bool Element::IsInTableCellUserSelect() const { return IsInTableCell() && Parent()->UserCanSelectCells(); }
bool Element::UsesToolbox() const { return ConceptConstants::toolboxElements.Contains(Type()) && !IsInTableCell(); }

// Lessons can't be skipped, so without the answer, some children would be stuck. But first, they have to open the hint
// without it, and make a mistake.
static bool MayShowAnswer(const Element& element) {
  const Element& task = *element.object->GetOutermostInParents<Element>();  // a box may be part of a sentence or table
  auto hasMistake = [](const Ref<Element>& part) {
    const bool isTable = part->Type() == ConceptConstants::elementTable;  // is also marked wrong if a box is empty
    return part->hasBeenAnsweredIncorrectly && !isTable;
  };
  return task.hintUsed && std::ranges::any_of(task.object->GetAllInSubtree<Element>(), hasMistake);
}

std::vector<HintStep> Element::Hint() const {
  if (!AllowHint()) return {};
  return HintStepsOf(record, /*withAnswer=*/MayShowAnswer(*this));
}
