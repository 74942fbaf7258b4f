// The jukebox's icon. While the jukebox is on, the icon can be pulled out of the screen's edge, with a small menu.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"

class JukeboxIconTab : public Component, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  Event<> onPressed;
  Ref<SceneObject> playIcon, pauseIcon, menu, jukeboxTab;
  Ref<Image> icon;
  Picture inactivePicture, activePicture;

  void ExpandOrReset();  // toggles between the two, or finishes a drag
  void Reset() { MoveTab(/*expand=*/false); }
  void SetActiveStatus(bool active);  // allows dragging, and changes the icon's face
  void UpdatePlayPauseIcon(bool isPlaying);
  void Press();

  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(onPressed, playIcon, pauseIcon, menu, jukeboxTab, icon, inactivePicture, activePicture)
  ACTIONS(Press)

 private:
  static constexpr float minY = 0;
  float dragOffset = 0;
  bool isExpanded = false, isDragging = false;

  float MaxY() const { return menu->Height() - 0.5f * jukeboxTab->Height(); }
  bool IsPulledFarEnough() const;
  void MoveTab(bool expand);
};
