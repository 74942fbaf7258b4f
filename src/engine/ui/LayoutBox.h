// The working data for one object during a layout run. Only layout groups need this header.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/ui/Layout.h"

// Widths are computed for the whole tree before heights, because the height of text depends on its width.
enum class Axis { X, Y };
inline float On(Vec2 value, Axis axis) { return axis == Axis::X ? value.x : value.y; }
inline void SetOn(Vec2& target, Axis axis, float value) { (axis == Axis::X ? target.x : target.y) = value; }

// The sizes that an object asks for on one axis.
struct SizeRequest {
  float minimum = 0, preferred = 0;
  float flexible = 0;  // its share of the spare room
  bool fixed = false;  // keeps its size, even if it gets more room
};

class LayoutGroup;

class LayoutBox {
 public:
  LayoutBox(SceneObject& object, const LayoutGroup* parentGroup);

  SceneObject* object;
  LayoutGroup* group = nullptr;
  AspectFitter* aspect = nullptr;
  bool isArrangedByGroup;  // true if a group sets its size and position

  std::vector<LayoutBox>& Children();  // only the active ones
  template <class Visit>
  void ForEachArrangedChild(Visit visit) {
    for (LayoutBox& child : Children())
      if (child.isArrangedByGroup) visit(child);
  }

  float Size(Axis axis) const { return On(object->Size(), axis); }
  const SizeRequest& GetSizeRequest(Axis axis);
  // Places a child of a group. `start` is the distance from the group's left or top edge.
  void Place(Axis axis, float start, float size);
  void Resize(Axis axis, float size);
  // For objects that aren't in a group: applies a fitter or an aspect ratio, or gives a group the size of its content.
  void FitItself(Axis axis);

 private:
  Fitter* fitter = nullptr;
  LayoutEntry* entry = nullptr;
  std::vector<HasPreferredSize*> content;
  bool keepSize = false;
  std::optional<std::vector<LayoutBox>> children;
  std::array<std::optional<SizeRequest>, 2> sizeRequests;

  Fit FitForAxis(Axis axis) const;
  // For a group, size="800 0" sets only the width.
  bool HasExplicitSize(Axis axis) const {
    const float size = On(object->explicitSize, axis);
    return size > 0 || (size == 0 && !group);
  }
  bool IsStretched(Axis axis) const { return On(object->AnchorMin(), axis) != On(object->AnchorMax(), axis); }
  bool TakesSizeOfContent(Axis axis) const;
  SizeRequest CalculateSizeRequest(Axis axis);
  SizeRequest SizeRequestWithoutEntry(Axis axis);
  SizeRequest ContentSizeRequest(Axis axis);
  std::optional<float> SizeByAspect(Axis axis) const;
};
