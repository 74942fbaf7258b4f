#include "engine/ui/Layout.h"

#include <cmath>

#include "engine/objects/Layouts.h"
#include "engine/ui/Groups.h"

COMPONENT(LayoutEntry)
COMPONENT(Fitter)
COMPONENT(AspectFitter)
ATTRIBUTE(minimumWidth, "LayoutEntry")
ATTRIBUTE(minimumHeight, "LayoutEntry")
ATTRIBUTE(preferredWidth, "LayoutEntry")
ATTRIBUTE(preferredHeight, "LayoutEntry")
ATTRIBUTE(flexibleWidth, "LayoutEntry")
ATTRIBUTE(flexibleHeight, "LayoutEntry")
ATTRIBUTE(ignoreLayout, "LayoutEntry")
ATTRIBUTE(fitWidth, "Fitter")
ATTRIBUTE(fitHeight, "Fitter")
ATTRIBUTE(aspect, "AspectFitter")
ATTRIBUTE(aspectFit, "AspectFitter")

namespace {
bool NeedsLayout(const SceneObject& object) { return object.needsLayout || object.Size() != object.lastLayoutSize; }

// Returns true if the width depends on a height that has changed since.
bool IsWidthOutdated(const LayoutBox& box) {
  const bool dependsOnHeight = box.aspect && box.aspect->GetFit() != AspectFit::HeightFollows;
  if (!dependsOnHeight) return false;
  const float wantedWidth = box.Size(Axis::Y) * box.aspect->Aspect();
  return std::abs(box.Size(Axis::X) - wantedWidth) > 0.01f;
}

// Returns false if a width is outdated, so that another round is needed.
bool ArrangeTree(LayoutBox& box, Axis axis) {
  // With an aspect ratio, the size can depend on the parent, so check it even if nothing has changed in this object.
  const bool fitsItself = !box.isArrangedByGroup && (box.aspect || NeedsLayout(*box.object));
  if (fitsItself) box.FitItself(axis);
  if (!NeedsLayout(*box.object)) return true;

  if (box.group) box.group->Arrange(box, axis);
  bool isSettled = axis == Axis::X || !IsWidthOutdated(box);
  for (LayoutBox& child : box.Children()) {
    const bool isChildSettled = ArrangeTree(child, axis);
    isSettled = isSettled && isChildSettled;
  }
  return isSettled;
}

// Clears the needsLayout flags, because changes made by the layout itself don't need another run. Below a hidden
// object, the flags stay until it is shown.
void ClearLayoutFlags(SceneObject& object) {
  if (!NeedsLayout(object)) return;
  object.needsLayout = false;
  object.lastLayoutSize = object.Size();
  for (const Ref<SceneObject>& child : object.Children()) {
    if (child->ActiveSelf()) ClearLayoutFlags(*child);
    else child->needsLayout = false;  // or RequestLayout would stop here when the child is shown
  }
}

// Widths are set before heights, so repeats the layout if a width depends on a height that has changed.
void LayoutTree(SceneObject& root) {
  if (!NeedsLayout(root)) return;
  constexpr int maxRounds = 3;  // in case the sizes keep changing each other
  bool isSettled = false;
  for (int round = 0; round < maxRounds && !isSettled; ++round) {
    LayoutBox box(root, nullptr);
    ArrangeTree(box, Axis::X);
    isSettled = ArrangeTree(box, Axis::Y);
  }
  ClearLayoutFlags(root);
}

// Returns the topmost object whose layout can affect this one. Stops at a hidden object, because its parent's layout
// ignores it.
SceneObject& TopOfLayout(SceneObject& object) {
  SceneObject* top = &object;
  SceneObject* ancestor = &object;
  while (ancestor->ActiveSelf() && ancestor->Parent()) {
    ancestor = ancestor->Parent();
    if (ancestor->Get<LayoutPart>()) top = ancestor;
  }
  return *top;
}
}  // namespace

void RunLayouts() {
  LayoutTree(Stage::Scene());
  LayoutTree(Stage::Lasting());
}

void LayoutNow(SceneObject& object) {
  object.RequestLayout();
  LayoutTree(TopOfLayout(object));
}
