// A view that slides in from an edge of its parent.
//
//   <drawer name="menu" anchor="left high" size="560 0" active="no" open="OnMenuOpened"> … </drawer>
//   <button click="menu.Toggle"/>
//
// edge = "Left", "Right", "Top", "Bottom"
// open, close: actions that run when it begins to open or to close
//
// The layout file defines its position when it is open. Everything else works as in View.
#pragma once

#include "engine/ui/View.h"

enum class DrawerEdge { Left, Right, Top, Bottom };

class Drawer : public View {
 public:
  Event<> onOpen, onClose;
  FIELDS(edge, onOpen, onClose)

 protected:
  void ApplyVisibility(float visibility) override;
  void OnShownChanged() override { (IsShown() ? onOpen : onClose).Call(); }

 private:
  DrawerEdge edge = DrawerEdge::Left;
  Vec2 shift;  // from its open position

  Vec2 ClosedOffset() const;
};
