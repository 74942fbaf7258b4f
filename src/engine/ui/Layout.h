// Automatic layout, based on the content. In a grid, each child gets the size of a cell. In a row or column, it gets
// this size on each axis:
//
// - If the child has a Fitter for this axis, it gets the size of its content.
// - Otherwise, if it is anchored "wide" or "high", it fills the remaining space, even if a size has been set.
// - Otherwise, if the layout file or code has set a size, that is kept.
// - Otherwise, text, pictures and groups get the size of their content. For a group, a size of 0 on one axis counts as
//   not set. This rule also applies to a group that isn't inside another group.
//
// A LayoutEntry on the child overrides all this. Any of these attributes adds one:
//   minimumWidth, minimumHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight,
//   ignoreLayout="yes"
// Fitter:       fitWidth, fitHeight = "None", "Minimum", "Preferred"
// AspectFitter: aspect="1.5" (width divided by height)
//               aspectFit = "HeightFollows", "WidthFollows", "Inside" or "Around" (the parent)
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Stage.h"
#include "engine/ui/HasPreferredSize.h"

// Called by the frame loop before drawing. Updates the layout wherever something has changed.
void RunLayouts();
// Immediately updates the layout of an object and everything below it, together with the ancestors that affect it. This
// also works for hidden objects, so you can measure them before showing them.
void LayoutNow(SceneObject& object);

// The base class of all components that control the layout.
class LayoutPart : public Component {
 protected:
  template <class T>
  void Change(T& member, const T& value) {
    if (member == value) return;
    member = value;
    if (object) object->RequestLayout();
    Stage::RequestRedraw();
  }
};

// The sizes that an object asks its group for. Negative values count as not set.
class LayoutEntry : public LayoutPart {
 public:
  void SetMinimumHeight(float height) { Change(minimumHeight, height); }
  void SetPreferredWidth(float width) { Change(preferredWidth, width); }
  void SetPreferredHeight(float height) { Change(preferredHeight, height); }
  void SetIgnoreLayout(bool ignore) { Change(ignoreLayout, ignore); }  // the group skips this object

  Vec2 Minimum() const { return {minimumWidth, minimumHeight}; }
  Vec2 Preferred() const { return {preferredWidth, preferredHeight}; }
  Vec2 Flexible() const { return {flexibleWidth, flexibleHeight}; }
  bool IgnoresLayout() const { return ignoreLayout; }

  FIELDS(minimumWidth, minimumHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight, ignoreLayout)

 private:
  float minimumWidth = -1, minimumHeight = -1, preferredWidth = -1, preferredHeight = -1;
  float flexibleWidth = -1, flexibleHeight = -1;
  bool ignoreLayout = false;
};

// Resizes its object to fit the content.
enum class Fit { None, Minimum, Preferred };
class Fitter : public LayoutPart {
 public:
  Fit Width() const { return fitWidth; }
  Fit Height() const { return fitHeight; }
  void SetWidth(Fit fit) { Change(fitWidth, fit); }
  FIELDS(fitWidth, fitHeight)

 private:
  Fit fitWidth = Fit::None, fitHeight = Fit::None;
};

// Keeps the aspect ratio of its object.
enum class AspectFit { HeightFollows, WidthFollows, Inside, Around };
class AspectFitter : public LayoutPart {
 public:
  float Aspect() const { return aspect; }
  AspectFit GetFit() const { return aspectFit; }
  FIELDS(aspect, aspectFit)

 private:
  float aspect = 1;
  AspectFit aspectFit = AspectFit::HeightFollows;
};
