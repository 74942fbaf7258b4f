// One object as the layout sees it while it works. Only layout groups need this header.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/ui/Layout.h"

// Widths are settled for the whole tree before heights, since the height of a text follows its width.
enum class Axis { X, Y };
inline float On(Vec2 value, Axis axis) { return axis == Axis::X ? value.x : value.y; }

// The sizes that suit an object on one axis.
struct LayoutWish {
  float minimum = 0, preferred = 0;
  float flexible = 0;  // its share of the room that is left
  bool fixed = false;  // it may get more room, but keeps its size
};

class LayoutGroup;

class LayoutBox {
 public:
  LayoutBox(SceneObject& object, const LayoutGroup* within);

  SceneObject* object;
  LayoutGroup* group = nullptr;
  AspectFitter* aspect = nullptr;
  bool inGroup;  // which sizes and places it

  std::vector<LayoutBox>& Children();  // those that are shown
  template <class Visit>
  void ForEachMember(Visit visit) {  // those that this group arranges
    for (LayoutBox& child : Children())
      if (child.inGroup) visit(child);
  }

  float Size(Axis axis) const { return On(object->Size(), axis); }
  const LayoutWish& Wish(Axis axis);
  // For a group's child. `start` is the distance from the group's left or upper edge.
  void Place(Axis axis, float start, float size);
  void Resize(Axis axis, float size);
  // What stands in no group: a fitter, or a group without a size.
  void FitItself(Axis axis);

 private:
  Fitter* fitter = nullptr;
  LayoutEntry* entry = nullptr;
  std::vector<HasPreferredSize*> content;
  bool keepSize = false;
  std::optional<std::vector<LayoutBox>> children;
  std::array<std::optional<LayoutWish>, 2> wishes;

  Fit FitOn(Axis axis) const;
  // "800 0" gives a group its width alone.
  bool HasOwnSize(Axis axis) const {
    float size = On(object->ownSize, axis);
    return size > 0 || (size == 0 && !group);
  }
  bool IsStretched(Axis axis) const { return On(object->AnchorMin(), axis) != On(object->AnchorMax(), axis); }
  bool TakesSizeOfContent(Axis axis) const;
  LayoutWish FindWish(Axis axis);
  LayoutWish WishWithoutEntry(Axis axis);
  LayoutWish WishOfContent(Axis axis);
  std::optional<float> SizeByAspect(Axis axis) const;
};
