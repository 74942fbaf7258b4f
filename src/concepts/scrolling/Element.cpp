#include "concepts/scrolling/Element.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "concepts/scrolling/Frame.h"
#include "concepts/scrolling/ScrollingConceptManager.h"

COMPONENT(Element)

// Moves `position` so that the element is between `low` and `high`, and rounds it to a whole number. The element may be
// rotated, so `widthFraction` says how much of its width counts on this axis, from 0 to 1. Its height counts for the
// rest.
static float ClampInside(float position, float low, float high, const Rect& bounds, float widthFraction) {
  low -= widthFraction * bounds.Left() + (1 - widthFraction) * bounds.Bottom();
  high -= widthFraction * bounds.Right() + (1 - widthFraction) * bounds.Top();
  return std::nearbyint(std::min(high, std::max(low, position)));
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
  // A sentence doesn't count as a task, because the box in it does.
  if (type == elementTextInputInline || !toolboxElements.Contains(type) || Ungraded() || IsStatic()) return false;
  if (type != elementTable || record.userCanSelectCells) return true;
  return std::ranges::any_of(object->GetAllInSubtree<Element>(),
                             [&](const Ref<Element>& inner) { return inner != this && inner->IsTask(); });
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
  SetX(X());
  SetY(Y());
}

void Element::SetX(float x) {
  Ref<Frame> frame = Parent();
  if (!frame) return;
  // While the page is being built, frames may not have their final width yet.
  if (auto page = ConceptConstants::ConceptManager(); page && page->ConceptLoaded) {
    Rect room = frame->object->LocalRect();
    x = ClampInside(x, room.Left(), room.Right(), object->LocalRect(), std::cos(ToRadiansModulo180(Rotation())));
  }
  object->SetLocalPosition({x, -Y()});
}

void Element::SetY(float y) {
  Ref<Frame> frame = Parent();
  if (!frame) return;
  Rect room = frame->object->LocalRect();
  float along = std::sin(ToRadiansModulo180(Rotation()));
  object->SetLocalPosition({X(), ClampInside(-y, room.Bottom(), room.Top(), object->LocalRect(), along)});
}

// --- Page and frame

ScrollingConceptManager& Element::Page() const { return *ConceptConstants::ConceptManager(); }

Ref<Frame> Element::Parent() const { return parent ? parent : object->GetInParents<Frame>(); }

void Element::SetParent(Frame& frame) {
  if (std::ranges::count(frame.content, Ref<Element>(this))) return;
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

std::vector<HintStep> Element::Hint() const {
  std::vector<HintStep> steps;
  size_t count = std::min({record.hintContentTypes.size(), record.hintContent.size(), record.hintContentAudio.size()});
  for (size_t i = 0; AllowHint() && i < count; i++)
    steps.push_back({record.hintContentTypes[i], record.hintContent[i], record.hintContentAudio[i]});
  return steps;
}
