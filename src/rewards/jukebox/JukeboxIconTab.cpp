#include "rewards/jukebox/JukeboxIconTab.h"

#include <algorithm>

#include "engine/tweens/Tween.h"

COMPONENT(JukeboxIconTab)

void JukeboxIconTab::ExpandOrReset() {
  const bool expand = isDragging ? IsPulledFarEnough() : !isExpanded;
  MoveTab(expand);
}

// The child only has to pull the tab a quarter of the way, in either direction.
bool JukeboxIconTab::IsPulledFarEnough() const {
  const float threshold = Lerp(minY, MaxY(), isExpanded ? 0.75f : 0.25f);
  return jukeboxTab->LocalPosition().y >= threshold;
}

void JukeboxIconTab::MoveTab(bool expand) {
  isExpanded = expand;
  Tweens::StopTweensOf(*jukeboxTab);
  Tweens::MoveLocalYTo(*jukeboxTab, isExpanded ? MaxY() : minY, 0.3f);
}

void JukeboxIconTab::SetActiveStatus(bool active) {
  SetEnabled(active);
  icon->SetPicture(active ? activePicture : inactivePicture);
}

void JukeboxIconTab::UpdatePlayPauseIcon(bool isPlaying) {
  playIcon->SetActive(!isPlaying);
  pauseIcon->SetActive(isPlaying);
}

void JukeboxIconTab::Press() { onPressed.Call(); }

void JukeboxIconTab::OnBeginDrag(const PointerEvent& event) {
  isDragging = true;
  Tweens::StopTweensOf(*jukeboxTab);
  dragOffset = jukeboxTab->LocalPosition().y - object->CanvasToLocal(event.pressPosition).y;
}

void JukeboxIconTab::OnDrag(const PointerEvent& event) {
  const float y = object->CanvasToLocal(event.position).y + dragOffset;
  jukeboxTab->SetLocalPosition({0, std::clamp(y, minY, MaxY())});
}

void JukeboxIconTab::OnEndDrag(const PointerEvent& event) {
  ExpandOrReset();
  isDragging = false;
}
