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
bool NeedsLayout(const SceneObject& object) { return object.layoutWanted || object.Size() != object.laidOutSize; }

// Returns true if the width depends on a height that has changed since, so that another round is needed.
bool WidthIsBehind(const LayoutBox& box) {
  return box.aspect && box.aspect->GetFit() != AspectFit::HeightFollows &&
         std::abs(box.Size(Axis::X) - box.Size(Axis::Y) * box.aspect->Aspect()) > 0.01f;
}

bool ArrangeTree(LayoutBox& box, Axis axis) {
  if (!box.inGroup && (box.aspect || NeedsLayout(*box.object))) box.FitItself(axis);
  if (!NeedsLayout(*box.object)) return true;
  if (box.group) box.group->Arrange(box, axis);
  bool settled = axis == Axis::X || !WidthIsBehind(box);
  for (LayoutBox& child : box.Children()) settled &= ArrangeTree(child, axis);
  return settled;
}

// Clears the layoutWanted flags, because changes made by the layout itself don't need another run. Below a hidden
// object, the flags stay until it is shown.
void ClearMarks(SceneObject& object) {
  if (!NeedsLayout(object)) return;
  object.layoutWanted = false;
  object.laidOutSize = object.Size();
  for (const Ref<SceneObject>& child : object.Children()) {
    if (child->ActiveSelf()) ClearMarks(*child);
    else child->layoutWanted = false;
  }
}

void LayOut(SceneObject& root) {
  if (!NeedsLayout(root)) return;
  for (int round = 0; round < 3; ++round) {
    LayoutBox box(root, nullptr);
    ArrangeTree(box, Axis::X);
    if (ArrangeTree(box, Axis::Y)) break;
  }
  ClearMarks(root);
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
  LayOut(Stage::Scene());
  LayOut(Stage::Lasting());
}

void LayoutNow(SceneObject& object) {
  object.RequestLayout();
  LayOut(TopOfLayout(object));
}
