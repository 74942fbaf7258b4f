// Sizes and places that follow from the content. What a child of a group gets, for each axis:
//
// - a size given by its layout file or by code is kept;
// - anchored "wide" or "high", it fills the room that the others leave;
// - a text, a picture or a group without a size takes that of its content, and a group does so on an axis
//   on which it is given as 0. A group outside of other groups does the same.
//
// A LayoutEntry on the child overrides all this. It comes along with any of its attributes:
//   minimumWidth, minimumHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight,
//   ignoreLayout="yes"
// Fitter:       fitWidth, fitHeight = "None", "Minimum", "Preferred"
// AspectFitter: aspect="1.5" (width divided by height)
//               aspectFit = "HeightFollows", "WidthFollows", "Inside" or "Around" (the parent)
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Stage.h"
#include "engine/ui/HasPreferredSize.h"

// For the frame loop, before drawing: works on what has changed since the last time.
void RunLayouts();
// The same at once, for all that the object's sizes and places and those below it depend on. Hidden
// objects can be measured so before they are shown.
void LayoutNow(SceneObject& object);

// What the layout looks for on a scene object.
class LayoutPart : public Component {
 protected:
  template <class T>
  void Change(T& member, const T& value) {
    if (member == value) return;
    member = value;
    if (object) object->RequestLayout();
    Stage::MarkChanged();
  }
};

// What an object asks of the group that it stands in. Below 0: as if there were no entry.
class LayoutEntry : public LayoutPart {
 public:
  void SetMinimumHeight(float height) { Change(minimumHeight, height); }
  void SetPreferredWidth(float width) { Change(preferredWidth, width); }
  void SetPreferredHeight(float height) { Change(preferredHeight, height); }
  void SetIgnoreLayout(bool ignore) { Change(ignoreLayout, ignore); }  // the group acts as if it weren't there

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

// Gives its object the size of the content.
enum class Fit { None, Minimum, Preferred };
class Fitter : public LayoutPart {
 public:
  Fit Width() const { return fitWidth; }
  Fit Height() const { return fitHeight; }
  void SetWidth(Fit fit) { Change(fitWidth, fit); }
  void SetHeight(Fit fit) { Change(fitHeight, fit); }
  FIELDS(fitWidth, fitHeight)

 private:
  Fit fitWidth = Fit::None, fitHeight = Fit::None;
};

// Keeps the proportions of its object.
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
