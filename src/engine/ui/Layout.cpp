#include "engine/ui/Layout.h"

#include <algorithm>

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

// Returns true if the width depends on a height that has changed since, so that another round is needed.
bool IsWidthOutdated(const LayoutBox& box) {
  return box.aspect && box.aspect->GetFit() != AspectFit::HeightFollows &&
         std::abs(box.Size(Axis::X) - box.Size(Axis::Y) * box.aspect->Aspect()) > 0.01f;
}

bool ArrangeTree(LayoutBox& box, Axis axis) {
  if (!box.isArrangedByGroup && (box.aspect || NeedsLayout(*box.object))) box.FitToContent(axis);
  if (!NeedsLayout(*box.object)) return true;
  if (box.group) box.group->Arrange(box, axis);
  bool settled = axis == Axis::X || !IsWidthOutdated(box);
  for (LayoutBox& child : box.Children()) settled &= ArrangeTree(child, axis);
  return settled;
}

// Clears the needsLayout flags, because changes made by the layout itself don't need another run. Below a hidden
// object, the flags stay until it is shown.
void ClearLayoutFlags(SceneObject& object) {
  if (!NeedsLayout(object)) return;
  object.needsLayout = false;
  object.lastLayoutSize = object.Size();
  for (const Ref<SceneObject>& child : object.Children()) {
    if (child->ActiveSelf()) ClearLayoutFlags(*child);
    else child->needsLayout = false;
  }
}

void LayoutTree(SceneObject& root) {
  if (!NeedsLayout(root)) return;
  for (int round = 0; round < 3; ++round) {
    LayoutBox box(root, nullptr);
    ArrangeTree(box, Axis::X);
    if (ArrangeTree(box, Axis::Y)) break;
  }
  ClearLayoutFlags(root);
}

// Returns the topmost object whose layout can affect this one.
SceneObject& TopOfLayout(SceneObject& object) {
  SceneObject* top = &object;
  for (SceneObject* above = &object; above->ActiveSelf() && above->Parent();) {
    above = above->Parent();
    if (above->Get<LayoutPart>()) top = above;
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
